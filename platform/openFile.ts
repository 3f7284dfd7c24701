import { files } from './files';
import { addressOf, saveFile } from './saveFile';

/** The types of pictures and recordings. A browser takes "image/png,text/html" for markup, which would run as our own page. */
const MEDIA = /^(?:image|audio|video)\/[\w.-]+$/;
const DRAWING = 'image/svg+xml';

const succeeds = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  );

/** Whether this browser shows such a file in a window, without running anything. */
async function isShown(file: Blob, type: string): Promise<boolean> {
  if (type === 'text/plain') return true;
  if (type === 'application/pdf') return navigator.pdfViewerEnabled;
  if (!MEDIA.test(type)) return false;
  if (type.startsWith('image/')) return succeeds(createImageBitmap(file));
  return document.createElement('video').canPlayType(type) !== '';
}

/** A page that shows a drawing as a picture: as such it runs none of its scripts, and its address is not of our origin. */
async function pageWithDrawing(file: Blob): Promise<Blob> {
  const address = await files.asDataUrl(new Blob([file], { type: DRAWING }));
  return new Blob([`<!doctype html><img src="${address}" alt="" width="100%">`], { type: 'text/html' });
}

/** Gives the file for a window of its own, if it can be shown there. The type asked for rules, whatever it says about itself. */
async function forWindow(file: Blob, type: string): Promise<Blob | undefined> {
  if (type === DRAWING) return pageWithDrawing(file);
  if (!(await isShown(file, type))) return undefined;
  const decode = (bytes: ArrayBuffer) => new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  const isUtf8 = type === 'text/plain' && (await succeeds(file.arrayBuffer().then(decode)));
  return new Blob([file], { type: isUtf8 ? `${type};charset=utf-8` : type });
}

/**
 * Shows a stored file in a window of its own. What this browser does not show is saved among the downloads instead, under
 * its own name. Gives whether it is shown.
 */
export async function openFile(url: string, mimeType: string): Promise<boolean> {
  const file = await files.file(url);
  const shown = await forWindow(file, mimeType.split(';')[0]?.trim().toLowerCase() ?? '');
  if (shown && window.open(addressOf(shown))) return true;
  saveFile(file.name, file); // also when the browser refuses a window without a recent tap
  return false;
}
