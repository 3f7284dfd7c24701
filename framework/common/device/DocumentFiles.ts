import { files } from 'platform/files';

const FOLDER = 'device:/data/kabro/';
/** What lies here has been proved to be no page of the network. Earlier versions have kept their copies beside it. */
const PROVED = `${FOLDER}proved/`;

/** Documents that the user wants to look at, under the names that the user sees. */
export const DocumentFiles = {
  open: (): Promise<void> => files.open(),
  /** Gives the file's own address, for `openFile`. */
  write: (name: string, content: Blob): Promise<string> => files.write(PROVED + name, content),
  isProved: (url: string): boolean => url.startsWith(PROVED),
  removeAll: (): Promise<void> => files.removeFolder(FOLDER),
};
