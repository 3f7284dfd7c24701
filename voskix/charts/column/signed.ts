// The positive-negative chart: each point's value in the colour of its sign, before the bar of its `target`.
import { isPlainObject } from '../../core/objects';
import { translate } from '../../locale/translate';
import { drawBar } from '../bars/drawBar';
import { type BarShape, bandOf, spanOf } from '../bars/layout';
import type { Group, Scale } from '../services/axes';
import { axisTextWidth } from '../services/axes';
import { chartColor } from '../services/colors';
import type { LegendItem } from '../services/legend';
import { amountOf, type Format } from '../services/numbers';
import { swatches, swatchRow } from '../services/swatches';
import { type Point, pointsOf, type Series } from '../settings';

const PARTS = {
  target: { nameKey: 'ChartTarget', color: 'neutral' },
  positive: { nameKey: 'Positive', color: 'good' },
  negative: { nameKey: 'Negative', color: 'error' },
};
type Part = keyof typeof PARTS;
const OPTIONS: readonly Part[] = ['target', 'positive', 'negative'];

/** A part's name, colour and pattern. The series may bring its own, in `legends`, `colors` and `patterns`. */
function lookOf(series: Series | undefined, option: Part) {
  const given = (field: string): string | undefined => {
    const record = series?.[field];
    return isPlainObject(record) && record[option] ? String(record[option]) : undefined;
  };
  return {
    option,
    name: given('legends') ?? translate(PARTS[option].nameKey),
    color: chartColor(OPTIONS.indexOf(option), 'bar', { color: given('colors') ?? PARTS[option].color }),
    pattern: given('patterns'),
  };
}

const signOf = ({ value }: Point): Part => (amountOf(value) < 0 ? 'negative' : 'positive');

export const signedLegend = (series: Series): LegendItem[] => OPTIONS.map((option) => lookOf(series, option));

export const signedValues = (series: Series): number[] =>
  pointsOf(series).flatMap(({ value, target }) => [amountOf(value), amountOf(target)]);

/** The legend entry that the series' marks stand for, if they are more than one bar's. */
export function markedSign(series: Series | undefined): number | undefined {
  if (series?.targetBarsSelected) return 0;
  const [last, before] = pointsOf(series)
    .filter((point) => point.selected)
    .reverse();
  return last && before ? OPTIONS.indexOf(signOf(last)) : undefined;
}

export function signedTooltip(series: Series | undefined, point: Point, format: Format): string {
  const row = (option: Part, value: unknown): string => {
    const look = lookOf(series, option);
    return swatchRow(look, look.name, format(value));
  };
  return swatches([row('target', point.target), row(signOf(point), point.value)], point.name ?? '');
}

/** The share of a target's width that shows on each side of its bar. */
const RIM = 0.18;
const LINE_HEIGHT = 14;

export function drawSigned(
  group: Group,
  series: Series,
  bars: readonly BarShape[],
  { step, scale, format }: { step: number; scale: Scale; format: Format },
): void {
  const targets = bars.map((bar) => ({ ...bar, ...lookOf(series, 'target'), to: amountOf(bar.data.target) }));
  for (const [position, bar] of targets.entries())
    drawBar(
      group,
      bar,
      `target-bar series-${position} ${signOf(bar.data)}`,
      bandOf(bar, step),
      spanOf(bar, scale),
    );
  for (const [position, bar] of bars.entries()) {
    const { start, size } = bandOf(bar, step);
    const band = { start: start + size * RIM, size: size * (1 - 2 * RIM) };
    const sign = signOf(bar.data);
    drawBar(
      group,
      { ...bar, ...lookOf(series, sign) },
      `bar series-${position} ${sign}`,
      band,
      spanOf(bar, scale),
    );
  }

  // A text stands beyond the ends of both bars. Where they point the same way, the longer one's is the outer.
  const addText = (className: string, bar: BarShape, other: BarShape | undefined, isOuter: boolean): void => {
    const isDown = bar.to < 0;
    const isShared = !!other && other.to < 0 === isDown;
    const end = isShared && !isOuter ? other.to : bar.to;
    const reach = isShared && isOuter ? LINE_HEIGHT : 0;
    const text = format(className === 'bartext' ? bar.data.value : bar.data.target);
    group
      .append('text')
      .attr('class', `${className} ${signOf(bar.data)}`)
      .classed('hidden', axisTextWidth(text) > step - 2)
      .attr('aria-hidden', true)
      .attr('x', (bar.category + 0.5) * step)
      .attr('y', scale(end) + (isDown ? LINE_HEIGHT + reach : -4 - reach))
      .text(text);
  };
  for (const [position, target] of targets.entries()) {
    const bar = bars[position] ?? target;
    const isTargetLonger = Math.abs(target.to) >= Math.abs(bar.to);
    addText('target-bartext', target, bar, isTargetLonger);
    addText('bartext', bar, target, !isTargetLonger);
  }
}
