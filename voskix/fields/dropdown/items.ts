// Drawing the rows into the listbox: all at once, or those in view.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { escapeHTML } from '../../core/escape';
import { translate } from '../../locale/translate';
import { VirtualScroll } from '../../motion/virtualscroll/VirtualScroll';
import type { Section } from './arrangeRows';
import type { Dropdown } from './Dropdown';
import { drawHighlight } from './highlight';
import { iconIn, paintIcon } from './listIcons';
import { drawSelected, itemMarkup, type Row } from './rows';
import { drawSelectAll } from './selection';

/** The height of a row and the greatest height of all, with virtual scrolling. The style sheet agrees. */
const VIRTUAL_ROW_PX = 48;
const VIRTUAL_HEIGHT_PX = 384;

/** How many rows are drawn before a list shows, and how many at a time behind them. */
const FIRST_ROWS = 200;
const FURTHER_ROWS = 1000;

/** The rows of an open list that are not drawn yet. Whatever needs them draws them first. */
export interface UndrawnRows {
  /** Draws up to so many of them, or all. */
  draw(count?: number): void;
  /** Takes the rows away that have only lent the list their width. */
  endMeasuring(): void;
}

/** Draws the rows that show at first, up to the chosen one. `drawRowsBehind` has the others follow. */
export function drawFirstRows(dropdown: Dropdown, sections: readonly Section[], term: string): void {
  const { settings, rows } = dropdown;
  const listbox = dropdown.listUl?.[0];
  if (!listbox) return;
  const pattern = term ? dropdown.getSearchRegex(term) : undefined;
  const headers = new Map<number, string>();
  let start = 0;
  for (const { header, options } of sections) {
    if (header !== undefined) headers.set(start, dropdown.buildLiHeader(header));
    start += options.length;
  }
  const markupOf = (some: readonly Row[]): string =>
    some.map((row) => (headers.get(row.position) ?? '') + itemMarkup(row, pattern)).join('');

  const chosen = settings.multiple ? -1 : rows.findIndex(({ option }) => option.selected);
  let drawn = Math.max(FIRST_ROWS, chosen + 1);
  const first = rows.slice(0, drawn);
  const hasSelectAll = settings.multiple && settings.showSelectAll && rows.length > 0;
  listbox.innerHTML = (hasSelectAll ? selectAllMarkup() : '') + markupOf(first);
  adopt(dropdown, first, listbox.firstElementChild);
  drawSelectAll(dropdown);
  dropdown.undrawn = undefined;
  if (drawn >= rows.length) return;

  const measured = $(
    widestOf(rows.slice(drawn))
      .map((row) => itemMarkup(row))
      .join(''),
  ).appendTo(listbox);
  const undrawn: UndrawnRows = {
    endMeasuring: () => void measured.remove(),
    draw(count = rows.length) {
      undrawn.endMeasuring();
      const piece = rows.slice(drawn, drawn + count);
      drawn += piece.length;
      const before = listbox.lastElementChild;
      listbox.insertAdjacentHTML('beforeend', markupOf(piece));
      adopt(dropdown, piece, before?.nextElementSibling);
      if (drawn >= rows.length) dropdown.undrawn = undefined;
    },
  };
  dropdown.undrawn = undrawn;
}

/** The rows that probably need the most room. A list is as wide as its widest row, and keeps that width. */
function widestOf(rows: readonly Row[]): Row[] {
  const longest = rows.reduce((length, { text }) => Math.max(length, text.length), 0);
  return rows.filter(({ text }) => text.length > longest * 0.8).slice(0, 20);
}

/** Draws the other rows piece by piece, once the list has been placed and seen. */
export function drawRowsBehind(dropdown: Dropdown): void {
  const { undrawn } = dropdown;
  if (!undrawn) return;
  undrawn.endMeasuring();
  const goOn = (): void => {
    if (dropdown.undrawn !== undrawn) return;
    undrawn.draw(FURTHER_ROWS);
    dropdown.after(0, goOn);
  };
  requestAnimationFrame(() => dropdown.undrawn === undrawn && dropdown.after(0, goOn));
}

const selectAllMarkup = (): string =>
  '<li class="dropdown-select-all-list-item" role="none"><a role="option" href="#" tabindex="-1" ' +
  'aria-selected="false" id="dropdown-select-all-anchor" class="dropdown-select-all-anchor">' +
  `${escapeHTML(translate('SelectAll'))}</a></li>`;

/** Hands the shown rows to the virtual scroller, which is made at the first call. */
export function drawVirtualRows(dropdown: Dropdown): void {
  const data = dropdown.rows.filter((row) => row.isShown);
  if (dropdown.virtualScroller) {
    dropdown.virtualScroller.data = data;
    return;
  }
  let drawn: Row[] = [];
  dropdown.virtualScrollElem?.on('afterrendered.dropdown', (_event, scroller: VirtualScroll) => {
    for (const row of drawn) row.item = undefined;
    drawn = (scroller.data as Row[]).slice(scroller.lastStart, scroller.lastEnd);
    adopt(dropdown, drawn, scroller.itemContainer?.firstElementChild);
    for (const row of drawn) drawSelected(row.item, row.option.selected);
    drawHighlight(dropdown);
  });
  dropdown.virtualScroller = new VirtualScroll(dropdown.virtualScrollElem, {
    data,
    height: VIRTUAL_HEIGHT_PX,
    itemHeight: VIRTUAL_ROW_PX,
    itemTemplate: (row: Row) =>
      itemMarkup(row, dropdown.markedTerm ? dropdown.getSearchRegex(dropdown.markedTerm) : undefined),
  });
}

/** Gives rows the items that were drawn for them, from the first on, and the items what markup cannot carry. */
function adopt(dropdown: Dropdown, rows: readonly Row[], first: Element | null | undefined): void {
  const { attributes } = dropdown.settings;
  let item = first;
  for (const row of rows) {
    while (item && !item.classList.contains('dropdown-option')) item = item.nextElementSibling;
    row.item = (item as HTMLElement | null) ?? undefined;
    item = item?.nextElementSibling;
    if (row.icon) paintIcon(iconIn(row.item), row.icon);
    if (attributes)
      addAttributes(row.item?.firstElementChild, dropdown, attributes, `option-${row.position}`);
  }
}
