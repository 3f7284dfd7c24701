/*
 * Checks what charts leave in the document: elements, attributes, tooltip texts, stored instances
 * and the page's own records. Unlike the tests of layout, these mostly read markup and data
 * instead of boxes. The usual path is to draw a chart, act on it through the plugin, an event or
 * the chart's own methods, and compare several results in one array. Charts can write into the
 * records that they are given, so most tests build a fresh dataset, and those that share one do so
 * on purpose. Page and theme are reset after each test.
 */
import $ from 'jquery';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { theme } from '../themes/theme';
import { Bar } from './bar/Bar';
import './stepchart/StepChart';
import type { TooltipSource } from './settings';
import { clearPage, datasetOf, drawn, tooltipText } from './testing/drawn';
import './treemap/Treemap';

afterEach(() => {
  clearPage();
  theme.setTheme('theme-new-light');
});
/**
 * A function, so that no test sees the selection marks that another has left in the records.
 */
const two = () => datasetOf([30, 1_200_000], [10, 0]);
/** Two series, of which the first lacks a day. */
const days = () => {
  // Takes b out of the first series: A has a 1 and c 3, while B has a 4, b 5 and c 6. Matched by
  // index alone, A's c would land on B's b.
  const [north, south] = datasetOf([1, 2, 3], [4, 5, 6]);
  north?.data?.splice(1, 1);
  return [north ?? {}, south ?? {}];
};

describe('the plugin', () => {
  test('updates a chart of the same class, and drops what its former type implied', () => {
    const { host, chart } = drawn('area', two());
    // Area and line share a class, so the instance stays. The areas must go all the same, as the
    // former type had brought them.
    host.chart({ type: 'line' });
    expect(host.data('chart')).toBe(chart);
    expect([host.find('.line').length, host.find('.area').length]).toEqual([2, 0]);
  });

  test('keeps a chart’s type when it is only given data', () => {
    const { host } = drawn('column', datasetOf([1]));
    host.chart({ dataset: datasetOf([1, 2]) });
    expect(host.find('.bar').length).toBe(2);
  });

  test('a chart that was replaced or emptied does not come back', () => {
    const { host } = drawn('line', two());
    host.chart({ type: 'bar', dataset: two() });
    // A replaced chart that still listened would draw itself again here and leave a second svg in
    // the host.
    $('html').trigger('themechanged');
    expect([host.data('chart') instanceof Bar, host.children('svg').length]).toEqual([true, 1]);
    // A type that nobody knows empties the host, and the next change of theme must not fill it
    // again.
    host.chart({ type: 'unknown' });
    $('html').trigger('themechanged');
    expect(host.html()).toBe('');
  });

  test('finds a completion chart only under its own type', () => {
    const { host, chart } = drawn('completion', [{ completed: { value: 1 } }]);
    expect(host.chart({ type: 'completion' }).data('completion')).toBe(chart);
    expect(host.chart({ type: 'completion-target' }).data('chart')).not.toBe(chart);
  });

  test.each([
    ['line', ['g']],
    ['bar', ['g']],
    ['pie', [undefined, 'svg']],
    ['sparkline', []],
  ])('%s announces its drawing', (type, roots) => {
    const heard: unknown[] = [];
    // Notes the element that comes with each event. A pie is heard twice, first without an element
    // and then with its svg, and a sparkline not at all.
    $('body').on('rendered.test', (_event, root?: Element) => void heard.push(root?.localName));
    drawn(type, two());
    // The namespace takes away this listener alone and leaves those of others on the body.
    $('body').off('.test');
    expect(heard).toEqual(roots);
  });

  test('only the first drawing is animated, and a new theme brings its colours', () => {
    const { host } = drawn('line', two());
    // Read anew after each drawing, since a redraw may replace the elements.
    const look = () => [host.find('.is-animated').length, host.find('.line').attr('stroke')];
    expect(look()).toEqual([1, '#004894']);
    theme.setTheme('theme-classic-light');
    $('html').trigger('themechanged');
    expect(look()).toEqual([0, '#015ab6']);
  });
});

