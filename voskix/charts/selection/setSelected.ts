/*
 * Lets a page select in a column or bar chart by describing the target. The options are matched
 * against whole series first, where the chart has several, and then against single bars. The match
 * is then clicked, directly or through its legend entry, so that a call takes the same path as a
 * user's click.
 */
import { equals } from '../../core/objects';
import { all, click, clickLegend, hasField, isElement, isSelected, pointOf, positionOf } from './elements';
import type { ChartContext, SelectionOptions } from './types';

/** A bar that options name, and the legend entry through which it is selected, if any. */
interface Match {
  bar: Element | undefined;
  entry?: number | undefined;
}

function findSeries(options: SelectionOptions, { svg, dataset, isGrouped }: ChartContext): Match | undefined {
  // Any of these three asks for a point, so the series search gives way even if `groupIndex` is
  // set as well.
  if ([options.fieldName, options.fieldValue, options.index].some((each) => each !== undefined))
    return undefined;
  const groups = all(svg, '[data-group-id]');
  const index = dataset.findIndex(
    (series, each) =>
      hasField(series, options.groupName, options.groupValue) ||
      options.groupIndex === each ||
      equals(options.data, series) ||
      isElement(options, groups[each]),
  );
  return index < 0 ? undefined : { bar: all(groups[index], '.bar')[0], entry: isGrouped ? undefined : index };
}

function findBar(options: SelectionOptions, context: ChartContext): Match | undefined {
  // The criteria are alternatives, not a conjunction: the first bar that meets any one of them
  // wins.
  const bar = all(context.svg, '.bar').find((each) => {
    const point = pointOf(each, context.chartData ?? context.dataset);
    return (
      hasField(point, options.fieldName, options.fieldValue) ||
      options.index === positionOf(each) ||
      equals(options.data, point) ||
      isElement(options, each)
    );
  });
  return bar && { bar, entry: context.isGrouped ? positionOf(bar) : undefined };
}

/** Selects by call in a column or bar chart. What is selected already stays so, unless `isToggle` is set. */
export function setSelected(options?: SelectionOptions, isToggle = false, context?: ChartContext): void {
  if (!options || !context) return;
  const hasSeries = context.isGrouped || (context.isStacked && !context.isSingle);
  const match = (hasSeries && findSeries(options, context)) || findBar(options, context);
  // A click toggles, so without this check a repeated call would deselect.
  if (!match || (!isToggle && isSelected(match.bar))) return;
  if (match.entry === undefined) click(match.bar);
  else clickLegend(context.svg, match.entry);
}
