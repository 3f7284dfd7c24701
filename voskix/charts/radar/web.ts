/*
 * Draws a radar web into a group whose origin is moved to the middle. The labels are cut and
 * measured first, because their width limits the radius, and the radius sets the scale for the
 * rings and the values. One helper turns an axis position and a distance into coordinates for the
 * axes, names and corners alike. The layers follow in painting order: web, areas, corners,
 * figures.
 */
import { max } from 'd3-array';
import { curveLinearClosed, line, pointRadial } from 'd3-shape';
import { axisTextWidth, formatOf, type Group, valueScale } from '../services/axes';
import { chartColor } from '../services/colors';
import { trimText } from '../services/labels';
import { numberOf } from '../services/numbers';
import { categoriesOf, type Point, pointsOf, type Series } from '../settings';

/** A point of a series as a corner of its area. */
export interface Corner {
  series: number;
  point: Point;
}

const LABEL_GAP = 10;
const LETTER_WIDTH = 6.5;
/** The most that the labels on one side take of the width. */
const LABEL_SHARE = 0.22;

/** Draws the rings, the axes with their names, and the areas with their corners. */
export function drawWeb(
  root: Group,
  dataset: readonly Series[],
  { width, height }: { width: number; height: number },
  levels: number,
): void {
  // A width of 500 leaves 110 for a label, which is 16 letters.
  const letters = Math.floor((width * LABEL_SHARE) / LETTER_WIDTH);
  const labels = categoriesOf(dataset).map(({ name }) => trimText(String(name ?? ''), letters));
  const labelRoom = (max(labels, axisTextWidth) ?? 0) + LABEL_GAP;
  // With a width of 400, a height of 300 and 60 for the labels, this is the smaller of 140 and
  // 122. The lower limit keeps the radius positive in a tiny host.
  const radius = Math.max(1, Math.min(width / 2 - labelRoom, height / 2 - 28));
  const values = dataset.flatMap(pointsOf).map(({ value }) => numberOf(value));
  const scale = valueScale(values, [0, radius]);
  // Position 0 points straight up and the others follow clockwise: of four axes, position 1 points
  // to the right.
  const at = (position: number, distance: number) =>
    pointRadial((2 * Math.PI * position) / labels.length, distance);
  root.attr('transform', `translate(${width / 2},${height / 2})`);

  const web = root.append('g').attr('class', 'axis').attr('aria-hidden', true);
  // A tick at the middle would be a ring without a radius.
  const rings = scale.ticks(levels).filter((value) => scale(value) > 0);
  for (const value of rings) web.append('circle').attr('class', 'chart-radar-ring').attr('r', scale(value));
  for (const [position, label] of labels.entries()) {
    const [x, y] = at(position, radius);
    web.append('line').attr('x2', x).attr('y2', y);
    // Names start beyond the rim and grow outwards. Those within 1 of the vertical are centred,
    // since rounding can keep the lowest axis from an `x` of exactly 0.
    const [textX, textY] = at(position, radius + LABEL_GAP);
    web
      .append('text')
      .attr('x', textX)
      .attr('y', textY * 1.03)
      .attr('dy', '.35em')
      .attr('text-anchor', Math.abs(x) < 1 ? 'middle' : x > 0 ? 'start' : 'end')
      .text(label);
  }

  // Two groups keep all corners above all areas, so that a later area can't cover an earlier
  // series' corners.
  const [areas, corners] = [root.append('g'), root.append('g')];
  for (const [index, series] of dataset.entries()) {
    const color = chartColor(index, 'line', series);
    // An area goes past the corners that have no value.
    const known = pointsOf(series).flatMap((point, position) => {
      // The position is counted before missing points drop out, so the remaining corners stay on
      // their own axes.
      const value = numberOf(point.value);
      return value === undefined ? [] : [{ point, place: at(position, scale(value)) }];
    });
    // A series without known values still gets its path, though without a `d`. This keeps the
    // areas' indexes equal to those of the dataset.
    areas
      .append('path')
      .attr('class', 'chart-radar-area is-painted')
      .attr('d', line().curve(curveLinearClosed)(known.map(({ place }) => place)))
      .attr('color', color)
      .attr('fill', color)
      .attr('stroke', color);
    for (const {
      point,
      place: [x, y],
    } of known) {
      const addCircle = (className: string, r: number) =>
        corners.append('circle').attr('class', className).attr('cx', x).attr('cy', y).attr('r', r);
      addCircle('chart-radar-circle is-painted', 4).attr('color', color).attr('fill', color);
      // The larger circle gives the pointer a wider target than the visible dot, and carries what
      // its handlers need to know.
      addCircle('radar-invisible-circle', 12).datum({ series: index, point });
    }
  }

  // The figures of the rings lie over the areas.
  const figures = root.append('g').attr('class', 'axis chart-radar-levels').attr('aria-hidden', true);
  const format = formatOf(scale);
  // Each figure stands 12 below the top of its ring: a radius of 60 gives a `y` of -48.
  for (const value of rings)
    figures
      .append('text')
      .attr('x', 6)
      .attr('y', 12 - scale(value))
      .text(format(value));
}
