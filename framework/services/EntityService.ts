import { WebApiModes } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { EntityDefaultValues } from '../common/entities/EntityDefaultValues';
import type { EntityListItem, EntityRecord } from '../common/records/uploads';
import { UuidGenerator } from '../common/utils/UuidGenerator';
import type { ReadMode, RequestOptions } from '../core/types';
import { isFilledRecord, isRecordOrNone } from './answerForms';
import { accessTokenPlaceholder } from './entities/accessToken';
import { accountLists } from './entities/accountLists';
import {
  childListRequest,
  getAllForOffline,
  getAllForOfflineBlue,
  getListEntityDetails,
  recordRequest,
  retrieveEntities,
} from './entities/preRead';
import { address, type EntityWrite, isSave, type Query, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

type Placement = Omit<EntityWrite, 'path' | 'query' | 'headers'>;
/** Where a removal is queued; without a `queueId` in the queue named by the record's id. */
export type Removal = Partial<Placement>;

const { DELETE } = WebApiModes;

const removalAddress = (entityName: string, operation: readonly string[], id: string): string =>
  address([entityName, ...operation], { [`${entityName}ID`]: id.toUpperCase() });

/** Queues a removal, which has neither a body nor the headers of one. */
function queueRemoval(options: RequestOptions, id: string, write: Removal): Promise<string> {
  const post = write.isRetry ? WebAPIExecutor.postRequestAsRetry : WebAPIExecutor.postRequest;
  const carrying = { ...options, zelk: { carries: write.carries } };
  return post(carrying, write.queueId || id, write.dependedQueueId, write.mode);
}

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

  /** Queues a DELETE, as a retry unless `write` says otherwise. It must wait in the queue of the record's other changes. */
  remove: (entityName: string, id: string, write: Removal = {}): Promise<string> =>
    queueRemoval({ urlResource: removalAddress(entityName, ['Remove'], id) }, id, {
      isRetry: true,
      ...write,
      mode: DELETE,
    }),
  removeUsingPost: (entityName: string, id: string, write: Removal = {}): Promise<string> =>
    queueRemoval({ urlResource: removalAddress(entityName, ['Update', 'Remove'], id) }, id, write),
  removeRequestInQueue: (queueId: string): Promise<void> => WebAPIExecutor.removeRequestInQueue(queueId),

  /** Gives an empty record to fill in. */
  create: (entityName: string, query: Query = {}, path: readonly string[] = []): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest({
      urlResource: address([entityName, 'Create', ...path], query),
      zelk: { mode: 'KEPT_FIRST', isWellFormed: isFilledRecord },
    }),
  /**
   * Gives a new record with a key of its own. It needs no more to be begun: without the server's template it has the key
   * alone, and what the server thinks of it is told when it arrives.
   */
  newRecord: async (entityName: string): Promise<EntityRecord> => {
    const template = await EntityService.create(entityName).catch((error: unknown): EntityRecord => {
      LoggerUtils.warn(`[EntityService - newRecord] There is no template of ${entityName}: ${error}`);
      return {};
    });
    return EntityDefaultValues.updateSingleEntityDefaultValues(template);
  },
  /** Gives undefined when there is no such record. `usesHttpCache`: the browser's own cache may answer. */
  get: (
    entityName: string,
    id: string,
    usesHttpCache = false,
    mode?: ReadMode,
  ): Promise<EntityRecord | undefined> => {
    const request = recordRequest(entityName, id);
    return WebAPIExecutor.getRecord({ ...request, cache: usesHttpCache, zelk: { ...request.zelk, mode } });
  },
  /** Gives the record as the server has it now; no kept answer stands in. */
  getFromServer: (entityName: string, id: string): Promise<EntityRecord | undefined> =>
    EntityService.get(entityName, id, false, 'ONLY_FROM_NETWORK'),
  getEntityImage: async (
    entity: string,
    primaryKey: string,
  ): Promise<{ entity: string; primaryKey: string; entityImage: EntityRecord }> => ({
    entity,
    primaryKey,
    entityImage: await WebAPIExecutor.getRequest({
      urlResource: address([`${entity}Image`, `Get${entity}Image`]),
      data: { [`${entity}ID`]: primaryKey },
      zelk: { isWellFormed: isRecordOrNone },
    }),
  }),
  ...accountLists,

  getListEntityDetails,

  // This app uses nothing of what follows.

  /** Saves a new record in a queue of its own. */
  saveEntityAsPromise: (entityName: string, record: EntityRecord): Promise<string> =>
    EntityService.updateToQM(entityName, record, {
      queueId: UuidGenerator.generateUUID(),
      mode: WebApiModes.SAVE,
    }),
  /** Saves the links between a record and its addresses; the operation is "SaveMultiple" in every mode. */
  saveRelAccountAddressMultiple: (
    entityName: string,
    list: readonly EntityListItem[],
    placement: Omit<Placement, 'isRetry'>,
  ): Promise<string> => queueWrite([entityName, 'SaveMultiple'], list, placement),
  /** Works like `remove`, and hands the server an access token of the user's if one is given. */
  async removeById(
    entityName: string,
    id: string,
    accessToken?: string,
    write: Removal = {},
  ): Promise<string> {
    const urlResource = removalAddress(entityName, ['RemoveByID'], id);
    const headers = accessToken ? await accessTokenPlaceholder(accessToken) : {};
    return queueRemoval({ urlResource, headers }, id, { isRetry: true, ...write, mode: DELETE });
  },
  /** Despite its name this removes the record: at once, at that server, and without the user's credentials. */
  updateEntity: (entityName: string, id: string, endpointUrl: string): Promise<unknown> =>
    WebAPIExecutor.getRawRequest({
      type: 'DELETE',
      endpointUrl,
      urlResource: removalAddress(entityName, ['RemoveByID'], id),
      headers: { 'Content-Type': 'application/json' },
      zelk: { mode: 'WAIT_FOR_NETWORK', persistInCache: false },
    }),
  /** Gives the records in the order of their ids, or rejects with the first failure. */
  getMultiple: (entityName: string, ids: readonly string[]): Promise<(EntityRecord | undefined)[]> =>
    Promise.all(ids.map((id) => EntityService.get(entityName, id))),
  getEntityChildList: (entityName: string, childName: string, id: string): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getList(childListRequest(entityName, childName, id)),
  getNoteBook: (entityName: string, id: string): Promise<readonly EntityRecord[]> =>
    EntityService.getEntityChildList(entityName, `${entityName}Notebook`, id),
  /** Gives the subscription by which the user follows a record; it is empty when there is none. */
  getEntitySubscription: (primaryKey: string, crmUserId: string): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest({
      urlResource: '/EntitySubscription/GetFollowedEntity',
      data: { EntityPrimaryKey: primaryKey, CRMUserID: crmUserId },
    }),

  getAllForOffline,
  getAllForOfflineBlue,
  retrieveEntities,
};
