import { hasNoPendingMiscCostAndTimeReport, waitsForPendingReports } from '../../api/pendingReports';
import { readOpenRequests } from '../../api/transactions/serverRows';
import { hasUnsentChanges } from '../../api/unsentWork';
import { LocalCache } from '../../common/cache/LocalCache';
import { RowLinks, StatusType } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';

const { completedAssignmentIds } = ServiceAssignmentLocalStorage;

async function isNothingPending(assignmentId: string, label: string): Promise<boolean> {
  if (await hasUnsentChanges(assignmentId)) return false;
  const { isAnyOpen, isKept } = await readOpenRequests(label);
  if (isAnyOpen || isKept) return false;
  if (waitsForPendingReports() && !(await hasNoPendingMiscCostAndTimeReport(assignmentId))) return false;
  // The technician may have saved something while the server was being asked.
  return !(await hasUnsentChanges(assignmentId));
}

/** Notes an approved assignment as completed once nothing of it is pending. After a failure it stays as it is. */
async function examine(layout: FilterLayoutResponse, row: FilterRow): Promise<void> {
  const cell = (column: string): unknown => getValueFromFilterRow(layout, row, column);
  const key = row.PrimaryKey;
  const status = ParseUtils.parseInt(cell('ServiceAssignmentElement.Status'));
  if (status !== StatusType.WorkApprovedByCustomer || completedAssignmentIds.has(key)) return;
  if (!ZelkUtils.isServerUsable()) return;
  const label = `${cell('ServiceOrderHead.OrderNumber')}-${cell('ServiceAssignment.ServiceAssignmentNumber')}`;
  try {
    if (!(await isNothingPending(key, label))) return;
    await LocalCache.removeEntityUpload(key);
    completedAssignmentIds.add(key);
  } catch (error) {
    LoggerUtils.logZelkError(`[completedWork] Failed to verify completed work order (${label}):`, error);
  }
}

/**
 * Finds the assignments among the server's rows that are completed for good, and gives the test of which rows this list
 * shows: a list of open work loses them, a history has only them.
 */
export async function separateCompletedWork(
  layout: FilterLayoutResponse,
  rows: readonly FilterRow[],
): Promise<(row: FilterRow) => boolean> {
  for (const row of rows) await examine(layout, row);
  const completed = new Set(completedAssignmentIds.get().map((id) => id.toUpperCase()));
  const isCompleted = ({ PrimaryKey }: FilterRow): boolean => completed.has(PrimaryKey.toUpperCase());
  if (layout.RowLink === RowLinks.serviceAssignment) return (row) => !isCompleted(row);
  return layout.RowLink === RowLinks.serviceAssignmentHistory ? isCompleted : () => true;
}
