// Moving elements about while somebody types in one of them.

/** What an element hears of leaving the page and coming back. */
const OF_FOCUS = ['blur', 'focusout', 'focus', 'focusin', 'change'];

/**
 * Runs a change that takes elements out of the page and puts them back. The element with the focus has it again afterwards,
 * or the one that stands for it by then, with its caret. Nobody hears that it was gone: a field would put its half-typed text
 * in order.
 */
export function keepingFocus(
  change: () => void,
  successorOf: (focused: Element) => Element | undefined = () => undefined,
): void {
  const focused = document.activeElement;
  const field =
    focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement ? focused : undefined;
  const [start = null, end = null] = [field?.selectionStart, field?.selectionEnd];
  let target = focused;
  const silence = (event: Event): void => {
    if (event.target === focused || event.target === target) event.stopImmediatePropagation();
  };
  for (const name of OF_FOCUS) window.addEventListener(name, silence, true);
  try {
    change();
    target = (focused && successorOf(focused)) ?? focused;
    if (!(target instanceof HTMLElement) || target === document.activeElement || !target.isConnected) return;
    target.focus({ preventScroll: true });
    // A button and some kinds of fields have no caret that can be set.
    if (start !== null) (target as Partial<HTMLInputElement>).setSelectionRange?.(start, end);
  } finally {
    for (const name of OF_FOCUS) window.removeEventListener(name, silence, true);
  }
}

/**
 * Notes where the focus is. The result tells whether it still is there: who has gone on meanwhile must not find it in what a
 * late answer has opened, where the next key would choose something. The element that has asked may get it meanwhile: some
 * browsers give a tapped button none, and the page does.
 */
export function watchFocus(asking?: JQuery): () => boolean {
  const { activeElement } = document;
  return () => document.activeElement === activeElement || asking?.is(':focus') === true;
}

/** What somebody types or chooses in. A button is none. */
export const FIELDS =
  'input:not([type="button"], [type="submit"], [type="reset"], [type="image"]), textarea, select, [contenteditable]:not([contenteditable="false"]), .dropdown';

/** The element with the focus, if somebody types or chooses in it. */
export const fieldInUse = (): Element | undefined => document.activeElement?.closest(FIELDS) ?? undefined;

/** What the keys move about in. Its cells and rows count, and what stands in a cell. */
const PLACES =
  '[role="gridcell"], [role="columnheader"], [role="option"], [role="treeitem"], [role="listitem"]:focus';
/**
 * Whether somebody types, chooses or moves about in something. What the page then adds or removes leaves the focus alone: it
 * would get the next keys.
 */
export const isSomebodyAtWork = (): boolean =>
  Boolean(fieldInUse() ?? document.activeElement?.closest(PLACES));
export const hasNoFocus = (): boolean => !document.activeElement || document.activeElement === document.body;
