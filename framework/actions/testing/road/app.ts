// The app as the journey uses it: its real start, and the entrances of a pending record called as screens call them.
// This file is bundled, and loaded anew for each start.
import { ApplicationAPI } from '../../../api/ApplicationAPI';
import { LocalCache } from '../../../common/cache/LocalCache';
import { queueAndMark, type Send } from '../../../common/cache/queueAndMark';
import { discardChange, removeRecord } from '../../../common/cache/removeRecord';
import { selectUploads } from '../../../common/cache/uploadRows';
import { TableIDs, WebApiModes } from '../../../common/constants';
import { CommonDispatcher } from '../../../common/dispatch/CommonDispatcher';
import type { EntityUpload, EntityUploadRecord } from '../../../common/records/uploads';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { environment } from '../../../core/environment';
import { zelk } from '../../../core/zelk';
import { EntityService } from '../../../services/EntityService';
import { queueWrite } from '../../../services/executor/queueWrite';
import { QmListenerService } from '../../../services/QmListenerService';
import { SettingsService } from '../../../services/SettingsService';
import { type Session, signinDone } from '../../signin/signinDone';
import { type Item, type Kind, queueOf, REMOVED, type Screen } from './model';

export { SqlDatabase } from 'platform/sql/database';
export { sqlError } from 'platform/sql/errors';
export { setEnvironment } from '../../../core/environment';

const ENDPOINT = 'https://server.test/REST';
/**
 * A long remark, which spreads a queue over several pages of the file, so that damage takes some events and leaves
 * others.
 */
const REMARK = 'Hydraulic pump replaced. '.repeat(100);
const { SAVE, UPDATE } = WebApiModes;

const bodyOf = ({ entityMap }: EntityUploadRecord) => ({ ...entityMap.Record, Remark: REMARK });
const asList = (record: EntityUploadRecord) => [
  { TableID: TableIDs.ServiceAssignment, Value: { ...bodyOf(record), ServiceOrderHeadID: record.entityId } },
];
const to =
  (path: string, mode: WebApiModes, body: (record: EntityUploadRecord) => unknown): Send =>
  (record, write) =>
    queueWrite(path.split('/'), body(record), { ...write, mode });
const saveOrUpdate =
  (isRetry: boolean): Send =>
  (record, write) =>
    EntityService.updateToQM(record.entityName, bodyOf(record), {
      ...write,
      mode: record.status === 'CACHED_NEW' ? SAVE : UPDATE,
      isRetry,
    });
const sendRemoval: Send = ({ entityName, entityId }, write) =>
  EntityService.remove(entityName, entityId, write);

const SENDS: Record<Exclude<Kind, 'job'>, (isRetry: boolean) => [Send, ...Send[]]> = {
  order: () => [to('ServiceAssignment/SaveMultiple/WorkOrder', SAVE, asList)],
  line: (isRetry) => [saveOrUpdate(isRetry)],
  note: (isRetry) => [saveOrUpdate(isRetry)],
  status: () => [to('ServiceAssignment/UpdateMultiple/Status', UPDATE, asList)],
  report: () => [to('report/Update/Work', UPDATE, bodyOf), to('report/Update/Faults', UPDATE, bodyOf)],
};
const send = (change: EntityUpload, isRetry = false): Promise<void> =>
  queueAndMark(change, ...SENDS[change.entityName as keyof typeof SENDS](isRetry));

const placeOf = (item: Item): EntityUpload => ({
  entityId: item.id,
  entityName: item.kind,
  queueId: queueOf(item),
  parentQueueId: item.kind === 'line' ? item.job?.id : '',
  childFilterParams: { P0: (item.job ?? item).id },
});
const changeOf = (item: Item, Qty: number): EntityUpload => ({
  ...placeOf(item),
  status: item.isNew && !item.saved ? 'CACHED_NEW' : 'CACHED',
  entityMap: { Record: { PrimaryKey: item.id, Qty } },
});

export const app = {
  async start(onSignInRequired: () => void): Promise<void> {
    zelk.logger.setConsoleLevel('error');
    CommonDispatcher.register(({ type }) => {
      if (type === 'SIGN_OUT_REQUIRED') onSignInRequired();
    });
    await ApplicationAPI.init({ applicationId: 'VOKL', formFactor: '2' });
    await zelk.settings.set('transactionPollCount', '4'); // so that a minute is enough for a time-out
  },
  knowsItsUser: (): boolean => zelk.auth.currentOwner() !== '',
  /** Goes on with the sign-in that was kept. */
  resume: (): Promise<void> => signinDone({} as Session),
  async signIn(user: string, token: string, isAtGateway: boolean): Promise<void> {
    await SettingsService.setEndpointUrl(ENDPOINT);
    await SettingsService.setIsORREXAPI(isAtGateway);
    if (isAtGateway) {
      await SettingsService.setOrrexApiAuthorizationServer('https://gateway.test');
      await SettingsService.setOrrexApiConnectToken('/token');
      await SettingsService.setOrrexApiClientId('client');
      await zelk.auth.oauth2.setTokens('Bearer', token, environment.now() + 3_600_000, user, '');
    }
    await UserLocalStorage.authToken.set(`${isAtGateway ? 'Bearer' : 'Basic'} ${token}`);
    await zelk.auth.setOwner(user, ENDPOINT);
    await app.resume();
  },
  signOut: (): Promise<void> => SettingsService.setUserToSignOut(),

  save: (item: Item, value: number) => LocalCache.upsertEntityAndMergeEntityMap(changeOf(item, value)),
  saveAndSend: (item: Item, value: number, isRetry: boolean) => send(changeOf(item, value), isRetry),
  remove: (item: Item) => removeRecord(placeOf(item), sendRemoval),
  discard: (item: Item) => discardChange(item.id),
  giveUp: (item: Item) => EntityService.removeRequestInQueue(queueOf(item)),
  resend: (item: Item) => QmListenerService.retryQueue(queueOf(item)),
  resendAll: QmListenerService.syncAllWithSyncStatusError,

  /** Sends what waits of a job. No order here has a report that is still due. */
  async syncPoint(job: Item): Promise<void> {
    for (const { dataForCache: record } of await LocalCache.getCachedTransactionsPerAssignment(job.id)) {
      if (record.status.includes('REPORT') && record.revision === record.queuedRevision) continue;
      await (record.isRemoved ? removeRecord(record, sendRemoval) : send(record));
    }
  },

  async screen(): Promise<Screen> {
    const records = await selectUploads('true', []);
    return new Map(
      records.map(({ entityId, status, isRemoved, entityMap }) => [
        entityId,
        { status, value: isRemoved ? REMOVED : (entityMap.Record?.Qty as number | undefined) },
      ]),
    );
  },
  queuesWithEvents: QmListenerService.getQueueIdForAllNonEmptyQueues,
};
export type App = typeof app;