test.each([
  ['column-stacked', '.bar', 'x'],
  ['bar-stacked', '.bar', 'y'],
  ['line', '.dot', 'cx'],
])('%s: a day stands at its own place, though a series lacks the day before', (type, marks, place) => {
  const dataset = days();
  const { host } = drawn(type, dataset);
  // The last mark of either series is c. Equal places show that the first series has kept the gap
  // for b.
  const [last, other] = [0, 1].map((series) => host.find(`[data-group-id="${series}"] ${marks}`).last());
  expect(last?.attr(place)).toBe(other?.attr(place));
  // The gap is filled for the drawing only, so the page's array must still have its two records.
  expect(dataset[0]?.data).toHaveLength(2);
});

test('charts of the same series each show and select their own points', () => {
  const dataset = days();
  const stacks = drawn('column-stacked', dataset);
  const line = drawn('line', dataset);
  const pie = drawn('pie', dataset.slice(0, 1));
  // The stacked chart made room for b and the pie came after it. Two slices show that the shared
  // records did not gain a third.
  expect(pie.host.find('.slice')).toHaveLength(2);
  drawn('column', dataset.slice(0, 1));
  // The missing b counts as a place, so index 2 is c of the first series, in the line chart and in
  // the stack below alike.
  expect(line.hover('.dot', 2)).toBe('c 3');
  // A click on one piece selects the whole category, so the last record of both series gets the
  // mark, although other charts have been drawn from them since.
  stacks.host.find('.bar').eq(2).trigger('click');
  expect(dataset.map(({ data }) => data?.at(-1)?.selected)).toEqual([true, true]);
});

test('what has no figure is neither drawn nor written as 0', () => {
  // One row has no list of targets and the other a list with nothing in it. Read as 0, either
  // would put a marker at the start of the scale.
  const rows = [null, [null]].map((markers) => ({ measures: [3], markers }));
  const bullet = drawn('bullet', [{ data: rows }]);
  const signed = drawn('positive-negative', [{ data: [{ name: 'a', value: 2 }] }]);
  expect([bullet.host.find('.marker').length, signed.host.find('.target-bartext').text()]).toEqual([0, '']);
});

test.each([
  ['line', [{ name: 'A', data: [] }]],
  ['sparkline', [{ data: null }]],
  ['sparkline', null],
])('a %s of %j has no data, until it gets some', (type, dataset) => {
  const { host } = drawn(type, dataset as never);
  expect(host.text()).toBe('No Data Available');
  // No type is given here, so the chart has to remember its own while it shows no data.
  host.chart({ dataset: datasetOf([1, 2]) });
  expect(host.find('.line')).toHaveLength(1);
});

test('a treemap of null has no data', () => {
  expect(
    $('<div>')
      .treemap({ dataset: null as never })
      .text(),
  ).toBe('No Data Available');
});

test('an area of a radar goes past a corner without a value', () => {
  const { host } = drawn('radar', datasetOf([1, 2, 3, 4], [1, undefined, 3, null]));
  // Each M or L in the path is one corner. The second series has values at two of its four, so 2
  // are left, and both series together have 6 circles.
  const cornersOf = (area: Element) => area.getAttribute('d')?.match(/[ML]/g)?.length;
  expect([...host.find('.chart-radar-area')].map(cornersOf)).toEqual([4, 2]);
  expect(host.find('.radar-invisible-circle')).toHaveLength(6);
});

