// What was entered for new work. Once that is made anew or taken back, it has to go along.
import { LocalCache } from '../../common/cache/LocalCache';
import { blankRecord } from '../../common/cache/mergeUpload';
import { toCachedTransaction } from '../../common/cache/uploadRows';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { fileToSend, isRequest } from '../../services/executor/queueRequest';
import { TransactionService } from '../../services/TransactionService';
import { COST_RECORD, readCostRecords } from '../costs/readCosts';
import { isDeleted, isOwn, pendingAmong, REPORT, readReports } from '../time/readReports';
import { requestWord } from '../transactions/requestWord';
import { mapTransactionType } from '../transactions/transactionKinds';

/** Whether the server cannot have the entry, which then goes along as it is. Of the requests, uploads of files do. */
const isUnsentEntry = (record: EntityUploadRecord): boolean =>
  isRequest(record) ? Boolean(fileToSend(record)) : record.serverHasIt === 'NO';

const recordOf = (entityName: string, record: { readonly PrimaryKey?: unknown }): EntityUploadRecord => ({
  ...blankRecord(String(record.PrimaryKey).toUpperCase()),
  ...{ entityName, entityMap: { [entityName]: { ...record } } },
});

export const reportIn = ({ entityMap }: EntityUploadRecord) =>
  entityMap[REPORT] as unknown as Report | undefined;

/** Whether the entry is a time report that the technician can still remove: his own, and not approved. */
export function isOpenReport(entry: EntityUploadRecord): boolean {
  const report = reportIn(entry);
  return report !== undefined && isOwn(report) && pendingAmong([report], false).length > 0;
}

/** Names an entry by its request, as the transaction manager does, and by its item or inspection task. */
export function nameOf(entry: EntityUploadRecord): string {
  const request = requestWord(mapTransactionType(toCachedTransaction(entry)).request);
  const { [entry.entityName]: record, ServiceCheckListTask: task } = entry.entityMap;
  const item = record?.ProductNo ?? task?.Description;
  return item ? `${request} ${item}` : request;
}

/** Reads what was entered for the work, by whether the office may have it. Its status changes tell of that work alone. */
export async function entriesOf(assignmentId: string) {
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
  const known = [
    ...lines.serverServiceLines.map((line) => recordOf('ServiceLine', line)),
    ...costs.records.map((cost) => recordOf(COST_RECORD, cost)),
    ...entries,
    ...reports.records.flatMap((report) => (isDeleted(report) ? [] : recordOf(REPORT, report))),
  ];
  const sent = new Map(known.map((entry) => [entry.entityId, entry]));
  for (const { entityId } of unsent) sent.delete(entityId);
  return { unsent, sent: [...sent.values()] };
}
