import { isServerUsable } from 'tavrin-common/core/net/usableServer';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';

/** Says of what was just queued, named or not, that it is on its way, or that it waits for a network. */
export function sayUploading(item = '', autoCloseMs?: number): void {
  const underWay = item
    ? text('Label_Uploading_Item', undefined, item)
    : text('Label_Uploading', 'Uploading...');
  const waits = text('MessageBox_UploadWaits', 'This will be uploaded once there is a network.');
  ToastActionCreator.displayToast(isServerUsable() ? underWay : waits, autoCloseMs);
}
