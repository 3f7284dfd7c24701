import { keySet } from '../constants/keySet';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { ParamMap } from '../records/uploads';

/** What the lists of an opened record are filtered by: the values of its row, then `parameters`. */
export interface RowToOpen {
  layout?: FilterLayoutResponse;
  row?: FilterRow;
  parameters?: ParamMap;
}

/**
 * The actions on which stores empty themselves. They are sent with `dispatch` and reach every store at once, whichever
 * dispatcher its other actions come from: the next screen never finds the last one's data.
 */
export interface LifecycleActions {
  /** The device passes to another user or server. Whatever a store has in `hold` is emptied without a handler. */
  USER_CHANGED: undefined;
  /** A sign-in, of the same user too, begins without the lists, searches and open forms of the last one. */
  PREFETCH_STARTED: undefined;
  /** Another entry of the start menu was chosen. */
  SCREEN_LEFT: { keepsSearch: boolean };
  /** A record is about to open, from a list or from within another record. */
  GO_TO_DETAIL: { from: 'list' | 'record'; row?: RowToOpen };
  /** The open record was closed. */
  DETAIL_LEFT: undefined;
}

export const LifecycleActionTypes: Readonly<Record<keyof LifecycleActions, string>> = keySet(
  'USER_CHANGED',
  'PREFETCH_STARTED',
  'SCREEN_LEFT',
  'GO_TO_DETAIL',
  'DETAIL_LEFT',
);
