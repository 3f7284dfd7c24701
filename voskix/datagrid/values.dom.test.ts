// The value of a cell on all its ways: shown, edited, exported, pasted, sorted and filtered.
import $ from 'jquery';
import { expect, test } from 'vitest';
import { controlOf } from '../core/Control';
import { calendar } from '../locale/calendar';
import { formatDate } from '../locale/formatDate';
import { formatNumber } from '../locale/formatNumber';
import { inCulture } from '../testing/cultures';
import type { Formatter } from './columns/column';
import type { Column, Row } from './Datagrid';
import { editors } from './editors';
import { excel } from './export/excel';
import { formatters } from './formatters';
import { editable, enter } from './testing/edits';
import { texts } from './testing/grids';

/**
 * These write the same value differently: 1234.5 is 1,234.5 in en-US but 1.234,5 in de-DE.
 */
const CULTURES = ['en-US', 'de-DE', 'ko-KR', 'ar-SA'];
const VALUES: unknown[] = [
  0,
  2.5,
  -1234.5678,
  'Bolt, M8',
  ' a & <b> ',
  '007',
  new Date(2024, 2, 4, 10, 30, 15),
  '2024-03-04',
  '2024-03-04T10:30:00',
  '10:30',
  '',
  null,
  undefined,
  true,
  'gone',
  ['a', 'gone'],
];
/**
 * Only a and b can be chosen, so 'gone' among the values stands for an entry that the list no
 * longer has and that must survive all the same.
 */
const options = ['a', 'b'].map((value) => ({ value, label: value.toUpperCase() }));
/**
 * The optional third part holds further column settings, such as an editor that stands in its row
 * all the time.
 */
type Pair = [editor: keyof typeof editors, formatter: keyof typeof formatters, more?: Column];
/** Each editor over the formatter that goes with it, and each formatter under the plain editor. */
const PAIRS: Pair[] = [
  ...(Object.keys(editors) as Pair[0][]).flatMap((name): Pair[] =>
    name !== 'Fileupload' && name in formatters ? [[name, name as Pair[1]]] : [],
  ),
  ...(['Input', 'Spinbox'] as const).map((name): Pair => [name, name, { inlineEditor: true }]),
  ...(Object.keys(formatters) as Pair[1][])
    .filter((name) => !/^(?:Group|ClassRange|RowReorder|Selection)/.test(name))
    .map((name): Pair => ['Input', name]),
];
/** The pairs that read and write as the culture does. */
const INTERNATIONAL = /^(?:Input|Date|Time|Spinbox|Lookup|Text|TargetedAchievement)$/;

// Runs each pair over its values and gathers every change in one list, so a failure names all the
// pairs and values at once instead of stopping at the first.
test.each(CULTURES)('in %s, opening and leaving a cell keeps its value', async (culture) => {
  await inCulture(culture);
  const changed: string[] = [];
  for (const [editor, formatter, more] of PAIRS) {
    if (culture !== 'en-US' && !INTERNATIONAL.test(formatter)) continue;
    // These two take long to build, and know texts only.
    const values = /^(?:Editor|Colorpicker)$/.test(editor) ? VALUES.slice(3, 6) : VALUES;
    // Each row gets the very object from VALUES, so a date or list that is written back as an
    // equal copy counts as a change too. The short list for the two slow editors is 'Bolt, M8', '
    // a & <b> ' and '007'.
    const dataset = values.map((value) => ({ value })) as Row[];
    const column: Column = {
      editor: editors[editor],
      formatter: formatters[formatter] as Formatter,
      options,
    };
    const grid = editable({ ...column, ...more }, dataset);
    for (const row of dataset.keys()) {
      enter(grid, row);
      const now = dataset[row]?.value;
      // Object.is keeps apart what looks alike in a cell: null, undefined and '', or the text
      // '007' and the number 7.
      if (!Object.is(now, values[row]))
        changed.push(`${editor}/${formatter}: ${JSON.stringify(values[row])} → ${JSON.stringify(now)}`);
    }
  }
  expect(changed).toEqual([]);
});

