// The selected day, and the clicks that change it.

import $ from 'jquery';
import { clock } from '../../core/dates';
import { Locale } from '../../locale/Locale';
import type { DateChange } from '../calendartoolbar/settings';
import { asKey, type DayValue, dateOfKey, partsOfKey } from '../days';
import type { MonthView } from './MonthView';
import { moveRangeMonth } from './ranges';
import type { SelectedDayArgs } from './settings';

export function markSelected(view: MonthView, cell: JQuery): void {
  cell.addClass('is-selected').toggleClass('range', view.settings.range.useRange);
  cell.attr({ 'aria-selected': 'true', tabindex: 0 });
}

/** Gives the cell of a day, after showing its month where the grid does not hold it as one of its own. */
export function revealDay(view: MonthView, key: string): JQuery {
  const [year, month] = partsOfKey(key);
  if (!view.cellOf(key).is(':not(.alternate)')) view.showMonth(month, year);
  return view.cellOf(key);
}

/** Selects and focuses a day, also a disabled one. The full header always notifies; others on request. */
export function selectDay(this: MonthView, given: DayValue | string, close?: unknown, notify = false): void {
  const key = asKey(this, given);
  const date = dateOfKey(this, key);
  if (!Locale.isValidDate(date)) return;
  this.setCurrentDate(date);
  const node = revealDay(this, key);
  if (!node.length) return;
  this.cells.filter('.is-selected').removeClass('is-selected range').removeAttr('aria-selected');
  markSelected(this, node);
  // A page that selects a day anew, as after a reload, must not jump.
  node[0]?.focus({ preventScroll: true });
  this.activeTabindex(node);
  if (!notify && this.settings.headerStyle !== 'full') return;

  const [year, month, day] = partsOfKey(key);
  const args: SelectedDayArgs = { node, key, day, month, year, close };
  this.settings.onSelected?.(node, args);
  this.raise('selected', args);
}

/** Shows today, and selects it unless it is disabled. */
export function setToday(this: MonthView): void {
  const key = asKey(this, clock.now());
  if (!revealDay(this, key).hasClass('is-disabled')) this.selectDay(key, false, true);
}

/** Makes a cell the only one of the grid that Tab reaches. */
export function activeTabindex(this: MonthView, cell: JQuery | HTMLElement, focus = false): void {
  const [stop] = $(cell);
  if (!stop) return;
  stop.tabIndex = 0;
  // The focus moves first: a cell that has it and loses its tabindex would drop it to the page.
  if (focus) stop.focus();
  this.days.find('[tabindex]').not(stop).removeAttr('tabindex');
}

export function handleSelection(view: MonthView): void {
  view.off('.monthview-day .monthview-bar');
  view.listen(view.days, 'click.monthview-day', 'td', ({ currentTarget: cell }) => {
    const { key } = cell.dataset;
    if (!view.settings.selectable || !key) return;
    view.lastClickedKey = key;
    if (!$(cell).hasClass('is-disabled')) view.selectDay(key, false, true);
  });
  view.listen(view.header, 'click.monthview-bar', '.btn-icon.prev, .btn-icon.next', (event) => {
    const step = $(event.currentTarget).hasClass('next') ? 1 : -1;
    if (view.settings.range.useRange) moveRangeMonth(view, step);
    else view.showMonth(view.currentMonth + step, view.currentYear);
  });
  view.on('change-date.monthview-bar', (_event, { selectedDate, isToday, isApply }: DateChange) => {
    if (isApply) view.setMonthYearFromPane();
    else if (!isToday) view.selectDay(selectedDate, false, true);
    else if (!view.settings.isPopup) view.setToday();
  });
}
