// The two layouts, each as one text.
import { dateUtils } from '../../core/dates';
import { escapeHTML } from '../../core/escape';
import { Locale } from '../../locale/Locale';
import { formatAs, formatIn, textIn } from '../culture';
import { keyOf } from '../days';
import type { WeekView } from './WeekView';

/**
 * Where appendEventToAllDay puts its events. In a header without it, they are not drawn.
 */
const ALL_DAY = '<div class="week-view-all-day-wrapper"></div>';
/**
 * The wrapper takes the events of its half hour, and their widths are shared out among its
 * children.
 */
const CELL = '<td><div class="week-view-cell-wrapper"></div></td>';

function dayTitle(view: WeekView, day: Date, isWeekdayFirst: boolean): string {
  const weekday = `<span class="week-view-header-day-of-week">${escapeHTML(formatIn(view, day, 'EEE'))}</span>`;
  const number = `<span class="week-view-header-day-of-week is-emphasis">${formatIn(view, day, 'd')}</span>`;
  // The text closes the class attribute and opens aria-current, whose closing quote is the one in
  // the template below. Changing either alone breaks the tag.
  const today = dateUtils.isToday(day) ? ' is-today" aria-current="date' : '';
  return `<div class="week-view-header-wrapper${today}">${isWeekdayFirst ? weekday + number : number + weekday}</div>`;
}

export function tableMarkup(view: WeekView, days: readonly Date[]): string {
  const { showAllDay, startHour, endHour } = view.settings;
  const text = (key: string): string => escapeHTML(textIn(view, key));
  // Goes by the first word of the culture's pattern: "EEE d" puts the weekday first, "d EEE" the
  // number. Without a pattern the weekday leads.
  const isWeekdayFirst = (view.currentCalendar.dateFormat.dayOfWeek ?? 'EEE').split(' ')[0] === 'EEE';
  // The corner stands above the column of hours, so the header row has as many cells as the body
  // rows. The search for a day's cells by index relies on this.
  const corner =
    `<th class="week-view-header-cell" scope="col"><div class="week-view-header-wrapper"><span class="audible">${text('Hour')}</span></div>` +
    `${showAllDay ? `<div class="week-view-all-day-wrapper">${text('AllDay')}</div>` : ''}</th>`;
  const heads = days.map(
    (day) =>
      `<th class="week-view-header-cell" scope="col" data-key="${keyOf(view, day)}">` +
      `${dayTitle(view, day, isWeekdayFirst)}${showAllDay ? ALL_DAY : ''}</th>`,
  );
  const cells = CELL.repeat(days.length);
  let rows = '';
  // The end hour is included: 7 to 19 gives 13 hours and 26 rows. Number turns a start given as
  // text into a number, so that hour + 0.5 adds and does not join texts. The half hour's value,
  // such as 9.5, is what appendEventToHours looks for.
  for (let hour = Number(startHour); hour <= endHour; hour++)
    rows +=
      `<tr class="week-view-hour-row" data-hour="${hour}">` +
      `<td><div class="week-view-cell-wrapper">${escapeHTML(Locale.formatHour(hour))}</div></td>${cells}</tr>` +
      `<tr class="week-view-half-hour-row" data-hour="${hour + 0.5}">${CELL}${cells}</tr>`;
  return (
    '<div class="week-view-container"><table class="week-view-table">' +
    `<thead class="week-view-table-header"><tr>${corner}${heads.join('')}</tr></thead><tbody>${rows}</tbody></table></div>`
  );
}

export function stackedMarkup(view: WeekView, days: readonly Date[]): string {
  // The start tag is left open, so the function passed in must supply the ">" itself, after any
  // further attributes and before the content.
  const row = (name: string, more: (day: Date) => string): string => {
    const cells = days.map(
      (day) => `<div class="week-view-${name}-cell" data-key="${keyOf(view, day)}"${more(day)}</div>`,
    );
    return `<div class="week-view-stacked-${name}">${cells.join('')}</div>`;
  };
  // Unlike in the table, the all-day wrapper is there whatever showAllDay says.
  const header = row('header', (day) => `>${dayTitle(view, day, false)}${ALL_DAY}`);
  const body = row('body', (day) => ` role="group" aria-label="${escapeHTML(formatAs(view, day, 'full'))}">`);
  const footer = view.settings.showFooter ? row('footer', () => '>') : '';
  return `<div class="week-view-container">${header}${body}${footer}</div>`;
}
