/** Changes the text of a field at its caret and tells of it, as a browser does before and after. */
function edit(
  input: HTMLInputElement,
  inputType: string,
  data: string | null,
  [start, end]: readonly [number, number],
): void {
  const event = { data, inputType, bubbles: true, cancelable: true };
  if (!input.dispatchEvent(new InputEvent('beforeinput', event))) return;
  // Browsers select what was dropped.
  input.setRangeText(data ?? '', start, end, inputType === 'insertFromDrop' ? 'select' : 'end');
  input.dispatchEvent(new InputEvent('input', event));
}
const selectionOf = (input: HTMLInputElement): [start: number, end: number] => [
  input.selectionStart ?? 0,
  input.selectionEnd ?? 0,
];

/** Puts a text in at the caret of a field, as a key, a paste ("insertFromPaste") or dictating does. */
export function insert(input: HTMLInputElement, data: string, inputType = 'insertText'): void {
  edit(input, inputType, data, selectionOf(input));
}

/** Types a text key by key. */
export function type(input: HTMLInputElement, text: string): void {
  for (const data of text) insert(input, data);
}

/** Deletes the character before the caret, or the selection. */
export function backspace(input: HTMLInputElement): void {
  const [start, end] = selectionOf(input);
  edit(input, 'deleteContentBackward', null, [start === end ? Math.max(0, start - 1) : start, end]);
}

/** Deletes the character behind the caret, or the selection. */
export function deleteForwards(input: HTMLInputElement): void {
  const [start, end] = selectionOf(input);
  edit(input, 'deleteContentForward', null, [
    start,
    start === end ? Math.min(input.value.length, end + 1) : end,
  ]);
}
