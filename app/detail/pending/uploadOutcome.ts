// What the technician hears of an upload. Changes are queued long before they have arrived.
import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isOnItsWay } from 'tavrin-common/common/cache/recordLife';
import { isFailedStatus } from 'tavrin-common/common/constants/syncStatuses';
import { gathered } from 'tavrin-common/common/utils/gathered';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import { deliverOutcomes } from 'tavrin-common/core/queue/outcomes';
import { listen } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { readDetailPath } from '../../base/navigation/detailRoute';
import { RouterAPI } from '../../base/navigation/RouterAPI';

/** How the job's queued changes stand; undefined while some are on their way. */
async function endOf(assignmentId: string): Promise<'arrived' | 'refused' | undefined> {
  await deliverOutcomes().catch(() => undefined); // the records may not have heard yet
  const own = await LocalCache.getEntityUpload(assignmentId);
  const queued = [...(own ? [own] : []), ...(await unsentChangesOf(assignmentId))].filter(isOnItsWay);
  if (queued.some(({ status }) => isFailedStatus(status))) return 'refused';
  return queued.length ? undefined : 'arrived';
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
  let isOver = false;
  async function look(): Promise<void> {
    const end = isShown() ? await endOf(assignmentId).catch(() => undefined) : 'left';
    if (!end || isOver) return;
    stop();
    if (end === 'left') return;
    const key = end === 'arrived' ? 'MessageBox_SuccessfulUpload' : 'MessageBox_FailedUpload';
    ToastActionCreator.displayToast(text(key, undefined, ''));
  }
  const looks = gathered(() => void look());
  const unlisten = listen(eventEmitter, {
    QM_SYNC_WITH_SUCCESS: looks.ask,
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
