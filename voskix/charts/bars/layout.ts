// Where bars stand, whichever way they point: along the categories in fractions of one, across them in values.
import { chartColor } from '../services/colors';
import { amountOf } from '../services/numbers';
import type { Paint } from '../services/swatches';
import { categoriesOf, type Point, pointsOf, type Series } from '../settings';
import { stackEntries } from './stacks';

export interface BarShape extends Paint {
  /** The record that events and tooltips get. */
  readonly data: Point;
  readonly category: number;
  /** Which of how many places side by side in its category the bar takes. */
  readonly lane: number;
  readonly lanes: number;
  readonly from: number;
  readonly to: number;
}
export interface BarLayout {
  /** The records whose names label the categories. */
  readonly categories: readonly Point[];
  /** The bars of each record of the dataset. */
  readonly groups: readonly (readonly BarShape[])[];
  /** What each colour stands for, where there are several. */
  readonly keys: readonly (Paint & { name: string | undefined; data: Point })[];
}

/** The paint of a record; what it lacks comes from the one that it belongs to. */
function paintOf(index: number, record: Point, owner?: Series): Paint {
  const color = chartColor(index, 'bar', { color: record.color ?? owner?.color });
  return { color, pattern: record.pattern ?? owner?.pattern };
}
const keysOf = (records: readonly Point[]): BarLayout['keys'] =>
  records.map((data, index) => ({ ...paintOf(index, data), name: data.name, data }));

/** Each series is a colour, and each position a category. One series gives plain bars. */
export function stacked(dataset: readonly Series[], isNormalized = false): BarLayout {
  const groups = stackEntries(dataset, isNormalized).map((entries, index) =>
    entries.map((data, category) => ({
      ...paintOf(index, data, dataset[index]),
      data,
      category,
      lane: 0,
      lanes: 1,
      from: data.x0,
      to: data.x0 + data.x,
    })),
  );
  return { categories: categoriesOf(dataset), groups, keys: dataset.length > 1 ? keysOf(dataset) : [] };
}

/** Each point of one series is a category. */
export function single(series: Series): BarLayout {
  const bars = pointsOf(series).map((data, category) => ({
    ...paintOf(0, data, series),
    data,
    category,
    lane: 0,
    lanes: 1,
    from: 0,
    to: amountOf(data.value),
  }));
  return { categories: pointsOf(series), groups: [bars], keys: [] };
}

/** The points of one series stand on each other, in one category. */
export function singleStack(series: Series): BarLayout {
  const { groups } = stacked(pointsOf(series).map((point) => ({ name: series.name, data: [point] })));
  return { categories: [series], groups: [groups.flat()], keys: keysOf(pointsOf(series)) };
}

/** Each record is a category, in which its points stand side by side. */
export function grouped(dataset: readonly Series[]): BarLayout {
  const longest = categoriesOf(dataset);
  const groups = dataset.map((series, category) =>
    pointsOf(series).map((data, lane) => ({
      ...paintOf(lane, data, longest[lane]),
      data,
      category,
      lane,
      lanes: longest.length,
      from: 0,
      to: amountOf(data.value),
    })),
  );
  return { categories: dataset, groups, keys: keysOf(longest) };
}

export const valuesOf = ({ groups }: BarLayout): number[] => groups.flat().map(({ to }) => to);

const FILLED_SHARE = 0.72;
const THICKEST = 64;
const GAP = 2;

/** A bar's start and thickness along the categories, each of which has `step` pixels. */
export function bandOf({ category, lane, lanes }: BarShape, step: number): { start: number; size: number } {
  const pitch = Math.min(THICKEST, (step * FILLED_SHARE) / lanes);
  const gap = lanes > 1 && pitch > 3 * GAP ? GAP : 0;
  return { start: (category + 0.5) * step + (lane - lanes / 2) * pitch + gap / 2, size: pitch - gap };
}

/** A bar's start and length across the categories. A value that is not 0 always shows. */
export function spanOf(
  { from, to }: BarShape,
  scale: (value: number) => number,
): { start: number; size: number } {
  const [one, other] = [scale(from), scale(to)];
  return { start: Math.min(one, other), size: from === to ? 0 : Math.max(1, Math.abs(other - one)) };
}
