import { LocalCache } from '../common/cache/LocalCache';
import { discardChange } from '../common/cache/removeRecord';
import type { EntitySyncStatus } from '../common/constants';
import type { CachedTransaction, EntityRecord } from '../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../common/storage/ServiceAssignmentLocalStorage';
import type { ReadMode } from '../core/types';
import { calledOffTasks } from './assignments/calledOffTasks';
import { inGroups } from './executor/inGroups';
import {
  fetchCachedServiceAssignmentPendingLines,
  fetchPendingLines,
  fetchPendingLinesForAutoReporting,
  fetchPendingLinesInFull,
  fetchPendingMaterialLines,
  prefetchUnreportedPendingLines,
  readPendingLines,
} from './transactions/pendingLines';
import { WebAPIExecutor } from './WebAPIExecutor';

/** A kept answer never counts as downloaded. */
const DOWNLOAD: ReadMode = 'WAIT_FOR_NETWORK';

/** Reads five assignments at a time. One that fails counts as not downloaded: the list's next load asks for it again. */
const forEachAssignment = (
  assignmentIds: readonly string[],
  read: (assignmentId: string) => Promise<unknown>,
): Promise<void> =>
  inGroups(assignmentIds, (assignmentId) =>
    read(assignmentId).catch(() => ServiceAssignmentLocalStorage.assignmentIds.remove(assignmentId)),
  );

/** What is still to be reported or sent of an assignment. */
export const TransactionService = {
  fetchPendingMaterialLines,
  fetchPendingLinesForAutoReporting,
  fetchPendingLinesInFull,

  /** The ids of the inspection tasks that the server holds as not yet reported. */
  fetchUnreportedCheckLists: async (assignmentId: string, mode?: ReadMode): Promise<readonly string[]> => {
    const ids = await WebAPIExecutor.getList<string>({
      urlResource: '/ServiceAssignmentElementValue/GetUnreported',
      data: { ServiceAssignmentID: assignmentId },
      zelk: { mode },
    });
    return calledOffTasks.leaveOut(ids, (id) => id);
  },
  fetchReportedCheckLists: (assignmentId: string): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getList({
      urlResource: '/ServiceAssignmentElementValue/GetReported',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** Whether products are returned to the maker. */
  getItemWarrantyByAssignment: (
    assignmentId: string,
    productIds: readonly string[],
  ): Promise<readonly { ProductID: string; ReturnProcessing: boolean }[]> =>
    WebAPIExecutor.getList({
      urlResource: '/Product/GetReturnProcessing',
      data: { ServiceAssignmentID: assignmentId, ProductIDList: productIds },
    }),

  fetchCachedTransactionsOfMultipleAssignments: LocalCache.getCachedTransactionsOfMultipleAssignments,
  fetchCachedTransactionsCountByAssignmentIDs: LocalCache.getCachedTransactionsCountByAssignmentIDs,

  // This app uses nothing of what follows.
  fetchPendingLines,
  fetchCachedServiceAssignmentPendingLines,
  prefetchUnreportedPendingLines,

  /** Downloads the assignments' pending lines for offline work; `withRecords`: also the lines themselves. */
  fetchMultipleServiceAssignmentPendingLines: (
    assignmentIds: readonly string[],
    withRecords = false,
  ): Promise<void> =>
    forEachAssignment(assignmentIds, (assignmentId) =>
      (withRecords ? prefetchUnreportedPendingLines : readPendingLines)(assignmentId, DOWNLOAD),
    ),
  fetchMultipleServiceAssignmentElementUnreportedInspectionTasks: (
    assignmentIds: readonly string[],
  ): Promise<void> =>
    forEachAssignment(assignmentIds, (assignmentId) =>
      TransactionService.fetchUnreportedCheckLists(assignmentId, DOWNLOAD),
    ),

  fetchCachedTransactionsPerAssignment: LocalCache.getCachedTransactionsPerAssignment,
  /** The assignment's queued status changes, each with this status and text, as the first item of a list. */
  fetchChangeStatusTransactionsPerAssignment: async (
    assignmentId: string,
    status: EntitySyncStatus,
    errorText: string,
  ): Promise<[CachedTransaction[]]> => [
    await LocalCache.getChangeStatusTransactionsPerAssignment(assignmentId, status, errorText),
  ],
  fetchCachedCompleteAssignment: LocalCache.getCachedCompleteAssignment,
  /** Deletes what these changes hold of the assignment, with those of their events that are not under way. */
  async removeEntitiesUpload(entityIds: readonly string[], assignmentId: string): Promise<void> {
    for (const entityId of entityIds) await discardChange(entityId, assignmentId);
  },
};
