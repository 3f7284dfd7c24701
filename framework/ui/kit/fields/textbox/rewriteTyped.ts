import { sayIfCut } from './sayIfCut';

/** Puts what is kept of a typed text into its box, with the caret still beside what was typed. */
export function rewriteTyped(box: HTMLInputElement | HTMLTextAreaElement, kept: string): void {
  const typed = box.value;
  if (kept === typed) return;
  sayIfCut(box, typed.length);
  const caret = Math.max(0, (box.selectionStart ?? typed.length) - (typed.length - kept.length));
  box.value = kept;
  box.setSelectionRange(caret, caret);
}
