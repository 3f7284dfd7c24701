// Paints a range and its preview. The date picker chooses the ends, and writes them into the setting `range`.
import $ from 'jquery';
import { dateUtils } from '../../core/dates';
import { deepCopy } from '../../core/objects';
import { asKey, dateOfKey, keyOf } from '../days';
import type { MonthView } from './MonthView';

const PREVIEW = 'range-next range-prev';
const PAINT = `range ${PREVIEW} range-selection end-date include-disabled is-selected`;

/** Previews the range from its start to a cell. Without an argument, or with false, it paints the chosen range. */
export function setRangeOnCell(this: MonthView, target?: JQuery | HTMLElement | false): void {
  const { useRange, first, second, maxDays, selectForward, selectBackward } = this.settings.range;
  if (!target && second?.date) this.setRangeSelected();
  if (!useRange || !first?.date || second?.date) return;
  const cell = target ? $(target) : $();
  if (cell.is('.is-disabled, .is-selected')) return;
  this.cells.removeClass(PREVIEW);
  const end = cell.attr('data-key');
  if (!end) return;

  const start = asKey(this, first.date);
  const { before, after } = this.getDifferenceToDate(first.date, maxDays);
  const goesOn = !selectBackward && !(after && end > asKey(this, after));
  const goesBack = !selectForward && !(before && end < asKey(this, before));
  for (const { key, elem } of this.dayMap) {
    if (goesOn && key > start && key <= end) elem.addClass('range-next');
    if (goesBack && key < start && key >= end) elem.addClass('range-prev');
  }
}

export function setRangeSelected(this: MonthView): void {
  const { useRange, first, second, includeDisabled } = this.settings.range;
  if (!useRange || !first?.date || !second?.date) return;
  const [start = '', end = ''] = [asKey(this, first.date), asKey(this, second.date)].sort();
  this.cells.removeClass(PAINT).removeAttr('aria-selected');
  for (const { key, elem } of this.dayMap) {
    const isDisabled = elem.hasClass('is-disabled');
    if (key < start || key > end || (isDisabled && !includeDisabled)) continue;
    elem
      .attr('aria-selected', 'true')
      .toggleClass('include-disabled', isDisabled)
      .toggleClass('is-selected', key === start || key === end)
      .toggleClass('range-selection', start !== end)
      .toggleClass('end-date', start !== end && key === end);
  }
}

/** Brings the marks of a range up to date, after the month has changed. */
export function setRangeSelection(this: MonthView): void {
  const { useRange, first, second } = this.settings.range;
  if (!useRange || !first?.date) return;
  if (second?.date) this.setRangeSelected();
  else this.cells.removeClass(PREVIEW);
}

/**
 * Answers the date picker's select button. 0: there is no range. 1: the range is complete. 2: it is complete, and
 * has just been given new times. 3: it lacked an end, for which a day has been clicked.
 */
export function setRangeSelByClick(this: MonthView): 0 | 1 | 2 | 3 {
  const { useRange, first, second } = this.settings.range;
  if (!useRange) return 0;
  if (first?.date && second?.date) {
    const picker = this.settings.showTime ? this.datepickerApi : undefined;
    if (!picker) return 1;
    // Copies, since the picker may write the time into what it is given.
    const [start, end] = [picker.setTime(deepCopy(first.date)), picker.setTime(deepCopy(second.date))];
    if (this.getTime(start) === this.getTime(first.date)) return 1;
    picker.setRangeToElem(start, true);
    picker.setRangeToElem(end, false);
    return 2;
  }
  const { cells } = this;
  const previewed = first?.date ? [cells.filter('.range-prev')[0], cells.filter('.range-next').get(-1)] : [];
  const cell = previewed.find(Boolean) ?? cells.filter('.is-selected')[0];
  if (!first?.date) cells.removeClass('is-selected').removeAttr('aria-selected');
  if (cell) this.activeTabindex(cell, true);
  cell?.click();
  return 3;
}

/** Shows the month after or before, with the preview up to the first day that was out of sight. */
export function moveRangeMonth(view: MonthView, step: 1 | -1): void {
  const edge = view.dayMap.at(step > 0 ? -1 : 0);
  view.showMonth(view.currentMonth + step, view.currentYear);
  if (!edge) return;
  const cell = view.cellOf(keyOf(view, dateUtils.add(dateOfKey(view, edge.key), step)));
  view.setRangeOnCell(!view.settings.range.second?.date && cell);
}

export function handleRangeHover(view: MonthView): void {
  view.off('.datepicker');
  if (!view.settings.range.useRange) return;
  view.listen(view.days, 'mouseover.datepicker', 'td', (event) => view.setRangeOnCell(event.currentTarget));
  view.listen(view.header, 'mouseover.datepicker focusin.datepicker', 'button', (event) => {
    const button = $(event.currentTarget);
    const { extra } = view.settings.range;
    if (!extra || (event.type !== 'mouseover' && button.hasClass('hide-focus'))) return;
    view.setRangeOnCell(button.hasClass('next') ? extra.maxCell : extra.minCell);
  });
}
