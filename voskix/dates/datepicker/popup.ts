// Opening and closing the popup, and the focus inside it.
import $ from 'jquery';
import { Locale } from '../../locale/Locale';
import type { DateChange } from '../calendartoolbar/settings';
import { asDate } from '../days';
import { closeOtherPickers, cycleFocus, removePopover, showPopover } from '../pickerfield/popover';
import { BUTTONS, leave, takeTime } from './choosing';
import { drawContent } from './content';
import type { DatePicker } from './DatePicker';
import { fitToWindow, moveIntoWindow } from './fitToWindow';
import { lacksCulture } from './pattern';

/**
 * The order matters: the field is read before the content is drawn, so that the month view starts
 * from the field's date. An open, disabled or readonly picker returns before other pickers are
 * closed.
 */
export function openCalendar(this: DatePicker): void {
  if (this.isOpen() || this.isDisabled() || this.isReadonly() || lacksCulture(this)) return;
  const { settings } = this;
  closeOtherPickers();
  this.setValueFromField();
  const wanted = settings.onOpenCalendar?.();
  // A hook that gives nothing, or an invalid date, leaves the date read from the field in force.
  if (wanted && Locale.isValidDate(asDate(wanted))) this.setCurrentDate(wanted);

  this.setClass(this.element, 'is-active is-open');
  // Completing a range uses this flag once, to bring the focus back to the field, and then clears
  // it, so each opening sets it anew.
  this.isFocusAfterClose = true;
  this.popup = showPopover(this, 'monthview-popup', drawContent(this), {
    extraClass: `monthview-popup${settings.hideButtons ? ' hide-buttons' : ''}`,
    isRangeDatepicker: settings.range.useRange,
  });
  bindPopup(this);
  this.setFocusAfterOpen();
  fitToWindow(this);
}

export function closeCalendar(this: DatePicker): void {
  // This runs even with the popup closed. The ends are forgotten but `range.data` stays, so an
  // unchanged text can get them back from there. The selected cells are looked up before the reset
  // strips their class, and get it back.
  this.resetRange({ cell: this.calendarAPI?.cells.filter('.is-selected') });
  if (!this.popup.length) return;
  this.off('.popup');
  this.timepickerControl?.destroy();
  this.fitted.unwind();
  removePopover(this);
  this.popup = $();
  if (this.calendarAPI) this.calendarAPI.datepickerApi = undefined;
  this.element.removeClass('is-active is-open');
  this.raise('listclosed');
}

/** Shows the popup with its range, and puts the focus on the selected day. */
export function setFocusAfterOpen(this: DatePicker): void {
  const view = this.calendarAPI;
  if (!view || !this.popup.length) return;
  const { useRange, selectWeek, first, second } = this.settings.range;
  // Reading the field gives the start a date only. With the month view drawn, this adds its cell
  // and row, and the limits of the days shown.
  if (useRange && first?.date && !second?.date) this.setRangeFirstPart(first.date);
  view.setRangeSelected();
  view.datepickerApi = this;
  this.popup.removeClass('is-hidden');

  const selected = view.cells.filter('.is-selected').first();
  const day = selected.length ? selected : view.cells.filter('[tabindex]');
  // Where a pick takes a whole week, the row is the tab stop instead of the day.
  const stop = selectWeek ? day.parent() : day;
  view.activeTabindex(stop);
  // `:visible` finds a link only once `is-hidden` is gone, so the class is removed first. An empty
  // set gives no target, and the focus stays put.
  const [target] = this.settings.hideDays ? view.monthYearPane.find('.is-selected a:visible') : stop;
  target?.focus({ preventScroll: true });
}

export function containFocus(this: DatePicker, event: JQuery.TriggeredEvent): void {
  cycleFocus(this.popup, event);
}

/** Answers a key in the popup; false when it has been used. */
export function handlePopupKey(picker: DatePicker, event: JQuery.KeyDownEvent): boolean {
  const { calendarAPI: view, settings } = picker;
  const target = $(event.target);
  const isInDays = target.closest('.monthview-table, .monthview-monthyear-pane').length > 0;
  const entersRange =
    settings.range.useRange && !settings.range.selectWeek && target.is('.next') && !event.shiftKey;
  // T leaves only from the days or the month pane. In a time list it returns true and stays with
  // the list.
  if (event.key === 'Escape' || (isInDays && event.key.toLowerCase() === 't')) leave(picker);
  else if (event.key !== 'Tab') return true;
  else if (entersRange) view?.activeTabindex(view.cells.last(), true);
  else picker.containFocus(event);
  event.stopImmediatePropagation();
  return false;
}

function bindPopup(picker: DatePicker): void {
  const { popup, settings, calendar, calendarAPI } = picker;
  picker.handleKeys(popup);
  picker.listen(picker.trigger, 'hide.popup', () => {
    // A scroll closes the popup while the focus is in it. The field itself would call a phone's keyboard.
    const hadFocus = popup[0]?.contains(document.activeElement);
    // Whether the focus was inside must be asked before this call, which removes the popup.
    picker.closeCalendar();
    if (hadFocus) picker.trigger[0]?.focus({ preventScroll: true });
  });
  picker.listen(popup, 'click.popup', '.popup-footer > button', (event) => {
    event.preventDefault();
    // The keys of `BUTTONS` are class names; a button that has none of them does nothing.
    Object.entries(BUTTONS).find(([name]) => event.currentTarget.classList.contains(name))?.[1](picker);
  });
  picker.listen(calendar, 'change-date.popup', (_event, { isToday }: DateChange) => {
    if (!isToday) return;
    picker.setToday(true);
    // A disabled today keeps the popup open, as does a range, which may need a second date, or a
    // time still to be chosen.
    const isTaken = !picker.calendarAPI?.cells.is('.is-today.is-disabled');
    if (isTaken && !settings.range.useRange && !settings.showTime) leave(picker);
  });
  picker.listen(calendarAPI?.monthYearPane ?? $(), 'afterexpand.popup', () => moveIntoWindow(picker));
  picker.listen(calendar, 'change.popup', '.datepicker-time select', () => takeTime(picker));
  if (settings.range.selectWeek)
    picker.listen(calendar, 'mouseenter.popup', '.monthview-table tbody tr', ({ currentTarget: row }) => {
      // Hovering changes classes only; the range itself stays untouched.
      picker.calendarAPI?.cells.removeClass('is-selected range-selection end-date');
      $(row).children().addClass('range-selection');
    });
}
