/*
 * Opens a detail through the API, reads its row again on request and closes it, announcing each
 * step as an action. `closeDetail` names no record, so which one closes is up to the listening
 * store.
 */
import { DetailAPI, type DetailRequest } from '../api/DetailAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { ParamMap } from '../common/records/uploads';
import { announce } from './announce';

/**
 * Merges the two failure actions into the shared `ActionData` interface, which types their
 * payload. The error is called `err` here, not `error` as in other action creators, and listeners
 * must read it by that name.
 */
declare module '../common/dispatch/ActionData' {
  interface ActionData {
    OPEN_AGENDA_FAILED: { err: Error };
    UPDATE_FILTER_FAILED: { err: Error };
  }
}

/** Keeps the stack of the records that were opened from the agenda, each with its row. */
export const DetailDataActionCreator = {
  openDetail: (request: DetailRequest) =>
    announce(
      'DetailDataActionCreator - openDetail',
      () => DetailAPI.openDetail(request),
      (detail) => dispatch('OPEN_AGENDA_DETAIL', detail),
      (err) => dispatch('OPEN_AGENDA_FAILED', { err }),
    ),
  closeDetail: (): void => dispatch('CLOSE_AGENDA_DETAIL'),
  /** Reads the open record's row again. */
  updateFilter: (entityId: string, filterGroupId: string, params: ParamMap, isOnlyFromCache = false) =>
    announce(
      'DetailDataActionCreator - updateFilter',
      () => DetailAPI.updateFilter(entityId, filterGroupId, params, isOnlyFromCache),
      (list) => dispatch('UPDATE_FILTER_DONE', list),
      (err) => dispatch('UPDATE_FILTER_FAILED', { err }),
    ),
};
