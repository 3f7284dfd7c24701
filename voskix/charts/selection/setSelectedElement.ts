/*
 * Applies and removes selections by styling the SVG, marking records and building the list of what
 * is selected. Each request starts from a full `reset`; then all bars are dimmed, and the `Way`
 * that `wayOf` picks raises the chosen ones again. `wayOf` reads `state.clickedLegend`, so the
 * flag must stay up until the way is picked and is lowered afterwards. The list goes to
 * `state.selected` and, on request, to the container's handlers.
 */
import $ from 'jquery';
import { state } from '../services/state';
import type { ChartRecord } from '../settings';
import {
  all,
  clearSelected,
  groupIndexOf,
  groupOf,
  legendEntries,
  pointOf,
  positionOf,
  singleOut,
} from './elements';
import type { SelectionList, SelectionRequest } from './types';

/** One way of selecting: it highlights elements, marks their records and lists them. */
type Way = (target: SVGElement, request: SelectionRequest) => SelectionList;

const BARS = '.bar, .target-bar';
const BAR_TEXTS = '.bartext, .target-bartext';

const isPie = ({ type }: SelectionRequest): boolean => type === 'pie' || type === 'donut';
const isBar = ({ type }: SelectionRequest): boolean => type.startsWith('bar');
const isSigned = ({ type }: SelectionRequest): boolean => type.includes('positive-negative');

/**
 * Takes undefined elements, because callers look up ticks and texts by an index that may have no
 * element.
 */
function setStyle(elements: readonly (SVGElement | undefined)[], name: string, value: string): void {
  for (const each of elements) each?.style.setProperty(name, value);
}
const embolden = (...elements: (SVGElement | undefined)[]): void =>
  setStyle(elements, 'font-weight', 'bolder');
const emboldenTick = (request: SelectionRequest, position: number): void =>
  embolden(all(request.svg, `.axis.${isBar(request) ? 'y' : 'x'} .tick`)[position]);

/**
 * Opacity 1 lifts the bars out of the 0.6 that `setSelectedElement` has just given to all of them,
 * so this must run after the dimming.
 */
function highlight(bars: SVGElement[]): SVGElement[] {
  for (const bar of bars) bar.classList.add('is-selected');
  setStyle(bars, 'opacity', '1');
  return bars;
}
/**
 * Writes into the given record and returns that same one. `takeSelection` looks for this mark when
 * fresh data arrive.
 */
const marked = (record: ChartRecord): ChartRecord => Object.assign(record, { selected: true });
const listed = (elem: Element, { dataset }: SelectionRequest) => ({
  elem,
  data: marked(pointOf(elem, dataset)),
});

/** The legend of a positive-negative chart selects all targets, or all bars of one sign. */
const signByLegend: Way = (target, { svg, dataset, isTargetBar }) => {
  const sign = target.classList.contains('positive') ? 'positive' : 'negative';
  highlight(all(svg, isTargetBar ? '.target-bar' : `.bar.${sign}, .target-bar.${sign}`));
  embolden(...all(svg, isTargetBar ? '.target-bartext' : `.bartext.${sign}, .target-bartext.${sign}`));
  if (isTargetBar && dataset[0]) dataset[0].targetBarsSelected = true;
  // Lists bars only. When the targets are chosen, the flag set on the first series is what records
  // it in the data.
  return all(svg, '.bar.is-selected').map((elem) => ({ elem, bardata: marked(pointOf(elem, dataset)) }));
};

/** Any other legend selects all bars of one colour. */
const seriesByLegend: Way = (target, request) => {
  // Here an entry stands for a position: with two series of three and `i` 1, `.series-1` finds
  // bars 1 and 4. In the other charts it stands for the group around the target.
  if (request.isGrouped || request.isSingle)
    return highlight(all(request.svg, `.series-${request.i}`)).map((bar) => listed(bar, request));
  groupOf(target).classList.add('is-selected');
  // The empty object only catches the mark if no series has this index.
  if (isBar(request)) marked(request.dataset[groupIndexOf(target)] ?? {});
  return highlight(all(groupOf(target), '.bar')).map((bar) => listed(bar, request));
};

const pieceOfSingleStack: Way = (target, request) => highlight([target]).map((bar) => listed(bar, request));

