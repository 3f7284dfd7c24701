import $ from 'jquery';

/** The character that a key types, in the user's own keyboard layout; the empty text for all other keys. */
export function actualChar(event: { key?: string }): string {
  const key = event.key ?? '';
  return [...key].length === 1 ? key : '';
}
$.extend({ actualChar });

declare global {
  interface JQueryStatic {
    actualChar: typeof actualChar;
  }
}
