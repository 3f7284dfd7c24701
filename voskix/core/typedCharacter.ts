import $ from 'jquery';

/** The character that a key types, in the user's own keyboard layout; the empty text for all other keys. */
export function actualChar(event: { key?: string }): string {
  const key = event.key ?? '';
  return [...key].length === 1 ? key : '';
}
$.extend({ actualChar });

/** Whether a key belongs to an input method that is composing a word. */
export const isComposing = ({ originalEvent }: JQuery.TriggeredEvent): boolean =>
  (originalEvent as KeyboardEvent | undefined)?.isComposing === true;

declare global {
  interface JQueryStatic {
    actualChar: typeof actualChar;
  }
}
