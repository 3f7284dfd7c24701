import { ServiceLineAPI } from '../api/ServiceLineAPI';
import type { ActionData } from '../common/dispatch/ActionData';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { EntityUpload } from '../common/records/uploads';
import { announce } from './announce';
import { announceWrite, removalOutcomes } from './entities/announceWrite';
import { openRecord } from './entities/openRecord';

const NAME = 'ServiceLineActionCreator';

type Template = ActionData['CREATE_MULTIPLE_ENTITY_DONE']['entityData'];

/** The actions that tell the stores how the work on lines has ended. */
const outcomes = {
  createEntityDone: (entityName: string, entityData: Template, rowLink: string): void =>
    dispatch('CREATE_MULTIPLE_ENTITY_DONE', { entityName, entityData, rowLink }),
  createEntityFailed: (error: unknown): void => dispatch('CREATE_MULTIPLE_ENTITY_FAILED', { error }),
  processUnreportedLinesDone: (): void => dispatch('PROCESS_UNREPORTED_LINES_DONE'),
  processUnreportedLinesFailed: (error?: unknown): void =>
    dispatch('PROCESS_UNREPORTED_LINES_FAILED', { error }),
  fetchItemWarrantyDone: (flagsByLineId: ActionData['FETCH_ITEM_WARRANTY_DONE']): void =>
    dispatch('FETCH_ITEM_WARRANTY_DONE', flagsByLineId),
  fetchItemWarrantyFailed: (error: unknown): void => dispatch('FETCH_ITEM_WARRANTY_FAILED', { error }),
};

/** The material, cost, labour and travel lines of an assignment. Requests are made from the records in a change. */
export const ServiceLineActionCreator = {
  ...outcomes,
  ...removalOutcomes,
  /** Opens a new line of the open assignment. `rowLink` is that of its list, and says which kind of line it is. */
  createEntity: (rowLink: string, entityName = 'ServiceLine', productId: string | null = null) =>
    openRecord.announce({
      what: `${NAME} - createEntity`,
      work: () => ServiceLineAPI.createEntity(rowLink, entityName, productId),
      done: (entityData) => outcomes.createEntityDone(entityName, entityData, rowLink),
      failed: outcomes.createEntityFailed,
    }),

  /** Removes a line that only this device knows. Any other is saved as deleted until the next sync point. */
  entityRemove: (change: EntityUpload) =>
    announceWrite('REMOVE', `${NAME} - entityRemove`, () => ServiceLineAPI.entityRemove(change)),
  /** Removes a line at once, also one that the server knows. */
  entityRemoveInTvrCore: (change: EntityUpload) =>
    announceWrite('REMOVE', `${NAME} - entityRemoveInTvrCore`, () =>
      ServiceLineAPI.entityRemoveInTvrCore(change),
    ),

  /** Reports all that was picked of these lines as used. When one fails, the error is "HAS_UNREPORTED_LINES". */
  processUnreportedLines: (lineIds: readonly string[], queueId?: string | null) =>
    announce(
      `${NAME} - processUnreportedLines`,
      () => ServiceLineAPI.processUnreportedLines(lineIds, queueId),
      outcomes.processUnreportedLinesDone,
      outcomes.processUnreportedLinesFailed,
    ),

  // The next two operations announce the flags themselves, as they become known.
  fetchItemWarrantyFromNetwork: ServiceLineAPI.fetchItemWarrantyFromNetwork,
  fetchItemWarrantyFromCache: ServiceLineAPI.fetchItemWarrantyFromCache,
  /** Asks the list of material to fetch the flags that it lacks. */
  triggerGetItemWarranty: (): void => dispatch('TRIGGER_FETCH_ITEM_WARRANTY'),

  // This app uses nothing of what follows.

  /** Keeps a change until a sync point sends it. */
  cacheEntity: (change: EntityUpload) =>
    announceWrite('UPDATE_MULTIPLE', `${NAME} - cacheEntity`, () => ServiceLineAPI.saveToEntityCache(change)),
  /** Sends a line that the server knows. */
  updateEntity: (change: EntityUpload) =>
    announceWrite('UPDATE_MULTIPLE', `${NAME} - updateEntity`, () => ServiceLineAPI.updateEntity(change)),
  /** Sends a line that the server may not know yet. */
  saveEntity: (change: EntityUpload) =>
    announceWrite('SAVE_MULTIPLE', `${NAME} - saveEntity`, () => ServiceLineAPI.saveEntity(change)),
  /** Sends a line that the server may not know yet, without waiting for the queue of its parent. */
  saveEntityBeforeValidation: (change: EntityUpload) =>
    announceWrite('SAVE_MULTIPLE', `${NAME} - saveEntityBeforeValidation`, () =>
      ServiceLineAPI.saveEntityBeforeValidation(change),
    ),
};
