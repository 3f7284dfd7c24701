// Drawing the rows into the listbox: all at once, or those in view.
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

export function drawAllRows(dropdown: Dropdown, sections: readonly Section[], term: string): void {
  const { settings, rows } = dropdown;
  const listbox = dropdown.listUl?.[0];
  if (!listbox) return;
  const pattern = term ? dropdown.getSearchRegex(term) : undefined;
  let markup = settings.multiple && settings.showSelectAll && rows.length ? selectAllMarkup() : '';
  let start = 0;
  for (const { header, options } of sections) {
    if (header !== undefined) markup += dropdown.buildLiHeader(header);
    for (const row of rows.slice(start, start + options.length)) markup += itemMarkup(row, pattern);
    start += options.length;
  }
  listbox.innerHTML = markup;
  adopt(dropdown, rows, listbox);
  drawSelectAll(dropdown);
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
    adopt(dropdown, drawn, scroller.itemContainer);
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

/** Gives rows the items that were drawn for them, and the items what markup cannot carry. */
function adopt(dropdown: Dropdown, rows: readonly Row[], listbox: HTMLElement | undefined): void {
  const { attributes } = dropdown.settings;
  const items = listbox?.querySelectorAll<HTMLElement>('.dropdown-option');
  for (const [index, row] of rows.entries()) {
    row.item = items?.[index];
    if (row.icon) paintIcon(iconIn(row.item), row.icon);
    if (attributes)
      addAttributes(row.item?.firstElementChild, dropdown, attributes, `option-${row.position}`);
  }
}
