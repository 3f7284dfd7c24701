import { extent } from 'd3-array';
import { axisBottom, axisLeft } from 'd3-axis';
import { type ScaleLinear, scaleLinear } from 'd3-scale';
import type { Selection } from 'd3-selection';
import { clamp } from '../../core/numbers';
import { calculateTextRenderWidth, trimText, wrap } from './labels';
import { type Format, tickFormat } from './numbers';

export type Group = Selection<SVGGElement, unknown, null, undefined>;
export type Scale = ScaleLinear<number, number>;

/** A scale from round figures that holds 0 and all the values. Where all are 0 it reaches to 1. */
export function valueScale(values: readonly (number | undefined)[], range: readonly [number, number]): Scale {
  const [least = 0, most = 0] = extent(values, (value) => value);
  const [low, high] = [Math.min(0, least), Math.max(0, most)];
  return scaleLinear([low, low === high ? 1 : high], range).nice(5);
}

export const formatOf = (scale: Scale): Format => tickFormat(Math.max(...scale.domain().map(Math.abs)));

/** Adds the group of an axis. The font comes from the styles, not from what D3 writes. */
function addAxis(root: Group, name: 'x' | 'y', axis: (group: Group) => void, y = 0): Group {
  return root
    .append('g')
    .attr('class', `axis ${name}`)
    .attr('transform', `translate(0,${y})`)
    .attr('aria-hidden', true)
    .call(axis)
    .attr('font-size', null)
    .attr('font-family', null);
}

/** Draws the axis of the values, with lines across the plot. */
export function drawValueAxis(
  root: Group,
  name: 'x' | 'y',
  scale: Scale,
  plot: { width: number; height: number },
  format = formatOf(scale),
): Group {
  const isX = name === 'x';
  const count = clamp(Math.floor(isX ? plot.width / 80 : plot.height / 44), 2, 6);
  const axis = (isX ? axisBottom(scale) : axisLeft(scale))
    .ticks(count)
    .tickSizeInner(isX ? -plot.height : -plot.width)
    .tickSizeOuter(0)
    .tickPadding(isX ? 8 : 16)
    .tickFormat(format);
  // Between a loss and a gain there may be no round figure but 0.
  if (scale.ticks(count).length === 1) axis.tickValues([0, ...scale.domain()]);
  const group = addAxis(root, name, axis, isX ? plot.height : 0);
  group.selectAll('.tick').classed('is-zero', (value) => value === 0);
  return group;
}

/** Draws an axis with a tick for each of the given positions; `place` turns a position into pixels. */
export function drawCategoryAxis(
  root: Group,
  name: 'x' | 'y',
  ticks: { positions: readonly number[]; place(position: number): number; label(position: number): string },
  y = 0,
): Group {
  const scale = scaleLinear([0, 1], [ticks.place(0), ticks.place(1)]);
  const axis = (name === 'x' ? axisBottom(scale) : axisLeft(scale))
    .tickValues(ticks.positions)
    .tickSize(0)
    .tickPadding(name === 'x' ? 10 : 8)
    .tickFormat((position) => ticks.label(Number(position)));
  return addAxis(root, name, axis, y);
}

/** The font of an axis, for measuring. */
const FONT = '400 12px Roboto, system-ui, sans-serif';
export const axisTextWidth = (text: string): number =>
  calculateTextRenderWidth(text, { new: FONT, classic: FONT });

const LINE_HEIGHT = 16;
const SLANTED_LETTERS = 14;

/**
 * Plans the labels under columns of a width: side by side in up to three lines, or else slanted and shortened.
 * `height` is the room that they need, and `apply` arranges the texts of the drawn axis.
 */
export function planLabels(labels: readonly string[], width: number) {
  const widest = (texts: readonly string[]) => Math.max(0, ...texts.map(axisTextWidth));
  const room = width - 4;
  const lines = widest(labels) <= room ? 1 : Math.ceil(widest(labels) / room) + 1;
  if (lines <= 3 && widest(labels.flatMap((label) => label.split(/\s+/))) <= room)
    return {
      height: 12 + lines * LINE_HEIGHT,
      apply: (axis: Group) => lines > 1 && wrap(axis.selectAll<SVGTextElement, number>('.tick text'), room),
    };
  const short = labels.map((label) => trimText(label, SLANTED_LETTERS));
  const stride = Math.ceil(LINE_HEIGHT / Math.max(width, 0.01));
  return {
    height: 16 + widest(short) * Math.SQRT1_2,
    apply(axis: Group): void {
      const ticks = axis.selectAll<SVGGElement, number>('.tick');
      ticks.select('text').remove();
      ticks
        .append('g')
        .attr('transform', 'translate(4,12) rotate(-45)')
        .append('text')
        .attr('text-anchor', 'end')
        .classed('hidden', (position) => position % stride > 0)
        .text((position) => short[position] ?? '');
    },
  };
}
