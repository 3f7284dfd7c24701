// What a child list has to do with sending changes: it uploads when it is refreshed, and hears what has arrived.
import { announce } from '../../../actions/announce';
import { uploadPendingChanges } from '../../../api/uploadPendingChanges';
import { TableIDs } from '../../../common/constants';
import { appDoes } from '../../../common/facts/application';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { FilterUtils } from '../../../common/lists/FilterUtils';
import type { FilterRow } from '../../../common/records/lists';
import { gathered } from '../../../common/utils/gathered';
import { StringUtils } from '../../../common/utils/StringUtils';
import { eventEmitter } from '../../../core/eventEmitter';
import type { QmSyncEventPayload } from '../../../core/types';
import { DetailStore } from '../../../stores/DetailStore';
import { SyncPointStore } from '../../../stores/SyncPointStore';
import { listen } from '../../kit/follow';

/** Whether the refresh button sends the waiting changes of the open assignment. */
export const uploadsOnRefresh = (): boolean =>
  IsFeatureEnabled('UploadCachedTransactionsOnFilterRefresh') &&
  appDoes('uploadsOnRefresh') &&
  DetailStore.getMainTableAttributes()?.tableid.toUpperCase() === TableIDs.ServiceAssignment;

/** Queues the assignment's changes unless an upload is under way. */
export async function uploadWithRefresh(assignmentId: string): Promise<void> {
  if (assignmentId && !SyncPointStore.isSyncOngoing())
    await announce('ChildFilterList - upload', () => uploadPendingChanges([assignmentId]));
}

/** A queue concerns the list when it is that of a row or of the open record, or when a row waits for any queue. */
function concerns(queueId: string, rows: readonly FilterRow[]): boolean {
  return (
    FilterUtils.existInFilterContent(rows, queueId) ||
    StringUtils.equalsIgnoreCase(queueId, String(DetailStore.getMainTableEntity()?.PrimaryKey)) ||
    rows.some(
      ({ CacheStatus }) => CacheStatus?.startsWith('QM_SYNC_') && CacheStatus !== 'QM_SYNC_WITH_SUCCESS',
    )
  );
}

/** Calls `onChange` whenever the rows may have changed behind the list's back. Gives the function that ends it. */
export function listenToSync(rows: () => readonly FilterRow[], onChange: () => void): () => void {
  const atResults = gathered(onChange);
  const onResult = ({ queueId }: QmSyncEventPayload): void => {
    if (concerns(queueId, rows())) atResults.ask();
  };
  const stop = listen(eventEmitter, {
    QM_SYNC_WITH_SUCCESS: onResult,
    QM_SYNC_STOPPED_SINCE_ERROR: onResult,
    QM_SYNC_STOPPED_SINCE_TIMEOUT: onResult,
    CACHED_WITHOUT_STATUS_DISPLAY: onChange,
  });
  return () => {
    stop();
    atResults.stop();
  };
}
