/*
 * Gets a document onto the device and opens it. A download stores its file through LocalCache
 * under the document's id, and opening starts from that record alone, so it also works without the
 * network. Failures end as toasts and a false result instead of reaching the caller as errors.
 */
import { files } from 'platform/files';
import { openFile } from 'platform/openFile';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { DocumentFiles } from 'tavrin-common/common/device/DocumentFiles';
import { isPage } from 'tavrin-common/common/device/isPage';
import type { KabroConnectionSettings } from 'tavrin-common/common/records/session';
import { zelk } from 'tavrin-common/core/zelk';
import { refusalStatus } from 'tavrin-common/services/executor/errorText';
import { KabroService } from 'tavrin-common/services/KabroService';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { dropFile } from '../capture/fileUploads';
import { failureText } from '../failureText';
import type { DocumentFile } from './documentSections';

export const TOAST_MS = 3500;

const complain = (words: string, error: unknown): void =>
  ToastActionCreator.displayToast(words + failureText(error), TOAST_MS, 'error');

const sayNotHere = (): void =>
  ToastActionCreator.displayToast(
    text(
      'Label_DocumentNotOnDevice',
      'This document is not on the device. Open it once while you are online.',
    ),
    TOAST_MS,
    'info',
  );

/** Opens the device's copy of a document. Gives false when that fails, having said so. */
export async function openDocument(documentId: string, code: 'ERR-1' | 'ERR-2' = 'ERR-2'): Promise<boolean> {
  try {
    const copy = await LocalCache.getAttachment(documentId);
    if (!copy) throw new Error('The file is not on this device.');
    // A proved copy is opened without looking at its content. Another is read first, and the error
    // thrown for a page lands in the catch below, so it ends as a toast like other failures.
    if (!DocumentFiles.isProved(copy.uri) && (await isPage(await files.file(copy.uri))))
      throw new Error('The file is a page of the network. Download it again.');
    // A false answer is no failure here: the user is told where to find the file, and the result
    // stays true.
    if (!(await openFile(copy.uri, copy.mimetype)))
      ToastActionCreator.displayToast(
        text('Label_SavedInDownloads', 'Saved in the downloads of this device. Open it there.'),
        TOAST_MS,
      );
    return true;
  } catch (error) {
    complain(`[${code}] Failed to open file: `, error);
    return false;
  }
}

async function keepCopy(
  { id, pid, filename, mimetype, url }: DocumentFile,
  settings: KabroConnectionSettings,
  signal: AbortSignal,
): Promise<void> {
  const older = await LocalCache.getAttachment(id);
  const download = (from: string) => KabroService.downloadFileFromKabro(filename, from, signal, id);
  const uri = await download(url).catch(async (error) => {
    // Without a refusal status a new address would not help, so the error goes on. A refusal leads
    // to one search and one more download, whose own failure is not caught here.
    if (refusalStatus(error) === undefined) throw error;
    // The server lends an address for minutes, and gives a new one with the document.
    const found = await KabroService.searchItem(settings, id);
    const present = found?.resrs?.res[0]?.url;
    if (!present) throw error;
    return download(present);
  });
  await LocalCache.storeAttachment(id, pid, filename, mimetype, uri);
  // The older file goes last, so a failed download leaves it in place. When both addresses are
  // equal the new file has replaced it, and dropping it would delete the fresh copy.
  if (older && older.uri !== uri) dropFile(older.uri);
}

/** Downloads a document, keeps it under its id and opens it. Gives whether the device has it now; says why not. */
export async function downloadDocument(file: DocumentFile, signal: AbortSignal): Promise<boolean> {
  // The code tells which step failed: ERR-4 while the settings are read, ERR-3 from the download
  // on.
  let code = 'ERR-4';
  try {
    const settings = await KabroService.getKabroConnectionSettings();
    code = 'ERR-3';
    await keepCopy(file, settings, signal);
  } catch (error) {
    // The else belongs to the inner if, so an aborted download says nothing at all.
    if (!signal.aborted)
      if (zelk.isOnline()) complain(`[${code}] Failed to download file: `, error);
      else sayNotHere();
    return false;
  }
  // An abort that comes after the copy was stored gives true without opening it.
  return signal.aborted || openDocument(file.id, 'ERR-1');
}
