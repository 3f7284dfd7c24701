// What the technician hears of an upload. Changes are queued long before they have arrived.
import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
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
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { readDetailPath } from '../../base/navigation/detailRoute';
import { RouterAPI } from '../../base/navigation/RouterAPI';

/** Reads the job's changes that are on their way. */
async function queuedChangesOf(assignmentId: string): Promise<EntityUploadRecord[]> {
  await deliverOutcomes().catch(() => undefined); // the records may not have heard yet
  const own = await LocalCache.getEntityUpload(assignmentId);
  return [...(own ? [own] : []), ...(await unsentChangesOf(assignmentId))].filter(isOnItsWay);
}

let stopFollowing = (): void => undefined;

/** Tells how the upload of the open job ends. Once the job is left, its card and the transaction manager show that. */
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
  let isOver = false;
  async function look(): Promise<void> {
    const changes = isShown() ? await queuedChangesOf(assignmentId).catch(() => undefined) : 'left';
    if (!changes || isOver) return;
    if (changes === 'left') return stop();
    for (const { entityId, queuedRevision } of changes) awaited.set(entityId, queuedRevision);
    const isRefused = changes.some(({ status }) => isFailedStatus(status));
    if (!isRefused && (changes.length || ![...awaited].every(hasArrived))) return;
    stop();
    const key = isRefused ? 'MessageBox_FailedUpload' : 'MessageBox_SuccessfulUpload';
    ToastActionCreator.displayToast(text(key, undefined, ''));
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
