// Opening the dialog of a lookup, and following it until it is gone.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { translate } from '../../locale/translate';
import { Modal, type ModalButton } from '../../overlays/modal/Modal';
import { classes } from '../formatters/markup';
import type { Lookup } from './Lookup';
import { addSuffixToAttributes } from './settings';

/**
 * Takes a press on a lookup to a modal with a grid in it, and clears both away afterwards. After
 * the refusals, an opening goes to `click`, waits for `beforeShow` to answer through respond, or
 * goes straight to show. The state sits on the lookup: `isOpen`, `modal`, `grid`, and `chosen` and
 * `isChanged`, which start afresh with each opening. From then on the modal's own events lead:
 * close lowers `isOpen`, and afterclose tears down the grid and lets go of the modal.
 */
export function openDialog(this: Lookup, event?: JQuery.TriggeredEvent): void {
  // One that is still being prepared may never come, and so the next press asks again.
  if (this.isOpen && this.modal) return;
  const { element } = this;
  // A field with `editable: false` is made readonly by buildField itself and has the class to show
  // for it. That one must still open, unlike one the page made readonly.
  const isLocked = (): boolean => this.isDisabled() || (this.isReadonly() && !element.is('.is-not-editable'));
  this.isChanged = false;
  // While this is undefined, selectChosen goes by the input's text. A list from the last opening
  // would hide what was typed since.
  this.chosen = undefined;
  if (this.ask('beforeopen') === false || isLocked()) return;
  const { click, clickArguments, beforeShow, options } = this.settings;
  if (click) {
    click(event, this, clickArguments);
    return;
  }
  if (!beforeShow && !options) return;
  // The dialog of the last opening may still be fading.
  removeDialog(this);
  this.isOpen = true;
  if (beforeShow) {
    this.ask('start');
    // Each press draws a new ticket, so after two presses only the answer to the second counts.
    const isCurrent = this.ticket('opening');
    beforeShow(this, (answer) => isCurrent() && respond(this, answer));
    return;
  }
  show(this);
  this.modal?.element.find('.btn-actions').removeClass('is-selected');
  this.grid?.activateFirstCell();
  this.raise('afteropen', this.modal, this.grid);
  this.settings.validator?.(element, this.modal, this.grid);
}

function respond(lookup: Lookup, answer?: JQuery | false): boolean {
  // A second response would open a second dialog.
  lookup.ticket('opening');
  // A field that was hidden in the meantime counts as giving up. "complete" is asked here too, so
  // that every "start" that gets a current answer is followed by it.
  if (answer === false || !lookup.element.is(':visible')) {
    lookup.isOpen = false;
    lookup.ask('complete');
    return false;
  }
  // Comes before the modal is made, because createModal reads `gridId` and `options`, and this
  // call takes both from the given grid.
  if (answer) lookup.createGrid(answer);
  show(lookup, () => lookup.ask('complete'));
  lookup.settings.validator?.(lookup.element, lookup.modal, lookup.grid);
  return true;
}

function show(lookup: Lookup, whenCreated?: () => void): void {
  lookup.createModal();
  whenCreated?.();
  lookup.raise('open', lookup.modal, lookup.grid);
  lookup.createGrid();
}

/** The markup of the dialog's title. */
function titleOf({ isInlineLabel, label, settings: { title, options } }: Lookup): string {
  const ownText = (): string =>
    label
      .first()
      .contents()
      .filter((_at, node) => !$(node).is(isInlineLabel ? '.audible' : 'span'))
      .text();
  if (label.length) return escapeHTML(ownText().trim());
  return title || escapeHTML((options?.toolbar || undefined)?.title ?? '');
}

function buttonsOf(lookup: Lookup): readonly ModalButton[] {
  const { buttons, autoApply, options } = lookup.settings;
  const waitsForApply = options?.selectable === 'multiple' || !autoApply;
  // The caller's own buttons win. With `autoApply` on and no `options`, neither test holds, and
  // the empty list is returned.
  if (buttons.length || !(waitsForApply || options?.selectable === 'single')) return buttons;
  const close = (modal: Modal): void => {
    modal.oldActive = lookup.icon;
    modal.close();
  };
  const apply = (modal: Modal): void => {
    // insertRows focuses the input only when `isOpen` is false, so the order decides whether it
    // does. It also needs `grid`, so the later call relies on "afterclose" not having cleared it
    // yet.
    if (waitsForApply) lookup.insertRows();
    close(modal);
    if (!waitsForApply) lookup.insertRows();
  };
  return [
    { text: translate('Cancel'), click: (_event, modal) => close(modal) },
    { text: translate('Apply'), isDefault: true, click: (_event, modal) => apply(modal) },
  ];
}

export function createModal(this: Lookup): void {
  const { modalContent, modalSettings, options, attributes, title } = this.settings;
  const hasSearch = (options?.toolbar || undefined)?.keywordFilter;
  const modal = new Modal(document.body, {
    trigger: 'immediate',
    triggerButton: this.element,
    title: titleOf(this),
    content: modalContent ?? $('<div>').attr('id', this.gridId),
    buttons: buttonsOf(this),
    cssClass: classes('lookup-modal', !hasSearch && 'lookup-no-search'),
    attributes: addSuffixToAttributes(attributes, [], 'modal'),
    ...modalSettings,
  });
  this.modal = modal;
  if (!title) modal.element.find('.modal-title').append(' <span class="datagrid-result-count"></span>');

  const reactions: Record<string, () => void> = {
    open: () => {
      const focused = this.grid?.element.find('td:focus')[0];
      // Only an active cell keeps the focus through a render.
      if (focused) this.grid?.setActiveCell(focused);
      // The grid was built out of sight, where it could not be measured.
      if (this.grid?.elemWidth === 0) this.grid.renderRows();
      if (!this.grid) this.createGrid();
    },
    close: () => {
      this.isOpen = false;
      this.ask('close', modal, this.grid);
      this.setTooltip();
    },
    afterclose: () => endOpening(this),
  };
  this.off('.dialog');
  this.listen(modal.element, 'open.dialog close.dialog afterclose.dialog', (event: JQuery.TriggeredEvent) => {
    // Controls inside the dialog send events of the same names, which bubble up to here and must
    // not count as the modal's.
    if (event.target === event.currentTarget) reactions[event.type]?.();
  });
  // Returning false makes jQuery cancel Enter and stop it from bubbling further.
  this.listen(modal.element, 'keypress.dialog', '.searchfield', ({ key }) => key !== 'Enter');
}

function endOpening(lookup: Lookup): void {
  lookup.off('.dialog');
  // Needs `modal` to find the search field, so `modal` is cleared only after it.
  lookup.closeTearDown();
  lookup.modal = undefined;
}

/** Ends the dialog at once, whether it is yet to show, shows or fades. */
export function removeDialog(lookup: Lookup): void {
  const { modal } = lookup;
  if (!modal) return;
  // Takes the listeners off first, so destroying the modal cannot run the reactions again. That is
  // why `isOpen` is lowered by hand.
  endOpening(lookup);
  lookup.isOpen = false;
  modal.settings.noRefocus = true;
  modal.destroy();
  modal.finishClosing?.();
}