describe('tooltips', () => {
  // Only x and z have labels, so y is missing from the tooltip. The format belongs to x alone: 2
  // becomes 2.0, while 4000 gets the usual comma.
  const bubble = [
    {
      name: 'Site',
      labels: { name: 'Where', value: { x: 'age', z: 'hours' } },
      valueFormatterString: { x: '.1f' },
      data: [{ name: 'Pump', value: { x: 2, y: 3, z: 4000 } }],
    },
  ];
  // Shares are taken of the sum of absolute values, but the total keeps its signs: 6 and -2 give
  // 75% and -25% of 8, with a total of 4. Where the total is 0, the lines for value and total are
  // left out. Sums of fractions must not show their rounding errors, so 0.1 + 0.2 reads 0.3. A pie
  // reads '1,200.0' as 1200, which is 75% of 1600, and skips 'n/a'. The bullet chart sorts its
  // ranges, so index 1 is 5 – 9.
  test.each([
    ['line', two(), '.dot', 1, 'b 1,200,000'],
    ['bubble', bubble, '.dot', 0, 'Pump Where Site age 2.0 hours 4,000'],
    ['column', datasetOf([1200]), '.bar', 0, '1,200 a'],
    ['column-stacked', two(), '.bar', 0, 'a B 10 A 30'],
    ['column-stacked', days(), '.bar', 2, 'c B 6 A 3'],
    ['column-grouped', two(), '.bar', 2, 'a 10 b 0'],
    [
      'positive-negative',
      [{ data: [{ name: 'p', value: -2, target: 4 }] }],
      '.bar',
      0,
      'p Target 4 Negative -2',
    ],
    ['bar', datasetOf([1200]), '.bar', 0, 'a 1200'],
    ['bar', datasetOf([0.1 + 0.2]), '.bar', 0, 'a 0.3'],
    ['bar', datasetOf([1_234_567_890_123.5]), '.bar', 0, 'a 1234567890123.5'],
    ['bar-normalized', datasetOf([1200]), '.bar', 0, 'a 1200'],
    ['bar-normalized', two(), '.bar', 2, '10 Value 40 Total A 75% B 25%'],
    ['bar-normalized', datasetOf([0], [0]), '.bar', 0, 'A 0% B 0%'],
    ['bar-normalized', datasetOf([6], [-2]), '.bar', 0, '6 Value 4 Total A 75% B -25%'],
    ['bar-stacked', datasetOf([0.1], [0.15]), '.bar', 0, '0.1 Value 0.25 Total A 0.1 B 0.15'],
    ['bar-stacked', datasetOf([0.1], [0.2], [-0.3]), '.bar', 0, 'A 0.1 B 0.2 C -0.3'],
    ['pie', datasetOf([1, 3]), '.slice', 1, 'b 3 (75%)'],
    ['pie', datasetOf(['1,200.0', 400, 'n/a']), '.slice', 0, 'a 1,200.0 (75%)'],
    ['sparkline-minmax', [{ data: [4, 2, 9] }], '.point', 0, 'Lowest 2'],
    ['sparkline-medianrange', [{ data: [1, 2, 3, 4, 5] }], '.medianrange', 0, 'Median 3 Range 2 – 4'],
    ['bullet', [{ data: [{ ranges: [9, 5], markers: [7] }] }], '.range', 1, 'Range 5 – 9'],
  ])('%s (%#)', (type, dataset, marks, index, text) => {
    const { hover, host } = drawn(type, dataset);
    expect(hover(marks, index)).toBe(text);
    // Leaving the mark must remove the tooltip, or the next one could be mistaken for it.
    host.find(marks).eq(index).trigger('mouseleave');
    expect(tooltipText()).toBeUndefined();
  });

  test('a point’s own tooltip holds over the chart’s, and its placeholders take data as text', () => {
    // The i is markup of the template and becomes an element. The u comes from a name and must
    // stay text, so one element is found. In a plain string replacement, $& would insert the
    // placeholder again.
    const tooltip = '<i>{{name}}</i> {{value}} {{big}}';
    const data = [
      { name: '<u>$&</u>', value: 5, big: 1234.56, tooltip },
      { value: 1, tooltip: false },
    ];
    const { hover } = drawn('column', [{ data }], { tooltip: 'All {{name}}', formatterString: ',.1f' });
    // The format applies to value, giving 5.0, but not to other fields such as big.
    expect(hover('.bar')).toBe('<u>$&</u> 5.0 1234.56');
    expect($('#svg-tooltip').find('i, u').length).toBe(1);
    // A point that says false falls back on the chart's template. It has no name, so the
    // placeholder stays as it is.
    expect(hover('.bar', 1)).toBe('All {{name}}');
  });

  test.each([
    ['column-grouped', '.bar', 'late a', 3],
    ['line', '.dot', 'late {{name}}', 2],
  ])('%s: a function’s answer shows only while its mark is hovered', (type, marks, text, calls) => {
    // The mock returns nothing. The answer comes later through the callback that it gets as its
    // first argument, which the test calls by hand.
    const tooltip = vi.fn<TooltipSource>();
    const { hover } = drawn(type, two(), { tooltip });
    hover(marks, 1);
    hover(marks, 0);
    // This callback belongs to the first mark, but the pointer is on another by now, so its answer
    // must be dropped.
    tooltip.mock.calls[0]?.[0]('outdated');
    expect(tooltipText()).toBeUndefined();
    tooltip.mock.calls[1]?.[0]('late {{name}}');
    expect(tooltipText()).toBe(text);
    // Hovering the same mark again asks a third time in the grouped chart, while the line chart
    // makes do with the two calls before.
    hover(marks, 0);
    expect(tooltip).toHaveBeenCalledTimes(calls);
  });
});

