import { KabroService } from 'tavrin-common/services/KabroService';
import { text } from 'tavrin-common/ui/kit/text';

/** The database and the browser's file storage each have a name for it. */
const DEVICE_FULL = ['StorageFullError', 'QuotaExceededError'];

function isDeviceFull(error: unknown): boolean {
  const { name = '', cause } = Object(error) as Partial<Error>;
  return DEVICE_FULL.includes(name) || (cause !== undefined && isDeviceFull(cause));
}

/** Says why a document could not be stored, fetched or deleted, in the technician's words where there are any. */
export function failureText(error: unknown): string {
  if (!isDeviceFull(error)) return KabroService.getDisplayTextFromError(error);
  return [
    text('Label_DeviceFull', 'There is no space left on this device.'),
    text('Label_DeviceFullAdvice', 'Delete something that you do not need, then try again.'),
  ].join(' ');
}
