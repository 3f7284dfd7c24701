/*
 * Takes finished work out of a load in two passes. The first uses what `isKnownAsCompleted` tells
 * of each row; the second examines the approved rows that are left over. Both add to one set, by
 * which the rows are filtered at the end, while the answers of the second can also fill
 * `openWork`.
 */
import { announce } from 'tavrin-common/actions/announce';
import { examineApproved, isApproved, isKnownAsCompleted } from 'tavrin-common/api/approvedWork';
import { waitsForPendingReports } from 'tavrin-common/api/pendingReports';
import { queryOfJob } from 'tavrin-common/api/transactions/serverRows';
import { visitOf } from 'tavrin-common/api/visit';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import type { AgendaRow, OpenWork } from '../../base/state/AgendaList';
import { type LoadStep, textIn } from './AgendaLoad';

/** Drops work that the customer has approved and of which nothing is left to send or to mend. */
export const dropCompleted: LoadStep = async (load) => {
  if (!IsFeatureEnabled('DisplayCompletedOperations')) return load;
  const statusOf = (row: AgendaRow): unknown => textIn(load, row, 'status');
  // Holds the row objects themselves, so the later checks must use the same objects of
  // `load.rows`, not copies.
  const completed = new Set(
    load.rows.filter((row) => isKnownAsCompleted(visitOf(load.layout, row), statusOf(row))),
  );
  // A load of kind 'device' examines nothing and drops only what is already known as completed.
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
    // Where the examination fails, the row stays listed and gets no entry in `openWork`.
    if (!examined.ok) return;
    const { standing, hasOpenRequests, reportsAt } = examined.result;
    if (standing === 'COMPLETED') completed.add(row);
    // This doesn't depend on the standing: a row that is dropped as 'COMPLETED' gets its entry
    // too. With `reportsAt` 'NOBODY' only `HasNoPending` is true, with 'TECHNICIAN' only
    // `IsToBeHandedIn`, with another value neither.
    if (waitsForPendingReports())
      openWork.push({
        ServiceAssignmentID: id,
        HasIncompletedTransaction: hasOpenRequests,
        HasNoPending: reportsAt === 'NOBODY',
        IsToBeHandedIn: reportsAt === 'TECHNICIAN',
      });
  });
  return { ...load, openWork, rows: load.rows.filter((row) => !completed.has(row)) };
};
