import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { storedJson } from 'tavrin-common/common/storage/LocalStore';
import type { WorkOrder } from '../Documents';

/** What is known of a photo from the shutter until its upload. The picture itself is never in here. */
export interface ImageCapture extends WorkOrder {
  imageData: null;
  /** The name without its ending. */
  filename: string | null;
  timestamp: string | null;
  description: string | null;
  mimetype: string | null;
}

const capture = storedJson<ImageCapture>('KEY_IMAGE_CAPTURE_STORAGE', {
  imageData: null,
  filename: null,
  workOrderNo: null,
  workOrderOperationNo: null,
  timestamp: null,
  description: null,
  mimetype: null,
});

/** The local time, as the label of a photo or video gives it. */
export const timestamp = (): string => DateUtils.nowToLocalTime('DD-MM-YYYY HH:mm:ss');

export const ImgCaptureLocalStorage = {
  retrieveStorage: capture.get,
  clearStorage: capture.clear,
  /** Changes these fields and keeps the others. */
  store: (fields: Partial<ImageCapture>): void => capture.set({ ...capture.get(), ...fields }),
  /** Notes that a picture was taken just now. */
  storeImage: (): void => ImgCaptureLocalStorage.store({ timestamp: timestamp() }),
};
