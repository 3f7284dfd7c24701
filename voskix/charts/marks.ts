import $ from 'jquery';
import type { Control } from '../core/Control';
import { isRTL } from '../core/direction';
import { whenHidden } from '../core/whenHidden';
import { all } from './selection/elements';
import { hideTooltip } from './services/tooltip';

/** What a chart does with its marks: the dots, bars or slices that stand for data. */
export interface MarkActions {
  /** Says what a mark stands for, to a screen reader. */
  describe(mark: Element): string;
  /** Shows the mark's tooltip. The keyboard gives no `pointerY`. */
  hover(mark: Element, pointerY?: number): void;
  leave?(mark: Element): void;
  click?(mark: Element): void;
  doubleClick?(mark: Element): void;
}

/** The position that a key moves to. */
const MOVES: Readonly<Record<string, (position: number) => number>> = {
  ArrowRight: (position) => position + (isRTL() ? -1 : 1),
  ArrowLeft: (position) => position + (isRTL() ? 1 : -1),
  ArrowDown: (position) => position + 1,
  ArrowUp: (position) => position - 1,
  Home: () => 0,
  End: () => -1,
};

/** Where the focus was in a drawing that has just gone, for the one that takes its place at once. */
let left:
  | { readonly host: unknown; readonly selector: string; readonly place: number; readonly isHovered: boolean }
  | undefined;

/**
 * Lets pointer and keyboard work a chart's marks. The handlers are on the host, so that thousands of marks cost no
 * more than one. The chart is one tab stop: arrow keys move from mark to mark, Enter and Space click.
 */
export function watchMarks(chart: Control, selector: string, actions: MarkActions): void {
  const reachable = `:is(${selector}):not(.hidden)`;
  const makeTabStop = (mark: Element | null | undefined): void => {
    if (mark) $(mark).attr({ tabindex: 0, role: 'img', 'aria-label': actions.describe(mark) });
  };
  const [host] = chart.element;
  const former = left?.host === host && left?.selector === selector ? left : undefined;
  const marks = all(host, reachable);
  const stop = marks[former?.place ?? 0] ?? marks[0];
  makeTabStop(stop);
  if (former) stop?.focus({ preventScroll: true });

  let hovered: Element | undefined;
  let endWatch = (): void => {};
  const leave = (): void => {
    if (!hovered) return;
    endWatch();
    chart.ticket('tooltip'); // an answer that is still on its way is no longer wanted
    hideTooltip();
    actions.leave?.(hovered);
    hovered = undefined;
  };
  const enter = (mark: Element, pointerY?: number): void => {
    if (mark === hovered) return;
    leave();
    hovered = mark;
    endWatch = whenHidden(chart, chart.element, leave);
    actions.hover(mark, pointerY);
  };
  chart.undo(() => {
    const focused = document.activeElement;
    const place = all(host, reachable).indexOf(focused as SVGElement);
    const isHovered = focused === hovered;
    leave();
    if (place < 0) return;
    left = { host, selector, place, isHovered };
    queueMicrotask(() => {
      left = undefined;
    });
  });

  chart.on('mouseenter', selector, (event) => {
    leave();
    enter(event.currentTarget, event.pageY);
  });
  chart.on('focusin', selector, (event) => enter(event.currentTarget));
  chart.on('mouseleave focusout', selector, leave);
  chart.on('click.chart', selector, (event) => {
    // The second click of a double click would take back what the first has selected.
    if (event.detail !== 2) actions.click?.(event.currentTarget);
  });
  chart.on('dblclick', selector, (event) => {
    if (!actions.doubleClick) return;
    event.stopImmediatePropagation(); // the host's handlers hear it once, with the chart's records
    actions.doubleClick(event.currentTarget);
  });
  chart.on('keydown', selector, (event) => {
    const { key, currentTarget: mark } = event;
    const move = MOVES[key];
    if (key === 'Escape') leave();
    if (move) {
      const marks = all(chart.element[0], reachable);
      const next = marks.at(move(marks.findIndex((each) => each.isSameNode(mark))) % marks.length);
      mark.tabIndex = -1;
      makeTabStop(next);
      next?.focus();
    } else if (key === 'Enter' || key === ' ') actions.click?.(mark);
    else return;
    event.preventDefault();
  });
  // Whoever has only clicked a mark, or closed its tooltip, doesn't get that with all new data.
  if (stop && former?.isHovered) enter(stop);
}
