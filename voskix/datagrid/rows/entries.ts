// What somebody enters in the page's own fields, in cells and in details, belongs to its record.
import { type Drawing, Entries } from '../../core/Entries';
import type { Row } from '../columns/column';
import { columnIndexFor } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { contentOf, showAgain } from '../expansion/details';
import { isDetailOpen } from '../expansion/frozenDetails';
import { unmark } from '../filtering/keywordSearch';
import { destroyControlsIn } from '../panes';
import { endComponentsIn } from './cellControls';
import { detailHtml } from './markup';
import { columnIndexOf, indexOfRow, rowAround, rowShowing } from './nodes';

/** The part that a record's detail is. The others are named by their columns. */
const DETAIL = -1;

const drawingOf = (grid: Datagrid): Drawing<Row> => ({
  placeOf(element) {
    const row = rowAround(grid, element);
    if (row?.line.kind !== 'data') return undefined;
    const record = row.line.item;
    const cell = row.nodes.flatMap((node) => [...node.children]).find((each) => each.contains(element));
    if (!cell) {
      const [detail] = contentOf(grid, row);
      return detail && { record, part: DETAIL, element: detail, isOpen: isDetailOpen(row) };
    }
    const part = grid.drawnColumns[columnIndexOf(cell)];
    const wrapper = cell.querySelector<HTMLElement>(':scope > .datagrid-cell-wrapper');
    // What is entered in an editor goes into the record.
    const isEditor = grid.edit?.node.is(cell) || grid.columnSettings(columnIndexOf(cell)).inlineEditor;
    if (part === undefined || isEditor || !wrapper?.contains(element)) return undefined;
    return { record, part, element: wrapper };
  },
  markupOf({ record, part }) {
    // What the page has put into a detail is its own, whatever becomes of the record.
    if (part === DETAIL) return grid.settings.onExpandRow ? '' : detailHtml(grid, record);
    return grid.cellHtml(indexOfRow(grid, record), columnIndexFor(grid, part), record);
  },
  find({ record, part }) {
    const row = rowShowing(grid, record);
    if (!row) return undefined;
    if (part === DETAIL) return contentOf(grid, row)[0];
    return grid.cellNode(row.nodes[0], columnIndexFor(grid, part)).children('.datagrid-cell-wrapper')[0];
  },
  putBack(place, drawn) {
    endComponentsIn(grid, drawn, place.record);
    destroyControlsIn(drawn);
    unmark(place.element);
    drawn.replaceWith(place.element);
  },
  shown({ record, part, isOpen }, isNew) {
    const row = rowShowing(grid, record);
    if (row && part === DETAIL && isOpen) showAgain(grid, row, isNew);
  },
  end: ({ element, record }) => endComponentsIn(grid, element, record),
});
export const entriesOf = (grid: Datagrid): Entries<Row> => new Entries(grid.element[0], drawingOf(grid));
