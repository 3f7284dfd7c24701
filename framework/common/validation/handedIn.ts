import {
  ServiceLineMiscCostStatuses as CostStatus,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from '../constants';
import { getString } from '../facts/texts';
import type { ColumnName } from '../records/tables';
import { ParseUtils } from '../utils/ParseUtils';

const COST: readonly number[] = [CostStatus.SubmittedForApproval, CostStatus.Submitted, CostStatus.Invoiced];
const HANDED_IN: readonly (readonly [ColumnName, readonly number[]])[] = [
  ['ServiceAssignmentReportedTime.Status', [TimeStatus.ForApproval, TimeStatus.Completed]],
  ['ServiceLine.MiscCostStatus', [CostStatus.Reversed, ...COST]],
  ['ServiceMiscCostLine.MiscCostStatus', COST],
];

/** Whether the time or the cost with these values was handed in. From then on it is the office's. */
export const isHandedIn = (read: (column: ColumnName) => unknown): boolean =>
  HANDED_IN.some(([column, statuses]) => statuses.includes(ParseUtils.parseInt(read(column))));

/** The statuses in which a cost takes entries. One that the office has reversed does so only as a record of its own. */
const OPEN_COST = {
  ServiceLine: [CostStatus.Preliminary],
  ServiceMiscCostLine: [CostStatus.Draft, CostStatus.Preliminary, CostStatus.Reversed],
} as const;
export const COST_TABLES = ['ServiceLine', 'ServiceMiscCostLine'] as const;
export const isOpenCost = (table: keyof typeof OPEN_COST, status: unknown): boolean =>
  OPEN_COST[table].some((open) => open === ParseUtils.parseWithDefault(status, undefined));

/** Says why what was handed in takes no entries, and who can correct it. */
export const handedInText = (): string =>
  getString('Label_HandedIn', 'Handed in. If something is wrong, ask the office to correct it.');
