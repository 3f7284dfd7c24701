import { LocalCache } from '../common/cache/LocalCache';
import { isUnsentStatus } from '../common/constants/syncStatuses';
import { ZelkUtils } from '../common/device/ZelkUtils';

/**
 * Whether this device holds anything of an assignment that the server does not have. Its own record (the service report)
 * and the records linked to it are looked for apart: they need not name the assignment in their list parameters.
 */
export async function hasUnsentChanges(assignmentId: string): Promise<boolean> {
  const [counts, own, linked, events] = await Promise.all([
    LocalCache.getCachedTransactionsCountByAssignmentIDs([assignmentId]),
    LocalCache.getEntityUpload(assignmentId),
    LocalCache.getLinkedEntities('ServiceAssignment', assignmentId),
    ZelkUtils.getEvents(assignmentId),
  ]);
  const isAnyUnsent = [own, ...linked].some((record) => isUnsentStatus(record?.status));
  return isAnyUnsent || counts.length > 0 || events.length > 0;
}
