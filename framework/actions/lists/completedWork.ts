import { hasNoPendingMiscCostAndTimeReport, waitsForPendingReports } from '../../api/pendingReports';
import { type JobQuery, queryOfJob, readOpenRequests } from '../../api/transactions/serverRows';
import { hasUnsentChanges } from '../../api/unsentWork';
import { LocalCache } from '../../common/cache/LocalCache';
import { RowLinks, StatusType } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { inGroups } from '../../services/executor/inGroups';

const { completedAssignmentIds } = ServiceAssignmentLocalStorage;

type Standing = 'OPEN' | 'COMPLETED' | 'UNKNOWN';

async function askStanding(assignmentId: string, job: JobQuery | undefined): Promise<Standing> {
  if (!job || (await hasUnsentChanges(assignmentId))) return 'OPEN';
  const { isAnyOpen, isKept } = await readOpenRequests(job);
  if (isAnyOpen) return 'OPEN';
  if (isKept) return 'UNKNOWN';
  if (waitsForPendingReports() && !(await hasNoPendingMiscCostAndTimeReport(assignmentId))) return 'OPEN';
  // The technician may have saved something while the server was being asked.
  return (await hasUnsentChanges(assignmentId)) ? 'OPEN' : 'COMPLETED';
}

/** Says how far the work is. Approved work of which nothing is pending is noted as completed for good. */
async function examine(layout: FilterLayoutResponse, row: FilterRow, asksServer: boolean): Promise<Standing> {
  const cell = (column: string): unknown => getValueFromFilterRow(layout, row, column);
  const key = row.PrimaryKey;
  if (completedAssignmentIds.has(key)) return 'COMPLETED';
  if (ParseUtils.parseInt(cell('ServiceAssignmentElement.Status')) !== StatusType.WorkApprovedByCustomer)
    return 'OPEN';
  if (!asksServer) return 'UNKNOWN';
  const job = queryOfJob({
    orderNumber: cell('ServiceOrderHead.OrderNumber'),
    operationNumber: cell('ServiceAssignment.ServiceAssignmentNumber'),
    internalOrderNumber: cell('ServiceOrderHead.InternalOrderNumber'),
  });
  try {
    const standing = await askStanding(key, job);
    if (standing !== 'COMPLETED') return standing;
    await LocalCache.removeEntityUpload(key);
    completedAssignmentIds.add(key);
    return standing;
  } catch (error) {
    LoggerUtils.logZelkError(`[completedWork] Failed to verify completed work order (${key}):`, error);
    return 'UNKNOWN';
  }
}

/**
 * Finds out how far the work in the server's rows is, and gives the test of which rows this list shows: a list of open
 * work loses what is completed for good, a history what is known to be open.
 */
export async function separateCompletedWork(
  layout: FilterLayoutResponse,
  rows: readonly FilterRow[],
  asksServer: boolean,
): Promise<(row: FilterRow) => boolean> {
  const hidden = { [RowLinks.serviceAssignment]: 'COMPLETED', [RowLinks.serviceAssignmentHistory]: 'OPEN' }[
    layout.RowLink ?? ''
  ];
  const standings = new Map<string, Standing>();
  await inGroups(rows, async (row) => standings.set(row.PrimaryKey, await examine(layout, row, asksServer)));
  // A row that only a change of this device brings is open work, unless that was completed before.
  const standingOf = (key: string): Standing =>
    standings.get(key) ?? (completedAssignmentIds.has(key) ? 'COMPLETED' : 'OPEN');
  return ({ PrimaryKey }) => !hidden || standingOf(PrimaryKey) !== hidden;
}
