/*
 * Checks what only a laid-out page can tell: the boxes of marks, legends and labels, the way the
 * focus moves, and where tooltips stand. A test typically puts a chart on the page with drawn,
 * changes its host or settings, and measures the result. Redraws that follow a new size come later
 * than the call that causes them, so those tests poll instead of reading once. The tests share one
 * document, which is why page, theme and direction are put back after each.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../css/index.css';
import '../navigation/cards/Cards.css';
import { theme } from '../themes/theme';
import { CHART_TYPES } from './plugin';
import { clearPage, datasetOf, drawn, tooltipText } from './testing/drawn';
import './treemap/Treemap';

beforeEach(() => page.viewport(820, 900));
afterEach(() => {
  clearPage();
  theme.setTheme('theme-new-light');
  document.documentElement.dir = 'ltr';
});

/**
 * The shapes that stand for values. A line without a d attribute is left out, as it shows nothing.
 */
const MARKS = '.dot, .symbol, .bar, .slice, .chart-radar-circle, .measure, path.line[d], .point';
const boxOf = (target: JQuery): DOMRect => target[0]?.getBoundingClientRect() ?? new DOMRect();

/** Rows of values in the form that a type of chart takes. */
function datasetFor(type: string, rows: readonly (readonly (number | null)[])[]): object[] {
  // All three lists of a bullet row get the same numbers. A completion record takes only the first
  // two of a row, as value and total, so [7] leaves its total undefined.
  if (type === 'bullet') return rows.map((row) => ({ data: [{ ranges: row, measures: row, markers: row }] }));
  if (/completion|targeted/.test(type))
    return rows.map(([value, total]) => ({
      completed: { value },
      remaining: { value },
      total: { value: total },
    }));
  // These types need coordinates, so one number serves as x, y and z alike.
  const isPlotted = type === 'bubble' || type === 'scatterplot';
  return datasetOf(
    ...rows.map((row) => row.map((value) => (isPlotted ? { x: value, y: value, z: value } : value))),
  );
}

/**
 * Each set strains the arithmetic in its own way: nothing to scale, a range without width, a
 * change of sign, a sum of 0, magnitudes far apart, or gaps and rows of unequal length.
 */
const HARD_VALUES = {
  'no points': [[]],
  single: [[7]],
  negative: [
    [-3, -8, -1],
    [4, -2, 0],
  ],
  zero: [
    [0, 0],
    [0, 0],
  ],
  huge: [
    [9e15, 1, -4e21],
    [3e150, 2e-9],
  ],
  missing: [[null, 2, Number.NaN, 4], [1]],
};

