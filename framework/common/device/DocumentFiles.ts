import { files } from 'platform/files';

const FOLDER = 'device:/data/kabro/';

/** Documents that the user wants to look at, under the names that the user sees. */
export const DocumentFiles = {
  open: (): Promise<void> => files.open(),
  /** Gives the file's own address, for `openFile`. */
  write: (name: string, content: Blob): Promise<string> => files.write(FOLDER + name, content),
  removeAll: (): Promise<void> => files.removeFolder(FOLDER),
};