describe('a pie', () => {
  test('of zeros has the empty slice once, and leaves the page’s list alone', () => {
    const dataset = datasetOf([0, 0]);
    const { host, chart } = drawn('pie', dataset);
    // A second drawing, which would add another empty slice if the first had been put into the
    // records.
    chart.updated();
    expect([...host.find('.chart-legend-item')].map((each) => each.textContent)).toEqual([
      'a (0%)',
      'b (0%)',
      '',
    ]);
    // Two slices of 0% and the empty one make 3, while the page's list still has 2.
    expect([host.find('.slice').length, dataset[0]?.data?.length]).toEqual([3, 2]);
  });

  test('gives a slice the same element when the data comes in another order', () => {
    const { host, chart } = drawn('pie', datasetOf([1, 2, 3]));
    const before = [...host.find('.slice')];
    // The same records in reverse. Slices matched by position would give 0, 1, 2 instead.
    chart.updateData(chart.chartData.toReversed());
    expect([...host.find('.slice')].map((slice) => before.indexOf(slice))).toEqual([2, 1, 0]);
  });

  test('keeps the markup of its centre label, cleaned', () => {
    // The tspan and its x must survive, while the handler and the script must go.
    const centerLabel = '<tspan x="0" onclick="run()">90</tspan><script>run()</script>';
    const { host, chart } = drawn('donut', [{ ...datasetOf([1200])[0], centerLabel }], {
      legendFormatter: ',',
    });
    expect(host.find('.chart-donut-text').html()).toBe('<tspan x="0">90</tspan>');
    expect(host.find('.chart-legend').text()).toBe('a (1,200)');
    chart.updated({ hideCenterLabel: true });
    expect(host.find('.chart-donut-text')).toHaveLength(0);
  });
});

test.each([
  [{ value: 50 }, { value: 240 }, ['25%', '25%', '25%', '100%']],
  [{ value: '40%' }, { value: -5 }, ['40%', '40%', '40%', '0%']],
  [{ value: '50 h' }, { value: '1,500 h' }, ['50 h', '25%', '25%', '100%']],
  [{ value: '<b>' }, { value: 0 }, ['&lt;b&gt;', '0%', '0%', '0%']],
  [
    { value: 500, tipText: '<b onclick="run()">Over</b>' },
    { value: 100 },
    ['<b>Over</b>', '100%', '100%', '50%'],
  ],
])('a completion chart of %j with the target %j', (completed, targetline, expected) => {
  // With a total of 200, 50 becomes 25% and a target of 240 stops at 100%. A text with a percent
  // sign is taken as the share itself, '50 h' counts as 50, and what has no number or lies below 0
  // gives 0%.
  const record = { completed, targetline, remaining: { value: 10 }, total: { value: 200 } };
  const { host } = drawn('completion-target', [{ data: [record] }]);
  const style = (part: string) => host.find(part)[0]?.style;
  const tip = host.find('.completed').data('tooltip').settings.content;
  // The remaining part starts where the completed one ends, so the second and third figures are
  // the same. The first is the tip, which keeps the words of the value.
  expect([tip, style('.completed')?.width, style('.remaining')?.left, style('.targetline')?.left]).toEqual(
    expected,
  );
});

