import { LocalCache } from '../common/cache/LocalCache';
import { StatusType } from '../common/constants';
import { ServiceAssignmentLocalStorage } from '../common/storage/ServiceAssignmentLocalStorage';
import { ParseUtils } from '../common/utils/ParseUtils';
import { findPendingReports, type ReportsAt, waitsForPendingReports } from './pendingReports';
import { type JobQuery, readOpenRequests } from './transactions/serverRows';
import { hasUnsentChanges } from './unsentWork';
import type { Visit } from './visit';

const { completedAssignmentIds } = ServiceAssignmentLocalStorage;

/** How far work is that the customer has approved. */
export interface ApprovedWork {
  /** COMPLETED: nothing of it is open by the server's own word, and it stays so while it is approved. */
  readonly standing: 'OPEN' | 'COMPLETED' | 'UNKNOWN';
  /** Something of it is still to be sent, or a request of it is not through. */
  readonly hasOpenRequests: boolean;
  /** Who has pending time reports or costs, as far as those count. */
  readonly reportsAt: ReportsAt;
}

export const isApproved = (elementStatus: unknown): boolean =>
  ParseUtils.parseInt(elementStatus) === StatusType.WorkApprovedByCustomer;

/** Whether the visit was found to be completed. When it is open again, its next approval is examined anew. */
export function isKnownAsCompleted(visit: Visit, elementStatus: unknown): boolean {
  if (!completedAssignmentIds.has(visit.id)) return false;
  if (isApproved(elementStatus)) return true;
  completedAssignmentIds.remove(visit.id);
  completedAssignmentIds.remove(visit.assignmentId);
  return false;
}

/** Finds what is open of approved work. When nothing is, by the server's own word, it is noted as completed. */
export async function examineApproved(
  { id, assignmentId }: Visit,
  job: JobQuery | undefined,
): Promise<ApprovedWork> {
  const open = { standing: 'OPEN', hasOpenRequests: true, reportsAt: 'NOBODY' } as const;
  // The device comes first: a change that is on its way now may be missing in the server's answer.
  if (!job || (await hasUnsentChanges(assignmentId))) return open;
  const { isAnyOpen, isKept } = await readOpenRequests(job);
  if (isAnyOpen) return open;

  const reportsAt = waitsForPendingReports() ? await findPendingReports(assignmentId) : 'NOBODY';
  if (isKept || reportsAt !== 'NOBODY')
    return { standing: isKept ? 'UNKNOWN' : 'OPEN', hasOpenRequests: false, reportsAt };
  // The technician may have saved something while the server was being asked.
  if (await hasUnsentChanges(assignmentId)) return open;
  // A row that only a change of this device brings may name no element.
  completedAssignmentIds.add(assignmentId, id);
  await LocalCache.removeEntityUpload(assignmentId);
  return { standing: 'COMPLETED', hasOpenRequests: false, reportsAt };
}
