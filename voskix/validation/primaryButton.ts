// The buttons that save, and what validation does to them.
import $ from 'jquery';
import { controlling, getField, hasError, isEmpty, isValid, NAMED_FILES, REQUIRED } from './fields';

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

/** The buttons of a dialog that can be pressed, or could be if its fields were in order. */
export const offeredButtons = (dialog: JQuery): JQuery =>
  dialog
    .find('button')
    .not('.modal-body *')
    .filter((_index, each) => !each.hasAttribute('disabled') || disabledHere.has(each));

const SECTIONS = '.tab-panel, .accordion-pane, .expandable-pane';
/** The menus of tabs. A closed one hides none of the tabs that it offers. */
const MENUS = '.popupmenu, .popupmenu-wrapper';

/** Tells whether the page has hidden a part of a dialog. What stands in another tab or a folded section is still there. */
function isHidden(part: JQuery, dialog: JQuery): boolean {
  return [...part.parentsUntil(dialog), ...part].some((each) => {
    if (each.matches(MENUS) || getComputedStyle(each).display !== 'none') return false;
    if (!each.matches(SECTIONS)) return true;
    const openers = controlling($('[aria-controls]'), each.id).filter(
      (_index, opener) => !each.contains(opener),
    );
    return !openers.length || openers.is('.is-disabled, .is-disabled *') || isHidden(openers.first(), dialog);
  });
}

/** The fields on which it depends whether a dialog or form can be saved. */
export const decidingFields = (dialog: JQuery): JQuery[] =>
  [...dialog.find('[data-validate]').not(`.datagrid-filter-wrapper *, :disabled, ${NAMED_FILES}`)]
    .map((each) => $(each))
    .filter((field) => {
      const drawn = getField(field);
      // A select or check box may be hidden behind what is drawn in its place.
      return !isHidden(drawn.is('select, :checkbox') ? drawn.parent() : drawn, dialog);
    });

/** A required field that is still empty is no mistake yet, and gets no message. */
export const isAwaited = (field: JQuery): boolean => field.is(REQUIRED) && isEmpty(field);

/** Disables a dialog's primary button while one of its fields is invalid, or required and empty. It runs no rule. */
export function setPrimaryBtn(dialog: JQuery, button = savingButtons(dialog)): void {
  const buttons = button.not('.no-validation');
  if (!buttons.length) return;
  const isBlocked = decidingFields(dialog).some(
    (field) => isAwaited(field) || !isValid(field) || hasError(field),
  );
  setBlocked(buttons, isBlocked);
}
