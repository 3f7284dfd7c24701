import { EntityAPI, type LoadedEntity } from '../api/EntityAPI';
import type { ImageReference } from '../api/EntityImageAPI';
import { forNextReceipt } from '../api/receipts/nextReceipt';
import { type EntitySyncStatus, TableIDs } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { EntityDefaultValues } from '../common/entities/EntityDefaultValues';
import type { DialogTable } from '../common/records/dialogs';
import type {
  EntityMap,
  EntityRecord,
  EntityUpload,
  ParamMap,
  RecordReading,
} from '../common/records/uploads';
import { ParamLocalStorage } from '../common/storage/ParamLocalStorage';
import { EntityService } from '../services/EntityService';
import { prefetchUnreportedPendingLines } from '../services/transactions/pendingLines';
import { AsBuiltRemoveInstallStore } from '../stores/AsBuiltRemoveInstallStore';
import { announce, type Outcome } from './announce';
import { announceWrite, removalOutcomes } from './entities/announceWrite';
import { withAsBuiltDefaults } from './entities/asBuiltTemplate';
import { openRecord } from './entities/openRecord';

const NAME = 'EntityActionCreator';

/** The actions that tell the stores how the making or reading of a record has ended. */
const outcomes = {
  createEntityDone: (entityName: string, entityData: EntityRecord): void =>
    dispatch('CREATE_ENTITY_DONE', { entityName, entityData }),
  createEntityFailed: (error: unknown): void => dispatch('CREATE_ENTITY_FAILED', { error }),
  fetchEntityDone: (entityName: string, entityData: EntityRecord): void =>
    dispatch('FETCH_ENTITY_DONE', { entityName, entityData }),
  fetchEntityFailed: (error: unknown): void => dispatch('FETCH_ENTITY_FAILED', { error }),
  fetchAllEntityFromCacheFailed: (error: unknown): void =>
    dispatch('FETCH_ALL_ENTITY_FROM_CACHED_FAILED', { error }),
};

type Filling = (template: EntityRecord) => EntityRecord;

/** What new records take from the screen on which they are made, by their tables. It is read before the template. */
const FILLINGS: Readonly<Partial<Record<string, () => Filling>>> = {
  AsBuiltRemoveInstall: () => withAsBuiltDefaults(AsBuiltRemoveInstallStore.getSelectedAsBuiltStructure()),
  // The form goes by the customer from whose list the opportunity is added.
  Opportunity() {
    const { P1 } = ParamLocalStorage.getAllParams();
    return (template) => ({ ...template, AccountID: P1 ?? template.AccountID });
  },
};

async function newRecord(entityName: string): Promise<EntityRecord> {
  const fill = FILLINGS[entityName]?.();
  const record = EntityDefaultValues.updateSingleEntityDefaultValues(await EntityService.create(entityName));
  return fill?.(record) ?? record;
}

const announceRecord = (operation: string, work: () => Promise<LoadedEntity | undefined>) =>
  openRecord.announce({
    what: `${NAME} - ${operation}`,
    work,
    done: ({ Entity, CacheStatus, ChildFilterParams, ...reading }): void =>
      EntityActionCreator.fetchAllEntityDone(Entity, CacheStatus, ChildFilterParams, reading),
    failed: outcomes.fetchAllEntityFromCacheFailed,
  });

type AskedRecord = Parameters<typeof EntityAPI.fetchKeptEntity>;
/** Reads what the device has of a record, as its form shows it; nothing if there is none. */
const readKept = (...record: AskedRecord): Promise<LoadedEntity | undefined> =>
  EntityAPI.fetchKeptEntity(...record).then(
    (loaded) => forNextReceipt(record[0]['@attributes'].name, loaded, 'ONLY_FROM_CACHE'),
    () => undefined,
  );

const update = (operation: string, write: () => Promise<void>): Promise<Outcome> =>
  announceWrite('UPDATE', `${NAME} - ${operation}`, write);

