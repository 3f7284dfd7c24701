// A video or a picked file waits as a file on the device. Its queued request only names it.
import { storeClip } from 'platform/camera';
import type { Outcome } from 'tavrin-common/actions/announce';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { DeviceUtils } from 'tavrin-common/common/device/DeviceUtils';
import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';
import { pickedContent } from 'tavrin-common/common/device/withoutPlace';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';
import type { WorkOrder } from '../Documents';
import { KabroActionCreators } from '../KabroActionCreators';
import type { KabroFile } from '../requests/uploads';
import { timestamp } from './ImgCaptureLocalStorage';

type StoredFile = KabroFile & { address: string };

/** Deletes a file that nothing will send. A failure is logged there, and harms nobody. */
export const dropFile = (url: string): void => void DeviceUtils.deleteFile(url).catch(() => undefined);

const failWith = (message: string) => (cause: unknown) => Promise.reject(new Error(message, { cause }));

/** The document gets the ending and the media type of what was really recorded, or nothing would play it. */
async function videoFile(clip: Blob): Promise<StoredFile> {
  const recording = await storeClip(clip);
  const [mimeType = ''] = recording.type.split(';');
  return {
    name: `${StringUtils.generateGUID().toLowerCase()}.${mimeType.split('/')[1]}`,
    mimeType,
    type: 'Captured Images',
    label: timestamp(),
    content: { type: 'KABRO_FILE_TO_BASE64', info: recording },
    address: recording.fullPath,
  };
}

/** Copies the file: the original may be gone, or out of the browser's reach, by the time it is sent. */
async function pickedFile(file: File | null): Promise<StoredFile> {
  const mimeType = file && PluginUtils.getMimeType(file);
  if (!file || !mimeType) throw new Error(text('MessageBox_FileNoMimeType'));
  const label = DateUtils.nowToEpochTime();
  const dataUrl = await pickedContent(file).catch(failWith('Error: Failed to read file.'));
  const copy = await DeviceUtils.writeDataURLAsTextFile(dataUrl).catch(
    failWith('Error: writeDataURLToFile.'),
  );
  const content = { type: 'KABRO_FILE_TO_ATTACHED', info: copy } as const;
  return { name: file.name, mimeType, type: 'Work Order Document', label, content, address: copy };
}

async function upload(
  stored: Promise<StoredFile>,
  order: WorkOrder,
  comment: string,
): Promise<Outcome<string>> {
  const outcome = await KabroActionCreators.uploadFile(stored, order, comment);
  // A second try stores a file of its own.
  const unsent = outcome.ok ? undefined : await stored.catch(() => undefined);
  if (unsent) dropFile(unsent.address);
  return outcome;
}

export const uploadVideo = (clip: Blob, order: WorkOrder, comment: string) =>
  upload(videoFile(clip), order, comment);

export const uploadPickedFile = (file: File | null, order: WorkOrder, comment: string) =>
  upload(pickedFile(file), order, comment);
