/*
 * Draws formatters in small grids and checks the elements and texts that come out, so what is
 * tested is the finished cell and not the bare string of the formatter. `cellOf` builds a new grid
 * for each call, so its cases share no grid. A table pairs values and columns with expected texts,
 * and further tests feed in text that looks like markup. The last tests follow sums and group rows
 * into their footers and panes.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../page/Initialize';
import type { Column, Formatter, Row } from '../columns/column';
import { editors } from '../editors';
import { formatters as f } from '../formatters';
import { makeGrid } from '../testing/grids';

/**
 * `column` and `item` are spread last, so a case can replace the defaults. The fields in
 * `columnIds` label the row: `A-1` and `x/y` are joined and lose their signs, hence `Select A1xy`
 * in the case of the radio button.
 */
const cellOf = (formatter: Formatter, value: unknown, column?: Column, item?: Row): JQuery =>
  makeGrid({
    columns: [{ id: 'value', field: 'value', formatter, ...column }],
    dataset: [{ value, code: 'A-1', shelf: 'x/y', ...item }],
    columnIds: ['code', 'shelf'],
  }).tableBody.find('.datagrid-cell-wrapper');
const options = ['One', 'Two', 'R&D'].map((label, index) => ({
  label,
  value: index < 2 ? index + 1 : 'R&D',
}));

// An entry holds the formatter, the value, the column, a selector and the text. The 0.29 guards
// the rounding in `TargetedAchievement`: the bare product 28.999999999999996 would be cut to
// 28.99. For `ProcessIndicator`, the second child is the step that the formatter counts as 1.
test.each<[keyof typeof f, unknown, Column, string, string]>([
  ['Text', ' console.info(1) ', {}, '', '\u00a0console.info(1)\u00a0'],
  [
    'Date',
    '20260304',
    { sourceFormat: 'yyyyMMdd', dateFormat: 'd.M.yyyy', editor: editors.Input },
    '.trigger',
    '4.3.2026',
  ],
  ['Date', 'soon', {}, '', 'soon'],
  ['Date', '000000', {}, '', ''],
  ['Time', '1:05 PM', { timeFormat: 'HH:mm' }, '', '13:05'],
  ['Time', '12:30 AM', { timeFormat: 'HH:mm' }, '', '00:30'],
  ['Time', '7', {}, '', '7'],
  ['Time', '2024-03-04 13:05', { sourceFormat: 'yyyy-MM-dd HH:mm' }, '', '13:05'],
  ['Time', '2024-13-45T10:30', {}, '', '2024-13-45T10:30'],
  ['Editor', '<h2>A</h2><p>B</p>text', {}, 'h2', 'A'],
  ['Editor', '<h2>A</h2><p>B</p>text', {}, '.is-editor', 'A B text'],
  [
    'Lookup',
    '',
    { editor: editors.Input, align: 'right', placeholder: 'code' },
    '.trigger.is-placeholder.align-text-right',
    'A-1',
  ],
  ['Hyperlink', 'a$$b', { href: '/part/{{value}}' }, 'a[href="/part/a$$b"]', 'a$$b'],
  ['Hyperlink', 'plain', { href: () => null }, '', 'plain'],
  ['Button', 'Go', { disabled: 'TRUE' }, 'button.btn-secondary:disabled', 'Go'],
  ['Checkbox', 1.7, {}, '.is-checked.no-animation[aria-checked=true] + *', ' Yes'],
  ['Checkbox', '2', {}, '[aria-checked=false] + *', ' No'],
  ['SelectionRadio', true, {}, '.is-checked[aria-label="Select A1xy"]', ''],
  ['Dropdown', 'r&d', { options, caseInsensitive: true }, '.dropdown-trigger', 'R&D'],
  ['Dropdown', 1, { options: [{ value: '1', label: 'One' }] }, '.dropdown-trigger', 'One'],
  ['Dropdown', 2, { options, inlineEditor: true }, 'option:selected', 'Two'],
  ['MultiSelect', [1, 'R&D'], { options }, '.trigger', 'One, R&D'],
  ['MultiSelect', [], { options, placeholder: 'None' }, '.is-placeholder', 'None'],
  ['Tag', 5, { ranges: [{ min: 1, max: 9, classes: 'good' }] }, '.tag.good', '5'],
  ['TargetedAchievement', 0.29, {}, '.completed.primary[style*="29.00%"] + .audible', '29.00%'],
  [
    'TargetedAchievement',
    0.5,
    { text: '{{percent}} of <% value %>' },
    '.chart-targeted-text',
    '50.00 of 0.5',
  ],
  ['ProcessIndicator', { steps: 3, current: 2 }, {}, '.step:nth-child(2) .current.darker', ''],
])('%s of %j with %j', (name, value, column, selector, text) => {
  const cell = cellOf(f[name], value, column);
  // An empty selector stands for the cell itself. The count is checked before the text, because no
  // match at all would also give the empty text that some cases expect.
  const found = selector ? cell.find(selector) : cell;
  expect(found).toHaveLength(1);
  expect(found.text()).toBe(text);
});

/**
 * Ends an attribute and its tag, then opens a picture with a handler, so a place that writes it
 * unescaped yields an element that the selector finds.
 */
const ATTACK = '"><img src=x onerror=alert(1)>';
// The group formatters and `ClassRange` are left out because they return objects, not the markup
// of one cell.
test.each(Object.entries(f).filter(([name]) => !/^Group|ClassRange/.test(name)))(
  '%s lets nothing from a row become markup',
  (name, formatter) => {
    // Rich text may hold pictures, but nothing that runs.
    const foreign = name === 'Editor' ? '[onerror]' : 'img, [onerror]';
    const editorOptions = { field: (item: Row) => item.code };
    // The object has no text until it is converted, so escaping has to happen at that point too.
    // The empty value brings in the placeholder, which is read from the record's `code`.
    for (const value of [ATTACK, [ATTACK], { toString: () => ATTACK }, ''])
      for (const column of [
        {},
        { placeholder: 'code' },
        { editor: editors.Input, editorOptions },
        { href: '{{value}}' },
      ])
        expect(cellOf(formatter, value, column, { code: ATTACK }).find(foreign)).toHaveLength(0);
  },
);

