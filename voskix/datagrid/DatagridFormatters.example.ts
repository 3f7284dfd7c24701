/*
 * Configures a tree grid that sets many formatters side by side over a few spare parts. `column`
 * shortens the column definitions, and `part` derives a whole record from a name and a stock
 * count. Several columns read the same field through different formatters, so changing one field
 * of `part` can alter more than one column.
 */
import { example } from '../examples/Example';
import { type Column, DATAGRID_DEFAULTS } from './Datagrid';
import { formatters as f } from './formatters';

/**
 * The bounds leave no gap for whole numbers only: 2 is low and 3 is enough, but 2.5 would lie in
 * neither range.
 */
const RANGES = [
  { max: 2, classes: 'error', text: 'Low' },
  { min: 3, classes: 'success', text: 'Enough' },
];
const UNITS = ['piece', 'metre', 'litre'].map((value) => ({ value, label: `${value}s` }));
/**
 * The id comes from the name, so names must differ by more than case. `more` is spread last and
 * can replace it, as `star` does.
 */
const column = (name: string, field: string, formatter: Column['formatter'], more?: Column): Column => ({
  id: name.toLowerCase(),
  name,
  field,
  formatter,
  ...more,
});

export default example({
  about: 'The ways in which a grid shows a value, in a tree of spare parts.',
  control: 'datagrid',
  defaults: DATAGRID_DEFAULTS,
  choices: { rowHeight: ['large', 'medium', 'small', 'extra-small'] },
  events: 'click',
  settings: (data) => {
    // A stock of 4 gives number SP-104, 13 February 2026, 11:30, the unit metre, wear 0.5 and step
    // 1 of 4. The remainder keeps the step between 1 and 4. Wear stays below 1 only while the
    // stock is under 8.
    const part = (name: string, stock: number) => ({
      name: data.text(name),
      stock,
      number: data.text(`SP-10${stock}`),
      link: data.url('#manual'),
      isInVan: stock > 2,
      fitted: new Date(2026, 1, 9 + stock),
      time: data.text(`${7 + stock}:30`),
      unit: UNITS[stock % 3]?.value,
      units: ['piece', data.text('litre')],
      shelf: data.text(`Shelf ${stock}`),
      colour: data.text('#06874d'),
      file: data.text('manual.pdf'),
      worn: stock / 8,
      order: { steps: 4, current: (stock % 4) + 1 },
      note: data.markup('<p>Check the <b>seat</b> first</p>'),
    });
    // The groups span 4 and 5 columns, Name to Van and Stock to Sold in, so moving a column across
    // these borders changes its group. No record has a field `missing`; the Store column names
    // `shelf` as its placeholder instead.
    return {
      treeGrid: true,
      columnGroups: [
        { name: 'Part', colspan: 4 },
        { name: 'Stock', colspan: 5 },
      ],
      columns: [
        column('Name', 'name', f.Tree, { width: 190 }),
        column('Favorite', 'isInVan', f.Favorite, { id: 'star', showEmpty: true }),
        column('Number', 'number', f.Hyperlink, { href: (_row, _cell, item) => String(item.link) }),
        column('Van', 'isInVan', f.Checkbox),
        column('Stock', 'stock', f.Badge, { ranges: RANGES }),
        column('Level', 'stock', f.Alert, { ranges: RANGES }),
        column('Place', 'shelf', f.Tag),
        column('Unit', 'unit', f.Dropdown, { options: UNITS }),
        column('Sold in', 'units', f.MultiSelect, { options: UNITS, editorOptions: { multiple: true } }),
        column('Wear', 'worn', f.TargetedAchievement, { target: 80, width: 140, showPercentText: true }),
        column('Delivery', 'order', f.ProcessIndicator),
        column('Fitted', 'fitted', f.Date),
        column('At', 'time', f.Time),
        column('Store', 'missing', f.Lookup, { placeholder: 'shelf' }),
        column('Colour', 'colour', f.Colorpicker),
        column('File', 'file', f.Fileupload),
        column('Note', 'note', f.Editor),
        column('Key', 'number', f.Readonly),
        column('Label', 'shelf', f.Input, { inlineEditor: true, width: 160 }),
        column('Needed', 'stock', f.Spinbox, { inlineEditor: true, width: 180 }),
        column('Counted in', 'unit', f.Dropdown, { options: UNITS, inlineEditor: true, width: 170 }),
        column('Order', 'number', f.Button, { text: 'Order' }),
      ],
      dataset: [
        { ...part('Feed pump', 1), expanded: true, children: [part('Shaft seal', 4), part('Impeller', 2)] },
        { ...part('Compressor', 3), children: [part('Fan belt', 6)] },
        { ...part('Ball valve', 7), rowStatus: { icon: 'error', text: 'Not in the catalogue' } },
      ],
    };
  },
  draw: () => '<div></div>',
});
