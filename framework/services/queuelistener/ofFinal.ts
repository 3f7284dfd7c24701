// What the technician enters in a record that is final at the office changes nothing any more.

import { asksForApproval, isTimeLineType } from '../../common/constants';
import { getString } from '../../common/facts/texts';
import { isRemoval } from '../../core/queue/sameRecord';
import { type Fields, isCorrection, type Rule, withChange } from './departure';
import { isApproved, isDeleted, isKept } from './finalStatuses';

/** What a request says that only hands the record in. */
const HANDS_IN: readonly string[] = [
  ...['PrimaryKey', 'ServiceAssignmentID', 'UpdateDATE', 'TransactionDATE', 'TimeReportMode'],
  ...['Status', 'LineStatus', 'MiscCostStatus', 'ForApproval', 'SubmitForApproval'],
];

/** Whether the office has all that was entered: it was only handed in, or has arrived, and its answer was lost. */
export const saysNothingNew = (row: Fields, present: Fields): boolean =>
  Object.entries(row).every(
    ([column, value]) => HANDS_IN.includes(column) || String(value ?? '') === String(present[column] ?? ''),
  );

/** Ends a request about a record that is final. The office keeps one that was to be deleted. */
export const finalAtOffice: Rule = ({ event, request, rows }) => {
  const { change = {}, present, table = '' } = rows[0] ?? {};
  // Labour and travel are closed by whoever reports them.
  if (!present || isTimeLineType(Number(present.LineType))) return {};
  const isDeletion = isRemoval(event) || isDeleted(table, change);
  if (!(isDeletion ? isKept : isApproved)(table, present)) return {};
  if (isDeletion) return { ends: 'NOT_DELETED' };
  if (saysNothingNew(change, present))
    // A correction leaves all the same: it settles the refused request.
    return isCorrection(request) ? withChange(rows, { PrimaryKey: change.PrimaryKey }) : { ends: 'NEEDLESS' };
  const refusal = getString(
    'MessageBox_RecordFinal',
    'The office has approved this meanwhile. It stays as it is.',
  );
  return { ends: { refusal } };
};

/**
 * Has hours hand nothing in, once the technician has taken that back. The save that said so may leave too late: the office would
 * have them by then.
 */
export const handedInNoMore: Rule = ({ own, rows }) => {
  const report = own?.entityMap.ServiceAssignmentReportedTime;
  if (Number(rows[0]?.change.ForApproval) !== 1 || !report || asksForApproval(report)) return {};
  return { rows: rows.map((row) => ({ ...row, change: { ...row.change, ForApproval: 0 } })) };
};
