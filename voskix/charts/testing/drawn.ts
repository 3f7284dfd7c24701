import $ from 'jquery';
import '../../locale/english';
import '../plugin';
import type { Series } from '../settings';

/** Series "A", "B" … whose points are named "a", "b" …. */
export const datasetOf = (...rows: readonly (readonly unknown[])[]): Series[] =>
  rows.map((values, index) => ({
    name: String.fromCharCode(65 + index),
    data: values.map((value, position) => ({ name: String.fromCharCode(97 + position), value })),
  }));

/** Draws a chart into the page, and notes its selection events from the start. */
export function drawn(type: string, dataset: readonly object[], settings: object = {}) {
  const heard: unknown[][] = [];
  const host = $('<div>')
    .appendTo('body')
    .on(
      'selected unselected deselected dblclick',
      (event, ...given) => void heard.push([event.type, ...given]),
    )
    .chart({ type, dataset, ...settings } as never);
  return {
    host,
    heard,
    chart: host.data('chart'),
    /** Hovers a mark and gives the tooltip's texts, or nothing while it is hidden. */
    hover(selector: string, index = 0): string | undefined {
      host.find(selector).eq(index).trigger('mouseenter');
      return tooltipText();
    },
    /** The positions of the selected ones among some marks. */
    selected: (selector: string): number[] =>
      [...host.find(selector)].flatMap((mark, index) =>
        mark.classList.contains('is-selected') ? index : [],
      ),
  };
}

export function tooltipText(): string | undefined {
  const markup = $('#svg-tooltip:not(.is-hidden) .tooltip-content').html();
  return markup && $('<p>').html(markup.replaceAll('<', ' <')).text().replace(/\s+/g, ' ').trim();
}

export function clearPage(): void {
  for (const host of $('.chart-container')) $(host).data('chart')?.destroy();
  $('body').empty();
}
