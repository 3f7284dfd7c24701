/*
 * Configures a datagrid that groups work orders by day and sums their hours, with rows and columns
 * that can be reordered; `open` then calls for the personalizing of columns.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS } from './Datagrid';
import { formatters } from './formatters';

const DAYS = ['Monday', 'Tuesday'];
const WORK = ['Replace shaft seal', 'Yearly inspection', 'Pump leaks', 'Calibrate sensor', 'Change filters'];

export default example({
  about: 'A grid whose rows are grouped and summed, and whose groups, rows and columns the user arranges.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: { resizeMode: ['flex', 'fit'] },
  events: 'sorted expandrow collapserow rowreorder columnchange settingschanged',
  // The days alternate, so Monday gets three records with 1.5 + 3.5 + 2.5 = 7.5 hours and Tuesday
  // two with 2.5 + 1.5 = 4. `day` has no column and serves the grouping alone.
  settings: (data) => ({
    columns: [
      { id: 'rowReorder', formatter: formatters.RowReorder },
      { id: 'order', field: 'order', name: 'Order' },
      { id: 'work', field: 'work', name: 'Work', hideable: true },
      { id: 'hours', field: 'hours', name: 'Hours', hideable: true },
    ],
    dataset: WORK.map((work, index) => ({
      day: data.text(DAYS[index % DAYS.length] ?? ''),
      order: data.text(`${4700 + index * 3}`),
      work: data.text(work),
      hours: 1.5 + (index % 3),
    })),
    groupable: { fields: ['day'], aggregator: 'sum', aggregate: 'hours', groupFooterRow: true },
    rowReorder: true,
    columnReorder: true,
  }),
  open: (grid) => grid.personalizeColumns(),
  draw: () => '<div><div class="host"></div></div>',
});
