/*
 * Configures a datagrid of twelve work orders with a filter type for each column and a keyword
 * search. `settings` derives the records from their index and the two word lists, and `open` then
 * starts a search, so what is found depends on those lists.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS } from './Datagrid';
import { formatters } from './formatters';

const WORK = ['Replace shaft seal', 'Yearly inspection', 'Pump leaks', 'Calibrate sensor', 'Change filters'];
const STATES = ['Planned', 'Started', 'Done'];

export default example({
  about: 'A grid with a filter under each title, and a search over all columns.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: { rowHeight: ['large', 'medium', 'small', 'extra-small'] },
  events: 'filtered openfilterrow closefilterrow',
  // The work repeats after 5 records and the state after 3, so no pair occurs twice among the 12.
  // Months count from 0, so `due` runs from 2 to 13 March 2026. Urgent are the records 2, 6 and
  // 10.
  settings: (data) => ({
    columns: [
      { id: 'work', field: 'work', name: 'Work', filterType: 'text' },
      {
        id: 'state',
        field: 'state',
        name: 'Status',
        filterType: 'select',
        filterRowEditorOptions: STATES.map((state) => ({ value: data.text(state), label: data.text(state) })),
      },
      { id: 'due', field: 'due', name: 'Due', formatter: formatters.Date, filterType: 'date' },
      { id: 'start', field: 'start', name: 'Start', formatter: formatters.Time, filterType: 'time' },
      { id: 'hours', field: 'hours', name: 'Hours', align: 'right' as const, filterType: 'decimal' },
      {
        id: 'urgent',
        field: 'urgent',
        name: 'Urgent',
        formatter: formatters.Checkbox,
        filterType: 'checkbox',
        align: 'center' as const,
      },
    ],
    dataset: Array.from({ length: 12 }, (_each, index) => ({
      work: data.text(WORK[index % WORK.length] ?? ''),
      state: data.text(STATES[index % STATES.length] ?? ''),
      due: new Date(2026, 2, 2 + index),
      start: `${7 + index}:30`,
      hours: 1.5 + (index % 4),
      urgent: index % 4 === 2,
    })),
    filterable: true,
    toolbar: { title: data.text('Work orders'), results: true, keywordFilter: true },
  }),
  // Of the works and states, only "Replace shaft seal" and "Calibrate sensor" contain these
  // letters: records 0, 3, 5, 8 and 10.
  open: (grid) => grid.keywordSearch('se'),
  draw: () => '<div><div class="host"></div></div>',
});