test('a list that stands in its row writes only another choice', () => {
  // Only 'b' is among the options. The others are an unknown text, an empty one, a number and a
  // boolean, which a select could easily turn into texts.
  const dataset = ['b', 'gone', '', 2, true].map((value) => ({ value })) as Row[];
  const column = { editor: editors.Dropdown, formatter: formatters.Dropdown, options, inlineEditor: true };
  const grid = editable(column, dataset);
  const lists = grid.element.find('select').get();
  const shown = () => lists.map((list) => $(list).next().text().replace('Value', '').trim());
  // An option shows its label, hence B, and a value without an option shows itself.
  expect(shown()).toEqual(['B', 'gone', '', '2', 'true']);
  for (const list of lists) {
    controlOf(list, 'dropdown')?.open();
    controlOf(list, 'dropdown')?.closeList('cancel');
    // Raises the event of a list closed by a click although no other entry was picked, so no row
    // may be written.
    $(list).trigger('listclosed', ['click']);
  }
  // The comparison is strict about types: 2 must still be a number and true a boolean.
  expect(dataset).toEqual(['b', 'gone', '', 2, true].map((value) => ({ value })));
});

/**
 * Months count from 0, so this is April 5, 2026, at midnight or at the time given.
 */
const at = (...time: number[]): Date => new Date(2026, 3, 5, ...time);
/** What a row holds, then that with another day, and with another time. */
const MOMENTS: [old: unknown, day: unknown, time: unknown][] = [
  [new Date(2024, 2, 4, 10, 30, 15), at(10, 30, 15), new Date(2024, 2, 4, 14, 45, 15)],
  [new Date(2024, 2, 4, 10, 30).getTime(), at(10, 30).getTime(), new Date(2024, 2, 4, 14, 45).getTime()],
  ['2024-03-04T10:30:15', '2026-04-05T10:30:15', '2024-03-04T14:45:15'],
  ['2024-03-04 10:30', '2026-04-05 10:30', '2024-03-04 14:45'],
  [
    new Date(2024, 2, 4, 10, 30).toISOString(),
    at(10, 30).toISOString(),
    new Date(2024, 2, 4, 14, 45).toISOString(),
  ],
];
/**
 * A text without a time has nothing that a typed time could change. It runs under the Date editor
 * only, and its last entry is never read.
 */
const DAYS: typeof MOMENTS = [['2024-03-04', '2026-04-05', undefined]];
/**
 * Seconds that the typed time does not mention stay: 8:30:10 becomes 14:45:10.
 */
const TIMES: typeof MOMENTS = [
  ['10:30', undefined, '14:45'],
  ['8:30:10', undefined, '14:45:10'],
];

// Takes one value along the whole way: typed over, typed into an empty cell, exported, filtered,
// sorted and pasted over. The steps share one grid, so each relies on the rows as the earlier ones
// left them.
test.each(CULTURES)(
  'in %s, a correction changes the day or the time that was typed, and nothing else',
  async (culture) => {
    // The culture has to stand before the next lines, since the typed texts are written in its
    // format.
    await inCulture(culture);
    const day = formatDate(at()) ?? '';
    const time = formatDate(at(14, 45), calendar().timeFormat) ?? '';
    for (const [kind, typed, rows] of [
      ['Date', day, [...MOMENTS, ...DAYS]],
      ['Time', time, [...MOMENTS, ...TIMES, [formatDate(at(10, 30), calendar().timeFormat), '', time]]],
    ] as const)
      for (const [old, byDay, byTime] of rows) {
        const expected = kind === 'Date' ? byDay : byTime;
        // Row 0 is corrected, row 1 starts empty, and row 2 keeps the old value until the paste.
        const dataset: Row[] = [{ value: old }, { value: '' }, { value: old }];
        const column = { editor: editors[kind], formatter: formatters[kind], filterType: kind.toLowerCase() };
        const grid = editable(column, dataset, { allowPasteFromExcel: true, filterable: true });
        enter(grid, 0, typed);
        expect(dataset[0]?.value, `${kind} ${old}`).toEqual(expected);
        expect(texts(grid)[0], `${kind} ${old} shown`).toBe(typed);
        enter(grid, 1, typed);
        // An empty cell has no form of its own to keep, so it must take that of the column's other
        // values: beside a timestamp it stores a number, beside a text a text.
        expect(typeof dataset[1]?.value, `${kind} like ${old}`).toBe(typeof old);
        expect(texts(grid)[1], `${kind} like ${old} shown`).toBe(typed);
        expect(excel.cleanExtra(null, grid).rows[1]?.textContent, `${kind} ${old} exported`).toBe(typed);
        grid.applyFilter([{ columnId: 'value', operator: 'equals', value: typed }]);
        // Rows 0 and 1 match by what they show, though row 0 may also hold a time or a day that is
        // not shown. Row 2 still has the old value and drops out.
        expect(texts(grid), `${kind} ${old} filtered`).toEqual([typed, typed]);
        grid.clearFilter();
        grid.setSortColumn('value', false);
        // Sorting has to read the values as dates or times without writing the parsed form back
        // into the rows.
        expect(dataset[2]?.value, `${kind} ${old} sorted`).toEqual(old);
        if (kind === 'Time') continue;
        excel.copyToDataSet([typed], 2, 0, dataset, grid);
        expect(dataset[2]?.value, `${old} pasted over`).toEqual(expected);
      }
  },
);