test.each(CHART_TYPES)('%s draws hard values inside its host, in all themes', (type) => {
  expect(drawn(type, []).host.text()).toBe('No Data Available');
  for (const [index, { id }] of theme.themes().entries()) {
    theme.setTheme(id);
    // Every other theme is drawn from right to left, so that both directions get their turn within
    // one loop.
    document.documentElement.dir = index % 2 ? 'rtl' : 'ltr';
    for (const [name, rows] of Object.entries(HARD_VALUES)) {
      clearPage();
      const { host } = drawn(type, datasetFor(type, rows));
      const markup = host.html();
      // A failed calculation throws nothing. It ends up as text in an attribute, such as a width
      // of NaN or a negative radius, so the markup itself is searched.
      expect(markup, name).not.toMatch(/NaN|Infinity|undefined|(width|height| r)="-|(fill|stroke)=""/);
      const room = boxOf(host);
      const marks = host.find(MARKS).not('.hidden');
      // Without points a chart may stay empty, but zeros and lone values must leave something to
      // see.
      if (name !== 'no points') expect(marks.length, name).toBeGreaterThan(0);
      // One pixel of slack on each side allows for fractions. Comparing the list with an empty one
      // makes a failure show which marks stick out.
      const outside = [...marks].filter((mark) => {
        const { left, right, top, bottom } = mark.getBoundingClientRect();
        return (
          left < room.left - 1 || right > room.right + 1 || top < room.top - 1 || bottom > room.bottom + 1
        );
      });
      expect(outside, name).toEqual([]);
    }
  }
});

test.each(['line', 'column', 'bar', 'pie', 'radar', 'bullet', 'sparkline', 'completion'])(
  '%s follows the width of its host',
  async (type) => {
    const { host } = drawn(type, datasetFor(type, [[3, 9, 6]]));
    // The right edge of the rightmost mark. It is measured anew at each poll, because a redraw may
    // replace the elements.
    const reach = () => Math.max(...[...host.find(MARKS)].map((mark) => mark.getBoundingClientRect().right));
    expect(reach()).toBeGreaterThan(400);
    host.width(300);
    await expect.poll(reach).toBeLessThanOrEqual(boxOf(host).right);
    if (type !== 'completion') await expect.poll(() => host.data('chart').width).toBe(300);
  },
);

test('a chart that loses its data keeps its height', () => {
  const { host, chart } = drawn('line', datasetOf([1, 2]));
  const { height } = boxOf(host);
  // The second call redraws a chart that is already empty, so the height must also survive being
  // measured without a drawing.
  chart.updated({ dataset: [] }).updated();
  expect([host.text(), boxOf(host).height]).toEqual(['No Data Available', height]);
});

test('a treemap follows its parent, and a chart drawn while hidden fits once it shows', async () => {
  const parent = $('<div><div></div></div>').appendTo('body');
  const map = parent.children().treemap({ dataset: { children: [{ name: 'All', value: 1 }] } });
  parent.width(300);
  await expect.poll(() => map.find('.chart-treemap-node').width()).toBe(259);
  map.data('treemap').destroy();

  const { host, chart } = drawn('line', datasetOf([1, 2]));
  // A hidden host has no width to measure, so this redraw can't know the final size. The last of
  // two dots lies beyond 500 pixels only if the chart is fitted again once it shows.
  host.hide();
  chart.updated();
  host.show();
  await expect.poll(() => boxOf(host.find('.dot').last()).left).toBeGreaterThan(500);
});

test('the keyboard moves from bar to bar, selects, and works the legend', async () => {
  const { host, selected } = drawn('column-stacked', datasetOf([1, 2], [3, 4]), { redrawOnResize: false });
  host.css('pointer-events', 'none'); // the mouse may rest here since an earlier test
  host.find('[tabindex="0"]')[0]?.focus();
  // The bars stand in the order A a, A b, B a, B b. The arrow goes from index 0 to 1, and Enter
  // selects the whole category b, which is 1 and 3.
  await userEvent.keyboard('{ArrowRight}{Enter}');
  expect([document.activeElement?.ariaLabel, tooltipText()]).toEqual(['A, b, 2', 'b B 4 A 2']);
  expect(selected('.bar')).toEqual([1, 3]);
  // Tab leaves the bars for the legend, where Enter on the first entry selects series A, bars 0
  // and 1.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(selected('.bar')).toEqual([0, 1]);
});

test('who is on a bar stays on it while new figures come', async () => {
  const { host, chart } = drawn('column', datasetOf([1, 2, 3]));
  host.find('[tabindex="0"]')[0]?.focus();
  await userEvent.keyboard('{ArrowRight}');
  // The focus must be on the second bar after the redraw too, now with the new figure, and the
  // next arrow key must go on from there.
  chart.updated({ dataset: datasetOf([4, 5, 6]) });
  expect(document.activeElement?.ariaLabel).toBe('b, 5');
  await userEvent.keyboard('{ArrowRight}');
  expect([document.activeElement?.ariaLabel, tooltipText()]).toEqual(['c, 6', '6 c']);
  // Escape closes the tooltip but leaves the focus. The update after it must bring the new label
  // without opening the tooltip again.
  await userEvent.keyboard('{Escape}');
  chart.updated({ dataset: datasetOf([7, 8, 9]) });
  expect([document.activeElement?.ariaLabel, tooltipText()]).toEqual(['c, 9', undefined]);
});

test('a tooltip stands over its dot and inside the window, also in a scrolled page', async () => {
  await page.viewport(390, 600);
  // Makes the page taller than the window, so that a place worked out without the scroll offset
  // would be wrong.
  $('<div>').height(1000).appendTo('body');
  const { host, hover } = drawn('line', [
    { data: [1, 2, 3].map((value) => ({ name: 'A long day’s name', value })) },
  ]);
  host[0]?.scrollIntoView();
  // Measured before the hover, since the dot has a radius of 7 while it is hovered and its top
  // would no longer be the same.
  const dot = boxOf(host.find('.dot').last());
  hover('.dot', 2);
  const tooltip = boxOf($('#svg-tooltip'));
  expect(tooltip.bottom).toBeCloseTo(dot.top - 18, 0);
  expect(tooltip.right).toBeLessThanOrEqual(390);
  expect(host.find('.dot').last().attr('r')).toBe('7');
});

test('a tooltip with no room above its dot stands below it', () => {
  const { host, hover } = drawn('line', [{ data: [1, 2, 3].map((value) => ({ name: 'Mon', value })) }]);
  // The space below lets the last dot scroll up to the top edge of the window, which leaves no
  // room over it.
  $('<div>').height(2000).appendTo('body');
  host.find('.dot').last()[0]?.scrollIntoView();
  hover('.dot', 2);
  expect($('#svg-tooltip').hasClass('bottom')).toBe(true);
  expect(boxOf($('#svg-tooltip')).top).toBeGreaterThan(boxOf(host.find('.dot').last()).top);
});

test.each([
  ['bar', [{ data: [{ name: 'Short' }, { name: 'A name that no margin holds. '.repeat(3).trim() }] }], {}],
  ['line', datasetOf([5_000_000]), { axisFormatter: ',' }],
])('%s: a label that is too long is cut, and shows whole on hover', (type, dataset, settings) => {
  const { host } = drawn(type, dataset, settings);
  const label = host.find('.foreign-object').last().trigger('mouseover');
  // The whole text is kept in a hidden sibling. After the mouseover the label itself must equal
  // it, and so must the tooltip.
  expect(label.siblings('text.hidden').text()).toBe(label.text());
  expect(tooltipText()).toBe(label.text());
  // The first tick has a short label, which needs no cutting and so no foreign object.
  expect(host.find('.axis.y .tick').first().find('.foreign-object')).toHaveLength(0);
});

test.each([
  [340, {}, { width: '100%', height: '100%', classes: 'has-bottom-legend', isAdjusted: true }],
  [
    340,
    { showMobile: true, legendPlacement: 'right' },
    { width: '100%', height: '80%', classes: 'has-bottom-legend is-mobile', isAdjusted: false },
  ],
  [
    800,
    { legendPlacement: 'right' },
    { width: '75%', height: '100%', classes: 'has-right-legend', isAdjusted: false },
  ],
])('a pie %i px wide with %j stands clear of its legend', (width, settings, expected) => {
  // The second case asks for a legend on the right but gets it below, as 340 pixels are too few.
  // At 800 the svg leaves it a quarter of the width.
  const { host, chart } = drawn('pie', datasetOf([1, 2, 3]));
  host.width(width);
  chart.updated(settings);
  const [svg, legend] = [host.children('svg'), host.children('.chart-legend')];
  // The classes that each pie has are taken off, so that the table lists only what the legend's
  // place adds.
  expect({
    width: svg.attr('width'),
    height: svg.attr('height'),
    classes: host.attr('class')?.replace('chart-container chart-pie ', ''),
    isAdjusted: legend.hasClass('adjusted-height'),
  }).toEqual(expected);
  const [slices, entries] = [boxOf(svg.find('.slices')), boxOf(legend)];
  expect(slices.width).toBeGreaterThan(150);
  // Clear means either wholly above the legend or wholly to the left of it, whichever the
  // placement gives.
  expect(slices.bottom <= entries.top || slices.right <= entries.left).toBe(true);
});

test('in a homepage’s card, a pie and its legend have room', () => {
  const card = $('<div class="homepage">').css({ width: 320, height: 300 }).appendTo('body');
  const { host, chart } = drawn('pie', datasetOf([1, 2, 3, 4, 5, 6]));
  // The chart was drawn elsewhere, so it has to be updated to measure the room in its new parent.
  host.appendTo(card);
  chart.updated();
  expect(boxOf(host.children('.chart-legend')).bottom).toBeLessThanOrEqual(boxOf(card).bottom);
});

test.each([
  ['line', '<p>A note</p>'],
  ['pie', '<p>A note</p>'],
  ['bullet', ''],
])('in a low card, a %s chart stays inside with what stands beside it: %s', (type, note) => {
  const content = $(`<div class="card-content">${note}</div>`);
  const card = $('<div class="card" style="height: 260px">').append(content).appendTo('body');
  // Five rows of 88 pixels ask for 440 in a card of 260, so the bullet chart must give way.
  const row = { title: 'Hours', ranges: [9], measures: [4], markers: [7] };
  const { host, chart } = drawn(
    type,
    type === 'bullet' ? [{ data: Array(5).fill(row) }] : datasetOf([1, 2, 3]),
  );
  host.appendTo(content);
  chart.updated();
  expect(boxOf(host).bottom).toBeLessThanOrEqual(boxOf(card).bottom);
  // Equal heights mean that the content has nothing to scroll, which a chart that merely
  // overflowed would fail.
  expect(content[0]?.scrollHeight).toBe(content[0]?.clientHeight);
});

test('in a card, charts keep the height and the places that the page has given them', () => {
  const content = $('<div class="card-content">').appendTo($('<div class="card" style="height: 260px">'));
  content.parent().appendTo('body');
  const [left, right] = [1, 2].map(() =>
    drawn('line', datasetOf([1, 2, 3]))
      .host.attr('style', 'display: inline-block; width: 40%; height: 150px')
      .appendTo(content),
  );
  // Equal offsets mean one line: the card's layout must not stack charts that the page sets side
  // by side.
  expect(right?.[0]?.offsetTop).toBe(left?.[0]?.offsetTop);
  right?.remove();
  // The new style replaces the old one, so only the height is left. The note overfills the card,
  // and the chart must not shrink to make room.
  left?.attr('style', 'height: 150px').after(`<p>${'A long note. '.repeat(200)}</p>`);
  expect(left?.outerHeight()).toBe(150);
});

test('in a card with a text and a chart, two buttons stay side by side', () => {
  const content = $('<div class="card-content"><p>A note</p><button>One</button> <button>Two</button></div>');
  $('<div class="card">').append(content).appendTo('body');
  drawn('line', datasetOf([1, 2, 3])).host.appendTo(content);
  const [one, two] = content.children('button').get();
  expect(one?.offsetTop).toBe(two?.offsetTop);
});

test.each([
  ['gains and losses', [12, -8, 0, 31, -22], '.axis.x', ['-30', '0', '40']],
  ['many bars', Array(20).fill(1), '.axis.y', [...'acegikmoqs']],
])('a small chart of %s has the names that fit', (_bars, values, axis, names) => {
  // Typographic minus signs are replaced before the comparison, and sorting makes the order of the
  // ticks irrelevant. Twenty bars are named a to t, of which every second name fits.
  const { host, chart } = drawn('bar', datasetOf(values));
  host.css({ width: 280, height: 220 });
  chart.updated();
  const shown = host.find(`${axis} .tick:not(.hidden)`).get();
  expect(shown.map((tick) => tick.textContent?.replace('−', '-')).sort()).toEqual(names);
});

test('dots that would touch show only where they are coloured or have the focus', () => {
  // Only positions divisible by the stride have a value: 365 points with a stride of 90 leave 5,
  // at 0, 90, 180, 270 and 360. Position 1 is coloured and the first dot gets the focus.
  const look = (count: number, stride = 1) => {
    const data = Array.from({ length: count }, (_, position) => ({
      value: position % stride ? null : position,
      color: position === 1 ? 'ruby08' : '',
    }));
    const dots = drawn('line', [{ data }]).host.find('.dot').get();
    dots[0]?.focus();
    return dots.slice(0, 3).map((dot) => getComputedStyle(dot).opacity);
  };
  // Twelve dots have room, so all show. Among 365 the first shows by its focus and the second by
  // its colour, while the third is hidden. With gaps as wide as 90 points all three show again.
  expect([look(12), look(365), look(365, 90)]).toEqual([
    ['1', '1', '1'],
    ['1', '1', '0'],
    ['1', '1', '1'],
  ]);
});

test('the figure beside a long name stays on one line', () => {
  const { host } = drawn('completion-target', [{ name: 'A long name '.repeat(9), total: { value: 20_000 } }]);
  host.width(200);
  // A second line of text would make the box higher than 25 pixels.
  expect(boxOf(host.find('.info bdi')).height).toBeLessThan(25);
});

test('the labels of a completion chart give way to each other', async () => {
  const record = { completed: { value: 2, text: 'hours used' }, remaining: { value: 60 } };
  const { host } = drawn('completion-target', [record]);
  // Both labels are marked, but only once their boxes have been compared, hence the poll. The
  // remaining one then stands below the completed one.
  await expect.poll(() => host.find('.overlap').length).toBe(2);
  expect(boxOf(host.find('.remaining .value')).top).toBeGreaterThanOrEqual(
    boxOf(host.find('.completed .value')).bottom,
  );
});
