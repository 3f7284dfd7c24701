// Selecting the cards of a container.
import $ from 'jquery';
import { audibleText } from '../../core/audibleText';
import { controlAt } from '../../core/controlAt';
import { uniqueId } from '../../core/uniqueId';
import { translate } from '../../locale/translate';
import type { Cards } from './Cards';
import { CARD, part } from './settings';

export interface SelectedCard {
  /** The whole dataset. */
  data: readonly unknown[];
  elem: JQuery;
}

/**
 * Needs the cards in place, so build calls it after the template is drawn. Cards and widgets both
 * become list items that take the focus, but the class "is-selectable" goes to cards alone.
 */
export function markSelectable(self: Cards): void {
  const { element, settings } = self;
  const cards = element.find(CARD);
  self.setClass(cards.filter('.card'), 'is-selectable');
  self.setClass(element, settings.selectable === 'single' ? 'single' : 'multiple');
  self.setAttr(element, { role: 'list' });
  self.setAttr(cards, { role: 'listitem', tabindex: 0 });
  if (settings.selectable === 'multiple')
    for (const [index, card] of cards.get().entries()) addBox(self, $(card), index);
}

function addBox(self: Cards, card: JQuery, index: number): void {
  // A second container on the page cannot have the plain ids too.
  const id = document.getElementById(`checkbox-${index}`)
    ? uniqueId(card, 'checkbox', `${index}`)
    : `checkbox-${index}`;
  const title = card.find(part('title')).first().text().trim();
  // A card that the markup shows as selected starts with its box ticked.
  const box = $('<input type="checkbox" class="checkbox" tabindex="0">')
    .attr({ id, 'aria-label': title ? `${translate('Select')} ${title}` : null })
    .prop('checked', card.hasClass('is-selected'));
  const label = $('<label class="checkbox-label">').append(audibleText(translate('Select')));
  card.find(part('content')).first().prepend(self.own(box), self.own(label));
  self.mark(label, `checkbox-label-${index}`);
  self.mark(box, `checkbox-${index}`);
  // The id is read back from the box, because mark could have replaced it and the label must point
  // to the one in use.
  label.attr('for', box.attr('id') ?? id);
}

/** A list item cannot be "selected" for screen readers: its check box says so, or else it is the current one. */
function show(self: Cards, cards: JQuery, isOn: boolean): void {
  self.setClass(cards, 'is-selected', isOn);
  // In multiple mode just the first card's box is reached, so callers pass one card at a time.
  if (self.settings.selectable === 'single') self.setAttr(cards, { 'aria-current': isOn || null });
  else cards.find(part('content')).first().children('input.checkbox').first().prop('checked', isOn);
}

/**
 * Toggles a card: first the class and the box, then selectedRows, and the event last, so that
 * handlers see the new state. With A and B selected, a click on A leaves B in the list and sends
 * "deselected" with the action "deselect".
 */
export function select(this: Cards, target: JQuery | HTMLElement): void {
  const elem = $(target);
  const { selectable, dataset } = this.settings;
  const wasSelected = elem.hasClass('is-selected');
  // Without selection nothing is marked or stored; the event alone is sent, with the list as it
  // is.
  if (!selectable) {
    this.ask(wasSelected ? 'deselected' : 'selected', { selectedRows: this.selectedRows, action: '' });
    return;
  }
  const isSingle = selectable === 'single';
  const isOn = !wasSelected;
  // Single mode clears every card first. The old state was read before that, so a second click on
  // the selected card turns it off.
  if (isSingle) show(this, this.element.find(CARD), false);
  show(this, elem, isOn);
  const others = isSingle ? [] : this.selectedRows.filter((row) => !row.elem.is(elem));
  this.selectedRows = isOn ? [...others, { data: dataset, elem }] : others;
  // The action's wording depends on the mode, though the event's name does not; handlers that
  // compare it rely on both.
  const offAction = isSingle ? 'deselected' : 'deselect';
  this.ask(isOn ? 'selected' : 'deselected', {
    selectedRows: this.selectedRows,
    action: isOn ? 'selected' : offAction,
  });
}

/** Selects the cards at these places once more, and tells nobody. */
export function reselect(self: Cards, places: readonly number[]): void {
  const { selectable, dataset } = self.settings;
  const cards = self.element.find(CARD);
  // Places are used because the update may have drawn new elements. A card that was not found has
  // place -1 and is dropped, like one past the end: of 0, 2 and 5 among four cards, 0 and 2
  // remain, and single mode keeps just 2.
  const kept = selectable ? places.filter((place) => cards[place]) : [];
  for (const place of selectable === 'single' ? kept.slice(-1) : kept) {
    show(self, cards.eq(place), true);
    self.selectedRows.push({ data: dataset, elem: cards.eq(place) });
  }
}

export function bindSelection(self: Cards): void {
  // A refused click on the check box takes its tick back, so the selection waits until the click is over.
  self.on('click', CARD, ({ currentTarget, target }) => {
    const control = controlAt(currentTarget, target);
    const isOwnBox = control.is('.checkbox, .checkbox-label') && control.parent().is(part('content'));
    // Other controls and links inside the card keep their click and select nothing, while the
    // card's own box and label count as the card. The search for a link stops at the card, so a
    // link around it does not matter.
    if ((control.length && !isOwnBox) || $(target).closest('a[href]', currentTarget).length) return true;
    self.after(0, () => self.select(currentTarget));
    return false;
  });
  self.on('keydown', CARD, (event) => {
    // Keys pressed in a field or on the box belong to that element. On the card itself, the
    // default is stopped so that the space bar does not scroll the page.
    if (event.target !== event.currentTarget || ![' ', 'Enter'].includes(event.key ?? '')) return;
    event.preventDefault();
    self.select(event.currentTarget);
  });
}
