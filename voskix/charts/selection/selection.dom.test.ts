/*
 * Tests selecting in drawn charts from end to end: by clicks on marks, by the legend and by calls.
 * Each test draws into a host, acts on it, then compares the indices of the selected marks with
 * the events in `heard`. The tables run the same steps over many chart types, because the type
 * decides which marks belong together.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { charts } from '../charts';
import { clearPage, datasetOf, drawn } from '../testing/drawn';

afterEach(clearPage);
const two = () => datasetOf([1, 2, 3], [4, 5, 6]);
const one = () => datasetOf([1, 2, 3]);
/**
 * The values 5, -2 and 3 give bars 0 and 2 one sign and bar 1 the other.
 */
const signed = () => [{ data: [5, -2, 3].map((value) => ({ name: 'p', value, target: 4 })) }];
const ENTRY = '.chart-legend-item';

// A row holds the type, the data, the selector of the marks, the index of the clicked mark and the
// indices then selected. Two series of three give bars 0 to 5 in document order, so bar 4 is the
// second point of the second series: a stack selects that position in both series, 1 and 4, while
// a group selects its whole series, 3 to 5.
test.each([
  ['column', one, '.bar', 1, [1]],
  ['column-stacked', one, '.bar', 1, [1]],
  ['column-stacked', two, '.bar', 4, [1, 4]],
  ['column-grouped', two, '.bar', 4, [3, 4, 5]],
  ['column-grouped', () => datasetOf([1], [2], [3]), '.bar', 1, [1]],
  ['bar-grouped', () => datasetOf([1], [2], [3]), '.bar', 1, [1]],
  ['positive-negative', signed, '.bar', 1, [1]],
  ['bar', one, '.bar', 2, [2]],
  ['bar-stacked', two, '.bar', 0, [0, 3]],
  ['bar-normalized', two, '.bar', 5, [2, 5]],
  ['bar-grouped', two, '.bar', 1, [0, 1, 2]],
  ['pie', one, '.slice', 1, [1]],
  ['radar', two, '.chart-radar-area', 1, [1]],
])(
  '%s: a click selects, a new drawing keeps that silently, a second click deselects',
  (type, data, marks, at, chosen) => {
    const dataset = data();
    const { host, chart, heard, selected } = drawn(type, dataset);
    host.find(marks).eq(at).trigger('click');
    expect(selected(marks)).toEqual(chosen);
    chart.updated();
    expect(selected(marks)).toEqual(chosen);
    // Still the one event of the click: the redraw restores the selection without telling the host
    // again.
    expect(heard).toHaveLength(1);
    host.find(marks).eq(at).trigger('click');
    expect([selected(marks), host.find('.is-not-selected').length, charts.selected]).toEqual([[], 0, []]);
    // Selecting writes `selected` into records, and a deselection has to take it out again.
    expect(JSON.stringify(dataset)).not.toContain('selected');
    // Only the radar has a name of its own for the second event; the other types send `selected`
    // twice.
    expect(heard.map(([name]) => name)).toEqual(['selected', type === 'radar' ? 'deselected' : 'selected']);
  },
);

test.each([
  ['column', one, '.bar', 1, [1]],
  ['column-stacked', two, '.bar', 4, [1, 4]],
  ['column-grouped', two, '.bar', 4, [3, 4, 5]],
  ['line', two, '.dot', 4, [1]],
  ['pie', one, '.slice', 1, [1]],
  ['radar', two, '.chart-radar-area', 1, [1]],
])(
  '%s: fresh data keep the selection, and who has chosen what is gone hears of it',
  (type, data, marks, at, chosen) => {
    const { host, chart, heard, selected } = drawn(type, data());
    // In a line chart the dot is clicked but its group takes the mark: dot 4 lies on the second
    // line, hence index 1.
    const shown = type === 'line' ? '.line-group' : marks;
    host.find(marks).eq(at).trigger('click');
    // `data()` builds new records, so the selection can't survive by object identity and has to be
    // matched to the fresh ones.
    chart.updated({ dataset: data() });
    expect([selected(shown), heard.length]).toEqual([chosen, 1]);
    // Nothing here bears a name from the former data, so the selection has no successor. It is
    // dropped, and the host hears a second event.
    chart.updated({ dataset: [{ name: 'Z', data: [{ name: 'z', value: 1 }] }] });
    expect([selected(shown), heard.length]).toEqual([[], 2]);
  },
);

// The fourth column is now the index of a legend entry. In a grouped chart an entry stands for a
// position, so entry 1 selects bars 1 and 4; in a stacked one it stands for a series, so entry 1
// selects 3 to 5. In the signed chart entry 0 selects all targets and entry 1 the bars of 5 and 3.
test.each([
  ['column-stacked', one, '.bar', 2, [2]],
  ['column-stacked', two, '.bar', 1, [3, 4, 5]],
  ['column-grouped', two, '.bar', 1, [1, 4]],
  ['positive-negative', signed, '.target-bar', 0, [0, 1, 2]],
  ['positive-negative', signed, '.bar', 1, [0, 2]],
  ['bar-stacked', two, '.bar', 1, [3, 4, 5]],
  ['bar-grouped', two, '.bar', 2, [2, 5]],
  ['donut', one, '.slice', 2, [2]],
  ['radar', two, '.chart-radar-area', 0, [0]],
  ['line', two, '.line-group', 1, [1]],
])('%s: the legend selects and deselects', (type, data, marks, entry, chosen) => {
  const { host, chart, heard, selected } = drawn(type, data());
  // `index()` gives -1 for an empty set, which is what the last check expects once no entry is
  // pressed.
  const pressed = () => host.find(`${ENTRY}[aria-pressed="true"]`).index();
  host.find(ENTRY).eq(entry).trigger('click');
  expect([selected(marks), pressed(), charts.clickedLegend]).toEqual([chosen, entry, false]);
  // The legend of a line chart calls `selectElement` without a host, so no event is fired.
  expect(heard).toHaveLength(type === 'line' ? 0 : 1);
  chart.updated();
  expect(selected(marks)).toEqual(chosen);
  host.find(ENTRY).eq(entry).trigger('click');
  expect([selected(marks), pressed()]).toEqual([[], -1]);
});

