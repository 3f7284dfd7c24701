// The app as the journey uses it: its real start and sync point, and the entrances of a pending record called
// as screens call them. This file is bundled, and loaded anew for each start.
import { ApplicationAPI } from '../../../api/ApplicationAPI';
import { sendLine } from '../../../api/lines/sendLine';
import { type Creation, carrying, queueCreation } from '../../../api/newwork/creation';
import { ServiceErrorReportAPI } from '../../../api/ServiceErrorReportAPI';
import { uploadPendingChanges } from '../../../api/uploadPendingChanges';
import { LocalCache } from '../../../common/cache/LocalCache';
import { queueAndMark, type Send } from '../../../common/cache/queueAndMark';
import { discardChange, removeRecord } from '../../../common/cache/removeRecord';
import { selectUploads } from '../../../common/cache/uploadRows';
import { TableIDs, WebApiModes } from '../../../common/constants';
import { CommonDispatcher } from '../../../common/dispatch/CommonDispatcher';
import { isGone } from '../../../common/entities/news';
import type { EntityListItem, EntityUpload, EntityUploadRecord } from '../../../common/records/uploads';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { UuidGenerator } from '../../../common/utils/UuidGenerator';
import { environment } from '../../../core/environment';
import { zelk } from '../../../core/zelk';
import { CancelTransactionService } from '../../../services/CancelTransactionService';
import { EntityService } from '../../../services/EntityService';
import { KabroService } from '../../../services/KabroService';
import { PrintDocumentService } from '../../../services/PrintDocumentService';
import { QmListenerService } from '../../../services/QmListenerService';
import { SafetyCheckService } from '../../../services/SafetyCheckService';
import { ServiceAssignmentService } from '../../../services/ServiceAssignmentService';
import { SettingsService } from '../../../services/SettingsService';
import { ViewTransactionService } from '../../../services/ViewTransactionService';
import { type Session, signinDone } from '../../signin/signinDone';
import { type Item, type Kind, queueOf, REMOVED, type Screen } from './model';

export { SqlDatabase } from 'platform/sql/database';
export { sqlError } from 'platform/sql/errors';
export { setEnvironment } from '../../../core/environment';

/**
 * The .test domain is reserved for testing, so a request that slips past the test's own server can
 * reach no real host.
 */
const ENDPOINT = 'https://server.test/REST';
const DOCUMENT_SERVER = 'https://documents.test';
/**
 * A long remark, which spreads a queue over several pages of the file, so that damage takes some events and leaves
 * others.
 */
const REMARK = 'Hydraulic pump replaced. '.repeat(100);
const { SAVE, UPDATE } = WebApiModes;
const newId = UuidGenerator.generateUUID;

/** The table under which each kind is kept, by which a sync point chooses its request. */
const TABLES: Partial<Record<Kind, string>> = {
  line: 'ServiceLine',
  note: 'ServiceAssignmentReportedTime',
  picture: 'CustomerSignature',
};
/**
 * Orders, operations, statuses and reports have no entry in TABLES, so they all fall back to the
 * assignment's table.
 */
const tableOf = ({ kind }: Item): string => TABLES[kind] ?? 'ServiceAssignment';

/**
 * Qty carries the value of the save. It is the one field that `screen` reads back, so every row
 * made here must have it.
 */
const rowOf = (PrimaryKey: string, Qty: number) => ({ PrimaryKey, Qty, Remark: REMARK });
/** A picture. Another one of the same signature has a name of its own. */
const pictureOf = (id: string, Qty: number) => {
  const attributes = { VOKL_DocType: 'Customer Signature', VOKL_Status: '20', VOKL_Fieldtxt: id };
  const attr = Object.entries(attributes).map(([name, value]) => ({ name, value }));
  return { ...rowOf(id, Qty), item: { attrs: { attr }, resrs: { res: [{ filename: `${id} ${Qty}` }] } } };
};
/**
 * Each entry names `order` as its head. A status passes itself as both the order and the only
 * item, so its entry bears its own id twice.
 */
const listOf = (order: Item, items: readonly Item[], Qty: number): EntityListItem[] =>
  items.map(({ id }) => ({
    TableID: TableIDs.ServiceAssignment,
    Value: { ...rowOf(id, Qty), ServiceOrderHeadID: order.id },
  }));
/**
 * However many records the order has, there is one request, and it waits in the order's queue.
 * `queueOf` gives that same queue for an operation, because an operation's job is the order.
 */
