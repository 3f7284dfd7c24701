import type { ClipboardEvent } from 'react';
import { ToastActionCreator } from '../../notices/ToastActionCreator';
import { text } from '../../text';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Says so if a text of this length is too long for its field, which keeps a part of it. */
export function sayIfCut({ maxLength, labels }: Field, length: number): void {
  if (maxLength < 0 || length <= maxLength) return;
  const words = text('MessageBox_CharacterLimitAllowed', 'At most {0} characters are allowed.', maxLength);
  ToastActionCreator.displayToast([labels?.[0]?.textContent, words].filter(Boolean).join(': '));
}

/** The browser itself cuts what is pasted, before the field hears of it. */
export function sayIfPasteIsCut({ clipboardData, currentTarget: box }: ClipboardEvent<Field>): void {
  const pasted = clipboardData.getData('text').replaceAll('\r', '').trimEnd();
  const replaced = Number(box.selectionEnd) - Number(box.selectionStart);
  sayIfCut(box, box.value.length - replaced + pasted.length);
}
