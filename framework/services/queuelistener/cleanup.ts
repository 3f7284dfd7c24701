import { deleteUploadFile } from '../../common/device/uploadContent';
import type { QmEvent } from '../../core/types';

export async function cleanupAfterSuccess({ fileInformation }: QmEvent): Promise<void> {
  if (fileInformation) await deleteUploadFile(fileInformation);
}
