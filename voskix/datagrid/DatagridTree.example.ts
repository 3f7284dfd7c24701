/*
 * Configures a tree grid of equipment with checkboxes for selection. `part` nests the records, and
 * `open` then selects a row by its index, which ties it to the order of the dataset.
 */
import { example } from '../examples/Example';
import { DATAGRID_DEFAULTS, type Row } from './Datagrid';
import { formatters } from './formatters';

export default example({
  about: 'A grid that shows a tree, in which a parent is selected with all that it holds.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: { selectable: ['multiple', 'single', 'siblings', 'mixed', false] },
  events: 'selected rowactivated rowdeactivated expandrow collapserow',
  settings(data) {
    // A leaf gets neither `children` nor `expanded`, as spreading undefined adds nothing. A parent
    // starts open only with more than one child: Cooling plant and Compressor do, Feed pump with
    // its one does not.
    const part = (name: string, serial: string, children?: Row[]): Row => ({
      name: data.text(name),
      serial: data.text(serial),
      ...(children && { children, expanded: children.length > 1 }),
    });
    return {
      columns: [
        { id: 'selectionCheckbox', formatter: formatters.SelectionCheckbox },
        { id: 'name', field: 'name', name: 'Equipment', formatter: formatters.Tree, width: 220 },
        { id: 'serial', field: 'serial', name: 'Serial number' },
      ],
      dataset: [
        part('Cooling plant', 'CP-2041', [
          part('Compressor', 'K-7718', [part('Shaft seal', 'S-113'), part('Oil filter', 'F-920')]),
          part('Condenser', 'C-3302'),
        ]),
        part('Feed pump', 'P-5560', [part('Impeller', 'I-208')]),
      ],
      columnIds: ['serial'],
      treeGrid: true,
      selectable: 'multiple' as const,
    };
  },
  // Counted from 0 down the tree, this is the shaft seal, below the plant and the compressor,
  // which both start open.
  open: (grid) => grid.selectRow(2),
  draw: () => '<div><div class="host"></div></div>',
});
