/*
 * Divides a line chart's room into margins and plot, draws the axes with their titles, and gives
 * back a `Frame` that turns points into pixels. The y scale comes from the values of all series
 * together, so that they can be compared. Depending on `isPlotted`, x is either a second value
 * scale or the middle of a category's slot. `drawLines` then places its marks with the result
 * alone.
 */
import { max, range } from 'd3-array';
import { scaleSqrt } from 'd3-scale';
import { isPlainObject } from '../../core/objects';
import { axisTextWidth, drawCategoryAxis, drawValueAxis, type Group, valueScale } from '../services/axes';
import { trimText } from '../services/labels';
import { numberFormat, numberOf } from '../services/numbers';
import { categoriesOf, type Point, pointsOf } from '../settings';
import type { Line } from './Line';

/** Where points stand in the plot. A point without a value has no place. */
export interface Frame {
  /**
   * `position` matters only for categories. A plotted chart goes by the point's own x.
   */
  x(point: Point, position: number): number | undefined;
  y(point: Point): number | undefined;
  radius(point: Point): number;
  /** The height of the value 0. */
  baseline: number;
}

/** The left margin is the most that `setTextValues` may move the plot to. */
const MARGIN = { top: 30, right: 16, bottom: 28, left: 78 };
const TITLE_HEIGHT = 22;
/**
 * The largest radius is also the right margin of a bubble chart, which leaves room for a bubble at
 * the very edge.
 */
const BUBBLE_RADII = [4, 26] as const;
const LABEL_LETTERS = 16;

/** A point's value on one axis. A plain number is its y. */
const axisValue = ({ value }: Point, axis: 'x' | 'y' | 'z'): number | undefined =>
  numberOf(isPlainObject(value) ? value[axis] : axis === 'y' ? value : undefined);

/** Draws the names of as many categories as have room, and gives the place of each position. */
function drawCategories(root: Group, categories: readonly Point[], plot: { width: number; height: number }) {
  const step = plot.width / (categories.length || 1);
  // The middle of a slot: 4 categories on 400 pixels have a step of 100 and stand at 50, 150, 250
  // and 350.
  const place = (position: number): number => (position + 0.5) * step;
  const label = (position: number): string =>
    trimText(String(categories[position]?.name ?? ''), LABEL_LETTERS);
  // Measures at most 24 labels, evenly spread, so that long series stay quick: 100 categories give
  // a step of 5 and 20 samples. The 1 keeps the step from being 0 without categories.
  const samples = range(0, categories.length, Math.ceil(categories.length / 24) || 1);
  const widest = max(samples, (position) => axisTextWidth(label(position))) ?? 0;
  // At least 12 pixels stay between labels of the measured width. With a widest label of 50 and a
  // step of 20, every fourth category is named.
  const stride = Math.ceil((widest + 12) / step);
  // A label that would reach past the right margin is left out, but the first one stays however
  // wide it is.
  const positions = range(0, categories.length, stride).filter(
    (position) => !position || place(position) + widest / 2 <= plot.width + MARGIN.right,
  );
  drawCategoryAxis(root, 'x', { positions, place, label }, plot.height);
  return place;
}

function drawTitle(root: Group, title: string | undefined, transform: string): void {
  if (title?.trim())
    root.append('g').attr('transform', transform).append('text').attr('class', 'axis-label').text(title);
}

/** Draws the axes of a line chart and their titles. */
export function drawFrame(chart: Line, root: Group, room: { width: number; height: number }): Frame {
  const { dataset, axisLabels, axisFormatter, isBubble, dots } = chart.settings;
  const below = MARGIN.bottom + (axisLabels.bottom?.trim() ? TITLE_HEIGHT : 0);
  // A plot is at least 1 pixel in each direction, however little room there is, so that no scale
  // gets a negative length.
  const plot = {
    width: Math.max(1, room.width - MARGIN.left - (isBubble ? BUBBLE_RADII[1] : MARGIN.right)),
    height: Math.max(1, room.height - MARGIN.top - below),
  };
  root.attr('transform', `translate(${MARGIN.left},${MARGIN.top})`);
  drawTitle(root, axisLabels.left, `translate(-58,${plot.height / 2}) rotate(-90)`);
  drawTitle(root, axisLabels.bottom, `translate(${plot.width / 2},${plot.height + below - 6})`);

  const points = dataset.flatMap(pointsOf);
  const valuesOn = (axis: 'x' | 'y' | 'z') => points.map((point) => axisValue(point, axis));
  // Draws the axis as well as making its scale, so it is to be called once for each axis.
  const along = (axis: 'x' | 'y', pixels: [number, number], specifier?: string | null) => {
    const scale = valueScale(valuesOn(axis), pixels);
    drawValueAxis(root, axis, scale, plot, specifier ? numberFormat(specifier) : undefined);
    return (point: Point): number | undefined => {
      const value = axisValue(point, axis);
      return value === undefined ? undefined : scale(value);
    };
  };
  // The range is turned round because y grows downwards in SVG.
  const y = along('y', [plot.height, 0], axisFormatter);
  const place = chart.isPlotted ? undefined : drawCategories(root, categoriesOf(dataset), plot);
  const largest = isBubble ? max(valuesOn('z'), (z) => z) : undefined;
  // The root keeps large values from swamping small ones: with a largest z of 100, a z of 25 gets
  // 4 + 0.5 × 22 = 15 pixels. Clamping holds negative values at 4, and a point without z counts as
  // 0. Without any positive z the scale ends at 1.
  const size = scaleSqrt([0, largest && largest > 0 ? largest : 1], BUBBLE_RADII).clamp(true);
  return {
    x: place ? (_point, position) => place(position) : along('x', [0, plot.width]),
    y,
    radius: (point) => (isBubble ? size(axisValue(point, 'z') ?? 0) : dots.radius),
    baseline: y({ value: 0 }) ?? 0,
  };
}
