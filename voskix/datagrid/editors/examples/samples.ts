// A column for every editor, with rows to try it on.
import $ from 'jquery';
import { type Data, example } from '../../../examples/Example';
import { type Column, DATAGRID_DEFAULTS, type Row } from '../../Datagrid';
import { editors } from '../../editors';
import { formatters } from '../../formatters';

/**
 * Values count from 1: for Open, Ordered and Fitted they are 1, 2 and 3. The rows store these
 * numbers, not the labels.
 */
const optionsOf = (...labels: string[]) => labels.map((label, at) => ({ value: at + 1, label }));

/**
 * The keys must match those of the editors exactly: "satisfies" makes the compiler refuse an
 * editor without a column here, and a column without an editor. Each call builds new records, so
 * two grids share no nested options.
 */
export const sampleColumns = (data: Data) =>
  ({
    Input: { field: 'work', name: 'Work', validate: 'required', width: 200 },
    Spinbox: { field: 'count', name: 'Quantity', formatter: formatters.Spinbox, width: 160 },
    Dropdown: {
      field: 'state',
      name: 'State',
      formatter: formatters.Dropdown,
      options: optionsOf('Open', 'Ordered', 'Fitted'),
    },
    Date: { field: 'due', name: 'Due', formatter: formatters.Date, sourceFormat: 'yyyy-MM-dd' },
    Time: { field: 'start', name: 'Start', formatter: formatters.Time },
    Checkbox: { field: 'billed', name: 'Billed', formatter: formatters.Checkbox, align: 'center' },
    Favorite: { field: 'usual', name: 'Usual', formatter: formatters.Favorite, showEmpty: true },
    MultiSelect: {
      field: 'trades',
      name: 'Trades',
      formatter: formatters.MultiSelect,
      options: optionsOf('Electric', 'Cooling', 'Welding'),
      editorOptions: { multiple: true },
    },
    Autocomplete: {
      field: 'store',
      name: 'Store',
      editorOptions: { source: ['Van 12', 'Van 14', 'Main depot'].map(data.text) },
    },
    Lookup: {
      field: 'part',
      name: 'Part',
      formatter: formatters.Lookup,
      editorOptions: {
        field: 'id',
        options: {
          selectable: 'single',
          columns: [
            { id: 'id', field: 'id', name: 'Number' },
            { id: 'name', field: 'name', name: 'Name' },
          ],
          dataset: ['Shaft seal', 'Filter', 'Bearing'].map((name, at) => ({
            id: `P-10${at}`,
            name: data.text(name),
          })),
        },
      },
    },
    Colorpicker: { field: 'tag', name: 'Tag', formatter: formatters.Colorpicker },
    Fileupload: {
      field: 'photo',
      name: 'Photo',
      formatter: formatters.Fileupload,
      editorOptions: { allowedTypes: 'jpg|png' },
      width: 180,
    },
    Textarea: { field: 'remark', name: 'Remark', width: 220 },
    Editor: { field: 'report', name: 'Report', formatter: formatters.Editor, width: 220 },
  }) satisfies Record<keyof typeof editors, Column>;

/**
 * The id and the editor come after the spread, so they win over the same keys in a sample column.
 * The id is the editor's name, not the field: Spinbox edits the field "count".
 */
export const sampleColumn = (name: keyof typeof editors, data: Data): Column => ({
  ...sampleColumns(data)[name],
  id: name,
  editor: editors[name],
});

/**
 * The row's position feeds the values that must fit the columns: states 1 to 3 are options of the
 * Dropdown, and the parts follow the pattern of the Lookup's ids, P-100 to P-102. The trades are 1
 * and 2, then 1 and 3, then 1 and 2 again. The position is pasted in as the last digit of the
 * date, so an eleventh row would give 2026-03-110, which is no date.
 */
export const sampleRows = (data: Data): Row[] =>
  ['Replace shaft seal', 'Change filters', 'Grease bearing'].map((work, at) => ({
    order: 4711 + at,
    work: data.text(work),
    count: 2 + at,
    state: 1 + at,
    due: `2026-03-1${at}`,
    start: `${8 + at}:30`,
    billed: at === 1,
    usual: at === 0,
    trades: [1, 2 + (at % 2)],
    store: data.text('Van 12'),
    part: data.text(`P-10${at}`),
    tag: data.text('#1D5F8A'),
    photo: at ? '' : data.text('seal.jpg'),
    remark: data.text('The key is with the porter.'),
    report: data.markup('<p>Seal was <b>worn</b>.</p>'),
  }));

/**
 * Stands first in each example, which makes the edited column cell 1, the one that "open" asks
 * for.
 */
export const ORDER_COLUMN: Column = { id: 'order', field: 'order', name: 'Order', width: 90 };

/** The example of one editor, which opens as by a click on the icon of its cell. */
export const editorExample = (name: keyof typeof editors, about: string) =>
  example({
    about,
    control: 'datagrid',
    defaults: DATAGRID_DEFAULTS,
    events: 'entereditmode exiteditmode cellchange',
    // The order column is copied because all examples share that one constant; the other column
    // and the rows are built anew.
    settings: (data) => ({
      columns: [{ ...ORDER_COLUMN }, sampleColumn(name, data)],
      dataset: sampleRows(data),
      editable: true,
    }),
    open(grid) {
      const cell = grid.cellNode(0, 1);
      // Matches come in document order, so the last one is an icon inside the wrapper, or the
      // wrapper itself where there is no such icon. The target matters: a toggle editor that is
      // opened with the wrapper as target does not switch its value.
      const [target] = cell.find('.trigger + .icon:last-child, .datagrid-cell-wrapper').last();
      grid.makeCellEditable(0, 1, $.Event('click', { target }) as JQuery.TriggeredEvent);
    },
    draw: () => '<div><div class="host"></div></div>',
  });
