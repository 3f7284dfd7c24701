// Single and multiple choice, and what activating an item does.
import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { createIconElement } from '../../core/icons';
import { showStates } from './items';
import type { PopupMenu } from './PopupMenu';
import { iconOf, SECTION_CLASS } from './records';

/** The arguments of "selected". */
export type Choice = [anchor: JQuery, state?: 'selected' | 'deselected'];

/**
 * The set from prevAll starts with the nearest sibling, so first gives the separator that opened
 * this section. Before the first separator the set is empty, and the section checks answer false.
 */
const sectionOf = (inside: JQuery): JQuery => inside.closest('li').prevAll('.separator').first();

export const isInSingleSelectSection = (anchor: JQuery): boolean =>
  sectionOf(anchor).hasClass(SECTION_CLASS.single);
export const isInMultiselectSection = (anchor: JQuery): boolean =>
  sectionOf(anchor).hasClass(SECTION_CLASS.multiple);
export const hasSelectableSeparator = (item: JQuery): boolean =>
  isInSingleSelectSection(item) || isInMultiselectSection(item);

/** An item with its neighbours, up to the nearest heading or separator on either side. */
export const getAdjacentSelectables = (item: JQuery): JQuery =>
  item.add(item.prevUntil('.heading, .separator')).add(item.nextUntil('.heading, .separator'));

export function isSelectable(this: PopupMenu, item: JQuery): boolean {
  const choices = '.is-selectable, .is-multiselectable';
  return item.is(choices) || this.menu.is(choices) || hasSelectableSeparator(item);
}

/**
 * Checks or unchecks an item and reports what happened. The state stays undefined when neither the
 * item, the menu nor the section offers a choice.
 */
export function select(this: PopupMenu, target: JQuery | HTMLElement): Choice {
  const anchor = $(target);
  const item = anchor.closest('li');
  const choice: Choice = [anchor];
  // An item's own is-selectable class counts only if its anchor holds no icon; the class on the
  // menu applies regardless.
  const isSingle =
    (item.hasClass('is-selectable') && !anchor.find('.icon').length) || this.menu.is('.is-selectable');
  if (isSingle || isInSingleSelectSection(anchor)) {
    // Clears the whole run between headings or separators, this item included, before checking it.
    // Choosing a checked item again therefore leaves it checked.
    getAdjacentSelectables(item).removeClass('is-checked');
    item.addClass('is-checked');
    choice[1] = 'selected';
  } else if (item.add(this.menu).is('.is-multiselectable') || isInMultiselectSection(anchor))
    choice[1] = item.toggleClass('is-checked').hasClass('is-checked') ? 'selected' : 'deselected';
  showStates(this);
  return choice;
}

/** Shows the chosen item on a filter button: its icon, and for screen readers its label. */
export function iconFilteringSetup(this: PopupMenu, given?: JQuery): void {
  const { element, menu } = this;
  if (!element.hasClass('btn-filter')) return;
  const anchors = menu.find('li > a');
  // The given anchor wins, then the first checked one, then the first in the menu.
  const anchor = [given, anchors.filter('.is-checked > a'), anchors].find((each) => each?.length)?.first();
  if (!anchor) return;
  // The first dropdown icon is about to take on the item's icon, so a lone one gets a second
  // beside it to remain as the arrow.
  if (element.find('svg.icon-dropdown').length === 1)
    this.own(createIconElement({ icon: 'dropdown', classes: 'icon-dropdown' }).appendTo(element));
  element.find('svg.icon-dropdown').first().changeIcon(iconOf(anchor).getIconName());
  element.find('.audible').text(anchor.text().trim());
}

type Activation = Pick<JQuery.Event, 'preventDefault' | 'stopPropagation'>;

export function handleItemClick(this: PopupMenu, event?: Activation | null, anchor?: JQuery): void {
  if (!anchor?.length) return;
  const { element, settings } = this;
  const item = anchor.closest('li');
  // Submenu parents and hidden or disabled items end here, without a selection and with the menu
  // left open.
  if (item.is('.submenu, .hidden, .is-disabled') || anchor.is('[disabled]')) {
    event?.preventDefault();
    return;
  }
  if (element.hasClass('btn-filter')) {
    this.iconFilteringUpdate(anchor);
    event?.preventDefault();
  }
  const [, state] = this.isSelectable(item) ? this.select(anchor) : [];
  // A toggleable item flips its mark only if select reported no state; otherwise it would be
  // changed twice.
  if (!state && item.hasClass('is-toggleable')) {
    item.toggleClass('is-checked');
    showStates(this);
  }
  // Read first: whoever hears "selected" may take the menu apart.
  const staysOpen = this.menu.hasClass('is-multiselectable') || isInMultiselectSection(anchor);
  // Without an event the item is still selected, but nobody is told.
  if (event && settings.triggerSelect) this.ask('selected', anchor, state, true);
  if (staysOpen) return;
  this.close();
  if (element.hasClass('autocomplete')) return;

  const address = anchor.attr('href');
  // The browser's own navigation is stopped because the lines below carry it out, after the menu
  // has closed. A missing address, one starting with "#" or one refused by isSafeUrl leads
  // nowhere.
  event?.preventDefault();
  if (!address || address.startsWith('#') || !isSafeUrl(address)) event?.stopPropagation();
  else if (anchor.attr('target') === '_blank') window.open(address, '_blank', 'noopener');
  else location.assign(address);
}
