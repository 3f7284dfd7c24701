import { safetyTaskKeysOf } from 'tavrin-common/api/safety/cachedTasks';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { DownloadedSALocalStorage } from 'tavrin-common/common/storage/DownloadedSALocalStorage';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import type { BatchRefusal, ServiceAssignmentDetail } from './Batch';
import type { InspectedAssignment } from './BatchFormStore';
import type { TaskList } from './taskValues';

/** The internal status of an order on which work may be reported. */
const RELEASED = 20;

/** An identity names the element's check lists, one character each, in any order. */
const checkListsOf = ({ InspectionIdentity }: ServiceAssignmentDetail): string =>
  [...String(InspectionIdentity ?? '')].sort().join('');

const mayBeInspected = (assignment: ServiceAssignmentDetail): boolean =>
  checkListsOf(assignment).trim() !== '' && Number(assignment.InternalStatus ?? RELEASED) === RELEASED;

/**
 * Whether any inspection task is reported beside the safety check, which comes before the work. For a downloaded assignment
 * the device decides alone; the server is then asked only so that its answer is kept.
 */
async function hasReportedTasks(assignmentId: string): Promise<boolean> {
  const isDownloaded = DownloadedSALocalStorage.has(assignmentId);
  const ofServer = TransactionService.fetchReportedCheckLists(assignmentId);
  if (isDownloaded) ofServer.catch(() => undefined);
  const [reported, own, ofSafety] = await Promise.all([
    isDownloaded ? [] : ofServer,
    LocalCache.getInspectionTasks(assignmentId),
    safetyTaskKeysOf(assignmentId),
  ]);
  const keys = [
    ...reported.map(({ PrimaryKey }) => String(PrimaryKey)),
    ...own.map(({ entityId }) => entityId),
  ];
  return keys.some((key) => !ofSafety.has(key.toUpperCase()));
}

/** The same inspection values for several assignments. */
export const InspectionTaskAPI = {
  /** The assignments must have the same check lists, and nothing of them reported yet. Never rejects. */
  async validateAssignmentsForInspectionTasks(
    assignments: readonly ServiceAssignmentDetail[],
  ): Promise<BatchRefusal | undefined> {
    if (new Set(assignments.map(checkListsOf)).size !== 1 || !assignments.every(mayBeInspected))
      return { reason: 'not allowed' };
    const ids = assignments.map(({ ServiceAssignmentID }) => String(ServiceAssignmentID));
    try {
      const areReported = await Promise.all(ids.map(hasReportedTasks));
      if (!ZelkUtils.isServerUsable() && !ids.every((id) => DownloadedSALocalStorage.has(id)))
        return { reason: 'not allowed' };
      return areReported.includes(true) ? { reason: 'exists', assignments: [] } : undefined;
    } catch (error) {
      LoggerUtils.logZelkError('[InspectionTaskAPI - validateAssignmentsForInspectionTasks]', error);
      return { reason: 'not allowed' };
    }
  },

  /** Reads an assignment's list of inspection tasks. Rejects without its rows. */
  async readTaskList(assignment: InspectedAssignment, filterGroupId: string): Promise<TaskList> {
    const { P0 = assignment.ServiceAssignmentID, P1, P2, P4, P8, PD } = assignment.childFilterParams ?? {};
    const params = { P0, P1, P2, P4, P8, PD };
    const { Layout, Content, error } = await FilterListService.getFilterLayoutAndContent(
      filterGroupId,
      params,
    );
    if (!Content?.FilterRow) throw new Error(error ?? 'error retrieving list');
    const ofSafety = await safetyTaskKeysOf(String(assignment.ServiceAssignmentID));
    return { assignment, filterGroupId, layout: Layout, rows: Content.FilterRow, ofSafety };
  },
};
