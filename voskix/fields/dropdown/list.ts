// Building the list from the options of the `select`.
import $ from 'jquery';
import { type Section, sectionsOf } from './arrangeRows';
import type { Dropdown } from './Dropdown';
import { buildFrame, drawPending } from './frame';
import { highlightStart } from './highlight';
import { drawFirstRows, drawRowsBehind, drawVirtualRows } from './items';
import { copyFieldIcon } from './listIcons';
import { hasClass, type Row, textOf } from './rows';
import { narrow } from './search';

/** Builds the list from the `select`, or fills the one that exists anew. */
export function updateList(this: Dropdown, term = ''): void {
  buildList(this, term);
  // Placing, the remaining rows and the highlight need a list that stands in the page, so a closed
  // one stops here.
  if (!this.isOpen()) return;
  this.position();
  drawRowsBehind(this);
  // The fresh rows have lost their filter state, so a running search is applied again, its typed
  // term before the one passed in.
  if (this.filteredItems) narrow(this, this.filterTerm || term);
  else highlightStart(this);
}

export function buildList(dropdown: Dropdown, term = ''): void {
  const { settings, options, element } = dropdown;
  if (!dropdown.list) buildFrame(dropdown);
  // The single section has no header, so with virtual scrolling every row gets header -1.
  const sections = settings.virtualScroll ? [{ options }] : sectionsOf(options, settings);
  dropdown.rows = rowsOf(dropdown, options, sections, term);
  dropdown.opts = $(settings.moveSelected === 'all' ? options.filter((each) => !each.selected) : options);
  // The old highlight points at a row of the replaced array.
  dropdown.highlighted = undefined;
  dropdown.markedTerm = term;
  dropdown.hasTooltips = Boolean(element[0]?.querySelector('[title]'));
  dropdown.searchInput?.removeAttr('aria-activedescendant');
  dropdown.listUl?.toggleClass('has-groups', element.children('optgroup').length > 0);
  drawPending(dropdown);
  copyFieldIcon(dropdown);
  if (settings.virtualScroll) drawVirtualRows(dropdown);
  else drawFirstRows(dropdown, sections, term);
}

function rowsOf({ listIcon }: Dropdown, all: HTMLOptionElement[], sections: Section[], mark: string): Row[] {
  // Icons are looked up by option, since sections may order the options differently from the icon
  // table.
  const icons = new Map(listIcon.hasIcons ? all.map((option, index) => [option, listIcon.items[index]]) : []);
  const rows: Row[] = [];
  let headers = 0;
  for (const section of sections) {
    // Headers count from 0 in drawing order: sections without header, with A and with B give -1, 0
    // and 1. showRows compares these numbers with the places of the group labels.
    const header = section.header === undefined ? -1 : headers++;
    for (const option of section.options) {
      const isConcealed = hasClass(option, 'hidden');
      // The position runs on across sections: after a section of two options, the next row gets 2.
      const [text, position, icon] = [textOf(option), rows.length, icons.get(option)];
      rows.push({
        option,
        text,
        position,
        icon,
        header,
        isConcealed,
        isShown: !isConcealed,
        item: undefined,
        mark,
      });
    }
  }
  return rows;
}
