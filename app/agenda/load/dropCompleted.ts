import { announce } from 'tavrin-common/actions/announce';
import { examineApproved, isApproved, isKnownAsCompleted } from 'tavrin-common/api/approvedWork';
import { waitsForPendingReports } from 'tavrin-common/api/pendingReports';
import { queryOfJob } from 'tavrin-common/api/transactions/serverRows';
import { visitOf } from 'tavrin-common/api/visit';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { asOldAs } from 'tavrin-common/core/read/answerOrigin';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import type { AgendaRow, OpenWork } from '../../base/state/AgendaList';
import { type AgendaLoad, type LoadStep, textIn } from './AgendaLoad';

/** A job has one card: of its visits one that is still to be done counts, not a past one. */
function withoutPastVisits(load: AgendaLoad): AgendaLoad {
  const isPast = (row: AgendaRow): boolean => isApproved(textIn(load, row, 'status'));
  const jobOf = (row: AgendaRow): string => row.PrimaryKey.toUpperCase();
  const past = new Set(load.rows.filter(isPast).map(jobOf));
  const open = new Set(load.rows.filter((row) => !isPast(row)).map(jobOf));
  const rows = load.rows.flatMap((row) => {
    if (!past.has(jobOf(row)) || !open.has(jobOf(row))) return [row];
    return isPast(row) ? [] : [asOldAs(row, { ...row, hasPastVisit: true })];
  });
  return { ...load, rows };
}

/** Drops work that the customer has approved and of which nothing is left to send or to mend. */
export const dropCompleted: LoadStep = async (given) => {
  const load = withoutPastVisits(given);
  if (!IsFeatureEnabled('DisplayCompletedOperations')) return load;
  const statusOf = (row: AgendaRow): unknown => textIn(load, row, 'status');
  const completed = new Set(
    load.rows.filter((row) => isKnownAsCompleted(visitOf(load.layout, row), statusOf(row))),
  );
  const unknown =
    load.kind === 'device' ? [] : load.rows.filter((row) => isApproved(statusOf(row)) && !completed.has(row));
  const openWork: OpenWork[] = [];
  await inGroups(unknown, async (row) => {
    const id = row.PrimaryKey;
    const job = queryOfJob({
      orderNumber: textIn(load, row, 'orderNumber'),
      operationNumber: textIn(load, row, 'operationNumber'),
      internalOrderNumber: textIn(load, row, 'internalOrderNumber'),
    });
    const examined = await announce(
      `ListActionCreators - verifyServiceAssignmentCompleteWorkOrder - Failed to verify completed work order (${id})`,
      () => examineApproved(visitOf(load.layout, row), job),
    );
    if (!examined.ok) return;
    const { standing, hasOpenRequests, hasNoPending } = examined.result;
    if (standing === 'COMPLETED') completed.add(row);
    if (waitsForPendingReports())
      openWork.push({
        ServiceAssignmentID: id,
        HasIncompletedTransaction: hasOpenRequests,
        HasNoPending: hasNoPending,
      });
  });
  return { ...load, openWork, rows: load.rows.filter((row) => !completed.has(row)) };
};
