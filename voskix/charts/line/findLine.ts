/*
 * Goes through the series in order and stops at the first match, trying a series' points before
 * the series itself.
 */
import { equals } from '../../core/objects';
import { hasField, isElement } from '../selection/elements';
import type { SelectionOptions } from '../selection/types';
import { type ChartRecord, pointsOf, type Series } from '../settings';

/** The series that selection options name, with the record that matched: one of its points, or itself. */
export function findLine(
  options: SelectionOptions,
  dataset: readonly Series[],
  groups: readonly Element[],
): { index: number; data: ChartRecord } | undefined {
  for (const [index, series] of dataset.entries()) {
    // A series without data can't be found, even by its own `groupIndex`.
    if (!series.data) continue;
    const isThisGroup = options.groupIndex === index;
    // Field and `index` count only within the group that `groupIndex` names, while an element or
    // equal data may match in any. Child 0 is the line's path, hence `position + 1`.
    const point = pointsOf(series).find(
      (each, position) =>
        (isThisGroup &&
          (hasField(each, options.fieldName, options.fieldValue) || options.index === position)) ||
        isElement(options, groups[index]?.children[position + 1]) ||
        equals(options.data, each),
    );
    if (point) return { index, data: point };
    const isThisSeries =
      isThisGroup ||
      hasField(series, options.groupName, options.groupValue) ||
      isElement(options, groups[index]) ||
      equals(options.data, series);
    if (isThisSeries) return { index, data: series };
  }
  return undefined;
}
