import { announce } from 'tavrin-common/actions/announce';
import { hasNoPendingMiscCostAndTimeReport, waitsForPendingReports } from 'tavrin-common/api/pendingReports';
import { type JobQuery, queryOfJob, readOpenRequests } from 'tavrin-common/api/transactions/serverRows';
import { hasUnsentChanges } from 'tavrin-common/api/unsentWork';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import type { AgendaRow, OpenWork } from '../../base/state/AgendaList';
import { type LoadStep, textIn } from './AgendaLoad';

const { completedAssignmentIds } = ServiceAssignmentLocalStorage;

/** Finds what is open of approved work. When nothing is, by the server's own word, it is noted as completed for good. */
async function examine(id: string, job: JobQuery | undefined): Promise<OpenWork> {
  const incomplete = { ServiceAssignmentID: id, HasIncompletedTransaction: true, HasNoPending: true };
  // The device comes first: a change that is on its way now may be missing in the server's answer.
  if (!job || (await hasUnsentChanges(id))) return incomplete;
  const { isAnyOpen, isKept } = await readOpenRequests(job);
  if (isAnyOpen) return incomplete;

  const HasNoPending = !waitsForPendingReports() || (await hasNoPendingMiscCostAndTimeReport(id));
  if (HasNoPending && !isKept) {
    if (await hasUnsentChanges(id)) return incomplete;
    completedAssignmentIds.add(id);
    await LocalCache.removeEntityUpload(id);
  }
  return { ServiceAssignmentID: id, HasIncompletedTransaction: false, HasNoPending };
}

/** Drops work that the customer has approved and of which nothing is left to send or to mend. */
export const dropCompleted: LoadStep = async (load) => {
  if (!IsFeatureEnabled('DisplayCompletedOperations')) return load;
  const isApproved = (row: AgendaRow): boolean =>
    ParseUtils.parseInt(textIn(load, row, 'status')) === StatusType.WorkApprovedByCustomer;
  const isCompleted = (row: AgendaRow): boolean =>
    isApproved(row) && completedAssignmentIds.has(row.PrimaryKey);

  const unknown =
    load.kind === 'device' ? [] : load.rows.filter((row) => isApproved(row) && !isCompleted(row));
  const openWork: OpenWork[] = [];
  await inGroups(unknown, async (row) => {
    const job = queryOfJob({
      orderNumber: textIn(load, row, 'orderNumber'),
      operationNumber: textIn(load, row, 'operationNumber'),
      internalOrderNumber: textIn(load, row, 'internalOrderNumber'),
    });
    const examined = await announce(
      `ListActionCreators - verifyServiceAssignmentCompleteWorkOrder - Failed to verify completed work order (${row.PrimaryKey})`,
      () => examine(row.PrimaryKey, job),
    );
    if (examined.ok && waitsForPendingReports()) openWork.push(examined.result);
  });
  return { ...load, openWork, rows: load.rows.filter((row) => !isCompleted(row)) };
};
