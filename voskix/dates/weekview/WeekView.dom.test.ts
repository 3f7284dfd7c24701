/*
 * Checks the week view from the outside, by the elements, positions and day keys it draws under a
 * fixed clock in Berlin's time zone. Each test builds a view in the page, acts on it through its
 * buttons, keys or methods, and reads the result back from the page or from the view's day map and
 * settings. The expected pixels and percentages follow from the row heights in events.ts. The
 * cases gather where dates are awkward: clock changes, turns of the month and year, and another
 * calendar.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import type { Given } from '../../core/settings';
import { inCulture } from '../../testing/cultures';
import { weekOf } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import { heard, keysOf, onWinterDayInBerlin } from '../testing/clock';
import { WeekView, type WeekViewSettings } from './WeekView';

onWinterDayInBerlin();
/**
 * The element has to be in the page, since some tests look things up with a bare $() or listen on
 * the body.
 */
const create = (settings: Given<WeekViewSettings> = {}) =>
  new WeekView($('<div>').appendTo('body'), settings);
/**
 * The two times are the rest of an ISO text from the day on: "17T09:40" becomes
 * "2024-01-17T09:40".
 */
const job = (id: string, from: string, to: string, more = {}): CalendarEvent => ({
  id,
  shortSubject: id,
  starts: `2024-01-${from}`,
  ends: `2024-01-${to}`,
  ...more,
});
/**
 * First key, last key and number of days, so that a skipped or doubled day shows in at least one
 * of them.
 */
const span = ({ dayMap }: WeekView) => [dayMap[0]?.key, dayMap.at(-1)?.key, dayMap.length];
/**
 * Looked up anew at each call, because every redraw removes the old elements.
 */
const drawn = (view: WeekView) => view.element.find('.calendar-event');

// 09:40 belongs to the row 9.5 and lies a third of a row below its top: 26 / 3 gives 9 when
// rounded. Ten minutes are drawn as a quarter of an hour, 0.25 * 51.5 = 12.875. An event from
// 06:30 starts in the first row, 7, and only the hour from 7 to 8 counts for its height.
test.each([
  ['09:40', '10:40', '9.5', 9, 51.5, 'is-ellipsis'],
  ['08:00', '08:10', '8', 0, 12.875, 'reduced-padding is-ellipsis'],
  ['18:00', '19:30', '18', 0, 103, 'is-cutoff'],
  ['06:30', '08:00', '7', 0, 51.5, 'is-ellipsis'],
])('an event from %s to %s stands in row %s', (from, to, row, top, height, classes) => {
  // 17 January 2024 is a Wednesday. After the column of hours and those of Sunday to Tuesday, its
  // cell has the index 4.
  const element = drawn(create({ events: [job('a', `17T${from}`, `17T${to}`)] }));
  expect([element.closest('tr').attr('data-hour'), element.closest('td').index()]).toEqual([row, 4]);
  expect(Math.round(Number.parseFloat(element[0]?.style.top || '0'))).toBe(top);
  expect([element[0]?.style.height, element.attr('class')]).toEqual([
    `${height}px`,
    `calendar-event ${classes}`,
  ]);
});

// 10:00 and 10:10 both fall into the row 10, so each gets half the width. The early event ends
// just as the first row begins, so it is not moved into view and finds no row. Only an event of
// more than two hours has its times after the title.
test('events of one cell share it; early, filtered and unreadable ones are not drawn', () => {
  const events = [
    job('a', '17T10:00', '17T13:00'),
    job('b', '17T10:10', '17T11:00'),
    job('early', '17T06:00', '17T07:00'),
    job('filtered', '17T10:00', '17T11:00', { type: 'x' }),
    job('unreadable', '17T10:00', 'never'),
  ];
  const boxes = drawn(create({ events, filteredTypes: ['x'] })).toArray();
  expect(boxes.map(({ textContent, style }) => [textContent, style.width, style.left])).toEqual([
    ['a 10:00 AM - 1:00 PM', '50%', ''],
    ['b', '50%', '50%'],
  ]);
});

// The three from 10:00 get 100 / 3 percent each. The one from 10:30 is alone in its row and has no
// width set, which parseFloat reads as NaN.
test('in a day, too, an event shares the width only with those that begin in its row', () => {
  const day = new Date(2024, 0, 17);
  const events = ['10:00', '10:00', '10:00', '10:30'].map((from, n) => job(`${n}`, `17T${from}`, '17T12:00'));
  const boxes = drawn(create({ events, startDate: day, endDate: day })).toArray();
  expect(boxes.map(({ style }) => Math.round(Number.parseFloat(style.width)))).toEqual([
    33,
    33,
    33,
    Number.NaN,
  ]);
});

// On the 16th the long event takes the first line and b, c and d follow, so d is at 3 * 22 = 66
// pixels and the header grows to 44 + 23 * 2 = 90. The event "late" ends on the 21st, outside the
// shown week, but still belongs in the header because its two keys differ.
test('long and all-day events stack in the header, also where only one of their days is shown', () => {
  const allDay = ['b', 'c', 'd'].map((id) => job(id, '16T08:00', '16T09:00', { isAllDay: true }));
  const view = create({
    events: [job('a', '15T23:00', '17T00:00'), job('late', '20T22:00', '21T02:00'), ...allDay],
  });
  expect(
    ['start', 'continue', 'ends'].map((place) => keysOf($(`.calendar-event-${place}`).closest('th'))),
  ).toEqual([['20240115'], ['20240116'], ['20240117']]);
  expect(keysOf($('[data-id="late"]').closest('th'))).toEqual(['20240120']);
  expect([
    $('[data-id="d"]').css('top'),
    view.element.find('.week-view-all-day-wrapper').css('height'),
  ]).toEqual(['66px', '90px']);
});

