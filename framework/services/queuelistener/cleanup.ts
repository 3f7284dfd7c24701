import { DeviceUtils } from '../../common/device/DeviceUtils';
import type { FileInformation, QmEvent } from '../../core/types';

const fileOf = ({ type, info }: FileInformation): string | undefined =>
  type === 'KABRO_FILE_TO_ATTACHED' ? String(info) : (Object(info) as { fullPath?: string }).fullPath;

/** Deletes the file of an upload that has arrived: it was kept for the upload alone. */
export async function cleanupAfterSuccess({ fileInformation }: QmEvent): Promise<void> {
  const file = fileInformation && fileOf(fileInformation);
  if (file) await DeviceUtils.deleteFile(file).catch(() => undefined); // logged there; the upload has succeeded
}
