/*
 * Describes a demonstration of the lookup control: the settings give the grid six parts to choose
 * from, draw supplies the field with two of them filled in, and open shows the dialog.
 */
import { example } from '../../examples/Example';
import { formatters } from '../formatters';
import { LOOKUP_DEFAULTS } from './Lookup';

const PARTS = ['Shaft seal', 'Ball valve', 'Air filter', 'Drive belt', 'Pressure gauge', 'Bearing'];

export default example({
  about: 'A field whose value is chosen from the rows of a grid.',
  control: 'lookup',
  defaults: LOOKUP_DEFAULTS,
  events: 'beforeopen open afteropen selected change close',
  // The item numbers run from P-410 to P-415 and the stock from 0 to 10 in steps of two.
  settings: (data) => ({
    field: 'item',
    clearable: true,
    options: {
      columns: [
        { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
        { id: 'item', field: 'item', name: 'Item' },
        { id: 'name', field: 'name', name: 'Name' },
        { id: 'stock', field: 'stock', name: 'In the van', align: 'right' as const },
      ],
      dataset: PARTS.map((name, index) => ({
        item: `P-${410 + index}`,
        name: data.text(name),
        stock: index * 2,
      })),
      columnIds: ['item'],
      selectable: 'multiple' as const,
      toolbar: { results: true, keywordFilter: true },
    },
  }),
  // P-411 and P-413 are the ball valve and the drive belt, at index 1 and 3.
  draw: () =>
    '<div class="field"><label for="spare-parts">Spare parts</label><input id="spare-parts" class="host" value="P-411,P-413"></div>',
  open: (lookup) => lookup.openDialog(),
});