// In Berlin the clocks change on 31 March and 27 October 2024. The rows have these days at the end
// of a week or inside it, where steps of 24 hours would miss midnight.
test.each([
  [1, [2024, 2, 20], ['20240325', '20240331', 7], ['20240401', '20240407', 7], 'April 2024'],
  [6, [2024, 2, 25], ['20240330', '20240405', 7], ['20240406', '20240412', 7], 'April 2024'],
  [1, [2024, 9, 16], ['20241021', '20241027', 7], ['20241028', '20241103', 7], 'Oct - November 2024'],
  [6, [2024, 9, 20], ['20241026', '20241101', 7], ['20241102', '20241108', 7], 'November 2024'],
  [0, [2024, 11, 18], ['20241222', '20241228', 7], ['20241229', '20250104', 7], 'Dec 2024 - Jan 2025'],
] as const)(
  'weeks from day %i step whole from %j on, whatever the clocks do',
  (firstDayOfWeek, [y, m, d], first, second, title) => {
    const view = create({ firstDayOfWeek });
    view.setWeekFromDate(new Date(y, m, d));
    // The jQuery object that trigger returns is truthy, so the expression clicks first and then
    // yields the span.
    const next = () => view.element.find('.next').trigger('click') && span(view);
    expect([next(), next()]).toEqual([first, second]);
    window.dispatchEvent(new Event('resize'));
    expect(view.calendarToolbarAPI?.monthPicker.text()).toBe(title);
  },
);

// The hour from 2 to 3 does not exist on this day, yet its rows are drawn: 24 hours of two rows
// make 48. The next day must run from midnight to its last millisecond, without an hour lost or
// gained.
test('the day on which the clocks go forward has all its hours, and the next one is whole', () => {
  vi.setSystemTime(new Date(2024, 2, 31, 12));
  const view = create({ startDate: new Date(), endDate: new Date(), startHour: 0, endHour: 23 });
  expect([$('tbody tr').length, $('[data-hour="2"]').text(), view.element.find('select').val()]).toEqual([
    48,
    '2:00 AM',
    'day',
  ]);
  view.advanceDays(true);
  expect([view.settings.startDate, view.settings.endDate]).toEqual([
    new Date(2024, 3, 1),
    new Date(2024, 3, 1, 23, 59, 59, 999),
  ]);
});

// The week from Saturday 9 to Friday 15 March 2024 crosses a turn of the month after the 29th,
// hence seven days from 0828 to 0905. Friday is the last of them, and Monday's cell comes after
// those of the hours, Saturday and Sunday.
test('in ar-SA the days are those of Umm al-Qura, with their true weekdays', async () => {
  await inCulture('ar-SA');
  const [startDate, endDate] = weekOf(new Date(2024, 2, 11), 6);
  const events = [{ id: 'a', starts: new Date(2024, 2, 11, 9), ends: new Date(2024, 2, 11, 10) }];
  const view = create({ startDate, endDate, events, disable: { dayOfWeek: [5] } });
  expect(span(view)).toEqual(['14450828', '14450905', 7]);
  expect([keysOf($('th.is-disabled')), drawn(view).closest('td').index()]).toEqual([['14450905'], 3]);
});

test('new events keep the shown week, the toolbar and the focus', () => {
  const view = create();
  const next = view.element.find('.next').trigger('focus').trigger('click');
  // With both dates null the week reached by the button stays. The layout is no setting of the
  // toolbar, so the very same button element must still have the focus.
  view.updated({ events: [job('a', '23T09:00', '23T10:00')], startDate: null, endDate: null, stacked: true });
  expect([span(view)[0], document.activeElement]).toEqual(['20240121', next[0]]);
  expect([keysOf(drawn(view).parent()), drawn(view).text()]).toEqual([['20240123'], 'a 9 - 10:00 AM']);
});

test('a click or Enter on an event is heard on the page; events are changed and deleted by id', () => {
  const view = create({ events: [job('a', '17T09:00', '17T10:00'), job('b', '18T09:00', '18T10:00')] });
  const clicks = heard<{ event: CalendarEvent }>($('body'), 'eventclick');
  drawn(view).first().trigger('click');
  // Enter is turned into a click by the view, so both ways arrive as the same event.
  drawn(view)
    .last()
    .trigger($.Event('keydown', { key: 'Enter' }));
  expect(clicks.map(({ event }) => event.id)).toEqual(['a', 'b']);
  // Only the start is changed. The event moves to the row 8, and as the other one is deleted, a
  // single row is left.
  view.updateEvent({ id: 'a', starts: '2024-01-17T08:00' });
  view.deleteEvent({ id: 'b' });
  expect(
    drawn(view)
      .toArray()
      .map((each) => each.closest('tr')?.dataset.hour),
  ).toEqual(['8']);
});

test('the time line moves, and a responsive stack shows today alone in a narrow window', () => {
  const view = create();
  vi.advanceTimersByTime(30 * 60_000);
  // 208 pixels are eight rows of 26.
  expect($('.week-view-time-marker').css('top')).toBe('208px');
  view.updated({ stacked: true, responsive: true });
  // stubGlobal returns a truthy value too, so the width is set, the change announced and the span
  // read, in this order.
  const daysAt = (width: number) =>
    vi.stubGlobal('innerWidth', width) && $('body').trigger('breakpoint-change') && span(view);
  expect([daysAt(400), daysAt(1024)]).toEqual([
    ['20240117', '20240117', 1],
    ['20240114', '20240120', 7],
  ]);
});
