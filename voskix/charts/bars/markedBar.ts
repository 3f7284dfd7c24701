import { type Point, pointsOf, type Series } from '../settings';

/** What a dataset's `selected` marks ask for: a click on a legend entry, or on one bar of a group. */
export type Marked = { entry: number } | { group: number; position: number };

const isMarked = (point: Point): boolean => !!point.selected;

/** How the marks of a column or bar chart's dataset are to be selected, if it has any. */
export function markedBar(
  dataset: readonly Series[],
  shape: { isSingle: boolean; isGrouped: boolean; isHorizontal: boolean },
): Marked | undefined {
  const series = shape.isSingle ? -1 : dataset.findIndex(isMarked);
  if (series >= 0) return shape.isGrouped ? { group: series, position: 0 } : { entry: series };

  const counts = dataset.map((each) => pointsOf(each).filter(isMarked).length);
  const group = counts.findIndex(Boolean);
  if (group < 0) return undefined;
  const position = pointsOf(dataset[group]).findIndex(isMarked);
  // One mark in every group, or several in one stacked series, is what a click on the legend leaves behind.
  if (shape.isGrouped) {
    const isOneEach = (shape.isHorizontal ? counts.slice(0, 1) : counts).every((count) => count <= 1);
    // Where a group is a single bar, that bar alone may have been selected.
    const isSoleBar = counts.includes(0) && dataset.every((each) => pointsOf(each).length <= 1);
    return group === 0 && isOneEach && !isSoleBar ? { entry: position } : { group, position };
  }
  const isWholeSeries = !shape.isSingle && !shape.isHorizontal && (counts[group] ?? 0) > 1;
  return isWholeSeries ? { entry: group } : { group, position };
}
