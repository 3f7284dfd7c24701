import { type ApprovedWork, examineApproved, isApproved, isKnownAsCompleted } from '../../api/approvedWork';
import { queryOfJob } from '../../api/transactions/serverRows';
import { visitOf } from '../../api/visit';
import { RowLinks } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { ColumnName } from '../../common/records/tables';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { inGroups } from '../../services/executor/inGroups';

type Standing = ApprovedWork['standing'];

async function standingOf(
  layout: FilterLayoutResponse,
  row: FilterRow,
  asksServer: boolean,
): Promise<Standing> {
  const cell = (column: ColumnName): unknown => getValueFromFilterRow(layout, row, column);
  const key = row.PrimaryKey;
  const visit = visitOf(layout, row);
  const status = cell('ServiceAssignmentElement.Status');
  if (isKnownAsCompleted(visit, status)) return 'COMPLETED';
  if (!isApproved(status)) return 'OPEN';
  if (!asksServer) return 'UNKNOWN';
  const job = queryOfJob({
    orderNumber: cell('ServiceOrderHead.OrderNumber'),
    operationNumber: cell('ServiceAssignment.ServiceAssignmentNumber'),
    internalOrderNumber: cell('ServiceOrderHead.InternalOrderNumber'),
  });
  try {
    return (await examineApproved(visit, job)).standing;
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
  await inGroups(rows, async (row) =>
    standings.set(visitOf(layout, row).id, await standingOf(layout, row, asksServer)),
  );
  // A row that only a change of this device brings is open work, unless that was completed before.
  const ofChange = (key: string): Standing =>
    ServiceAssignmentLocalStorage.completedAssignmentIds.has(key) ? 'COMPLETED' : 'OPEN';
  return (row) => !hidden || (standings.get(visitOf(layout, row).id) ?? ofChange(row.PrimaryKey)) !== hidden;
}
