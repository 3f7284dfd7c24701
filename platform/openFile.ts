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

/** Shows a stored file in a window of its own; what no browser shows, or may show, is saved instead. */
export async function openFile(url: string, mimeType: string): Promise<void> {
  const file = await files.file(url);
  const type = mimeType.split(';')[0]?.trim().toLowerCase() ?? '';
  // The type asked for rules, whatever the file says about itself.
  if (SHOWN_TYPES.has(type) && window.open(addressOf(new Blob([file], { type })))) return;
  saveFile(file.name, file); // also when the browser refuses a window without a recent tap
}