const stack: Way = (_target, request) => {
  const { svg, i } = request;
  emboldenTick(request, i);
  return highlight(all(svg, `.bar.series-${i}`)).map((bar) => ({ ...listed(bar, request), index: i }));
};

const slice: Way = (target, { svg, dataset, d, i }) => {
  singleOut(all(svg, '.slice'), target);
  target.setAttribute('transform', 'scale(1.025, 1.025)');
  // A pie draws on the first series alone; `d` steps in where that has no record at `i`.
  return [{ elem: target, data: marked(dataset[0]?.data?.[i] ?? d ?? {}), index: i }];
};

const wholeGroup: Way = (target, request) => {
  const [groupElem, groupIndex] = [groupOf(target), groupIndexOf(target)];
  emboldenTick(request, groupIndex);
  groupElem.classList.add('is-selected');
  // `index` counts within the group, so bar 4 of two series of three is listed as 1, under
  // `groupIndex` 1.
  const groupItems = highlight(all(groupElem, '.bar')).map((bar, index) => ({
    ...listed(bar, request),
    index,
  }));
  return [{ groupIndex, groupElem, groupItems }];
};

/** Selects one bar, with its target and their texts where it has them. */
const oneBar: Way = (target, request) => {
  const { svg } = request;
  const index = positionOf(target);
  emboldenTick(request, index);
  // Takes whatever carries the class of this position, not just the clicked element; the list
  // below keeps to `.bar`.
  highlight(all(svg, `.series-${index}`));
  embolden(all(svg, '.bartext')[index], all(svg, '.target-bartext')[index]);
  return all(svg, '.bar.is-selected').map((bar) => ({ ...listed(bar, request), index }));
};

function wayOf(request: SelectionRequest): Way {
  const { isSingle, isGrouped, isStacked } = request;
  // The order of the checks matters. Slices have one way, whoever clicked, so they come before the
  // legend, and the legend comes before the shape of the chart.
  if (isPie(request)) return slice;
  if (state.clickedLegend) return isSigned(request) ? signByLegend : seriesByLegend;
  if (isSingle && isStacked && !isBar(request)) return pieceOfSingleStack;
  // Also takes charts with none of the three flags. In a stacked column chart of two series, bar 4
  // has position 1 and selects bars 1 and 4; in a grouped one it falls through to `wholeGroup` and
  // selects 3 to 5.
  if (isStacked || !(isGrouped || isSingle)) return stack;
  return isGrouped ? wholeGroup : oneBar;
}

function reset(request: SelectionRequest): void {
  const { svg, dataset } = request;
  setStyle(all(svg, `.axis .tick, ${BAR_TEXTS}`), 'font-weight', 'normal');
  $(all(svg, '.is-selected, .is-not-selected')).removeClass('is-selected is-not-selected');
  for (const each of all(svg, '.slice')) each.removeAttribute('transform');
  legendEntries(svg).removeAttr('aria-pressed');
  clearSelected(dataset);
  if (isSigned(request)) delete dataset[0]?.targetBarsSelected;
}

/** Applies a selection or a deselection in a column, bar or pie chart. */
export function setSelectedElement(request: SelectionRequest): void {
  const { selector, task, svg } = request;
  const target = typeof selector === 'string' ? document.querySelector(selector) : selector;
  // Leaves before `reset`, so a selector that finds nothing keeps the present selection.
  if (!(target instanceof SVGElement)) return;
  // Runs for a selection too: a new choice replaces the former one and never adds to it.
  reset(request);
  const isSelecting = task === 'selected';
  setStyle(all(svg, BARS), 'opacity', isSelecting ? '0.6' : '1');
  const list = isSelecting ? wayOf(request)(target, request) : [];
  // `reset` has made these texts normal. With nothing selected they are all bold, while the ticks
  // stay normal.
  if (!isSelecting) embolden(...all(svg, BAR_TEXTS));
  if (!isSelecting && isPie(request)) $(target).css({ stroke: '#fff', 'stroke-width': '1px' });
  state.clickedLegend = false;
  state.selected = list;
  // Comes last, so that a handler reading `state.selected` already finds the new list. The event
  // is named after the task.
  if (request.isTrigger) $(request.container).triggerHandler(task, [list]);
}
