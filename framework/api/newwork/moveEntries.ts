// What was entered for refused work that is made anew, and so gets other keys.

import { LocalCache } from '../../common/cache/LocalCache';
import { blankRecord } from '../../common/cache/mergeUpload';
import { isOnItsWay, isWaiting } from '../../common/cache/recordLife';
import { refileRecord } from '../../common/cache/refileRecord';
import { discardChange } from '../../common/cache/removeRecord';
import { toCachedTransaction } from '../../common/cache/uploadRows';
import {
  isRunningReport,
  ServiceAssignmentReportedTimeStatus as Status,
  TransactionType,
} from '../../common/constants';
import { isHeldBack } from '../../common/entities/standing';
import { getString } from '../../common/facts/texts';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityMap, EntityUploadRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { fileToSend, isRequest } from '../../services/executor/queueRequest';
import { TransactionService } from '../../services/TransactionService';
import { COST_RECORD, readCostRecords } from '../costs/readCosts';
import { changeOfReport } from '../time/keepReport';
import { isDeleted, isOwn, pendingAmong, REPORT, readReports } from '../time/readReports';
import { removalOf } from '../time/removeReport';
import { refusalsOfJob } from '../transactions/failedTransactions';
import { requestWord } from '../transactions/requestWord';
import { mapTransactionType } from '../transactions/transactionKinds';
import { isToBeSent, sendChange } from '../upload/senders';

type Rename = <T>(value: T) => T;

const keyOf = ({ PrimaryKey }: { readonly PrimaryKey?: unknown }): string => String(PrimaryKey).toUpperCase();

/** Whether the server cannot have the entry, which then goes along as it is. Of the requests, uploads of files do. */
const isUnsentEntry = (record: EntityUploadRecord): boolean =>
  isRequest(record) ? Boolean(fileToSend(record)) : record.serverHasIt === 'NO';

const isSignature = ({ entityName }: EntityUploadRecord): boolean =>
  entityName === 'CustomerSignature' || entityName === 'TechnicianSignature';

/** Whether the server's report can be entered again and removed: one that is approved, or still runs, cannot. */
const isRepeatable = (report: Report): boolean =>
  isOwn(report) && !isRunningReport(report) && pendingAmong([report], false).length > 0;

/** Names an entry by its request, as the transaction manager does, and by its item or inspection task. */
function nameOf(entry: EntityUploadRecord): string {
  const request = requestWord(mapTransactionType(toCachedTransaction(entry)).request);
  const { [entry.entityName]: record, ServiceCheckListTask: task } = entry.entityMap;
  const item = record?.ProductNo ?? task?.Description;
  return item ? `${request} ${item}` : request;
}
const nameOfRecord = (entityName: string, record: { readonly PrimaryKey?: unknown }): string =>
  nameOf({ ...blankRecord(keyOf(record)), entityName, entityMap: { [entityName]: { ...record } } });

/** Reads what was entered for the work, by what becomes of it. Its status changes tell of the refused work alone. */
async function entriesOf(assignmentId: string) {
  const [kept, reports, costs, lines] = await Promise.all([
    LocalCache.getEntriesOf(assignmentId),
    readReports(assignmentId),
    readCostRecords(assignmentId),
    TransactionService.fetchPendingLinesInFull(assignmentId, () => true),
  ]);
  const entries = kept.filter(
    ({ entityId, childFilterParams, isRemoved }) =>
      StringUtils.isGUID(entityId) &&
      !isRemoved &&
      !StringUtils.equalsIgnoreCase(entityId, assignmentId) &&
      !Array.isArray(childFilterParams.P1),
  );
  const unsent = entries.filter(isUnsentEntry);
  const sentReports = reports.records.filter((report) => !isDeleted(report));
  const sent = new Map([
    ...lines.serverServiceLines.map((line) => [keyOf(line), nameOfRecord('ServiceLine', line)] as const),
    ...costs.records.map((cost) => [keyOf(cost), nameOfRecord(COST_RECORD, cost)] as const),
    ...entries.map((entry) => [entry.entityId, nameOf(entry)] as const),
    ...sentReports.map((report) => [keyOf(report), nameOfRecord(REPORT, report)] as const),
  ]);
  for (const { entityId } of unsent) sent.delete(entityId);
  const repeated = sentReports.filter((report) => sent.has(keyOf(report)) && isRepeatable(report));
  for (const report of repeated) sent.delete(keyOf(report));
  return { unsent, repeated, staying: [...sent.values()] };
}

export const stayingText = (names: readonly string[]): string =>
  `${getString('MessageBox_StaysAtRefusedOrder', 'This stays at the refused order. Enter it again in the new one:')} ${names.join(', ')}`;

/** Whether the technician has changed the status of the work, which had one from the start. */
async function hasChangedStatus({ ServiceAssignment: job, ServiceAssignmentElement: element }: EntityMap) {
  const ids = [job, element].map((record) => String(record?.PrimaryKey ?? '')) as [string, string];
  const times = await LocalCache.getServiceAssignmentTime(...ids, UserLocalStorage.getCrmUserId() ?? null);
  return times.length > 1;
}

