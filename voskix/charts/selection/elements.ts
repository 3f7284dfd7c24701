// How the selection finds its way in a drawn chart.
import $ from 'jquery';
import { type ChartRecord, type Point, pointsOf, type Series } from '../settings';
import type { SelectionOptions } from './types';

export const all = (root: Element | undefined, selector: string): SVGElement[] => [
  ...(root?.querySelectorAll<SVGElement>(selector) ?? []),
];

export const isSelected = (element: Element | undefined): boolean =>
  !!element?.classList.contains('is-selected');

export const groupOf = (mark: Element): Element => mark.closest('[data-group-id]') ?? mark;
export const groupIndexOf = (mark: Element): number => Number(groupOf(mark).getAttribute('data-group-id'));

/** A bar's position in its group. */
export const positionOf = (bar: Element): number =>
  Number(/\bseries-(\d+)/.exec(bar.getAttribute('class') ?? '')?.[1] ?? 0);

/** The dataset's point that a bar draws. */
export const pointOf = (bar: Element, dataset: readonly Series[]): Point =>
  pointsOf(dataset[groupIndexOf(bar)])[positionOf(bar)] ?? {};

/** The entries of the legend that follows a drawing. */
export const legendEntries = (root: Element | undefined): JQuery =>
  $(root?.closest('svg') ?? [])
    .next('.chart-legend')
    .find<HTMLElement>('.chart-legend-item');

/** Clicks a part of a chart. Only the chart hears it: a redrawn selection must not close the page's popups. */
export function click(mark: Element | undefined): void {
  $(mark ?? []).trigger('click.chart');
}
export function clickLegend(root: Element | undefined, index: number): void {
  legendEntries(root).eq(index).triggerHandler('click.chart');
}

/** Selects one of some elements and dims the others; without one, all are plain again. */
export function singleOut(elements: readonly Element[], chosen?: Element): void {
  for (const each of elements) {
    each.classList.toggle('is-selected', each === chosen);
    each.classList.toggle('is-not-selected', !!chosen && each !== chosen);
  }
  legendEntries(elements[0]).removeAttr('aria-pressed');
}

/** Removes the `selected` marks of all series and points. */
export function clearSelected(dataset: readonly Series[] | undefined): void {
  for (const series of dataset ?? []) {
    delete series.selected;
    for (const point of pointsOf(series)) delete point.selected;
  }
}

export const hasField = (record: ChartRecord, name: string | undefined, value: unknown): boolean =>
  name !== undefined && value !== undefined && record[name] === value;

export const isElement = ({ elem }: SelectionOptions, element: Element | undefined): boolean =>
  !!elem && !!element && $(elem).is(element);
