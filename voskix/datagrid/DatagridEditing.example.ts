/*
 * Configures an editable, paged datagrid and puts it into several states at once. `settings` takes
 * the columns and records from the shared samples, and `open` then works on cells by row and
 * column index.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS } from './Datagrid';
import type { editors } from './editors';
import { ORDER_COLUMN, sampleColumn, sampleColumns, sampleRows } from './editors/examples/samples';

export default example({
  about: 'A grid that is edited in place, with changed cells, messages, the status of rows and tooltips.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: { rowHeight: ['large', 'medium', 'small', 'extra-small'] },
  events: 'entereditmode exiteditmode cellchange cellerror',
  // The samples are taken twice, so `order` is set after the spread to number all copies on from
  // 4711 without repeats.
  settings: (data) => ({
    columns: [
      { ...ORDER_COLUMN },
      ...Object.keys(sampleColumns(data)).map((name) => sampleColumn(name as keyof typeof editors, data)),
    ],
    dataset: [...sampleRows(data), ...sampleRows(data)].map((row, at) => ({ ...row, order: 4711 + at })),
    toolbar: { title: data.text('Work orders') },
    editable: true,
    showDirty: true,
    enableTooltips: true,
    paging: true,
    pagesize: 4,
    pagesizes: [4, 10],
  }),
  // Column 0 is the order, so 1 is the first sample column. The cell must be editable before the
  // value is set and committed, and its node is fetched only after the commit.
  open(grid) {
    grid.rowStatus(1, 'in-progress');
    grid.showCellError(2, 2, 'Only 2 are in the van.', 'alert');
    for (const row of [3, 5]) grid.updateCellNode(row, 1, '');
    grid.makeCellEditable(0, 1);
    grid.editor?.val('Replace both seals');
    grid.commitCellEdit();
    grid.showTooltip(grid.cacheTooltip(grid.cellNode(0, 1)));
  },
  draw: () => '<div><div class="host"></div></div>',
});
