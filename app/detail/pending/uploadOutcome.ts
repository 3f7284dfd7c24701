// What the technician hears of an upload. Changes are queued long before they have arrived.
import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { refusedRecordsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isOnItsWay } from 'tavrin-common/common/cache/recordLife';
import { isFailedStatus } from 'tavrin-common/common/constants/syncStatuses';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { gathered } from 'tavrin-common/common/utils/gathered';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import { deliverOutcomes } from 'tavrin-common/core/queue/outcomes';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { listen } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploadEnd, uploadEndText } from '../../base/kit/sayUploading';
import { readDetailPath } from '../../base/navigation/detailRoute';
import { RouterAPI } from '../../base/navigation/RouterAPI';
import { readAssignmentSummary } from '../../base/state/assignmentSummary';
import { whenRestSent } from '../../status/whenSent';
import { changesToUpload } from './changesToUpload';

/** Reads the job's changes that have not arrived. */
export async function openChangesOf(assignmentId: string): Promise<EntityUploadRecord[]> {
  await deliverOutcomes().catch(() => undefined); // the records may not have heard yet
  const own = await LocalCache.getEntityUpload(assignmentId);
  return [...(own ? [own] : []), ...(await unsentChangesOf(assignmentId))];
}
const queuedChangesOf = async (assignmentId: string): Promise<EntityUploadRecord[]> =>
  (await openChangesOf(assignmentId)).filter(isOnItsWay);

/** Counts those of the records whose change the back office has refused since it arrived. */
async function countRefused(ids: ReadonlySet<string>): Promise<number> {
  const refused = await refusedRecordsOf(readAssignmentSummary()).catch(() => []);
  return refused.filter((id) => ids.has(id)).length;
}

let stopFollowing = (): void => undefined;

/**
 * Tells how the upload of the open job ends, and how much of it was refused. Once the job is left, its card and the
 * transaction manager show that.
 */
export function followUpload(assignmentId: string): void {
  stopFollowing();
  const isShown = (): boolean =>
    StringUtils.equalsIgnoreCase(
      readDetailPath(RouterAPI.history.location.pathname)?.primaryKey,
      assignmentId,
    );
  /** Record id → the revision that was seen on its way, and the one that has arrived. What is given up never does. */
  const [awaited, arrived] = [new Map<string, number>(), new Map<string, number>()];
  const hasArrived = ([id, revision]: [string, number]): boolean => (arrived.get(id) ?? 0) >= revision;
  let [isOver, told] = [false, 0];
  /** What the server has refused is still among the unsent changes; what the back office has, among those that arrived. */
  function tellOfRefused(count: number, isUnsent: boolean): void {
    const refused = text('MessageBox_ChangesNotAccepted', 'Changes that were not accepted: {0}.', count);
    const why = isUnsent
      ? text('MessageBox_UnsentSaysWhy', 'The transaction manager says why, under "Not sent yet".')
      : text('MessageBox_SentSaysWhy', 'The transaction manager says why.');
    if (count > told) sayUploadEnd(`${refused} ${why}`, { hasFailed: true });
    told = count;
  }
  async function look(): Promise<void> {
    const changes = isShown() ? await queuedChangesOf(assignmentId).catch(() => undefined) : 'left';
    if (!changes || isOver) return;
    if (changes === 'left') return stop();
    for (const { entityId, queuedRevision } of changes) awaited.set(entityId, queuedRevision);
    const failed = new Set(
      changes.flatMap(({ entityId, status }) => (isFailedStatus(status) ? entityId : [])),
    );
    // What waits behind a failed change stays on its way until that is mended.
    tellOfRefused(failed.size, true);
    const isDone = changes.length === failed.size;
    if (!isDone || ![...awaited].every((one) => failed.has(one[0]) || hasArrived(one))) return;
    stop();
    const refused = failed.size + (await countRefused(new Set(arrived.keys())));
    if (refused) return tellOfRefused(refused, failed.size > 0);
    const uploaded = uploadEndText('MessageBox_SuccessfulUpload');
    // What was entered since the button was pressed does not always leave by itself.
    const rest = await changesToUpload(assignmentId).catch(() => []);
    const count = rest.filter(({ isBeingQueued }) => !isBeingQueued).length;
    sayUploadEnd(count ? `${uploaded}. ${whenRestSent(assignmentId, count)}` : uploaded, {});
  }
  const looks = gathered(() => void look());
  const unlisten = listen(eventEmitter, {
    QM_SYNC_WITH_SUCCESS: ({ queueEvent }: QmSyncEventPayload) => {
      for (const { id, revision, isLast } of queueEvent.carries) if (isLast) arrived.set(id, revision);
      looks.ask();
    },
    QM_SYNC_STOPPED_SINCE_ERROR: looks.ask,
    QM_SYNC_STOPPED_SINCE_TIMEOUT: looks.ask,
  });
  const stop = (): void => {
    isOver = true;
    unlisten();
    looks.stop();
  };
  stopFollowing = stop;
  void look();
}
