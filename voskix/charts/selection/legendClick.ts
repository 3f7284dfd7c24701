/*
 * Carries a click on a legend entry over to the drawing. An entry with a `selectionObj` goes
 * straight to `selectElement`; for any other, one representative element is clicked while
 * `state.clickedLegend` is up, which tells `setSelectedElement` to widen the choice to all that
 * the entry covers. Afterwards the pressed state of the entry is read back from the drawing.
 */
import $ from 'jquery';
import type { LegendItem } from '../services/legend';
import { state } from '../services/state';
import { all, click, isSelected } from './elements';
import { selectElement } from './selectElement';
import type { ChartContext } from './types';

/** The element of the drawing that a legend entry stands for. */
function elementOf(
  index: number,
  { option = 'target' }: LegendItem,
  context: ChartContext,
): Element | undefined {
  const { svg, type } = context;
  if (type === 'radar') return all(svg, '.chart-radar-area')[index];
  if (type === 'pie' || type === 'donut') return all(svg, '.slice')[index];
  if (type.includes('positive-negative'))
    return all(svg, option === 'target' ? '.target-bar' : `.bar.${option}`)[0];
  if (context.isGrouped || context.isSingle) return all(svg, `.series-${index}`)[0];
  return all(all(svg, '.series-group')[index], '.bar')[0];
}

/** Selects or deselects what the legend entry at an index stands for. */
export function handleElementClick(
  index: number,
  entry: JQuery | Element,
  items: readonly LegendItem[],
  context: ChartContext,
): void {
  const item = items[index];
  if (!item || !context.selectable) return;
  const target = item.selectionObj ? item.selectionObj[index] : elementOf(index, item, context);
  if (!target) return;
  if (item.selectionObj) {
    // Without a host, nobody is told.
    selectElement(target, item.selectionInverse ?? [], item.data ?? {}, undefined, context.dataset);
  } else {
    state.clickedLegend = true;
    try {
      click(target);
    } finally {
      // Lowered even if a handler throws, or the next click on a bar would pass for one on the
      // legend.
      state.clickedLegend = false;
    }
  }
  $(entry).siblings().removeAttr('aria-pressed');
  // jQuery removes an attribute that is set to null, so a deselected entry carries no
  // `aria-pressed`.
  $(entry).attr('aria-pressed', isSelected(target) ? 'true' : null);
}
