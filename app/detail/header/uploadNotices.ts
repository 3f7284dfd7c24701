import { listen } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploading } from '../../base/kit/sayUploading';
import { KabroStore } from '../../documents/KabroStore';

const SHORT_TOAST_MS = 2000;
export const LONG_TOAST_MS = 3500;

/**
 * Says of pictures, files and signatures that they are on their way, or wait for a network. That comes once they are
 * stored: it must not stand beside the message of a full disk. One that fails is told by its dialog. Gives the function
 * that ends it.
 */
export const uploadNotices = (): (() => void) =>
  listen(KabroStore, {
    UPLOAD_IMAGE_TO_KABRO_DONE: () => sayUploading(text('Label_CapturedImage'), SHORT_TOAST_MS),
    UPLOAD_TECH_SIGNATURE_TO_KABRO_DONE: ({ isCustomer }) =>
      sayUploading(text(isCustomer ? 'Signature_Customer' : 'Signature_Technician'), SHORT_TOAST_MS),
    UPLOAD_FILE_DONE: () => sayUploading('', LONG_TOAST_MS),
  });
