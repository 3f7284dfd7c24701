// Offering a text to the user as a file.
import { saveFile } from 'platform/saveFile';

const SPREADSHEET = 'application/vnd.ms-excel';

/** The text as the address of a spreadsheet. */
export function base64(text: string): string {
  // `btoa` throws on characters above 255, so each UTF-8 byte becomes one character: "é" turns
  // into two, 0xC3 and 0xA9.
  const bytes = Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join('');
  return typeof btoa === 'function'
    ? `data:${SPREADSHEET};base64,${btoa(bytes)}`
    : `data:${SPREADSHEET};,${bytes}`;
}

function blobOf(text: string, fileName: string, isUtf16: boolean): Blob {
  // Anything from a "?" or "#" on is cut first, so "a.csv?v=1.2" gives "csv".
  const extension = /\.([^.]*)$/.exec(fileName.replace(/[?#].*/s, ''))?.[1] ?? '';
  // A spreadsheet extension wins over `isUtf16`.
  if (/\bxlsx?\b/.test(extension)) return new Blob([text], { type: `${SPREADSHEET};charset=utf-8;` });
  if (!isUtf16) return new Blob([text], { type: 'application/csv;charset=utf-8;' });
  const marked = `\ufeff${text}`;
  const bytes = new DataView(new ArrayBuffer(marked.length * 2));
  // Little-endian, as the type below declares. "A" with its mark fills four bytes: FF FE 41 00.
  for (let at = 0; at < marked.length; at++) bytes.setUint16(at * 2, marked.charCodeAt(at), true);
  return new Blob([bytes], { type: 'text/plain;charset=UTF-16LE;' });
}

export function save(text: string, fileName: string, isUtf16 = false): void {
  saveFile(fileName, blobOf(text, fileName, isUtf16));
}
