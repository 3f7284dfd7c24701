import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { isServerUsable } from 'tavrin-common/core/net/usableServer';
import { ToastActionCreator, type ToastType } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';

const subjectOf = (item: string): string => `upload ${item}`;
function say(item: string, message: string, autoCloseMs?: number, type?: ToastType): void {
  ToastActionCreator.displayToast(message, autoCloseMs, type, subjectOf(item));
}

/** Says of what was just queued, named or not, that it is on its way, or why it waits. */
export function sayUploading(item = '', autoCloseMs?: number): void {
  const underWay = item
    ? text('Label_Uploading_Item', undefined, item)
    : text('Label_Uploading', 'Uploading...');
  say(item, isServerUsable() ? underWay : waitsForNetworkText(), autoCloseMs);
}

/** Gives the text of how an upload has ended. Without a name, as a video is, nothing is left to stand behind its colon. */
export const uploadEndText = (
  key: 'MessageBox_SuccessfulUpload' | 'MessageBox_FailedUpload',
  name = '',
): string => text(key, undefined, name).replace(/[\s:]+$/, '');

/** What a work request is called while it is on its way. */
export const requestName = (): string => text('Button_AddNewWorkRequest', 'New work request');

/** Says how an upload has ended, in place of what `sayUploading` has said of the same item. */
export const sayUploadEnd = (
  message: string,
  { item = '', hasFailed = false, autoCloseMs }: { item?: string; hasFailed?: boolean; autoCloseMs?: number },
): void => say(item, message, autoCloseMs, hasFailed ? 'error' : 'success');

/** Says of a deleted record that the office is still to hear of that. */
export const sayDeletionWaits = (key: string): void =>
  say(
    key.toUpperCase(),
    text('MessageBox_DeletionWaits', 'Deleted here. The app still has to send that to the office.'),
  );

/**
 * Says that the office has heard of the deletion, or cannot, to whoever still reads that it waits. It may yet refuse that: there
 * is no sign of success.
 */
export function sayDeletionEnd(key: string, hasFailed: boolean): void {
  const item = key.toUpperCase();
  const end = uploadEndText(hasFailed ? 'MessageBox_FailedUpload' : 'MessageBox_SuccessfulUpload');
  if (ToastActionCreator.isShown(subjectOf(item))) say(item, end, undefined, hasFailed ? 'error' : undefined);
}
