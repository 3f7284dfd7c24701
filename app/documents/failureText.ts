import { isUnanswered } from 'tavrin-common/core/errors';
import { unansweredText } from 'tavrin-common/services/executor/errorText';
import { KabroService } from 'tavrin-common/services/KabroService';
import { text } from 'tavrin-common/ui/kit/text';
import { uploadEndText } from '../base/kit/sayUploading';

/** The database and the browser's file storage each have a name for it. */
const DEVICE_FULL = ['StorageFullError', 'QuotaExceededError'];

function isDeviceFull(error: unknown): boolean {
  const { name = '', cause } = Object(error) as Partial<Error>;
  return DEVICE_FULL.includes(name) || (cause !== undefined && isDeviceFull(cause));
}

/** Says that the server has refused what was uploaded, and where the reason stands. */
export const refusedUploadText = (name: string): string =>
  [
    uploadEndText('MessageBox_FailedUpload', name),
    text('MessageBox_UnsentSaysWhy', 'The transaction manager says why, under "Not sent yet".'),
  ].join('. ');

/** Says why a document could not be stored, fetched or deleted, in the technician's words where there are any. */
export function failureText(error: unknown): string {
  if (isUnanswered(error)) return unansweredText(); // what a proxy says instead tells nothing
  if (!isDeviceFull(error)) return KabroService.getDisplayTextFromError(error);
  return [
    text('Label_DeviceFull', 'There is no space left on this device.'),
    text('Label_DeviceFullAdvice', 'Delete something that you do not need, then try again.'),
  ].join(' ');
}
