// The keys that press a button while Ctrl is held.
import $ from 'jquery';
import { openPressedLink } from '../commands/links';
import type { Editor } from '../Editor';
import { buttonOf } from './buttons';
import { press } from './toolbar';

interface Shortcut {
  plain?: string;
  shifted?: string;
  /** The browser never gets the key, even where the toolbar lacks the button. */
  isTaken?: boolean;
}
const always = (action: string, isTaken = false): Shortcut => ({ plain: action, shifted: action, isTaken });

/** The shortcuts by key code, which stays the same under Shift and in other alphabets. */
const SHORTCUTS: Readonly<Record<number, Shortcut>> = {
  66: always('bold', true), // B
  73: { plain: 'italic', shifted: 'image', isTaken: true }, // I
  85: always('underline', true), // U
  69: always('justifyCenter'), // E
  76: { plain: 'justifyLeft', isTaken: true }, // L
  82: always('justifyRight'), // R
  72: always('anchor', true), // H
  81: always('append-blockquote'), // Q
  55: { shifted: 'insertunorderedlist', isTaken: true }, // 7
  56: { shifted: 'insertorderedlist' }, // 8
  32: always('clearFormatting'), // Space
  192: always('source'), // `
};

/** Presses the button of an action. The key is then used up: Ctrl+R would also reload the page, and lose the text. */
export function triggerClick(this: Editor, event: { preventDefault(): void }, action: string): void {
  const button = buttonOf(this, action);
  if (!button.is(':enabled')) return;
  event.preventDefault();
  press(this, button);
}

export function setupKeyboardEvents(this: Editor): Editor {
  this.listen(this.element.add(this.textarea ?? $()), 'keydown.editing', (event) => {
    // AltGr comes as Ctrl with Alt, and types "@" and "€" on many keyboards.
    const shortcut = event.ctrlKey && !event.altKey && SHORTCUTS[event.which];
    if (!shortcut) return;
    if (shortcut.isTaken) event.preventDefault();
    const action = event.shiftKey ? shortcut.shifted : shortcut.plain;
    if (action) this.triggerClick(event, action === 'source' && this.sourceViewActive() ? 'visual' : action);
  });
  this.on('mousedown.editing', 'a', openPressedLink);
  return this;
}