const creationOf = (order: Item, items: readonly Item[], Qty: number): Creation => ({
  entityName: 'ServiceAssignment',
  list: listOf(order, items, Qty),
  requests: [{ queueId: order.id, path: ['WorkOrder'] }],
  firstStatuses: [],
});

/**
 * Says where a record belongs, without its values, so that a removal can use it as well as a save.
 * Only a line names a parent queue: it has a queue of its own and must still wait for its job's. A
 * record without a job is filed under its own id.
 */
const placeOf = (item: Item): EntityUpload => ({
  entityId: item.id,
  entityName: tableOf(item),
  queueId: queueOf(item),
  parentQueueId: item.kind === 'line' ? item.job?.id : '',
  filterGroupId: 'LIST',
  childFilterParams: { P0: (item.job ?? item).id },
});

/**
 * Builds the cached form of one save. A new record stays CACHED_NEW until a save of it has been
 * confirmed (`saved` is 0 until then), and `modeOf` later turns that status into SAVE rather than
 * UPDATE.
 */
function changeOf(item: Item, Qty: number): EntityUpload {
  const { id, kind, job } = item;
  // The notes are a second row with a key of their own, the report's id followed by ".1". They
  // carry the same Qty as the report, so both requests of one save can be compared with one value.
  const notes = { ...rowOf(`${id}.1`, Qty), ServiceAssignmentID: job?.id, TextData: 'Done' };
  return {
    ...placeOf(item),
    status: item.isNew && !item.saved ? 'CACHED_NEW' : 'CACHED',
    entityMap: {
      ...(kind === 'picture' ? { Signature: pictureOf(id, Qty) } : { [tableOf(item)]: rowOf(id, Qty) }),
      ...(kind === 'report' && { ServiceRepairNotebook: notes }),
    },
    ...(kind === 'status' && { childFilterParams: { P0: job?.id, P1: listOf(item, [item], Qty) } }),
  };
}

/** The changes of one save of `item`, which has these records. */
const changesOf = (item: Item, items: readonly Item[], Qty: number): EntityUpload[] =>
  items.map((one) =>
    item.kind === 'order' ? carrying(changeOf(one, Qty), creationOf(item, items, Qty)) : changeOf(one, Qty),
  );

interface How {
  /**
   * Row writes, lines and creations pass this on; the report's form looks only at `isOtherForm`.
   */
  readonly isRetry: boolean;
  /** True: the save goes to another address than a sync point's, where its kind has one. */
  readonly isOtherForm: boolean;
}

const modeOf = ({ status }: EntityUploadRecord): WebApiModes => (status === 'CACHED_NEW' ? SAVE : UPDATE);
/**
 * Queues the change as a plain row write. `mode` and `isRetry` stand after the spread of `write`,
 * so they win over fields of the same name in it.
 */
const asRow = (change: EntityUpload, { isRetry }: How): Promise<void> =>
  queueAndMark(change, (record, write) =>
    EntityService.updateToQM(record.entityName, record.entityMap[record.entityName] ?? {}, {
      ...write,
      mode: modeOf(record),
      isRetry,
    }),
  );
/**
 * The counterpart of a save's sender: `removeRecord` calls it with the record and the write
 * options, and only the table's name and the id go out, no values.
 */
const sendRemoval: Send = ({ entityName, entityId }, write) =>
  EntityService.remove(entityName, entityId, write);

/** How a form sends its record at once. */
const FORMS: Partial<Record<Kind, (change: EntityUpload, how: How) => Promise<void>>> = {
  // The two ways differ in mode as well: `sendLine` is told SAVE whatever the status, while
  // `asRow` derives the mode from it.
  line: (change, how) =>
    how.isOtherForm ? asRow(change, how) : sendLine(change, { mode: SAVE, isRetry: how.isRetry }),
  note: asRow,
  status: ServiceAssignmentService.uploadAssignmentStatus,
  report: (change, { isOtherForm }) =>
    isOtherForm
      ? ServiceErrorReportAPI.submitErrorReportAndRepairNote(change, false)
      : ServiceErrorReportAPI.submitServiceErrorReportWithNotes(change),
  picture: KabroService.saveSignature,
};

