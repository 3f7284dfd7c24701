import { DeviceUtils } from '../../../common/device/DeviceUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { text } from '../text';

/** Says what is wrong with the size of a file, if it cannot be sent. In the words for one that is too large, "{0}" becomes the limit. */
export function fileSizeError(file: Blob, tooLarge: string | undefined): string | null {
  if (!DeviceUtils.isFileSizeExceedsLimit(file)) return null;
  return file.size
    ? StringUtils.getCompositeString(tooLarge, ['25MB'])
    : text('MessageBox_FileEmpty', 'This file is empty.');
}
