/*
 * Tests the month view through its DOM: each test creates a view, drives it by clicks, keys or
 * method calls, and compares the day keys of the marked cells. The tests share a clock that is set
 * before them, with 17 January 2024 as today and timers that move only when a test advances them.
 * The views are attached to the body, since focus and bubbling events depend on it. Months count
 * from 0 in settings and from 1 in day keys, so January 2024 is month 0 but 202401 in a key.
 */
import $ from 'jquery';
import { describe, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { cultureNames, inCulture, loadCulture } from '../../testing/cultures';
import { heard, keysOf, onWinterDayInBerlin } from '../testing/clock';
import { MonthView, type MonthViewSettings } from './MonthView';

onWinterDayInBerlin();
const create = (settings: Given<MonthViewSettings> = {}) =>
  new MonthView($('<div>').appendTo('body'), { year: 2024, month: 0, day: 17, ...settings });
const marked = (view: MonthView, selector: string) => keysOf(view.cells.filter(selector));
/**
 * Keys go to whatever has the focus, so a press continues from the cell that the press before it
 * reached.
 */
const press = (key: string, shiftKey = false) =>
  $(document.activeElement ?? []).trigger($.Event('keydown', { key, shiftKey }));
const click = (view: MonthView, selector: string) => view.element.find(selector).trigger('click');

describe('the grid', () => {
  test.each([
    ['spring', 2, 1, '20240226', '20240331'],
    ['autumn', 9, 1, '20240930', '20241103'],
    ['spring', 2, 6, '20240224', '20240405'],
    ['autumn', 9, 6, '20240928', '20241101'],
  ])(
    'has each day once over the clock change in %s (month %i, first day %i)',
    (_, month, firstDayOfWeek, first, last) => {
      const keys = create({ month, firstDayOfWeek }).dayMap.map(({ key }) => key);
      // The set is smaller than the list if a day is drawn twice. Steps of 24 hours would do that
      // on 27 October 2024, which lasts 25 hours in Berlin: they end at 23:00 on the same day.
      expect([keys[0], keys.at(-1), new Set(keys).size]).toEqual([first, last, keys.length]);
    },
  );

  // The grid is filled up to whole weeks from Sunday: 10 to 23 January needs the rows of the 7th,
  // 14th and 21st. The first cell has a label even when it lies before the range, and so has the
  // first of each later month.
  test.each([
    ['2024-01-10', '2024-01-23', 3, ['January 7']],
    ['2024-10-20', '2024-11-02', 2, ['October 20', 'November 1']],
    ['2024-03-24', '2024-04-07', 3, ['March 24', 'April 1']],
    ['2023-12-10', '2024-03-05', 13, ['December 10', 'January 1', 'February 1', 'March 1']],
  ])('from %s to %s has %i weeks', (start, end, rows, labels) => {
    const view = create({ displayRange: { start, end } });
    const enabled = marked(view, ':not(.is-disabled)');
    expect(view.days.children().length).toBe(rows);
    expect(
      view.days
        .find('.month-label')
        .toArray()
        .map((each) => each.textContent),
    ).toEqual(labels);
    expect([enabled[0], enabled.at(-1)]).toEqual([start, end].map((day) => day.replaceAll('-', '')));
  });

  test('a run of weeks selects today, and another run gets its own bounds', () => {
    const view = create({ displayRange: { start: '2024-01-10', end: '2024-01-23' } });
    expect(marked(view, '.is-selected.is-today')).toEqual(['20240117']);
    // The first run's bounds must give way to the new ones. If those of January stayed in force,
    // both days in May would be disabled.
    view.showRange('2024-05-06', '2024-05-07');
    expect(marked(view, ':not(.is-disabled)')).toEqual(['20240506', '20240507']);
  });

  test('in ar-SA it counts by Umm al-Qura, also when started with a Gregorian month', async () => {
    await inCulture('ar-SA');
    const view = create({ month: 2, day: 11, disable: { dates: ['2024-03-12'] } });
    // 11 March 2024 is the first day of the ninth month of 1445. The date parts count months from
    // 0 and give 8, while the keys count from 1, so the disabled 12 March is 14450902.
    expect([view.currentDateIslamic, view.daysInMonth(1445, 8)]).toEqual([[1445, 8, 1], 30]);
    expect([marked(view, ':not(.alternate)').length, marked(view, '.is-disabled')]).toEqual([
      30,
      ['14450902'],
    ]);
    // The month after has only 29 days, so the selected 30th moves to the 29th, which is 8 May
    // 2024.
    view.selectDay('14450930');
    click(view, '.next');
    expect([marked(view, '.is-selected'), view.currentDate]).toEqual([['14451029'], new Date(2024, 4, 8)]);
    expect(view.getDifferenceToDate([1445, 8, 30], 1).after).toEqual([1445, 9, 1, 0, 0, 0, 0]);
    expect(create({ calendarName: 'gregorian' }).cellOf('20240117').hasClass('is-today')).toBe(true);
  });

  test('in every culture a clicked day is read back, and stands under its own weekday', async () => {
    for (const locale of cultureNames) {
      await loadCulture(locale);
      const view = create({ locale });
      const today = view.cells.filter('.is-today').trigger('click');
      // 17 January 2024 is a Wednesday, index 3 when Sunday is 0. The heading is found by the
      // cell's position in its row, so the check holds whichever weekday a culture puts first.
      const head = view.dayNames.find('th').eq(today.index()).attr('abbr');
      expect([view.locale.name, view.currentDate, head]).toEqual([
        locale,
        new Date(2024, 0, 17),
        view.currentCalendar.days?.wide[3],
      ]);
      view.destroy();
    }
  });

  test("the selected day stays when the page's new culture counts by another calendar", async () => {
    await inCulture('ar-SA');
    const view = create();
    await inCulture('en-US');
    view.startAgain();
    expect(marked(view, '.is-selected')).toEqual(['20240117']);
  });

  test('another locale brings its language along', async () => {
    await loadCulture('de-DE');
    // The first heading shows two things at once: German names, and a week that begins on Monday.
    expect(create().updated({ locale: 'de-DE' }).dayNames.find('th').attr('abbr')).toBe('Montag');
  });
});

describe('selecting', () => {
  test('a day of the next month shows that month; only the full header notifies unasked', () => {
    const [full, simple] = [create(), create({ headerStyle: 'simple' })];
    // Listening on the body hears both views, so the single record expected below also proves that
    // the simple header stayed silent.
    const selected = heard($('body'), 'selected');
    simple.selectDay(new Date(2024, 1, 2, 15));
    full.selectDay(new Date(2024, 1, 2, 15), 'x');
    expect(selected).toMatchObject([{ key: '20240202', year: 2024, month: 1, day: 2, close: 'x' }]);
    expect([full.currentDate, marked(full, '[tabindex]:not(.alternate):focus')]).toEqual([
      new Date(2024, 1, 2),
      ['20240202'],
    ]);
  });

  test.each([
    [0, 31, '.next', '2024-02-29'],
    [0, 31, '.prev', '2023-12-31'],
    [11, 5, '.next', '2025-01-05'],
  ])('the selected day follows the month (%i, %i, %s)', (month, day, button, iso) => {
    // Without a zone, a date with a time is read as local. The bare date would mean midnight in
    // UTC, which is 01:00 in Berlin and unequal to the view's start of day.
    const expected = new Date(`${iso}T00:00`);
    const view = create({ month, day });
    // Binding the handlers again must not make one press count twice, or January would jump to
    // March.
    view.handleEvents();
    click(view, button);
    expect([view.currentDate, view.currentMonth]).toEqual([expected, expected.getMonth()]);
  });

  test('keys move by day, week, month and year; a disabled day gets only the focus', () => {
    const onSelected = vi.fn();
    const view = create({
      headerStyle: 'simple',
      firstDayOfWeek: 1,
      disable: { dayOfWeek: [0] },
      onSelected,
    });
    view.selectDay('20240131');
    const walk = ['ArrowRight', 'ArrowUp', 'PageDown', 'Home', 'End'].map(
      (key) => press(key) && marked(view, ':focus')[0],
    );
    // From 31 January the focus goes a day on, a week back, a month on, then to the Monday and the
    // Sunday of that week. Sunday 25 February is disabled: it takes the focus while the selection
    // stays on the 19th.
    expect(walk).toEqual(['20240201', '20240125', '20240225', '20240219', '20240225']);
    press('Enter');
    click(view, '[data-key="20240218"]');
    expect([view.lastClickedKey, marked(view, '.is-selected'), onSelected.mock.calls]).toEqual([
      '20240218',
      ['20240219'],
      [],
    ]);
    // With Shift, PageUp goes back a year from the focused 25 February 2024, not from the clicked
    // 18th. In 2023 that day is a Saturday, so the space key can select it.
    press('PageUp', true);
    press(' ');
    expect(onSelected.mock.calls[0]?.[1]).toMatchObject({ key: '20230225', close: true });
  });
});

describe('disabled days', () => {
  // Both bounds are exclusive: 10 and 13 leave only 11 and 12. The flag isEnable turns the list
  // round, so that only the listed days stay enabled.
  test.each([
    [{ minDate: '2024-01-10', maxDate: '2024-01-13' }, ['20240111', '20240112']],
    [{ dates: '2024-01-15', isEnable: true }, ['20240115']],
    [{ years: '2024' }, ['20231231']],
  ])('%j leaves %j', (disable, enabled) => {
    expect(marked(create({ disable }), ':not(.is-disabled)')).toEqual(enabled);
  });

  test("a callback's late answer does not mark the month that is shown by then", async () => {
    const view = create({
      disable: { callback: async (_year, month, day) => day === (month === 0 ? 10 : 20) },
    });
    // This runs before any promise has settled, so January's answers arrive when February is
    // already shown.
    view.showMonth(1, 2024);
    await vi.advanceTimersByTimeAsync(0);
    expect(marked(view, '.is-disabled')).toEqual(['20240220']);
  });

  // A button is disabled when the month it leads to lies outside the bounds. December 2022 has no
  // allowed neighbour and loses both, while December 2023 keeps both although the bounds lie in
  // different years.
  test.each([
    [2023, 10, [true, false]],
    [2023, 11, [false, false]],
    [2024, 1, [false, true]],
    [2022, 11, [true, true]],
  ])('bounds in two years restrict the buttons in %i-%i', (year, month, expected) => {
    const view = create({
      year,
      month,
      disable: { minDate: '2023-11-15', maxDate: '2024-02-10', restrictMonths: true },
    });
    expect(['.prev', '.next'].map((button) => view.header.find(button).prop('disabled'))).toEqual(expected);
  });

  test('walks count enabled days, and end at a bound', () => {
    const view = create({ disable: { dayOfWeek: [0, 6], minDate: '2024-01-17' } });
    const friday = new Date(2024, 0, 19);
    // The start is not counted. Three enabled days after Friday are the 22nd, 23rd and 24th;
    // backwards only the 18th is left, because the bound on the 17th is itself disabled.
    expect(view.getDifferenceToDate(friday, 3)).toMatchObject({
      before: new Date(2024, 0, 18),
      after: new Date(2024, 0, 24),
    });
    expect(view.getDateRange(friday, new Date(2024, 0, 22))).toEqual([friday, new Date(2024, 0, 22)]);
  });
});

describe('ranges', () => {
  const from = (day: number, more = {}) => ({
    useRange: true,
    first: { date: new Date(2024, 0, day) },
    ...more,
  });

  // The preview leaves out the first day of the range: from the 17th to the 19th it marks 18 and
  // 19. Beyond maxDays nothing is marked, rather than a shortened stretch.
  test.each([
    [{}, '20240119', '.range-next', ['20240118', '20240119']],
    [{}, '20240116', '.range-prev', ['20240116']],
    [{ maxDays: 5 }, '20240124', '.range-next', []],
    [{ selectForward: true }, '20240116', '.range-prev', []],
  ])('with %j, the pointer on %s previews', (limits, key, mark, expected) => {
    const view = create({ range: from(17, limits) });
    view.cellOf(key).trigger('mouseover');
    expect(marked(view, mark)).toEqual(expected);
  });

  test('the preview goes on in the next month, and the select button takes its end', () => {
    const view = create({ range: from(30) });
    click(view, '.next');
    expect(marked(view, '.range-next')).toEqual(['20240131', '20240201', '20240202', '20240203', '20240204']);
    expect([view.setRangeSelByClick(), view.lastClickedKey]).toEqual([3, '20240204']);
  });

  test.each([false, true])('a chosen range holds a disabled day only on request (%s)', (includeDisabled) => {
    const range = from(3, { second: { date: new Date(2024, 0, 5) }, includeDisabled });
    const view = create({ range, disable: { dates: ['2024-01-04'] } });
    expect([marked(view, '.is-selected'), marked(view, '.end-date')]).toEqual([
      ['20240103', '20240105'],
      ['20240105'],
    ]);
    expect(marked(view, '.range-selection.is-disabled')).toEqual(includeDisabled ? ['20240104'] : []);
    expect(view.setRangeSelByClick()).toBe(1);
  });
});

test('the first item of the legend that names a day colours it, until another legend comes', () => {
  const legend = [
    { name: 'Holiday', color: 'azure06', dates: ['2024-01-06'] },
    { name: 'Weekend', color: '#ff0000', dayOfWeek: [6] },
  ];
  const view = create({ showLegend: true, legend });
  // 6 January is a Saturday and fits both items, so the order of the legend decides. The 13th fits
  // only the second.
  expect(['20240106', '20240113'].map((key) => view.cellOf(key).css('background-color'))).toEqual([
    'rgba(14, 110, 214, 0.3)',
    'rgba(255, 0, 0, 0.3)',
  ]);
  view.loadLegend([{ name: 'Course', color: 'ruby05', dates: ['2024-01-09'] }]);
  expect([marked(view, '.is-colored'), view.element.find('.monthview-legend').text()]).toEqual([
    ['20240109'],
    'Course',
  ]);
});

describe('the month-year pane', () => {
  const listed = (view: MonthView, unit: string) =>
    view.monthYearPane
      .find(`[data-${unit}]`)
      .toArray()
      .map((each) => Number(each.dataset[unit]));

  test('its lists scroll round the year, and run on while an arrow is held', () => {
    const view = create({ isPopup: true, headerStyle: 'simple', month: 2 });
    click(view, '.is-month .up a');
    expect([listed(view, 'month'), view.getPaneSelection().month]).toEqual([[11, 0, 1, 2, 3, 4], 1]);
    const down = view.monthYearPane.find('.is-year .down a').trigger('mousedown');
    vi.advanceTimersByTime(450);
    down.trigger('mouseup').trigger('click');
    // Another second after the release shows that the run has stopped; otherwise the years would
    // have moved on past this list.
    vi.advanceTimersByTime(1000);
    expect(listed(view, 'year')).toEqual([2025, 2026, 2027, 2028, 2029, 2030]);
  });

  test("it turns a picker's buttons to itself, and closing takes a pick back", () => {
    const view = create({ isPopup: true, headerStyle: 'simple' });
    const clear = $('<button class="is-cancel">').appendTo(view.element);
    click(view, '.btn-monthyear-pane');
    click(view, '.picklist [data-month="3"]');
    expect([clear.attr('class'), clear.text(), view.currentMonth]).toEqual([
      'is-cancel-month-pane',
      'Cancel',
      3,
    ]);
    // Until the pane closes, the pick already counts as the current month, 3. Closing without
    // applying must restore month 0 as well as the button's class and text.
    controlOf(view.monthYearPane, 'expandablearea')?.close();
    expect([clear.attr('class'), clear.text(), view.currentMonth]).toEqual(['is-cancel', 'Clear', 0]);
  });

  test.each([true, false])('in a page, Apply shows the picked month (showToday %s)', (showToday) => {
    const view = create({ inPage: true, showToday });
    // The order matters: the pane is opened first and Apply comes last. The day is kept through
    // both picks, so 17 January 2024 becomes 17 April 2026.
    for (const each of [
      '.btn-monthyear-pane',
      '[data-year="2026"]',
      '.picklist [data-month="3"]',
      '.apply:not(.hidden)',
    ])
      click(view, each);
    expect([marked(view, '.is-selected'), view.header.find('.apply:not(.hidden)').length]).toEqual([
      ['20260417'],
      0,
    ]);
  });
});
