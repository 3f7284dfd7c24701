import { sum } from 'd3-array';
import { amountOf, shareOf } from '../services/numbers';
import type { Point } from '../settings';

/** What a slice takes of the circle: a negative value takes nothing. */
export const sizeOf = ({ value }: Point): number => Math.max(0, amountOf(value));

/** Rounds percentages so that they add up to 100: those that lose most by being cut get the missing points. */
export function roundLargestRemainer(percentages: readonly number[]): number[] {
  const shortfall = 100 - sum(percentages, Math.trunc);
  const byRemainder = [...percentages.entries()].sort(([, one], [, other]) => (other % 1) - (one % 1));
  const raised = new Set(byRemainder.slice(0, Math.max(0, shortfall)).map(([position]) => position));
  return percentages.map((each, position) => Math.trunc(each) + Number(raised.has(position)));
}

/** Writes `percent` and `percentRound` into slices, and gives the sum of their values. */
export function writeShares(slices: readonly Point[]): number {
  const total = sum(slices, sizeOf);
  const rounded = total ? roundLargestRemainer(slices.map((slice) => (sizeOf(slice) / total) * 100)) : [];
  for (const [position, slice] of slices.entries())
    Object.assign(slice, { percent: shareOf(sizeOf(slice), total), percentRound: rounded[position] ?? 0 });
  return total;
}
