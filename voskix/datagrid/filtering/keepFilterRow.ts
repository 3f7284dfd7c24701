import { keepingFocus } from '../../core/focus';
import type { Datagrid } from '../Datagrid';
import { differs } from './applyFilter';
import { readFilterRow } from './conditions';

const partsOf = (header: HTMLElement | undefined): Element[] =>
  header ? [header, ...header.querySelectorAll('*')] : [];

/** Draws the header anew. What the user has entered in the filter row stays until it is applied, and so does the focus. */
export function keepingFilterRow(grid: Datagrid, draw: () => void): void {
  const entered = grid.filterRowRendered && !grid.savedFilter ? readFilterRow(grid) : undefined;
  // An open list, menu or calendar goes with its field. Who is in it goes on in the new field.
  const [opened] = grid.headerNodes().find('.datagrid-filter-wrapper .is-open');
  const focused = opened ?? document.activeElement;
  const [header] = grid.headerNodes().filter((_index, each) => each.contains(focused));
  const place = focused ? partsOf(header).indexOf(focused) : -1;
  const caret = focused instanceof HTMLInputElement ? focused.selectionStart : null;
  // The old field would report its change once more as it goes.
  keepingFocus(draw);
  if (entered && grid.settings.filterable && differs(entered, grid)) grid.setFilterConditions(entered);

  const successor = grid
    .headerNodes()
    .filter((_index, each) => each.dataset.columnId === header?.dataset.columnId);
  const part = partsOf(successor[0])[place];
  if (!(part instanceof HTMLElement)) return;
  if (part instanceof HTMLInputElement && focused instanceof HTMLInputElement) part.value = focused.value;
  part.focus({ preventScroll: true });
  if (part instanceof HTMLInputElement && caret !== null) part.setSelectionRange(caret, caret);
}