test('addresses and colours from a row are checked, and a formatter of the caller is cleaned', () => {
  // The blank before the scheme is part of the test, and the address is built both from a template
  // and by a function.
  for (const href of ['{{value}}', (_row: number, _cell: number, item: Row) => String(item.value)])
    expect(cellOf(f.Hyperlink, ' javascript:alert(1)', { href }).find('a').attr('href')).toBe('#');
  expect(cellOf(f.Colorpicker, 'red; position: fixed').find('.swatch').attr('style')).toBeUndefined();
  expect(cellOf(() => '<b onclick="x()">console.log(1)</b></td><td>', '').html()).toBe(
    '<b>console.log(1)</b>',
  );
});

test('a colour stays a cell, and becomes no field of its own, when the page is started again', () => {
  const cell = cellOf(f.Colorpicker, '#123456').initialize();
  expect(controlOf(cell.find('.colorpicker'), 'colorpicker')).toBeUndefined();
});

test('totals and the sums of groups are written as their column writes values, and are no fields', () => {
  const dataset = [1.5, 2, 4].map((hours, at) => ({ hours, unit: at < 2 ? 'h' : 'd' }));
  // The second unit is looked up by row number, which for a group's sum is that of its first row:
  // 1.5 + 2 gives `3.5 h h`. The total finds neither unit, so 7.5 stands alone. An input has no
  // text, so a sum drawn with `inlineEditor` still set would fail.
  const formatter: Formatter = (row, _cell, value, { inlineEditor }, item) =>
    inlineEditor ? '<input>' : [value, item.unit, dataset[row]?.unit].join(' ');
  const grid = makeGrid({
    columns: [{ id: 'hours', field: 'hours', formatter, inlineEditor: true, aggregator: 'sum' }],
    dataset,
    groupable: { fields: ['unit'], aggregator: 'sum', aggregate: 'hours', groupFooterRow: true },
    summaryRow: true,
  });
  const sums = grid.tableBody.find('.datagrid-rowgroup-footer, .datagrid-summary-row').get();
  expect(sums.map(({ textContent }) => textContent.trim())).toEqual(['3.5 h h', '4 d d', '7.5']);
});

test('a formatter finds the sum of a group in its record, and is not asked for a total that is not shown', () => {
  // Reads the sum from the record and not from the value, so 1.5 + 2 has to appear at `work.hours`
  // of the item. The last word shows that the formatter gets the very column object of the
  // settings.
  const formatter: Formatter = (_row, _cell, _value, column, { unit, work }, { settings }) =>
    `${(work as Row).hours} ${String(unit).trim()} ${column === settings.columns[0]}`;
  const field = 'work.hours';
  // False for rows below 0, which has to keep the formatter from being called for the total.
  const contentVisible = (row: number): boolean => row >= 0;
  const grid = makeGrid({
    columns: [{ id: 'hours', field, formatter, aggregator: 'sum', contentVisible }],
    dataset: [1.5, 2].map((hours) => ({ hours, work: { hours }, unit: 'h' })),
    groupable: { fields: ['unit'], aggregator: 'sum', aggregate: 'hours', groupFooterRow: true },
    summaryRow: true,
  });
  expect(grid.tableBody.find('.datagrid-rowgroup-footer').text().trim()).toBe('3.5 h true');
});

test('a formatter may call the methods of a record, and copy it, also for the sum of its group', () => {
  class Job {
    [field: string]: unknown;
    constructor(readonly hours: number) {}
    unit(): string {
      return 'h';
    }
  }
  // Spreading copies own enumerable fields and leaves out the methods of a class, so the sum must
  // be an own field of the item while `unit` is still found on its prototype.
  const formatter: Formatter = (_row, _cell, _value, _column, item) =>
    `${{ ...item }.hours} ${(item as Job).unit()}`;
  const grid = makeGrid({
    columns: [{ id: 'hours', field: 'hours', formatter }],
    dataset: [new Job(1), new Job(2)],
    groupable: { fields: ['site'], aggregator: 'sum', aggregate: 'hours', groupFooterRow: true },
  });
  expect(grid.tableBody.find('.datagrid-rowgroup-footer').text().trim()).toBe('3 h');
});

test('the rows of a group stand in the pane of their column', () => {
  const columns = ['place', 'name', 'hours'].map((id) => ({ id, field: id }));
  const groupable = { fields: ['place', 'name'], aggregate: 'hours' };
  const grid = makeGrid({ columns, frozenColumns: { left: ['place'] } });
  grid.settings.groupable = groupable;
  const group = { place: '<North>', name: 'Oslo', sum: 7 };
  const header = grid.rowHtml(group, 0, 0, true);
  // `place` is the first field of the group and frozen on the left, so the header stands there and
  // the centre is empty. The angle brackets must come back as text.
  expect([$(header.left).find('button + span').text(), $(header.center).text()]).toEqual([
    ' <North>,Oslo',
    '',
  ]);
  // The centre holds `name` and `hours`, which gives one empty cell before the sum and then the
  // sum's own.
  const footer = $(grid.rowHtml(group, 0, 0, false, true).center).children();
  expect(footer.get().map((cell) => `${cell.getAttribute('colspan')}:${cell.textContent}`)).toEqual([
    '1:',
    '1:7',
  ]);
});
