import { files } from './files';
import { addressOf, saveFile } from './saveFile';

/**
 * The media types that a browser shows without running anything. Markup would run as our own page and read our data, and
 * a browser takes a text that only begins like one of these for markup: "image/png,text/html".
 */
const SHOWN_TYPES: ReadonlySet<string> = new Set([
  ...['avif', 'bmp', 'gif', 'heic', 'heif', 'jpeg', 'jpg', 'png', 'webp'].map((name) => `image/${name}`),
  ...['aac', 'mp3', 'mp4', 'mpeg', 'ogg', 'wav', 'webm'].map((name) => `audio/${name}`),
  ...['mp4', 'ogg', 'quicktime', 'webm'].map((name) => `video/${name}`),
  'application/pdf',
  'text/plain',
]);
const DRAWING = 'image/svg+xml';

/** A page that shows a drawing as a picture: as such it runs none of its scripts, and its address is not of our origin. */
async function pageWithDrawing(file: Blob): Promise<Blob> {
  const address = await files.asDataUrl(new Blob([file], { type: DRAWING }));
  return new Blob([`<!doctype html><img src="${address}" alt="" width="100%">`], { type: 'text/html' });
}

/**
 * Shows a stored file in a window of its own. What no browser shows, or may show, is saved among the downloads instead.
 * Gives whether it is shown.
 */
export async function openFile(url: string, mimeType: string): Promise<boolean> {
  const file = await files.file(url);
  const type = mimeType.split(';')[0]?.trim().toLowerCase() ?? '';
  // The type asked for rules, whatever the file says about itself.
  const shown = SHOWN_TYPES.has(type)
    ? new Blob([file], { type })
    : type === DRAWING && (await pageWithDrawing(file));
  if (shown && window.open(addressOf(shown))) return true;
  saveFile(file.name, file); // also when the browser refuses a window without a recent tap
  return false;
}