test.each(CULTURES)(
  'in %s, a column that shows only parts of a date is corrected and filtered by these',
  async (culture) => {
    await inCulture(culture);
    // The dates differ in month, day and time, and 25 cannot be mistaken for a month.
    const [first, second] = [new Date(2024, 2, 4, 10, 30, 15), new Date(2024, 10, 25, 22, 5)];
    for (const date of ['timestamp', 'month', 'year', 'd/M/yy'] as const) {
      // The pattern is given as a plain string, the named formats as an object.
      const dateFormat = date === 'd/M/yy' ? date : { date };
      const dataset: Row[] = [{ value: first }, { value: second }];
      const column = { editor: editors.Date, formatter: formatters.Date, filterType: 'date', dateFormat };
      const grid = editable(column, dataset, { filterable: true });
      const [before, typed = ''] = texts(grid);
      // Types the text of the second row into the first, so both must look the same afterwards,
      // whatever the format leaves out.
      enter(grid, 0, typed);
      expect(texts(grid), date).toEqual([typed, typed]);
      grid.applyFilter([{ columnId: 'value', operator: 'equals', value: typed }]);
      expect(texts(grid), `${date} filtered`).toEqual([typed, typed]);
      enter(grid, 0, before);
      // With its old text typed back, the row must hold the whole first date again, down to the 15
      // seconds and the other parts that were not shown.
      expect(dataset[0]?.value, `${date} corrected`).toEqual(first);
    }
  },
);

/** How a column holds numbers, what is typed over 1234.5, and what the row holds then. */
const NUMBERS: [name: string, column: Column, old: unknown, typed: number, stored: unknown][] = [
  ['a number', { filterType: 'decimal' }, 1234.5, 2345.75, 2345.75],
  ['a number as a text', { filterType: 'decimal', numberFormat: {} }, '1234.5', 2345.75, '2345.75'],
  [
    'a formatted number',
    { filterType: 'decimal', numberFormat: { maximumFractionDigits: 2 } },
    1234.5,
    2345.75,
    2345.75,
  ],
  ['an emptied number', { filterType: 'decimal' }, '', 2345.75, 2345.75],
];

test.each(CULTURES)(
  'in %s, a typed and a pasted number is stored, sorted and filtered as one',
  async (culture) => {
    await inCulture(culture);
    for (const [name, column, old, typed, stored] of NUMBERS) {
      // The text is what a user of the culture would type: 2,345.75 in en-US and 2.345,75 in
      // de-DE.
      const text = formatNumber(typed, { minimumFractionDigits: 2 }) ?? '';
      // The 300 tells a numeric sort from one by text: as a number it comes before 2345.75, as a
      // text after it.
      const dataset: Row[] = [{ value: old }, { value: old }, { value: 300 }];
      // The grid gets a copy of the list but the same row objects. Sorting the copy cannot move
      // the rows of dataset, while edits still show in them.
      const grid = editable(column, [...dataset], { filterable: true });
      enter(grid, 0, text);
      // The paste goes into row 1 and must store the same value, of the same type, as typing did
      // in row 0.
      excel.copyToDataSet([text], 1, 0, grid.flatRows, grid);
      expect([dataset[0]?.value, dataset[1]?.value], name).toEqual([stored, stored]);
      grid.setSortColumn('value', true);
      expect(grid.rowData(0), `${name} sorted`).toBe(dataset[2]);
      // The filter receives the culture's text, not the number, and still has to match both
      // changed rows, even where they hold a text such as '2345.75'.
      grid.applyFilter([{ columnId: 'value', operator: 'equals', value: text }]);
      expect(texts(grid), `${name} filtered`).toHaveLength(2);
    }
  },
);
