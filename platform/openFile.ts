import { files } from './files';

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
const ADDRESS_LIFE_MS = 60_000;

/** Shows a stored file in a window of its own; what no browser shows, or may show, is saved instead. */
export async function openFile(url: string, mimeType: string): Promise<void> {
  const file = await files.file(url);
  const type = mimeType.split(';')[0]?.trim().toLowerCase() ?? '';
  // The type asked for rules, whatever the file says about itself.
  if (SHOWN_TYPES.has(type) && window.open(addressOf(new Blob([file], { type })))) return;
  saveFile(file.name, file); // also when the browser refuses a window without a recent tap
}

export function saveFile(name: string, content: Blob): void {
  const link = document.createElement('a');
  link.href = addressOf(content);
  link.download = name;
  link.click();
}

/** How long a file's address stays valid: long enough for a slow device to read it. */
function addressOf(blob: Blob): string {
  const address = URL.createObjectURL(blob);
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFE_MS);
  return address;
}
