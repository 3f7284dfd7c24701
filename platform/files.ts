import { inRecords } from './records';

interface StoredFile {
  bytes: ArrayBuffer;
  type: string;
  /** The time of the last write, in epoch ms. */
  time: number;
}

/** The folder of the camera's recordings, whose names sort by time. */
const RECORDINGS = 'device:/recordings/';
const recordingAt = (time: Date): string => `${RECORDINGS}${time.toISOString().replaceAll(':', '-')}`;
const startOfRun = recordingAt(new Date());

const TYPE_OF_ENDING: Record<string, string> = {
  csv: 'text/csv',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  gif: 'image/gif',
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  mov: 'video/quicktime',
  mp4: 'video/mp4',
  pdf: 'application/pdf',
  png: 'image/png',
  txt: 'text/plain',
  webm: 'video/webm',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xml: 'text/xml',
  zip: 'application/zip',
};

const nameOf = (url: string): string => url.slice(url.lastIndexOf('/') + 1);

/** The media type that goes with a file's ending; '' when it is unknown. */
export function mimeType(file: File | string): string {
  const name = typeof file === 'string' ? nameOf(file) : file.name;
  const known = typeof file === 'string' ? '' : file.type;
  return known || (TYPE_OF_ENDING[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '');
}

/**
 * Files under names of our own, such as "device:/cache/Equipment/7.txt". The names can be stored anywhere:
 * unlike a "blob:" address they mean the same file after the next start.
 */
export const files = {
  /** Opens the file storage. Rejects when the browser gives this page no storage for files. */
  async open(): Promise<void> {
    await inRecords('files', 'readonly', (all) => all.count(RECORDINGS));
  },

  async write(url: string, content: Blob | string): Promise<string> {
    const blob = typeof content === 'string' ? new Blob([content], { type: 'text/plain' }) : content;
    const stored: StoredFile = {
      bytes: await blob.arrayBuffer(),
      type: blob.type || mimeType(url),
      time: Date.now(),
    };
    await inRecords('files', 'readwrite', (all) => all.put(stored, url));
    return url;
  },

  /** Stores a recording of the camera under a new name. */
  writeRecording(recording: Blob): Promise<string> {
    const ending = recording.type.startsWith('video/mp4') ? 'mp4' : 'webm';
    return files.write(`${recordingAt(new Date())}.${ending}`, recording);
  },

  async file(url: string): Promise<File> {
    const stored = await inRecords<StoredFile | undefined>('files', 'readonly', (all) => all.get(url));
    if (!stored) throw new Error(`There is no file ${url}`);
    return new File([stored.bytes], nameOf(url), { type: stored.type, lastModified: stored.time });
  },

  async remove(url: string): Promise<void> {
    const count = await inRecords('files', 'readonly', (all) => all.count(url));
    if (count === 0) throw new Error(`There is no file ${url}`);
    await inRecords('files', 'readwrite', (all) => all.delete(url));
  },

  /** Removes all files of a folder, such as "device:/cache/". */
  async removeFolder(folder: string): Promise<void> {
    await inRecords('files', 'readwrite', (all) => all.delete(IDBKeyRange.bound(folder, `${folder}\uffff`)));
  },

  async asDataUrl(file: Blob | string): Promise<string> {
    const blob = typeof file === 'string' ? await files.file(file) : file;
    return new Promise((resolve, reject) => {
      const reader = new FileReader();
      reader.onload = () => resolve(String(reader.result));
      reader.onerror = () => reject(reader.error);
      reader.readAsDataURL(blob);
    });
  },

  /**
   * Deletes recordings of earlier runs that nothing waits to send: the user cannot see or delete them.
   * Recordings of this run stay, since a change may name them any moment. `named`: the files that the changes of
   * all users of the device name.
   */
  async removeRecordingsExcept(named: Iterable<string>): Promise<void> {
    const kept = new Set(named);
    const earlier = IDBKeyRange.bound(RECORDINGS, startOfRun);
    const urls = await inRecords('files', 'readonly', (all) => all.getAllKeys(earlier));
    for (const url of urls.map(String)) if (!kept.has(url)) await files.remove(url);
  },
};