/** Single records of any table, for the form. `EntityAPI` does the same work without telling the stores. */
export const EntityActionCreator = {
  ...outcomes,
  ...removalOutcomes,
  /** Opens a new record with a key of its own. */
  createEntity: (entityName: string) =>
    openRecord.announce({
      what: `${NAME} - createEntity`,
      work: () => newRecord(entityName),
      done: (entityData) => outcomes.createEntityDone(entityName, entityData),
      failed: outcomes.createEntityFailed,
    }),
  /** Reads one record as the server has it, for `EntityStore`. */
  fetchEntity: (entityName: string, id: string) =>
    announce(
      `${NAME} - fetchEntity`,
      () => EntityService.get(entityName, id),
      (entityData) => outcomes.fetchEntityDone(entityName, entityData ?? {}),
      outcomes.fetchEntityFailed,
    ),
  /**
   * Shows what the device has of a record, while the server is still to be asked by `fetchAllEntity`. When it has nothing,
   * nothing is announced.
   */
  showKeptEntity: (...record: AskedRecord) =>
    openRecord.announce({
      what: `${NAME} - showKeptEntity`,
      work: () => readKept(...record),
      done: ({ Entity, CacheStatus, ChildFilterParams, ...reading }): void =>
        EntityActionCreator.fetchAllEntityDone(Entity, CacheStatus, ChildFilterParams, {
          ...reading,
          isPreliminary: true,
        }),
      failed: () => undefined,
    }),
  /** Shows what the server has said of the record after `fetchAllEntity` had to go on without it. */
  showLateAnswers: (...record: AskedRecord) => announceRecord('showLateAnswers', () => readKept(...record)),
  /** Opens a record with its sub-tables and its pending change. The result is undefined when another was opened since. */
  fetchAllEntity: (
    mainTable: DialogTable,
    subTables: readonly DialogTable[],
    primaryKey: string,
    subTablePrimaryKey?: string | null,
  ) =>
    announceRecord('fetchAllEntity', async () => {
      // The lines are needed only when the work is completed, perhaps without a network: the form does not wait for them.
      if (mainTable['@attributes'].tableid.toUpperCase() === TableIDs.ServiceAssignment)
        prefetchUnreportedPendingLines(primaryKey).catch((error: unknown) =>
          LoggerUtils.logZelkError(`[${NAME} - fetchAllEntity] The pending lines are not kept:`, error),
        );
      const loaded = await EntityAPI.fetchAllEntityAsPromise(
        mainTable,
        subTables,
        primaryKey,
        subTablePrimaryKey,
      ).catch(() => EntityAPI.fetchAllEntityFromCacheAsPromise(primaryKey));
      return forNextReceipt(mainTable['@attributes'].name, loaded);
    }),
  /** Hands the form records that the caller has read itself. */
  fetchAllEntityDone: (
    entityData: EntityMap,
    cacheStatus: EntitySyncStatus | null = null,
    childFilterParams: ParamMap | null = null,
    reading: RecordReading = {},
  ): void => dispatch('FETCH_ALL_ENTITY_DONE', { ...reading, entityData, cacheStatus, childFilterParams }),

  /** Keeps a change until a sync point sends it. Of a labour or travel line the times are kept as well. */
  cacheEntity: (change: EntityUpload, rowLink?: string | null) =>
    update('cacheEntity', () => EntityAPI.keepEntity(change, rowLink)),
  /** Does what the record's kind gives for sending it at once. */
  sendEntity: (send: () => Promise<void>) => update('sendEntity', send),
  /** `isQueuedOnly`: the server's record stays, and only the change that waits for it is given up. */
  remove: (entityName: string, entityId: string, isQueuedOnly = false) =>
    announceWrite('REMOVE', `${NAME} - remove`, () => EntityAPI.remove(entityName, entityId, isQueuedOnly)),

  // This app uses nothing of what follows.

  /** Opens only what this device has changed of a record. */
  fetchAllEntityFromCache: (entityId: string) =>
    announceRecord('fetchAllEntityFromCache', () => EntityAPI.fetchAllEntityFromCacheAsPromise(entityId)),
  fetchEntityImage: ({ entity, primaryKey }: ImageReference) =>
    announce(`${NAME} - fetchEntityImage`, () => EntityService.getEntityImage(entity, primaryKey)),
  /**
   * Saves the main table only. With `isRetry` the change takes the place of the record's request that is not posted
   * yet.
   */
  updateEntityMainOnly: (change: EntityUpload, isRetry = false) =>
    update('updateEntityMainOnly', () => EntityAPI.updateEntityMainOnly(change, isRetry)),
  saveEntityMainOnly: (...asked: Parameters<typeof EntityAPI.saveEntityMainOnly>) =>
    update('saveEntityMainOnly', () => EntityAPI.saveEntityMainOnly(...asked)),
  updatePackageLineOnly: (change: EntityUpload, isRetry = false) =>
    update('updatePackageLineOnly', () => EntityAPI.updatePackageLineOnly(change, isRetry)),
  updateInspectionEntityOnly: (change: EntityUpload, isRetry = false) =>
    update('updateInspectionEntityOnly', () => EntityAPI.updateInspectionEntityOnly(change, isRetry)),

  /** Tells the form of a save that its caller has done itself. */
  updateEntityDone: (result?: unknown): void => dispatch('UPDATE_ENTITY_DONE', { result }),
  updateEntityFailed: (error: unknown): void => dispatch('UPDATE_ENTITY_FAILED', { error }),
  updateEntityHuxDone: (result?: unknown): void => dispatch('UPDATE_ENTITYHUX_DONE', { result }),
  updateMultipleInspectionItem: (data: unknown): void => dispatch('UPDATE_MULTIPLE_INSPECTION_ITEM', data),
};
