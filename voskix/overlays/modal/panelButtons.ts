// The buttons of a contextual action panel, which stand in its toolbar.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { createIcon } from '../../core/icons';
import { uniqueId } from '../../core/uniqueId';
import '../button/Button';
import { bindButton, rowOf } from './buttons';
import type { Modal } from './Modal';
import type { ModalButton } from './settings';

/**
 * Adds a labelled search field for an entry of type "input". The section for searches in a flex
 * toolbar comes before the given container, and the id joins label and field.
 */
function addSearchField(modal: Modal, entry: ModalButton, container: JQuery): void {
  const { id = uniqueId(undefined, 'filter'), name, text, tabindex } = entry;
  // A null keeps jQuery from writing the attribute at all.
  const field = $('<input class="searchfield">').attr({
    id,
    name: name ?? null,
    text: text ?? null,
    tabindex: tabindex ?? null,
  });
  const label = $('<label class="audible">')
    .attr('for', id)
    .text(text ?? '');
  const section = modal.element.find('.flex-toolbar .toolbar-section.search').first();
  modal.own(label.add(field)).appendTo(section.length ? section : container);
  addAttributes(field, modal, entry.attributes);
  modal.childControl(field, 'searchfield', entry.searchfieldSettings);
}

/**
 * Makes the button only; `addButtons` puts it in its place and gives it its control and click.
 */
function buttonOf(modal: Modal, entry: ModalButton): JQuery {
  const { cssClass, isDefault, icon } = entry;
  // Without a type of its own a button inside a form would submit it, hence "button".
  const button = $('<button>')
    .attr({
      type: entry.type ?? 'button',
      id: entry.id || uniqueId(undefined, 'button', 'modal'),
      tabindex: entry.tabindex ?? null,
    })
    .addClass(cssClass || (isDefault ? 'btn-modal-primary' : 'btn-modal'))
    .toggleClass('no-validation', entry.validate === false)
    .prop('disabled', entry.disabled === true)
    .append(
      $('<span>')
        .text(entry.text ?? '')
        .toggleClass('audible', !!entry.audible),
    );
  // Only names with a "#" give an icon here: "#icon-close" draws "icon-close" and carries that
  // class too.
  if (icon?.startsWith('#'))
    button.prepend(createIcon({ icon: icon.slice(1), classes: icon === '#icon-close' ? 'icon-close' : '' }));
  addAttributes(button, modal, entry.attributes);
  return button;
}

/** The place in a flex toolbar that an entry asks for. */
function sectionOf({ element, settings }: Modal, { align }: ModalButton): JQuery {
  // The empty set makes the caller fall back on its container. That also happens for "center" when
  // the second section has no heading.
  if (!align || !(settings.useFlexToolbar || settings.centerTitle)) return $();
  const sections = element.find('.flex-toolbar .toolbar-section');
  return { left: sections.eq(0), center: sections.eq(1).find('h1, h2, h3'), right: sections.eq(2) }[
    align
  ].first();
}

/** Builds a panel's buttons from their entries; without any, wires those of the markup. */
export function addButtons(this: Modal, entries?: readonly ModalButton[] | null): void {
  if (!entries) {
    // The buttons of the markup share the row evenly: four get 25% each.
    const buttons = this.element.find('.modal-buttonset button');
    for (const button of buttons.css('width', `${100 / buttons.length}%`)) {
      this.childControl(button, 'button');
      bindButton(this, $(button));
    }
    return;
  }
  this.modalButtons = entries;
  // Sets inside the body belong to the content, and must not be emptied with the panel's own.
  const sets = this.element.find('.buttonset').not('.modal-body *');
  const container = (this.isCAP && sets.length ? sets.last() : rowOf(this)).empty();
  for (const entry of entries) {
    if (entry.type === 'input') addSearchField(this, entry, container);
    else if (entry.cssClass === 'separator') this.own($('<div class="separator">').appendTo(container));
    else {
      const section = sectionOf(this, entry);
      const button = this.own(buttonOf(this, entry).appendTo(section.length ? section : container));
      // Every entry counts for the width, so a button among five entries gets 20%. In an action
      // panel the width is left alone.
      if (!this.isCAP) button.css('width', `${100 / entries.length}%`);
      this.childControl(button, 'button');
      bindButton(this, button, entry);
    }
  }
}
