import { WebApiModes } from '../common/constants';
import { EntityUtils } from '../common/entities/EntityUtils';
import type { EntityRecord } from '../common/records/uploads';
import { UuidGenerator } from '../common/utils/UuidGenerator';
import type { RequestOptions } from '../core/types';
import { DialogService, subTableRequest } from './DialogService';
import { inGroups } from './executor/inGroups';
import { address, type EntityWrite, isSave, type Query, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

const PREREAD_TIMEOUT_MS = 60_000;

export interface EntityToKeep {
  readonly mainTableId: string;
  readonly entityName: string;
  readonly primaryKey: string;
  readonly subTableIds?: readonly string[];
  /** Of an assignment: whose sub-tables are meant. */
  readonly elementId?: string | null;
}

const recordRequest = (entityName: string, id: string): RequestOptions => ({
  urlResource: address([entityName, 'Get']),
  data: { [`${entityName}ID`]: id },
});

/** Any record of the server by the name of its table. Writes are queued and give the id of their event. */
export const EntityService = {
  updateToQM(
    entityName: string,
    record: EntityRecord,
    write: EntityWrite & { readonly isResponsible?: boolean; readonly isOffice365?: boolean },
  ): Promise<string> {
    const segments = [entityName, isSave(write.mode) ? 'Save' : 'Update'];
    if (write.isResponsible) segments.push('Responsible');
    if (write.isOffice365) segments.push('Office365');
    return queueWrite(segments, record, write);
  },
  /** In a queue of its own. */
  saveEntity: (entityName: string, record: EntityRecord): Promise<string> =>
    EntityService.updateToQM(entityName, record, {
      queueId: UuidGenerator.generateUUID(),
      mode: WebApiModes.SAVE,
    }),

  /** Takes the place of the first change that the record's queue holds. */
  remove: (entityName: string, id: string): Promise<string> =>
    WebAPIExecutor.deleteRequestAsRetry(
      { urlResource: address([entityName, 'Remove'], { [`${entityName}ID`]: id.toUpperCase() }) },
      id,
    ),
  removeUsingPost: (
    entityName: string,
    id: string,
    { queueId = id, ...write }: Partial<EntityWrite> = {},
  ): Promise<string> =>
    queueWrite([entityName, 'Update', 'Remove'], undefined, {
      ...write,
      queueId,
      query: { [`${entityName}ID`]: id.toUpperCase() },
    }),
  removeRequestInQueue: (queueId: string): Promise<void> => WebAPIExecutor.removeRequestInQueue(queueId),

  /** An empty record to fill in. */
  create: (entityName: string, query: Query = {}, path: readonly string[] = []): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest({ urlResource: address([entityName, 'Create', ...path], query) }),
  get: (entityName: string, id: string): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest(recordRequest(entityName, id)),
  getEntityImage: async (
    entity: string,
    primaryKey: string,
  ): Promise<{ entity: string; primaryKey: string; entityImage: EntityRecord }> => ({
    entity,
    primaryKey,
    entityImage: await WebAPIExecutor.getRequest({
      urlResource: address([`${entity}Image`, `Get${entity}Image`]),
      data: { [`${entity}ID`]: primaryKey },
    }),
  }),

  /** Reads a record and its sub-tables, so that the kept answers serve it offline. Single failures don't count. */
  getAllForOffline(
    wanted: EntityToKeep,
  ): Promise<PromiseSettledResult<{ body: unknown; timestamp: string }>[]> {
    const { mainTableId, entityName, primaryKey, subTableIds = [], elementId } = wanted;
    const subTables = subTableIds.map((subTableId) =>
      EntityUtils.isHuxNotebook(subTableId)
        ? {
            urlResource: address([entityName, `Get${entityName}NotebookList`]),
            data: { [`${entityName}ID`]: primaryKey.toUpperCase() },
          }
        : subTableRequest(mainTableId, primaryKey, subTableId, elementId),
    );
    return Promise.allSettled(
      [recordRequest(entityName, primaryKey), ...subTables].map((options) =>
        WebAPIExecutor.getRequestWithTimestamp({ ...options, timeout: PREREAD_TIMEOUT_MS }),
      ),
    );
  },

  /** The same for many records of one table. */
  async getListEntityDetails(tableId: string, recordIds: readonly string[]): Promise<void> {
    const { mainTable, subtables } = await DialogService.getDialogTables(tableId);
    const { name, tableid } = mainTable['@attributes'];
    await inGroups(recordIds, (primaryKey) =>
      EntityService.getAllForOffline({
        mainTableId: tableid,
        entityName: name,
        primaryKey,
        subTableIds: subtables.map((table) => table['@attributes'].tableid),
      }),
    );
  },
};
