import { LocalCache } from '../common/cache/LocalCache';
import type { EntityRecord } from '../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../common/storage/ServiceAssignmentLocalStorage';
import { inGroups } from './executor/inGroups';
import {
  fetchCachedServiceAssignmentPendingLines,
  fetchPendingLines,
  fetchPendingLinesForAutoReporting,
  fetchPendingMaterialLines,
  prefetchUnreportedPendingLines,
  readPendingLines,
} from './transactions/pendingLines';
import { WebAPIExecutor } from './WebAPIExecutor';

/** An assignment that cannot be read counts as not downloaded: the next load of the list asks for it again. */
const forEachAssignment = (
  assignmentIds: readonly string[],
  read: (assignmentId: string) => Promise<unknown>,
): Promise<void> =>
  inGroups(assignmentIds, (assignmentId) =>
    read(assignmentId).catch(() => ServiceAssignmentLocalStorage.assignmentIds.remove(assignmentId)),
  );

/** What is still to be reported or sent of an assignment. */
export const TransactionService = {
  fetchPendingLines,
  fetchPendingMaterialLines,
  fetchPendingLinesForAutoReporting,
  fetchCachedServiceAssignmentPendingLines,
  prefetchUnreportedPendingLines,

  /** For offline work; `withRecords`: also the lines themselves. */
  fetchMultipleServiceAssignmentPendingLines: (
    assignmentIds: readonly string[],
    withRecords = false,
  ): Promise<void> =>
    forEachAssignment(assignmentIds, withRecords ? prefetchUnreportedPendingLines : readPendingLines),
  fetchMultipleServiceAssignmentElementUnreportedInspectionTasks: (
    assignmentIds: readonly string[],
  ): Promise<void> => forEachAssignment(assignmentIds, TransactionService.fetchUnreportedCheckLists),

  /** Ids of the inspection tasks. */
  fetchUnreportedCheckLists: (assignmentId: string): Promise<readonly string[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ServiceAssignmentElementValue/GetUnreported',
      data: { ServiceAssignmentID: assignmentId },
    }),
  fetchReportedCheckLists: (assignmentId: string): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ServiceAssignmentElementValue/GetReported',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** Whether products are returned to the maker. */
  getItemWarrantyByAssignment: (
    assignmentId: string,
    productIds: readonly string[],
  ): Promise<readonly { ProductID: string; ReturnProcessing: boolean }[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Product/GetReturnProcessing',
      data: { ServiceAssignmentID: assignmentId, ProductIDList: productIds },
    }),

  fetchCachedTransactionsPerAssignment: LocalCache.getCachedTransactionsPerAssignment,
  fetchCachedTransactionsOfMultipleAssignments: LocalCache.getCachedTransactionsOfMultipleAssignments,
  fetchCachedTransactionsCountByAssignmentIDs: LocalCache.getCachedTransactionsCountByAssignmentIDs,
  async removeEntitiesUpload(entityIds: readonly string[]): Promise<void> {
    for (const entityId of entityIds) await LocalCache.removeEntityUpload(entityId);
  },
};
