/*
 * Gives the dots of a line, bubble or scatter chart their tooltip, their change of radius, their
 * spoken description and their clicks. Each action starts from `subjectOf`, which finds the series
 * and the point by the dot's place in the drawing, so it relies on the order in which `drawLines`
 * puts elements into a group. Plotted charts then describe a point through `rowsOf`, one row for
 * each labelled field or axis, and other charts through a single formatted value. Answers of a
 * tooltip function are kept per dot for as long as the returned actions live.
 */
import $ from 'jquery';
import { asText } from '../../core/escape';
import { isPlainObject } from '../../core/objects';
import type { MarkActions } from '../marks';
import { groupIndexOf } from '../selection/elements';
import { chartColor } from '../services/colors';
import { numberFormat } from '../services/numbers';
import { boldFirst } from '../services/swatches';
import { appendTooltip, pageBox, pointTooltip } from '../services/tooltip';
import { type Point, pointsOf, type Series } from '../settings';
import type { Frame } from './frame';
import type { Line } from './Line';

/**
 * `text` is undefined where a series has no name. `isAxis` marks a label that belongs to one axis,
 * which the built-in tooltip capitalizes.
 */
interface Row {
  label: unknown;
  text: string | undefined;
  isAxis: boolean;
}

/**
 * Only `value` has labels here, so by default a point's other fields, such as its name, give no
 * row.
 */
const DEFAULT_LABELS = { value: { x: 'x', y: 'y', z: 'z' } };
const recordOf = (value: unknown) => (isPlainObject(value) ? value : undefined);

/**
 * The rows that describe a bubble or a scattered point. A series, or the first one for all, may bring `labels` for
 * the fields of its points, and `valueFormatterString` with a number format for each axis.
 */
function rowsOf(chart: Line, series: Series, point: Point): Row[] {
  const [first] = chart.settings.dataset;
  // The first series steps in only where this one has no `labels` at all. Labels that aren't a
  // plain object lead to the defaults instead.
  const labels: Record<string, unknown> = recordOf(series.labels ?? first?.labels) ?? DEFAULT_LABELS;
  const formats = recordOf(series.valueFormatterString ?? first?.valueFormatterString);
  // With the default labels, { name: 'A', value: { x: 3, y: 5 } } gives two rows: `name` has no
  // label and drops out, and `value` opens into x with 3 and y with 5.
  return Object.entries(point).flatMap(([field, value]): Row[] => {
    const label = labels[field];
    if (!label) return [];
    if (!isPlainObject(value)) return [{ label, text: series.name, isAxis: false }];
    return Object.entries(value).flatMap(([axis, amount]) => {
      const format = formats?.[axis] ? numberFormat(String(formats[axis])) : chart.format;
      // A label that is plain text names no axes, so a field with an object value then gives no
      // rows.
      const name = recordOf(label)?.[axis];
      return name ? [{ label: name, text: format(amount), isAxis: true }] : [];
    });
  });
}

/**
 * The caption's `indicator-box` has no colour here. `hover` paints it once the tooltip stands.
 */
function builtInContent(chart: Line, series: Series, point: Point): string {
  if (!chart.isPlotted) return boldFirst(`${point.name ?? ''} `, chart.format(point.value));
  const rows = rowsOf(chart, series, point).map(
    ({ label, text, isAxis }) =>
      `<div class="swatch-row"><span${isAxis ? ' class="text-capitalize"' : ''}>${asText(label)}</span>` +
      `<b>${asText(text)}</b></div>`,
  );
  const caption = `<span class="indicator-box"></span><b>${asText(point.name)}</b>`;
  return `<div class="chart-swatch line"><div class="swatch-caption">${caption}</div>${rows.join('')}</div>`;
}

/** What hovering and clicking a dot do. */
export function dotActions(chart: Line, frame: Frame): MarkActions {
  const { dataset, tooltip, dots, isBubble } = chart.settings;
  /** The points as they are drawn. Another chart of the same series may line them up otherwise. */
  const points = dataset.map(pointsOf);
  /** The answers of the tooltip function, which is asked once for each dot. */
  const answers = new Map<Element, string>();

  function subjectOf(dot: Element) {
    const seriesIndex = groupIndexOf(dot);
    // The group's first child is the line's path, so the dots begin at child 1: the dot at child 3
    // belongs to point 2. Hidden dots count too, which keeps this true for series with gaps.
    const index = $(dot).index() - 1;
    const series = dataset[seriesIndex] ?? {};
    return { seriesIndex, series, index, point: points[seriesIndex]?.[index] ?? {} };
  }

  function hover(dot: Element): void {
    const { seriesIndex, series, index, point } = subjectOf(dot);
    const box = pageBox(dot);
    // The swatches are painted after `pointTooltip`, because their spans come with the content it
    // shows.
    const show = (content: string): void => {
      pointTooltip(chart.element, content, {
        x: chart.isPlotted ? box.middle : box.left + 6,
        y: box.top - 18,
      });
      for (const [position, span] of appendTooltip().find('.swatch-caption span').get().entries()) {
        // In a plotted chart all swatches take the colour of the point's line. Elsewhere the first
        // swatch takes that of series 0, the second that of series 1, and so on.
        const line = chart.isPlotted ? Number(point.lineIdx ?? seriesIndex) : position;
        span.style.backgroundColor = chartColor(line, 'line', dataset[line]);
      }
    };
    // Leaving a dot takes a new 'tooltip' ticket in `watchMarks`, so a late answer is still stored
    // but no longer shown. An empty answer isn't stored, and the next hover asks again.
    if (typeof tooltip === 'function' && !answers.has(dot)) {
      const isCurrent = chart.ticket('tooltip');
      const respond = (content: string | number): void => {
        if (content === '' || content == null) return;
        answers.set(dot, String(content));
        if (isCurrent()) show(String(content));
      };
      tooltip(respond, { elem: dot, index, data: point });
    } else {
      // The first text that isn't empty wins: the stored answer, then the chart's, the point's and
      // the series' own. A tooltip function stands in this list too, and is passed over because it
      // isn't a string.
      const texts = [answers.get(dot), tooltip, point.tooltip, series.tooltip];
      const custom = texts.find((text) => text && typeof text === 'string');
      show(custom ? String(custom) : builtInContent(chart, series, point));
    }
    // The dot grows at once, even while an answer is awaited. A bubble gains 2 pixels on its own
    // radius, while other dots take a fixed one.
    setRadius(dot, isBubble ? 2 + frame.radius(point) : dots.radiusOnHover);
  }

  return {
    hover,
    // The resting radius is worked out again from the point, so nothing has to be remembered from
    // the hover.
    leave: (dot) => setRadius(dot, frame.radius(subjectOf(dot).point)),
    describe(dot) {
      const { series, point } = subjectOf(dot);
      const values = chart.isPlotted
        ? rowsOf(chart, series, point).map(({ label, text }) => `${label} ${text}`)
        : [chart.format(point.value)];
      // Missing names drop out here, so that no stray commas are read aloud.
      return [series.name, point.name, ...values].filter(Boolean).join(', ');
    },
    click: (dot) => chart.toggle(groupIndexOf(dot), subjectOf(dot).point),
    doubleClick(elem) {
      const { point, index } = subjectOf(elem);
      chart.ask('dblclick', [{ elem, data: point, index }]);
    },
  };
}

/**
 * Scatter marks are `path` elements without a radius, and keep their size.
 */
function setRadius(dot: Element, radius: number): void {
  if (dot.localName === 'circle') dot.setAttribute('r', String(radius));
}
