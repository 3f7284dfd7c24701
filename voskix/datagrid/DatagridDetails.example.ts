/*
 * Configures a datagrid of three work orders with a detail template and one frozen column;
 * `settings` builds the columns and records from `VISITS`, and `open` then acts on the grid.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS } from './Datagrid';
import { formatters } from './formatters';

const VISITS = [
  ['Replace shaft seal', 'The key to the pump room is at the gate.'],
  ['Yearly inspection', 'Call the caretaker half an hour before.'],
  ['Calibrate sensor', 'The line stands still from 12 to 1.'],
] as const;

export default example({
  about: 'A grid whose rows open a detail, here across a frozen column.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  events: 'expandrow collapserow rowreorder',
  // The note has no column and is named only in `rowTemplate`, so the key there must match the
  // record's. Orders come out as 4700, 4703 and 4706.
  settings: (data) => ({
    columns: [
      { id: 'order', field: 'order', name: 'Order', formatter: formatters.Expander, width: 100 },
      { id: 'work', field: 'work', name: 'Work', width: 160 },
      { id: 'rowReorder', formatter: formatters.RowReorder },
    ],
    dataset: VISITS.map(([work, note], index) => ({
      order: data.text(`${4700 + index * 3}`),
      work: data.text(work),
      note: data.text(note),
    })),
    frozenColumns: { left: ['order'] },
    rowTemplate: '{{note}}',
    rowReorder: true,
  }),
  open: (grid) => grid.toggleRowDetail(1),
  draw: () => '<div><div class="host"></div></div>',
});
