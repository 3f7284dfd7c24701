// The upload button of the header: whether it has something to send, and sending it.
import { announce } from 'tavrin-common/actions/announce';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { isOnItsWay } from 'tavrin-common/common/cache/recordLife';
import { isDraft, reportsItself } from 'tavrin-common/common/entities/standing';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { SyncPointStore } from 'tavrin-common/stores/SyncPointStore';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import { sayUploading } from '../../base/kit/sayUploading';
import { failureText } from '../../documents/failureText';
import { howToSendDraft } from '../../status/whenSent';
import { changesToUpload } from './changesToUpload';
import { followUpload, openChangesOf } from './uploadOutcome';

const hasSomethingToUpload = (assignmentId: string) =>
  announce('pendingChanges - read', async () => (await changesToUpload(assignmentId)).length > 0);

/** Whether the upload button is marked. Undefined: it stays as it is, since an upload runs or the device cannot say. */
export async function hasPendingChanges(assignmentId: string): Promise<boolean | undefined> {
  const outcome = await hasSomethingToUpload(assignmentId);
  if (!outcome.ok || SyncPointStore.isSyncOngoing()) return undefined;
  return outcome.result && !SyncPointStore.isSyncPointReached();
}

/** Says why nothing is left to be queued: it is on its way already, a draft, or time that reports itself. */
async function tellOfRest(assignmentId: string): Promise<void> {
  const changes = await openChangesOf(assignmentId).catch(() => []);
  if (changes.some(isOnItsWay)) {
    sayUploading();
    return followUpload(assignmentId);
  }
  const nothing = text('Label_NoItemToUpload', 'No item to upload.');
  const wayOn = changes.some(isDraft) && howToSendDraft();
  const hours =
    changes.some(({ entityMap }) => reportsItself(entityMap)) &&
    text('MessageBox_HoursAtEnd', 'Your hours are handed in when the work ends.');
  ToastActionCreator.displayToast([nothing, wayOn, hours].filter(Boolean).join(' '));
}

const alone = oneAtATime<void>(undefined);

/** Queues the assignment's waiting changes, and says how that ends. While an upload runs it does nothing. */
export function uploadChanges(assignmentId: string): Promise<void> {
  return alone(async () => {
    const pending = await hasSomethingToUpload(assignmentId);
    if (SyncPointStore.isSyncOngoing()) return;
    if (pending.ok && !pending.result) return tellOfRest(assignmentId);

    sayUploading();
    const left = await announce('pendingChanges - upload', () => uploadPendingChanges([assignmentId]));
    if (!left.ok) return tell(failureText(left.error));
    const count = left.result.length;
    if (count)
      return tell(
        text('MessageBox_ChangesNotUploaded', 'Changes that could not be sent: {0}. They are kept.', count),
      );
    followUpload(assignmentId);
  });
}
