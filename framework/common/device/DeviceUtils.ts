import { type Recording, type VideoTexts, video } from 'platform/camera';
import { files } from 'platform/files';
import { UuidGenerator } from '../utils/UuidGenerator';
import { LoggerUtils } from './LoggerUtils';

const MAX_UPLOAD_BYTES = 25_000_000;

export const DeviceUtils = {
  /** Whether a file is too large. Also true without a file or a size. */
  isFileSizeExceedsLimit: (file: { readonly size?: number } | null | undefined): boolean =>
    !file?.size || file.size > MAX_UPLOAD_BYTES,

  /** Gives the name of a new file that holds exactly that text, for an upload that waits in a queue. */
  writeDataURLAsTextFile: (text: string): Promise<string> =>
    files.write(`device:/data/base64text/${UuidGenerator.generateUUID().toUpperCase()}.txt`, text),

  async deleteFile(url: string): Promise<void> {
    try {
      await files.remove(url);
      LoggerUtils.debug(`[DeviceUtils - deleteFile] Deleted ${url}`);
    } catch (error) {
      LoggerUtils.error(`[DeviceUtils - deleteFile] ${url}: ${error}`);
      throw error;
    }
  },

  // This app uses nothing of what follows.

  /** One clip of a minute at most. */
  invokeVideoCamera: (texts?: Partial<VideoTexts>): Promise<Recording> => video(texts),

  /** The whole content as a data URL. */
  getDataFromMedia: ({ fullPath }: Pick<Recording, 'fullPath'>): Promise<string> => files.asDataUrl(fullPath),
};