/**
 * Says what stays at the refused work, since the app cannot take it back there; undefined when that is nothing. The times
 * of its statuses lie before the new work was made.
 */
export async function whatStays(refused: EntityMap): Promise<string | undefined> {
  const { staying } = await entriesOf(String(refused.ServiceAssignment?.PrimaryKey ?? ''));
  if (await hasChangedStatus(refused)) staying.push(requestWord(TransactionType.ChangeStatus.Name));
  return staying.length ? stayingText(staying) : undefined;
}

const KEYED = ['ServiceAssignment', 'ServiceAssignmentElement', 'ServiceOrderHead'] as const;

/** Gives what puts the keys of the new work in the place of the refused one's, wherever a value names them. */
function renaming(refused: EntityMap, made: EntityMap): Rename {
  const keys = KEYED.flatMap((table) => {
    const [from, to] = [refused[table]?.PrimaryKey, made[table]?.PrimaryKey];
    return from && to ? [[new RegExp(String(from), 'gi'), String(to)] as const] : [];
  });
  return (value) =>
    JSON.parse(keys.reduce((text, [from, to]) => text.replace(from, to), JSON.stringify(value)));
}

async function sendStored(entityId: string): Promise<void> {
  const stored = await LocalCache.getEntityUpload(entityId);
  if (stored && isToBeSent(stored)) await sendChange(stored);
}

/** Gives up the refused requests of these reports, which nobody could correct once the reports are removed. */
async function giveUpRefused(
  reports: readonly Report[],
  serviceAssignmentID: string,
  { ServiceOrderHead: order }: EntityMap,
): Promise<void> {
  const internalOrderNumber = String(order?.InternalOrderNumber ?? '');
  const keys = new Set(reports.map(keyOf));
  for (const { id, key = '' } of await refusalsOfJob({ serviceAssignmentID, internalOrderNumber }))
    if (id && keys.has(key.toUpperCase()))
      await CancelTransactionService.cancelTransaction(id, key, serviceAssignmentID);
}

/** Enters a report for the new work and removes the old one in one step, so that its hours count once. A draft stays one. */
async function repeatReport(report: Report, rename: Rename): Promise<void> {
  const PrimaryKey = UuidGenerator.generateUUID();
  const again = {
    ...rename(report),
    PrimaryKey,
    TimeSuffix: null,
    Status: Math.min(Number(report.Status), Status.Preliminary),
  };
  const entry = changeOfReport(again, { isNew: true });
  const removal = removalOf(changeOfReport(report));
  const isBeingQueued = !isHeldBack(REPORT, entry.entityMap ?? {});
  await LocalCache.upsertEntities([{ ...entry, isBeingQueued }, removal]);
  for (const entityId of [PrimaryKey, removal.entityId]) await sendStored(entityId);
}

/** Keeps the repair notes for the new work, whose creation has no place for them. The form has taken the report along. */
async function moveNotes(refused: EntityMap, made: EntityMap): Promise<void> {
  const [from, to] = [refused, made].map((map) => String(map.ServiceAssignment?.PrimaryKey)) as [
    string,
    string,
  ];
  const stored = await LocalCache.getEntityUpload(from);
  const { TextData } = { ...refused.ServiceRepairNotebook, ...stored?.entityMap.ServiceRepairNotebook };
  if (TextData && !made.ServiceRepairNotebook?.TextData)
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId: to,
      entityName: 'ServiceAssignment',
      entityMap: { ServiceRepairNotebook: { TextData, ServiceAssignmentID: to } },
      linkEntityName: 'ServiceErrorReport',
    });
  if (stored && isWaiting(stored)) await discardChange(from, from);
}

/**
 * Takes what was entered for the refused work along to the one that replaces it. What waits goes on waiting there, and
 * what was queued or sent is queued anew. Gives the names of those that had to be left: they have left the device since the
 * technician was asked. Done twice, after a kill, it moves only the rest.
 */
export async function moveEntries(refused: EntityMap, made: EntityMap): Promise<readonly string[]> {
  const rename = renaming(refused, made);
  const assignmentId = String(refused.ServiceAssignment?.PrimaryKey);
  const { unsent, repeated } = await entriesOf(assignmentId);
  const left: string[] = [];
  for (const entry of unsent) {
    const report = entry.entityMap[REPORT];
    if (await refileRecord(entry.entityId, rename)) {
      if (isOnItsWay(entry)) await sendStored(entry.entityId);
    } else if (report) repeated.push(report as unknown as Report);
    // The document of a signature finds its picture wherever that is filed.
    else if (!isSignature(entry)) left.push(nameOf(entry));
  }
  await giveUpRefused(repeated, assignmentId, refused);
  for (const report of repeated) await repeatReport(report, rename);
  await moveNotes(refused, made);
  return left;
}
