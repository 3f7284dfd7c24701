/*
 * Configures a virtualized datagrid of 5000 generated meter readings with frozen outer columns and
 * a summary row; `open` scrolls its body far down from the start.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS } from './Datagrid';

export default example({
  about: 'Thousands of meter readings, of which a grid draws only those in sight.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: { rowHeight: ['large', 'medium', 'small', 'extra-small'] },
  // 7 and 24 share no factor, so the hours take each value from 0 to 23 once in every 24 records.
  // All 5000 add up to 57,484.
  settings: (data) => ({
    columns: [
      { id: 'number', field: 'number', name: 'No.' },
      { id: 'meter', field: 'meter', name: 'Meter' },
      { id: 'hours', field: 'hours', name: 'Hours', align: 'right' as const, aggregator: 'sum' },
    ],
    dataset: Array.from({ length: 5000 }, (_each, index) => ({
      number: index + 1,
      meter: data.text(`Pump ${(index % 12) + 1}`),
      hours: (index * 7) % 24,
    })),
    frozenColumns: { left: ['number'], right: ['hours'] },
    virtualized: true,
    alternateRowShading: true,
    summaryRow: true,
  }),
  open: (grid) => grid.bodyWrapperCenter.scrollTop(20_000),
  draw: () => '<div style="height: 440px"></div>',
});