export const app = {
  // The listener is registered before `init`, so that a demand to sign out which is dispatched
  // during the start is heard too.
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
  // The order matters. `resume` hands `signinDone` an empty session, so the addresses, the token
  // and the owner have to be stored before it runs. A restarted app calls `resume` alone and goes
  // on from what was stored here.
  async signIn(user: string, token: string, isAtGateway: boolean): Promise<void> {
    await SettingsService.setEndpointUrl(ENDPOINT);
    await SettingsService.setGuvUrl(DOCUMENT_SERVER);
    await SettingsService.setIsORREXAPI(isAtGateway);
    if (isAtGateway) {
      await SettingsService.setOrrexApiAuthorizationServer('https://gateway.test');
      await SettingsService.setOrrexApiConnectToken('/token');
      await SettingsService.setOrrexApiUrl(DOCUMENT_SERVER);
      await SettingsService.setOrrexApiClientId('client');
      // The token is good for 3,600,000 ms, one hour, counted from the environment's clock and not
      // from the machine's.
      await zelk.auth.oauth2.setTokens('Bearer', token, environment.now() + 3_600_000, user, '');
    }
    // With the token "abc" this stores "Bearer abc" at the gateway and "Basic abc" elsewhere.
    await UserLocalStorage.authToken.set(`${isAtGateway ? 'Bearer' : 'Basic'} ${token}`);
    await zelk.auth.setOwner(user, ENDPOINT);
    await app.resume();
  },
  signOut: (): Promise<void> => SettingsService.setUserToSignOut(),

  // Only keeps the changes in the cache, in one call for all records of the save; sending is left
  // to a later sync point. `value` becomes the Qty of each of them.
  save: (item: Item, items: readonly Item[], value: number) =>
    LocalCache.upsertEntities(changesOf(item, items, value)),
  // A form returns a promise, which is never nullish, so the right side runs only for kinds that
  // FORMS lacks, such as an order. `items` matters only there; a form sends the change of `item`
  // alone.
  saveAndSend: (item: Item, items: readonly Item[], value: number, how: How): Promise<void> =>
    FORMS[item.kind]?.(changeOf(item, value), how) ??
    queueCreation(creationOf(item, items, value), changesOf(item, items, value), how.isRetry),
  /** What changes no record of the technician's, and waits in a queue all the same. Each names the job. */
  requests: {
    print: (job) => PrintDocumentService.printDocument(job, 'WorkOrder'),
    // The new id on each call keeps two photos of one job apart.
    photo: (job) => KabroService.uploadToKabroUsingQM(newId(), { job }, { assignmentId: job }),
    'safety check': (job) => {
      const entry = { ServiceAssignmentID: job, TextLine1: '', TextData: '', ReportingDATE: 0 };
      return SafetyCheckService.addEventLog(entry, newId());
    },
    'work rescinded': (job) => ServiceAssignmentService.rescindAssignment(job),
    'taken away, seen': (job) => ServiceAssignmentService.confirmInK8DeallocationHistory(job, job),
    cancellation: (job) => CancelTransactionService.cancelTransaction(job, job, job),
    resending: (job) => ViewTransactionService.resendFailedTransaction(job, job),
  } as Readonly<Record<string, (job: string) => Promise<unknown>>>,
  remove: (item: Item) => removeRecord(placeOf(item), sendRemoval),
  discard: ({ id }: Pick<Item, 'id'>) => discardChange(id),
  // This and `resend` name a queue, not a record. For a note, status or report that is the job's
  // queue, which other records share; a line or picture has its own. `discard`, by contrast, goes
  // by the record's id.
  giveUp: (item: Item) => EntityService.removeRequestInQueue(queueOf(item)),
  resend: (item: Item) => QmListenerService.retryQueue(queueOf(item)),
  resendAll: QmListenerService.syncAllWithSyncStatusError,
  syncPoint: (job: Item) => uploadPendingChanges([job.id]),

  async screen(): Promise<Screen> {
    // Records that count as gone are left out, so an id missing from the map means that the device
    // no longer shows the record.
    const records = (await selectUploads('true', [])).filter((record) => !isGone(record));
    return new Map(
      records.map(({ entityId, status, isRemoved, entityMap, queueId: queue }) => {
        // A removal counts as 1,000,000, above any value that was entered, so it passes as later
        // than every save. Otherwise the first entity's Qty is taken: { ServiceLine: { Qty: 7 } }
        // gives 7, and an empty map gives undefined, by which `isGhost` knows a record without
        // content.
        const value = isRemoved ? REMOVED : (Object.values(entityMap)[0]?.Qty as number | undefined);
        return [entityId, { status, value, queue }];
      }),
    );
  },
  queuesWithEvents: QmListenerService.getQueueIdForAllNonEmptyQueues,
};
/**
 * Taken from the object itself, so a changed entrance shows up in its callers when types are
 * checked.
 */
export type App = typeof app;
