// Where the event form stands.
import $ from 'jquery';
import type { Calendar } from './Calendar';

/** The row from which on a form may reach below the page, counted from 0. */
const LOW_ROW = 3;
const TALL_FORM_PX = 580;
const ARROW_PX = 18;

/** The element on which the form hangs, and its side: towards the middle where the day is the last of its row. */
export function placeOf(calendar: Calendar, given?: JQuery): { anchor: JQuery; side: 'left' | 'right' } {
  const day = calendar.getDayEvents().elem ?? $();
  const isDayView = calendar.activeView === 'day';
  const isLast = !isDayView && day.is(':last-child');
  const title = isDayView ? calendar.weekViewContainer.find('[data-key] .week-view-header-wrapper') : $();
  // An anchor may have left the page with its month.
  const anchor = [given, title, day].find((each) => each?.[0]?.isConnected) ?? calendar.element;
  return { anchor: anchor.first(), side: isLast === calendar.isRTL ? 'right' : 'left' };
}

/** Lifts a form that reaches below the page; its arrow goes on pointing at the day. */
export function fitForm(calendar: Calendar, popup: JQuery): void {
  const arrow = popup.children('.arrow');
  const margin = Number.parseInt(arrow.css('margin-top'), 10) || 0;
  const [top, height] = [popup.offset()?.top ?? 0, popup.height() ?? 0];
  const excess = top + height - (($('html').height() ?? 0) + 10);
  const isLow = (calendar.getDayEvents().elem?.parent().index() ?? 0) >= LOW_ROW;
  if (isLow && excess > 0) {
    const lift = excess + 25;
    popup.css('top', top - lift);
    arrow.css('margin-top', margin + lift - ARROW_PX);
  } else if (!isLow && height > TALL_FORM_PX) arrow.css('margin-top', margin - ARROW_PX);
}
