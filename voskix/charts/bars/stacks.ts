import { range, sum } from 'd3-array';
import { amountOf, shareOf } from '../services/numbers';
import { categoriesOf, type Point, pointsOf, type Series } from '../settings';

/** A point as a piece of its category's stack. */
export interface StackEntry extends Point {
  /** The drawn length: the value, or its share of the stack. */
  x: number;
  /** The category. */
  y: string | undefined;
  /** Where the piece begins. */
  x0: number;
  parentName: string | undefined;
  /** The position of the series. */
  index: number;
}

/** Stacks the points that have the same position. Negative values grow from 0 the other way. */
export function stackEntries(dataset: readonly Series[], isNormalized = false): StackEntry[][] {
  const stacks = range(categoriesOf(dataset).length).map((position) => ({
    up: 0,
    down: 0,
    size: sum(dataset, (series) => Math.abs(amountOf(pointsOf(series)[position]?.value))),
  }));
  return dataset.map((series, index) =>
    pointsOf(series).map((point, position) => {
      const stack = stacks[position] ?? { up: 0, down: 0, size: 0 };
      const x = isNormalized ? shareOf(amountOf(point.value), stack.size) : amountOf(point.value);
      const side = x < 0 ? 'down' : 'up';
      const x0 = stack[side];
      stack[side] += x;
      return { ...point, x, x0, y: point.name, parentName: series.name, index };
    }),
  );
}
