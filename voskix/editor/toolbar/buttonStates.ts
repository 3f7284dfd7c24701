// The buttons show what the selected text is.
import { controlOf } from '../../core/Control';
import { isCommandOn, TEXT_FORMATS } from '../commands/command';
import type { Editor } from '../Editor';
import { pathInside } from '../selection';
import { EDITOR_PARENT_ELEMENTS } from '../settings';
import { buttonOf, buttonsOf } from './buttons';

/** The buttons that switch something on and off, and say which to a screen reader. */
const SWITCHES = '[data-element]:not([data-modal], .colorpicker-editor-button), [data-action^="justify"]';

/**
 * The class goes to each button given, but "aria-pressed" only to those that SWITCHES matches, as
 * "true" or "false". A button that opens a dialog or a colour picker is not announced as a switch.
 */
export function setActive(buttons: JQuery, isActive: boolean): void {
  buttons.toggleClass('is-active', isActive).filter(SWITCHES).attr('aria-pressed', String(isActive));
}

export function hideToolbarActions(this: Editor): void {
  setActive(buttonsOf(this), false);
}

export function activateButton(this: Editor, tag: string): void {
  setActive(
    buttonsOf(this).filter((_index, button) => button.dataset.element === tag),
    true,
  );
}

/**
 * The font picker shows the style of the last supported tag on the path from the selection. With
 * no such tag, select is not called.
 */
export function checkButtonState(this: Editor, action: string): void {
  if (!document.queryCommandState) return;
  const picker = controlOf(this.fontPickerElem, 'fontpicker');
  if (action !== 'fontStyle' || !picker) {
    setActive(buttonOf(this, action), isCommandOn(action));
    return;
  }
  const tags = pathInside(this, this.getSelectionParentElement()).map((each) => each.localName);
  const outermost = tags.findLast((tag) => picker.supportedTagNames.includes(tag));
  if (outermost) picker.select(picker.getStyleByTagName(outermost), true);
}

/**
 * Clearing comes first because the walk at the end only switches buttons on. It would leave a
 * button lit after the selection has moved out of its element.
 */
export function checkActiveButtons(this: Editor): void {
  this.hideToolbarActions();
  for (const action of [...TEXT_FORMATS, 'justifyLeft', 'justifyCenter', 'justifyRight'])
    this.checkButtonState(action);
  if (this.fontPickerElem) this.checkButtonState('fontStyle');
  this.checkColorButtonState('foreColor');
  if (buttonOf(this, 'backColor').length) this.checkColorButtonState('backColor');

  const parent = this.getSelectedParentElement();
  // The editor's own element is added as the last stop. Without a selected parent the list is
  // empty and nothing more lights up.
  for (const { localName: tag } of parent ? [...pathInside(this, parent), ...this.element] : []) {
    // Standing before the break, this lights the quote button even if the tag is one that ends the
    // walk.
    if (tag === 'blockquote') setActive(buttonOf(this, 'append-blockquote'), true);
    if (EDITOR_PARENT_ELEMENTS.includes(tag)) break;
    this.activateButton(tag);
  }
}
