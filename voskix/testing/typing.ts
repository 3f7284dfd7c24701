/** Puts a text in at the caret of a field and tells of it, as a browser does for a key or a paste. */
export function insert(input: HTMLInputElement, data: string): void {
  const event = { data, inputType: 'insertText', bubbles: true };
  input.dispatchEvent(new InputEvent('beforeinput', event));
  input.setRangeText(data, input.selectionStart ?? 0, input.selectionEnd ?? 0, 'end');
  input.dispatchEvent(new InputEvent('input', event));
}

/** Types a text key by key. */
export function type(input: HTMLInputElement, text: string): void {
  for (const data of text) insert(input, data);
}

/** Deletes the character before the caret, or the selection. */
export function backspace(input: HTMLInputElement): void {
  const [start, end] = [input.selectionStart ?? 0, input.selectionEnd ?? 0];
  input.setRangeText('', start === end ? Math.max(0, start - 1) : start, end, 'end');
  input.dispatchEvent(new InputEvent('input', { inputType: 'deleteContentBackward', bubbles: true }));
}
