/*
 * Hands `example` the description of one datagrid: its defaults, the choices for four settings,
 * the events, and functions for the parts that need code. The `settings` function makes the
 * columns and the rows, passing the rows' texts through `data.text`. The columns name fields of
 * those rows, among them the path `customer.name`, so a change to a record's shape has to be made
 * in both places.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS } from './Datagrid';
import { formatters } from './formatters';

const WORK = ['Replace shaft seal', 'Yearly inspection', 'Pump leaks', 'Calibrate sensor', 'Change filters'];
const CUSTOMERS = ['Harbour Cold Store', 'Northside Dairy', 'City Waterworks'];

export default example({
  about: 'A table of records with pages, frozen columns and a toolbar.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: {
    rowHeight: ['large', 'medium', 'small', 'extra-small'],
    selectable: [false, 'single', 'multiple', 'mixed'],
    headerBackgroundColor: ['dark', 'light'],
    columnSizing: ['all', 'data', 'header'],
  },
  events: 'rendered click activecellchange selected sorted rowheightchanged page',
  // The 23 rows fill pages of 10, 10 and 3. The order numbers climb by 3 from 4700 to 4766 and
  // never repeat, as befits the key in `columnIds`.
  settings: (data) => ({
    columns: [
      { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
      { id: 'order', field: 'order', name: 'Order' },
      { id: 'work', field: 'work', name: 'Work' },
      { id: 'customer', field: 'customer.name', name: 'Customer' },
      { id: 'due', field: 'due', name: 'Due', formatter: formatters.Date },
      { id: 'hours', field: 'hours', name: 'Hours', align: 'right' as const, aggregator: 'sum' },
    ],
    dataset: Array.from({ length: 23 }, (_each, index) => ({
      order: data.text(`${4700 + index * 3}`),
      work: data.text(WORK[index % WORK.length] ?? ''),
      customer: { name: data.text(CUSTOMERS[index % CUSTOMERS.length] ?? '') },
      due: new Date(2026, 2, 2 + index),
      hours: 1.5 + (index % 4),
    })),
    columnIds: ['order'],
    frozenColumns: { left: ['selectionCheckbox'] },
    selectable: 'multiple' as const,
    paging: true,
    pagesize: 10,
    toolbar: { title: data.text('Work orders'), results: true, keywordFilter: true, rowHeight: true },
  }),
  open: (grid) => grid.setActiveCell(1, 1),
  draw: () => '<div><div class="host"></div></div>',
});