// A point index beside a `groupIndex` leads to the point: in the grouped chart `{ groupIndex: 1,
// index: 2 }` selects position 2 in both series, bars 2 and 5. A line needs its group or a point's
// data, so `{ index: 2 }` alone selects nothing.
test.each([
  ['column', one, { fieldName: 'name', fieldValue: 'c' }, '.bar', [2]],
  ['column', one, { data: { name: 'b', value: 2 } }, '.bar', [1]],
  ['column-grouped', two, { groupName: 'name', groupValue: 'B' }, '.bar', [3, 4, 5]],
  ['column-grouped', two, { groupIndex: 1, index: 2 }, '.bar', [2, 5]],
  ['bar-stacked', two, { groupIndex: 1 }, '.bar', [3, 4, 5]],
  ['bar-stacked', two, { fieldName: 'value', fieldValue: 5 }, '.bar', [1, 4]],
  ['line', two, { groupIndex: 1, index: 2 }, '.line-group', [1]],
  ['line', two, { index: 2 }, '.line-group', []],
  ['line', two, { data: { name: 'a', value: 4 } }, '.line-group', [1]],
  ['pie', one, { fieldName: 'value', fieldValue: 3 }, '.slice', [2]],
  ['radar', two, { fieldName: 'name', fieldValue: 'B' }, '.chart-radar-area', [1]],
])('%s (%#): a call selects, and only a toggle deselects', (type, data, options, marks, chosen) => {
  const { chart, selected } = drawn(type, data());
  chart.setSelected(options);
  // The repeated call must leave the selection as it is; without the toggle flag it may not
  // deselect.
  chart.setSelected(options);
  expect(selected(marks)).toEqual(chosen);
  chart.setSelected({ elem: chart.element.find(`${marks}.is-selected`).first(), ...options }, true);
  expect(selected(marks)).toEqual([]);
});

test('a column tells what was selected, dims the others, and tells an empty record when deselected', () => {
  const { host, heard } = drawn('column', one());
  const [first, elem] = host.find('.bar');
  $(elem ?? []).trigger('click');
  expect([first?.style.opacity, host.find('.axis.x .tick')[1]?.style.fontWeight]).toEqual(['0.6', 'bolder']);
  const record = { name: 'b', value: 2, selected: true };
  expect(heard).toEqual([['selected', [{ elem, data: record, index: 1 }]]]);
  $(elem ?? []).trigger('click');
  // The second event has another shape: the element, an empty record and the index are separate
  // arguments instead of one list of objects.
  expect([heard[1], first?.style.opacity]).toEqual([['selected', [elem], {}, 1], '1']);
});

test('a dot selects its line with the point as data', () => {
  const { host, heard } = drawn('line', two());
  // The first trigger selects and the second deselects. Dot 4 is the second point of the second
  // line, thus b with 5.
  host.find('.dot').eq(4).trigger('click').trigger('click');
  const elem = host.find('.line-group')[1];
  expect(heard).toEqual([
    ['selected', [{ elem, data: { name: 'b', value: 5 } }]],
    ['selected', [{ elem, data: {} }]],
  ]);
});

test.each([
  [
    'bar-stacked',
    [
      { index: 1, data: { value: 2 } },
      { index: 1, data: { value: 5, parentName: 'B' } },
    ],
  ],
  ['column-grouped', [{ groupIndex: 1, groupItems: [{ index: 0 }, { data: { value: 5 } }, { index: 2 }] }]],
  ['bar-normalized', [{ index: 1, data: { value: 5 } }]],
])('%s: a double click is told once', (type, payload) => {
  const { host, heard } = drawn(type, two());
  host.find('.bar').eq(4).trigger('dblclick');
  // `toMatchObject` passes over further fields such as the elements but compares the lengths of
  // arrays, so a second event would fail here.
  expect(heard).toMatchObject([['dblclick', payload]]);
});

test.each(['line', 'column-stacked', 'bar-grouped', 'pie', 'radar'])('%s: not selectable', (type) => {
  const { host, heard } = drawn(type, two(), { selectable: false });
  host.find(`${ENTRY}, .dot, .bar, .slice, .chart-radar-area`).trigger('click');
  expect([heard, host.find('.is-selected, [aria-pressed]').length]).toEqual([[], 0]);
});

test('two charts keep their own selections, and the page’s routine is that of the last one', () => {
  const [first, second] = [drawn('pie', one()), drawn('pie', one())];
  first.chart.setSelected({ index: 0 });
  second.host.find('.slice').eq(1).trigger('click').trigger('click');
  expect([first.selected('.slice'), second.selected('.slice')]).toEqual([[0], []]);
  const [line, column] = [drawn('line', two()), drawn('column', one())];
  // Both charts could answer this call, but only the column, drawn last, may change.
  charts.setSelected({ groupIndex: 0, index: 1 });
  expect([line.selected('.line-group'), column.selected('.bar')]).toEqual([[], [1]]);
});
