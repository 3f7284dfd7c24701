import { EntityAPI } from '../api/EntityAPI';
import { ServiceMiscCostLineAPI as API } from '../api/ServiceMiscCostLineAPI';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { EntityMap, EntityUpload } from '../common/records/uploads';
import { announce } from './announce';
import { openRecord } from './entities/openRecord';

const updateEntityDone = (result: EntityMap): void => dispatch('UPDATE_MULTIPLE_ENTITY_DONE', { result });
const updateEntityFailed = (error: Error): void => dispatch('UPDATE_MULTIPLE_ENTITY_FAILED', { error });

/** Miscellaneous costs that are records of their own. */
export const ServiceMiscCostLineActionCreator = {
  createEntity: (entityName: string) =>
    openRecord.announce({
      what: 'ServiceMiscCostLineActionCreator - createEntity',
      work: () => API.createEntity(entityName),
      done: (line) => dispatch('CREATE_MISC_COST_ENTITY_SUCCESS', { [entityName]: line }),
      failed(error) {
        LoggerUtils.error(`Failed to create ServiceMiscCostLine. Error: ${error.message}`);
        dispatch('CREATE_MISC_COST_ENTITY_FAILED');
      },
    }),

  entityRemove: (change: EntityUpload) =>
    announce(
      'ServiceMiscCostLineActionCreator - entityRemove',
      () => API.entityRemove(change),
      () => dispatch('ENTITY_REMOVED', {}),
      (error) => {
        LoggerUtils.error(`Failed to remove ServiceMiscCostLine. Error: ${error.message}`);
        dispatch('ENTITY_REMOVE_FAILED', { error });
      },
    ),

  // These announce no outcome of their own: a failure goes to the caller.
  submitServiceMiscCostLineForApproval: API.submitServiceMiscCostLineForApproval,
  fetchPendingServiceMiscCostLinesByServiceAssignmentID:
    API.fetchPendingServiceMiscCostLinesByServiceAssignmentID,

  // This app uses nothing of what follows.

  /** Keeps the change on the device until a sync point sends it. */
  cacheEntity: (change: EntityUpload) =>
    announce(
      'ServiceMiscCostLineActionCreator - cacheEntity',
      () => EntityAPI.saveToEntityCache(change),
      updateEntityDone,
      updateEntityFailed,
    ),
  updateEntityDone,
  updateEntityFailed,

  // These announce no outcome of their own either.
  saveEntityToCache: EntityAPI.saveToEntityCache,
  saveEntity: API.saveEntity,
};
