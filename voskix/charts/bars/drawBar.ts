/*
 * Appends one rect for a laid-out bar and returns its selection, so that callers can go on from
 * there. Its datum is the bar's record, not the whole BarShape.
 */
import type { Group } from '../services/axes';
import { maskOf } from '../services/swatches';
import type { BarShape } from './layout';

export interface Extent {
  start: number;
  size: number;
}

export function drawBar(parent: Group, bar: BarShape, className: string, x: Extent, y: Extent) {
  return parent
    .append('rect')
    .datum(bar.data)
    .attr('class', `${className} is-painted`)
    .attr('x', x.start)
    .attr('width', x.size)
    .attr('y', y.start)
    .attr('height', y.size)
    .attr('fill', bar.color)
    .attr('color', bar.color)
    .attr('mask', maskOf(bar.pattern));
}
