// Each function gives undefined when there is no picture. The camera's own screen has then said why, if it is to blame.
import { CameraCancelledError, photo, recordClip } from 'platform/camera';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { messageOf } from 'tavrin-common/core/messageOf';
import { text } from 'tavrin-common/ui/kit/text';
import type { WorkOrder } from '../Documents';
import { ImgCaptureLocalStorage } from './ImgCaptureLocalStorage';

const cameraTexts = (titleKey: string) => ({
  title: text(titleKey),
  cancel: text('Button_Cancel'),
  close: text('Button_Close'),
  noCamera: text(
    'MessageBox_NoCameraAttachFile',
    'No camera can be used on this device. "{0}" takes a picture that you have.',
    text('Label_AttachFile'),
  ),
});

function withoutPicture(error: unknown): undefined {
  if (!(error instanceof CameraCancelledError)) LoggerUtils.debug(`Camera Error = ${messageOf(error)}`);
}

/** Takes another picture for the capture that is open, and gives it as JPEG in base64. */
export async function retakePhoto(): Promise<string | undefined> {
  const picture = await photo(cameraTexts('Label_CaptureImage')).catch(withoutPicture);
  if (picture) ImgCaptureLocalStorage.storeImage();
  return picture;
}

/** Begins a capture for that order. What a killed app has left of another one is forgotten first. */
export async function takePhoto(order: WorkOrder): Promise<string | undefined> {
  ImgCaptureLocalStorage.clearStorage();
  const picture = await retakePhoto();
  const filename = StringUtils.generateGUID().toLowerCase();
  if (picture) ImgCaptureLocalStorage.store({ ...order, filename, mimetype: 'image/jpeg' });
  return picture;
}

export const recordVideo = (): Promise<Blob | undefined> =>
  recordClip(cameraTexts('Label_CaptureVideo')).catch(withoutPicture);
