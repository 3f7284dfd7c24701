import { ServiceLineAPI } from '../api/ServiceLineAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { EntityUpload } from '../common/records/uploads';
import { announce } from './announce';
import { announceWrite } from './entities/announceWrite';
import { openRecord } from './entities/openRecord';

const NAME = 'ServiceLineActionCreator';

/** The material, cost, labour and travel lines of an assignment. Requests are made from the records in a change. */
export const ServiceLineActionCreator = {
  /** Opens a new line of the open assignment. `rowLink` is that of its list, and says which kind of line it is. */
  createEntity: (rowLink: string, entityName = 'ServiceLine', productId: string | null = null) =>
    openRecord.announce({
      what: `${NAME} - createEntity`,
      work: () => ServiceLineAPI.createEntity(rowLink, entityName, productId),
      done: (entityData) => dispatch('CREATE_MULTIPLE_ENTITY_DONE', { entityName, entityData, rowLink }),
      failed: (error) => dispatch('CREATE_MULTIPLE_ENTITY_FAILED', { error }),
    }),

  /** Keeps a change until a sync point sends it. */
  cacheEntity: (change: EntityUpload) =>
    announceWrite('UPDATE_MULTIPLE', `${NAME} - cacheEntity`, () => ServiceLineAPI.saveToEntityCache(change)),
  /** Sends a line that the server knows. */
  updateEntity: (change: EntityUpload) =>
    announceWrite('UPDATE_MULTIPLE', `${NAME} - updateEntity`, () => ServiceLineAPI.updateEntity(change)),
  /** Sends a line that the server may not know yet. */
  saveEntity: (change: EntityUpload) =>
    announceWrite('SAVE_MULTIPLE', `${NAME} - saveEntity`, () => ServiceLineAPI.saveEntity(change)),
  /** Does the same without waiting for the queue of the line's parent. */
  saveEntityBeforeValidation: (change: EntityUpload) =>
    announceWrite('SAVE_MULTIPLE', `${NAME} - saveEntityBeforeValidation`, () =>
      ServiceLineAPI.saveEntityBeforeValidation(change),
    ),
  /** Removes a line that only this device knows. Any other is saved as deleted until the next sync point. */
  entityRemove: (change: EntityUpload) =>
    announceWrite('REMOVE', `${NAME} - entityRemove`, () => ServiceLineAPI.entityRemove(change)),

  /** Reports all that was picked of these lines as used. When one fails, the error is "HAS_UNREPORTED_LINES". */
  processUnreportedLines: (lineIds: readonly string[], queueId?: string | null) =>
    announce(
      `${NAME} - processUnreportedLines`,
      () => ServiceLineAPI.processUnreportedLines(lineIds, queueId),
      () => dispatch('PROCESS_UNREPORTED_LINES_DONE'),
      (error) => dispatch('PROCESS_UNREPORTED_LINES_FAILED', { error }),
    ),

  // The next two operations announce the flags themselves, as they become known.
  fetchItemWarrantyFromNetwork: ServiceLineAPI.fetchItemWarrantyFromNetwork,
  fetchItemWarrantyFromCache: ServiceLineAPI.fetchItemWarrantyFromCache,
  /** Asks the list of material to fetch the flags that it lacks. */
  triggerGetItemWarranty: (): void => dispatch('TRIGGER_FETCH_ITEM_WARRANTY'),
};
