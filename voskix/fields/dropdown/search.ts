// Narrowing the open list to a term, and ending that.
import $ from 'jquery';
import { termPattern } from '../listfilter/markMatches';
import type { Dropdown } from './Dropdown';
import { drawTrigger } from './frame';
import { highlightStart } from './highlight';
import { drawVirtualRows } from './items';
import { copyFieldIcon, iconIn, paintIcon } from './listIcons';
import { contentOf, type Row, rowOf } from './rows';
import { drawSelectAll } from './selection';
import { asksAtEachSearch } from './source';

export function handleSearchEvents(this: Dropdown): void {
  const { searchInput } = this;
  if (!this.filterTerm) this.searchKeyMode = false;
  // Some keyboards send these signs for Delete and Backspace.
  if (['.', '\b'].includes(String(searchInput?.val()))) searchInput?.val('');
  searchInput
    ?.off('.dropdown')
    .on('keydown.dropdown', (event) => this.handleKeyDown(searchInput, event))
    .on('input.dropdown', (event) => {
      this.isFiltering = true;
      this.handleAutoComplete(event);
    });
}

export function getSearchRegex(this: Dropdown, term: string): RegExp {
  return termPattern(term, this.settings.filterMode);
}

export function filterList(this: Dropdown, term = ''): void {
  const { list } = this;
  if (!list) return;
  if (asksAtEachSearch(this)) this.callSource();
  // A handler of the source's events may have closed the list.
  if (this.list === list) narrow(this, term);
}

/** Shows only the rows that match, with the term marked in them, and highlights the first. */
export function narrow(dropdown: Dropdown, term: string): void {
  const { rows, listfilter } = dropdown;
  const matches = !term || asksAtEachSearch(dropdown) ? rows : listfilter.filter(rows, term) || [];
  if (!dropdown.list?.hasClass('search-mode')) drawTrigger(dropdown, true);
  dropdown.unhighlightOptions();
  showRows(dropdown, matches, term);
  dropdown.filteredItems = $(matches.flatMap((row) => (row.isShown && row.item) || []));
  drawSelectAll(dropdown);
  dropdown.shrinkTop();
  highlightStart(dropdown, Boolean(term));
}

export function resetList(this: Dropdown): void {
  if (asksAtEachSearch(this)) {
    this.filterTerm = '';
    this.searchKeyMode = false;
  }
  this.filteredItems = undefined;
  drawTrigger(this, false);
  if (asksAtEachSearch(this)) this.callSource(undefined, true);
  else if (this.list && this.settings.multiple) this.updateList();
  else if (this.list) {
    showRows(this, this.rows, '');
    copyFieldIcon(this);
    this.position();
    highlightStart(this);
  }
}

/** Shows these rows, which are in the order of the list, and their headers. Only what changes is touched. */
function showRows(dropdown: Dropdown, wanted: readonly Row[], term: string): void {
  const { virtualScroll, showEmptyGroupHeaders } = dropdown.settings;
  const pattern = term ? dropdown.getSearchRegex(term) : undefined;
  dropdown.undrawn?.draw();
  const filledHeaders = new Set<number>();
  let next = 0;
  for (const row of dropdown.rows) {
    const isWanted = row === wanted[next];
    if (isWanted) next++;
    const isShown = isWanted && !row.isConcealed;
    if (isShown) filledHeaders.add(row.header);
    if (isShown !== row.isShown && !virtualScroll) row.item?.classList.toggle('hidden', !isShown);
    row.isShown = isShown;
    if (isShown && row.mark !== term && !virtualScroll) drawContent(row, term, pattern);
  }
  dropdown.markedTerm = term;
  if (virtualScroll) drawVirtualRows(dropdown);
  for (const [index, header] of [...(dropdown.listUl?.[0]?.querySelectorAll('.group-label') ?? [])].entries())
    header.classList.toggle('hidden', Boolean(term) && !showEmptyGroupHeaders && !filledHeaders.has(index));
}

function drawContent(row: Row, term: string, pattern: RegExp | undefined): void {
  const link = row.item?.firstElementChild;
  if (!link) return;
  row.mark = term;
  if (row.icon || row.option.hasAttribute('data-badge')) link.innerHTML = contentOf(row, pattern);
  else writeParts(link, pattern ? row.text.split(pattern) : [row.text]);
  if (row.icon) paintIcon(iconIn(row.item), row.icon);
}

/** Writes a text whose every second part is a match. A further letter mostly keeps their number, and so the nodes. */
function writeParts(link: Element, parts: readonly string[]): void {
  let node = link.firstChild;
  for (const [index, part] of parts.entries()) {
    const isMatch = index % 2 === 1;
    if (node && node instanceof Element === isMatch) {
      (node.firstChild ?? node).nodeValue = part;
      node = node.nextSibling;
    } else if (isMatch) {
      const mark = Object.assign(document.createElement('span'), { className: 'dropdown-highlight' });
      link.insertBefore(mark, node).textContent = part;
    } else link.insertBefore(document.createTextNode(part), node);
  }
  while (node?.nextSibling) node.nextSibling.remove();
  node?.remove();
}

/** Marks a term in one item, and gives the item's markup. */
export function highlightSearchTerm(
  this: Dropdown,
  target?: JQuery | HTMLElement | null,
  term?: string,
): string {
  const [item] = $(target ?? []);
  const row = rowOf(this, item);
  if (row && term) drawContent(row, term, this.getSearchRegex(term));
  return item?.outerHTML ?? '';
}
