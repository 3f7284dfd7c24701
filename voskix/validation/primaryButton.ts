// The buttons that save, and what validation does to them.
import $ from 'jquery';
import { getField, hasError, isEmpty, isValid } from './fields';

/** The buttons that validation has disabled, with the value "true". Whoever else disables one writes another value. */
const disabledHere = new WeakSet<Element>();

/** Disables buttons, or enables those that were disabled here. What the page has disabled stays so. */
export function setBlocked(buttons: Iterable<Element>, isBlocked: boolean): void {
  for (const button of buttons)
    if (isBlocked && !button.hasAttribute('disabled')) {
      disabledHere.add(button);
      button.setAttribute('disabled', 'true');
    } else if (!isBlocked && disabledHere.delete(button) && button.getAttribute('disabled') === 'true')
      button.removeAttribute('disabled');
}

/** The buttons that save a dialog. Those in its body have tasks of their own. */
export const savingButtons = (dialog: JQuery): JQuery =>
  dialog.find('.btn-modal-primary').not('.modal-body *');

function isSeen(field: JQuery): boolean {
  const drawn = getField(field);
  // A select or check box may be hidden behind what is drawn in its place.
  const [element] = drawn.is('select, :checkbox') ? drawn.parent() : drawn;
  return element?.checkVisibility?.() ?? true;
}

/** The fields on which it depends whether a dialog can be saved. */
export const decidingFields = (dialog: JQuery): JQuery[] =>
  [...dialog.find('[data-validate]').not('.datagrid-filter-wrapper *, :disabled')]
    .map((each) => $(each))
    .filter(isSeen);

/** A required field that is still empty is no mistake yet, and gets no message. */
export const isAwaited = (field: JQuery): boolean => field.hasClass('required') && isEmpty(field);

/** Disables a dialog's primary button while a field that is seen is invalid, or required and empty. It runs no rule. */
export function setPrimaryBtn(dialog: JQuery, button = savingButtons(dialog)): void {
  const buttons = button.not('.no-validation');
  if (!buttons.length) return;
  const isBlocked = decidingFields(dialog).some(
    (field) => isAwaited(field) || !isValid(field) || hasError(field),
  );
  setBlocked(buttons, isBlocked);
}
