// The button row of a dialog.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { uniqueId } from '../../core/uniqueId';
import { Locale } from '../../locale/Locale';
import { findComponentsOnElements } from '../../page/findComponents';
import { decidingFields, isAwaited, savingButtons, setPrimaryBtn } from '../../validation/primaryButton';
import { type RuleRun, validate } from '../../validation/validate';
import { whenJudged } from '../../validation/whenJudged';
import { ButtonSet } from '../buttonset/ButtonSet';
import type { Modal } from './Modal';
import type { ModalButton } from './settings';

const WITH_POPUP = ['datepicker', 'dropdown', 'popupmenu', 'timepicker', 'tooltip', 'popover'];
const SELF_ACTING = '[data-ng-click], [ng-click], [onclick], [type="submit"], form button:not([type])';
const OPENS_POPUP = '.btn-menu, .btn-actions, .colorpicker, .fontpicker';

export const primaryOf = ({ element }: Modal): JQuery => element.find('.modal-buttonset .btn-modal-primary');

export function openSubComponents({ element }: Modal): object[] {
  const found = findComponentsOnElements(element.find('*'), ['isOpen', 'visible'], WITH_POPUP);
  return [...new Set(found.map(({ control }) => control))].filter(
    (each) =>
      (typeof each.isOpen === 'function' ? each.isOpen() : each.isOpen) === true ||
      (each.isPopover && each.visible),
  );
}

const cancels = (button: JQuery): boolean =>
  button.is('[class*="cancel"]') || button.text().trim() === Locale.translate('Cancel');

/** Lets a click run the entry's callback, or else close the dialog, unless the button has a task of its own. */
export function bindButton(modal: Modal, button: JQuery, { click }: ModalButton = {}): void {
  const [dialog] = modal.element;
  let isJudged = false;
  button.off('click.modal.row');
  modal.listen(button, 'click.row', (event) => {
    if (button.is(':disabled')) return; // by the page's own handler, which closes the dialog itself
    modal.isAnswering = true;
    modal.isCancelled = cancels(button);
    if (click && dialog) click.call(dialog, event, modal);
    if (click || button.is(`${SELF_ACTING}, ${OPENS_POPUP}`) || modal.openSubComponents.length) return;
    modal.close();
  });
  // Before the page's own handlers: they would save what is refused here, or save twice.
  button.bindFirst(`click.row.modal.${modal.uid}`, (event) => {
    // What was just typed has not been validated yet.
    const runs = !isJudged && button.is(savingButtons(modal.element)) ? modal.disableSubmit() : [];
    // What the markup says has run already, and would run again with the answer.
    const waits = !button.is('.no-validation, [onclick]');
    const isAsking = waits && runs.some((run) => run.state() === 'pending');
    if (!isAsking && !button.is(':disabled')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (isAsking) pressWhenJudged(runs);
  });

  /** Presses the button again once a server has answered, unless the dialog was to be closed meanwhile. */
  function pressWhenJudged(runs: readonly RuleRun[]): void {
    const isCurrent = modal.ticket('saving');
    const press = (isValid: boolean): void => {
      isJudged = isValid && isCurrent();
      if (isJudged) button[0]?.click();
      isJudged = false;
    };
    whenJudged(modal.element, () => modal.disableSubmit(), press, runs);
  }
}

/** The row that the dialog has, or a new one after its body. */
export function rowOf(modal: Modal): JQuery {
  const { element, settings } = modal;
  const row = element.find('.modal-buttonset').first();
  if (row.length) return row;
  const classes = `${settings.useFlexToolbar ? 'toolbar-section ' : ''}modal-buttonset`;
  return modal.own($('<div>').addClass(classes).insertAfter(element.find('.modal-body').first().parent()));
}

function partNameOf(button: JQuery): string | undefined {
  if (button.is('[class*="primary"]')) return 'primary';
  return cancels(button) ? 'cancel' : button.attr('id');
}

const withIcons = (entries: readonly ModalButton[]): ModalButton[] =>
  entries.map((entry) => ({ ...entry, icon: entry.icon?.replace(/^#/, '') }));

/** Draws the row anew for new entries. Buttons of the markup stay, and get the entries' tasks. */
export function renewButtons(modal: Modal): void {
  const { buttonsetAPI: row, settings } = modal;
  if (row && !row.settings.detectHTMLButtons) row.updated({ buttons: withIcons(settings.buttons ?? []) });
  modal.renderButtonset();
}

export function renderButtonset(this: Modal): void {
  let entries = this.settings.buttons ?? [];
  if (!this.buttonsetAPI) {
    const isInMarkup = this.element.find('.modal-buttonset').length > 0;
    if (!isInMarkup && !entries.length) return;
    this.buttonsetElem = rowOf(this);
    this.buttonsetAPI = new ButtonSet(this.buttonsetElem[0], {
      style: 'modal',
      detectHTMLButtons: isInMarkup,
      buttons: isInMarkup ? [] : withIcons(entries),
    });
    if (isInMarkup) entries = this.buttonsetAPI.buttons.map((button) => button.toData());
  }
  const { buttons } = this.buttonsetAPI;
  for (const [index, { element: button }] of buttons.entries()) {
    button.css('width', `${100 / buttons.length}%`);
    const entry = entries[index];
    if (!entry) continue;
    button.attr({ id: entry.id || button.attr('id') || uniqueId(button, 'button', 'modal') });
    if (entry.tabindex !== undefined) button.attr('tabindex', entry.tabindex);
    if (entry.validate) button.addClass('no-validation');
    if (!entry.attributes) addAttributes(button, this, this.settings.attributes, partNameOf(button));
    bindButton(this, button, entry);
  }
}

/** Runs the rules of what is entered, and disables the primary button while a field is invalid, or required and empty. */
export function disableSubmit(this: Modal): RuleRun[] {
  const { element } = this;
  const entered = decidingFields(element).filter((field) => !isAwaited(field));
  const runs = entered.flatMap((field) => validate(field, false, 0));
  setPrimaryBtn(element);
  return runs;
}
