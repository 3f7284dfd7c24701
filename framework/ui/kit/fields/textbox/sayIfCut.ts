import { ToastActionCreator } from '../../notices/ToastActionCreator';
import { text } from '../../text';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Says so if a text of this length is too long for its field, which keeps a part of it. */
export function sayIfCut({ maxLength, labels }: Field, length: number): void {
  if (maxLength < 0 || length <= maxLength) return;
  const words = text('MessageBox_CharacterLimitAllowed', 'At most {0} characters are allowed.', maxLength);
  const notice = [labels?.[0]?.textContent, words].filter(Boolean).join(': ');
  // One that came anew with each letter would flicker.
  if (!ToastActionCreator.isShown(notice))
    ToastActionCreator.displayToast(notice, undefined, undefined, notice);
}

/** The browser itself cuts what is typed or pasted, before the field hears of it. */
function sayIfInputIsCut({ data, currentTarget }: InputEvent): void {
  const box = currentTarget as Field;
  const added = data?.replaceAll('\r', '').trimEnd();
  const replaced = Number(box.selectionEnd) - Number(box.selectionStart);
  if (added) sayIfCut(box, box.value.length - replaced + added.length);
}

/** A ref that hears the browser's own event: React's `onBeforeInput` also comes once a phone's keyboard has put a word there. */
export const sayWhatIsCut = (box: Field | null): void =>
  box?.addEventListener('beforeinput', sayIfInputIsCut as EventListener);
