// Moving through the results and choosing one. The focus stays in the field, which shows the current result.
import $ from 'jquery';
import { hasNoFocus } from '../../core/focus';
import { raise } from '../../core/raise';
import { tellEntry } from '../../core/tellEntry';
import { isComposing } from '../../core/typedCharacter';
import { uniqueId } from '../../core/uniqueId';
import type { Autocomplete } from './Autocomplete';
import { recordOf } from './results';
import type { Candidate, ResultRecord } from './settings';
import { dropRequests } from './source';

const KEYS_BY_CODE: Readonly<Record<number, string>> = {
  9: 'Tab',
  13: 'Enter',
  38: 'ArrowUp',
  40: 'ArrowDown',
};

export const selectableItems = ({ list }: Autocomplete): JQuery =>
  (list ?? $()).children('li').not('.separator, .hidden, .heading, .group, .is-disabled, .is-placeholder');

/** Focuses the field without selecting its text. */
export function focusField(autocomplete: Autocomplete): void {
  autocomplete.noSelect = true;
  autocomplete.element[0]?.focus();
  autocomplete.noSelect = false;
}

/** Makes an item the current one; an empty collection leaves none. */
export function markItem({ list, element }: Autocomplete, item: JQuery): void {
  list
    ?.children('.is-selected, .is-focused')
    .removeClass('is-selected is-focused')
    .children('a')
    .attr('aria-selected', 'false');
  const [anchor] = item.addClass('is-selected').children('a').attr('aria-selected', 'true');
  if (anchor) anchor.id ||= uniqueId(anchor, 'ac-option');
  element.attr('aria-activedescendant', anchor?.id ?? null);
  anchor?.scrollIntoView?.({ block: 'nearest' });
}

/** Shows a result in place of what was typed. */
export function show(autocomplete: Autocomplete, text: string): void {
  const { element, shown } = autocomplete;
  const before = String(element.val() ?? '');
  if (before !== shown) autocomplete.typed = before;
  autocomplete.shown = text;
  if (before !== text) autocomplete.untold = text;
  element.val(text);
}
/** Tells the page of a result. A browser that has told what was typed, as it does at Enter, is silent about what a script writes. */
export function tellResult({ element, untold }: Autocomplete, key?: JQuery.TriggeredEvent): void {
  const [field] = element;
  if (field && untold !== undefined && element.val() === untold) tellEntry(field, key);
}
/** Gives back what was typed, unless the page has written something else meanwhile. */
export function showTyped(autocomplete: Autocomplete): void {
  const { element, typed, shown } = autocomplete;
  autocomplete.shown = undefined;
  if (element.val() !== shown) return;
  element.val(typed);
  autocomplete.ask('change');
}

/** Writes a result into the field. */
export function highlight(this: Autocomplete, anchor: JQuery, allAnchors?: JQuery): void {
  const shown = anchor.find('.display-value');
  const text = (shown.length ? shown : anchor).text().trim();
  const isChanged = text !== this.element.val();
  allAnchors?.parent('li').removeClass('is-selected');
  markItem(this, anchor.parent('li'));
  show(this, text);
  focusField(this);
  if (isChanged) this.ask('change');
}

/** Goes to a result, and says so on its anchor. An answer that comes later would draw the list anew, without it. */
export function moveTo(autocomplete: Autocomplete, anchor: JQuery): void {
  dropRequests(autocomplete);
  autocomplete.highlight(anchor);
  raise(anchor, 'highlighted');
}

/** Chooses the result of a click, an item or an anchor, and gives its record. */
export function select(
  this: Autocomplete,
  source: JQuery.TriggeredEvent | JQuery | HTMLElement,
  dataset?: readonly Candidate[] | null,
): ResultRecord {
  const event = 'preventDefault' in source ? source : undefined;
  const target = $(event ? (event.target as HTMLElement) : (source as JQuery));
  const anchor = target.closest('li').children('a').first();
  const record = recordOf(anchor, dataset?.length ? dataset : this.currentDataSet);
  dropRequests(this);
  this.highlight(anchor);
  this.shown = undefined;
  this.raise('selected', anchor, record);
  event?.preventDefault();
  this.closeList();
  if (hasNoFocus()) focusField(this);
  return record;
}

export function handleAutocompleteKeydown(
  this: Autocomplete,
  event: JQuery.TriggeredEvent,
): false | undefined {
  const key = event.key ?? KEYS_BY_CODE[event.which ?? 0];
  // Tab stays free: a request that never ends must not lock the focus in.
  if (this.isLoading()) return key === 'Tab' ? undefined : false;
  if (key === 'Escape') {
    if (this.listIsOpen()) showTyped(this);
    dropRequests(this);
  }
  if (key === 'Enter' && !this.listIsOpen()) tellResult(this, event); // the page may save now
  if (!this.listIsOpen() || isComposing(event)) return undefined;
  const items = selectableItems(this);
  const current = [items.filter('.is-selected'), items.filter('.is-focused')]
    .find((each) => each.length)
    ?.first();

  if (key === 'ArrowDown' || key === 'ArrowUp') {
    const place = current ? items.index(current) : -1;
    // Up goes around; Down leaves the list after its last item, for what was typed.
    const next = items.eq(key === 'ArrowDown' ? place + 1 : Math.max(place, 0) - 1);
    if (next.length) moveTo(this, next.children('a'));
    else {
      markItem(this, next);
      showTyped(this);
    }
    return false;
  }
  if (key !== 'Tab' && key !== 'Enter') return undefined;
  if (current) this.select(current);
  else if (!this.isFocused) this.closeList();
  // Tab goes on to the next field, or what is typed for that one would stand behind the choice. The page may have led there.
  return current && (key === 'Enter' || !this.isFocused) ? false : undefined;
}
