import {
  ServiceLineMiscCostStatuses as CostStatus,
  isTimeLineType,
  ServiceLineStatus as LineStatus,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from '../../common/constants';
import { idsInAddress, isRemoval, keyOf, rowsIn } from '../../core/queue/sameRecord';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { EntityService } from '../EntityService';

/** What the office approves or closes: the column that says so, with its value then and that of a deleted record. */
const STATUSES: Readonly<Record<string, readonly [column: string, closed: number, deleted: number]>> = {
  ServiceAssignmentReportedTime: ['Status', TimeStatus.Completed, TimeStatus.Deleted],
  ServiceMiscCostLine: ['MiscCostStatus', CostStatus.Invoiced, CostStatus.Deleted],
  ServiceLine: ['LineStatus', LineStatus.Closed, LineStatus.Deleted],
};

/** Whether an event would delete what the office has approved or closed since it was queued. */
export async function deletesClosed(event: StoredEvent): Promise<boolean> {
  const [, table = ''] = event.url.split('/');
  const [column = '', closed, deleted] = STATUSES[table] ?? [];
  const [row] = rowsIn(event);
  if (!column || !(isRemoval(event) || Number(Object(row)[column]) === deleted)) return false;
  const id = idsInAddress(event)[0]?.[1] ?? keyOf(row) ?? '';
  const present = await EntityService.get(table, id, false, 'WAIT_FOR_NETWORK');
  // The technician himself reports labour and travel as closed.
  return Number(present?.[column]) === closed && !isTimeLineType(Number(present?.LineType));
}
