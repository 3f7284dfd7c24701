// What screen readers are told of a tooltip or popover.
import $ from 'jquery';
import { unescapeHTML } from '../../core/sanitize';
import type { UndoStack } from '../../core/UndoStack';
import { Locale } from '../../locale/Locale';
import { setDescribedBy, setExpanded } from '../aria';
import { nodesExcept } from '../nodesExcept';
import type { Tooltip } from './Tooltip';

/** The description spans that a tooltip uses. A neighbour in the same parent must not write into them. */
const taken = new WeakSet<Element>();

/** Takes the description span that stands beside the trigger; an error gets one if there is none. */
export function findDescription(tip: Tooltip): void {
  let number = document.getElementsByClassName('tooltip-description').length + 1;
  while (document.getElementById(`tooltip-description-${number}`)) number++;
  tip.descriptionId = number;

  let span = tip.element
    .parent()
    .find('.tooltip-description')
    .filter((_index, each) => !taken.has(each));
  if (!span.length && tip.settings.isError)
    span = $('<span class="tooltip-description audible">').insertAfter(tip.element);
  tip.description = tip.own(span);
  for (const each of span) taken.add(each);
  if (!span.length || tip.isPopover) return;
  const id = span.attr('id') || `tooltip-description-${number}`;
  span.first().attr({ id });
  setDescribedBy(tip.element, id, true);
  tip.undo(() => setDescribedBy(tip.element, id, false));
}

/** Ties trigger and content together. */
export function addAria(this: Tooltip): void {
  const { content, element } = this;
  if (!content) return;
  if (this.description.length)
    this.description.text(typeof content === 'string' ? unescapeHTML(content) : content.text());
  this.addClassToLinks();
  if (!this.isPopover) return;

  const timeField = element.prev('input.timepicker');
  if (timeField.length) {
    const id = this.tooltip.attr('id');
    this.setAttr(timeField, { role: 'combobox', 'aria-haspopup': 'dialog' });
    this.setAttr(element, { role: 'button', 'aria-controls': id });
    setExpanded(this, timeField, !!this.showing);
  } else if (this.settings.trigger === 'click') {
    this.setAttr(element, { 'aria-haspopup': 'dialog' });
    setExpanded(this, element, !!this.showing);
  }
}

/** Gives a popover the role and name of a dialog, if it has a name. */
export function namePopover(tip: Tooltip): void {
  const title = nodesExcept(tip.tooltip.children('.tooltip-title'), '.btn-close').text().trim();
  const name = tip.element.prev().is('input.timepicker') ? Locale.translate('TimepickerPopup') : title;
  for (const popup of name ? tip.tooltip : []) {
    tip.drawn.setAttribute(popup, 'role', 'dialog');
    tip.drawn.setAttribute(popup, 'aria-label', name);
  }
}

/** Says that the popup is open, until the showing ends. */
export function announceShowing(tip: Tooltip, showing: UndoStack): void {
  const { element } = tip;
  const id = tip.tooltip.attr('id') ?? '';
  if (!tip.isPopover) {
    if (tip.description.length) return;
    const described = tip.activeElement;
    setDescribedBy(described, id, true);
    showing.push(() => setDescribedBy(described, id, false));
    return;
  }
  const field = element.prev('input');
  for (const each of field.filter('.timepicker')) {
    showing.setAttribute(each, 'aria-owns', id);
    showing.setAttribute(each, 'aria-controls', id);
  }
  const sayExpanded = (isExpanded: boolean): void => {
    for (const each of [element, field]) setExpanded(tip, each, isExpanded);
  };
  sayExpanded(true);
  showing.push(() => {
    sayExpanded(false);
    element.add(field).removeAttr('aria-owns');
  });
}
