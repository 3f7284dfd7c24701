// The highlight: the row that the keys stand on, while the focus stays in the search field.
import $ from 'jquery';
import type { Dropdown } from './Dropdown';
import { isDisabled, type Row, rowOf } from './rows';

/** The rows that can be highlighted now. */
export const stopsOf = ({ rows }: Dropdown): Row[] => rows.filter(isStop);
const isStop = ({ isShown, option }: Row): boolean => isShown && !isDisabled(option);

/** The select-all item. The keys reach it too, above the first row. */
export const selectAllItemOf = ({ listUl }: Dropdown): HTMLElement | undefined => {
  const first = listUl?.[0]?.firstElementChild;
  return first instanceof HTMLElement && first.matches('.dropdown-select-all-list-item') ? first : undefined;
};

export const scrollerOf = ({ virtualScroller, listUl }: Dropdown): HTMLElement | undefined =>
  virtualScroller?.container ?? listUl?.[0];

/** Highlights the item or the option. An empty collection means the first row; a header changes nothing. */
export function highlightOption(
  this: Dropdown,
  target?: JQuery | HTMLElement | null,
  noScroll = false,
): void {
  if (!this.isOpen() || !target) return;
  const [element] = $(target);
  if (element && element === selectAllItemOf(this)) {
    this.unhighlightOptions();
    markFocused(this, element);
    if (!noScroll) reveal(this, element);
    return;
  }
  const row = element ? rowOf(this, element) : this.rows[0];
  if (row) highlightRow(this, row, noScroll);
}

/**
 * Highlights the row from which the keys start: the chosen one, or none where the list does not offer that; the first
 * where nothing was chosen, and the first match of a search.
 */
export function highlightStart(dropdown: Dropdown, isSearch = false): void {
  const { rows, settings, hasChosen } = dropdown;
  const [selected] = settings.multiple || isSearch ? [] : dropdown.selectedOptions;
  const row = selected && rows.find((each) => each.option === selected && isStop(each));
  highlightRow(dropdown, row ?? (selected && hasChosen ? undefined : rows.find(isStop)));
}

/** Highlights a row. The rows that a pending answer will replace get no highlight, so no key can choose one. */
export function highlightRow(dropdown: Dropdown, row: Row | undefined, noScroll = false): void {
  dropdown.unhighlightOptions();
  if (!row || isDisabled(row.option) || dropdown.isSourcePending) return;
  if (!row.item) dropdown.undrawn?.draw();
  dropdown.highlighted = row;
  if (!noScroll) drawIfVirtual(dropdown, row);
  drawHighlight(dropdown);
  if (!noScroll && row.item) reveal(dropdown, row.item);
}

export function drawHighlight(dropdown: Dropdown): void {
  const item = dropdown.highlighted?.item;
  if (item) {
    dropdown.setItemIconOverColor(item);
    markFocused(dropdown, item);
  } else dropdown.searchInput?.removeAttr('aria-activedescendant');
}

function markFocused({ searchInput, listUl }: Dropdown, item: HTMLElement): void {
  listUl?.[0]?.querySelector('[tabindex="0"]')?.setAttribute('tabindex', '-1');
  const link = $(item).addClass('is-focused').children('a').attr('tabindex', 0);
  searchInput?.attr('aria-activedescendant', link.attr('id') ?? null);
}

export function unhighlightOptions(this: Dropdown): void {
  this.setItemIconOverColor();
  for (const item of [this.highlighted?.item, selectAllItemOf(this)])
    if (item?.classList.contains('is-focused'))
      $(item).removeClass('is-focused').children('a').attr('tabindex', -1);
  this.highlighted = undefined;
  this.searchInput?.removeAttr('aria-activedescendant');
}

/** Scrolls a virtual list to a row that is not drawn, and draws it at once. */
function drawIfVirtual({ virtualScroller: scroller }: Dropdown, row: Row): void {
  if (!scroller?.container || row.item) return;
  scroller.scrollTo((scroller.data as Row[]).indexOf(row));
  scroller.scrollTop = scroller.container.scrollTop;
}

/** Scrolls the list, and nothing around it, just so far that the item shows whole. */
function reveal(dropdown: Dropdown, item: HTMLElement): void {
  const scroller = scrollerOf(dropdown);
  if (!scroller) return;
  const view = scroller.getBoundingClientRect();
  const { top, bottom } = item.getBoundingClientRect();
  const header = item.previousElementSibling;
  const start = header?.matches('.group-label') ? header.getBoundingClientRect().top : top;
  if (start < view.top) scroller.scrollTop -= view.top - start;
  else if (bottom > view.bottom) scroller.scrollTop += bottom - view.bottom;
}

/** Scrolls the item to the top of the list. */
export function scrollToOption(this: Dropdown, target?: JQuery | HTMLElement | null): void {
  const [item] = $(target ?? []);
  const scroller = scrollerOf(this);
  if (!item || !scroller) return;
  scroller.scrollTop += item.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
  this.searchInput?.[0]?.focus({ preventScroll: true });
}

/** Keeps the scroll position of the list, which `scrollRelease` brings back. */
export function scrollLock(this: Dropdown): void {
  this.currentlyScrolledPos = scrollerOf(this)?.scrollTop || undefined;
}
export function scrollRelease(this: Dropdown): void {
  const scroller = scrollerOf(this);
  if (scroller && this.currentlyScrolledPos) scroller.scrollTop = this.currentlyScrolledPos;
  this.currentlyScrolledPos = undefined;
}
