import $ from 'jquery';
import { translate } from '../../locale/translate';
import { handleElementClick } from '../selection/legendClick';
import type { ChartContext } from '../selection/types';
import type { ChartRecord } from '../settings';
import { chartColor } from './colors';
import { colorBox } from './swatches';

export interface LegendItem {
  /** The label; empty for none. */
  name?: string;
  /** "twocolumn" sets the entries in columns. */
  display?: string;
  placement?: string;
  color?: string;
  pattern?: string;
  /** The series or point that the entry stands for. */
  data?: ChartRecord;
  /** The part of a positive-negative chart. */
  option?: 'target' | 'positive' | 'negative';
  /** The line groups of a line chart, by entry. */
  selectionObj?: readonly Element[];
  /** The line groups that a selection dims. */
  selectionInverse?: readonly Element[];
}

/** Draws a legend at the end of a chart's host. Its entries are buttons that select what they stand for. */
export function addLegend(
  items: readonly LegendItem[],
  type: string,
  context: ChartContext,
  host: JQuery,
): JQuery {
  const entries = items.map((item, index) => {
    const color = chartColor(index, type, item);
    const box = colorBox({ color, pattern: item.pattern }, 'chart-legend-color');
    const entry = $('<button type="button" class="chart-legend-item">');
    return entry
      .attr({
        'aria-label': item.name ? null : translate('Unnamed'),
        'aria-disabled': context.selectable ? null : 'true',
      })
      .append($(box).css('color', color), $('<bdi class="chart-legend-item-text">').text(item.name ?? ''))
      .on('click.chart', () => handleElementClick(index, entry, items, context));
  });
  return $('<div class="chart-legend" role="group">')
    .attr('aria-label', translate('ChartLegend'))
    .toggleClass('is-twocolumn', items[0]?.display === 'twocolumn')
    .append(entries)
    .appendTo(host);
}
