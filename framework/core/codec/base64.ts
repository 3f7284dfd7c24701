import { ZelkError } from '../errors';

/** Base64 of a text's UTF-16 code units, low byte first: the form in which the server keeps notes and settings. */
export const base64 = {
  /** Lines end in LF, no byte-order mark. */
  encode(text: string): string {
    const unix = text.replaceAll('\r\n', '\n');
    const pieces: string[] = [];
    for (let at = 0; at < unix.length; at++) {
      const unit = unix.charCodeAt(at);
      pieces.push(String.fromCharCode(unit & 0xff, unit >> 8));
    }
    return btoa(pieces.join(''));
  },

  /** A byte-order mark at the start decides which byte comes first. */
  decode(encoded: string): string {
    let bytes: string;
    try {
      bytes = atob(encoded);
    } catch {
      throw new ZelkError('The text is not base64');
    }
    const mark = bytes.slice(0, 2);
    const isHighFirst = mark === '\xfe\xff';
    const units: string[] = [];
    for (let at = isHighFirst || mark === '\xff\xfe' ? 2 : 0; at + 1 < bytes.length; at += 2) {
      const [first, second] = [bytes.charCodeAt(at), bytes.charCodeAt(at + 1)];
      units.push(String.fromCharCode(isHighFirst ? (first << 8) | second : (second << 8) | first));
    }
    return units.join('');
  },

  /** Decodes somebody's notes. A text that is no base64 is given as it came: it may be all there is. */
  read(notes: string): string {
    try {
      return base64.decode(notes);
    } catch {
      return notes;
    }
  },
};