describe('a step chart', () => {
  // The second class is the state of a step. One that is neither done nor under way has only its
  // first class, hence the empty string.
  const steps = (host: JQuery) => [...host.find('.step-chart-step')].map((step) => step.classList[1] ?? '');
  test.each([
    [
      { steps: 3, completed: 1, inProgress: 2 },
      '1 of 3 Steps complete',
      ['is-complete', 'is-inprogress', ''],
    ],
    [
      { steps: 2, completed: 0, completedText: '{0}/{1} ', extraText: '{0} Days Remaining' },
      '0/2 2 Days Remaining',
      ['', ''],
    ],
    [{}, 'No Data Available', ['']],
  ])('of %j', (settings, text, classes) => {
    // The number in progress names a step, so 2 marks the second one. In the texts, {0} and {1}
    // stand for completed and all steps, but {0} in the extra text for those that remain. Without
    // settings one blank step is drawn.
    const host = $('<div>').stepchart(settings);
    expect([host.text(), steps(host), host.find('.icon').length]).toEqual([text, classes, 0]);
  });

  test('keeps its settings over an update, and loses them and its key at teardown', () => {
    const host = $('<div>').stepchart({ steps: 3, completed: 1 });
    // Only the completed count is given, so the 3 steps must come from the first call.
    const chart = host.stepchart({ completed: 2 }).data('stepchart');
    expect(steps(host)).toEqual(['is-complete', 'is-complete', '']);
    chart.teardown();
    expect([host.html(), host.data('stepchart')]).toEqual(['', undefined]);
    // The same instance starts again. Had it kept the old count of 2, both steps would be
    // complete.
    chart.init(host, { steps: 2 });
    expect(steps(host)).toEqual(['', '']);
  });

  test('takes the options of its markup, and is marked when all is done', () => {
    // The markup says 2 steps and the call 9. The markup wins, but the colour that only the call
    // gives still applies.
    const host = $('<div data-options="{steps: 2, completed: 2}">').stepchart({
      steps: 9,
      allCompletedColor: 'teal',
    });
    expect([...host.find('.step-chart-step')].map(({ style }) => style.backgroundColor)).toEqual([
      'teal',
      'teal',
    ]);
    // One match is the icon and the other the list of steps, and both appear only when no step is
    // left.
    expect(host.find('.icon-success, .step-chart-steps.is-complete')).toHaveLength(2);
  });
});

describe('a treemap', () => {
  const map = (values: readonly number[], tooltip?: string) => {
    // The first two leaves form group A and the rest group B, and only B can bring a tooltip.
    const leaves = values.map((value, index) => ({ name: `L${index}`, value }));
    const children = [
      { name: 'A', children: leaves.slice(0, 2) },
      { name: 'B', tooltip, children: leaves.slice(2) },
    ];
    // The parent has a fixed size, because the treemap takes its measure from there.
    const host = $('<div>').appendTo($('<div style="width: 640px; height: 475px">').appendTo('body'));
    host.treemap({ dataset: { name: 'Stock', children } });
    const nodes = host.find('.chart-treemap-node');
    // The nodes are those of the first drawing, so a test can tell whether a redraw has replaced
    // them.
    return { host, nodes, hover: (index: number) => nodes.eq(index).trigger('mouseenter') && tooltipText() };
  };

  test('colours by group, and has tooltips for small cells and for groups that bring one', () => {
    const { host, nodes, hover } = map([59, 1, 40], '%percent% of it');
    expect([...nodes].map(({ style }) => style.backgroundColor)).toEqual([
      'rgb(0, 35, 81)',
      'rgb(0, 35, 81)',
      'rgb(0, 52, 112)',
    ]);
    expect(nodes.parent()[0]?.style).toMatchObject({ top: '1px', height: '421px', width: '640px' });
    // The values add up to 100. The cell of 59 has room for its own label and gets no tooltip, the
    // cell of 1 is too small and gets one, and the last takes the template of its group.
    expect([0, 1, 2].map(hover)).toEqual([undefined, 'L1 1%', '40% of it']);
    host.data('treemap').destroy();
  });

  test('of zeros shows 0%, and outlives another one', () => {
    const [first, second] = [map([0, 0, 0]), map([1, 1, 1])];
    // Destroying one treemap must not take away the other's listener. The first one's old node
    // leaves the document only if the change of theme still reaches it.
    second.host.data('treemap').destroy();
    $('html').trigger('themechanged');
    expect(first.nodes[0]?.isConnected).toBe(false);
    // A sum of 0 must not turn the shares into NaN.
    expect(first.host.find('.chart-treemap-percent').text()).toBe('0%0%0%');
    first.host.data('treemap').destroy();
  });
});
