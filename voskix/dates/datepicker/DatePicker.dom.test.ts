/*
 * Checks the rules of the date picker on a fixed clock, with events sent by script instead of real
 * keys. The helpers set a text and blur the field, press a key, or open the popup and click days
 * by their keys; the tests then compare the text, the errors and the recorded events. They go from
 * the field to the popup, then to ranges, and end with a culture that has another calendar. Dates
 * around the clock changes in spring and autumn recur, because there a day is not 24 hours long.
 */
import $ from 'jquery';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/findComponents';
import { inCulture } from '../../testing/cultures';
import { backspace, type as typeKeys } from '../../testing/typing';
import { onWinterDayInBerlin } from '../testing/clock';
import { errorsOf, newField } from '../testing/fields';
import { DatePicker, type DatePickerSettings, type RangeData } from './DatePicker';

/**
 * The listener is bound once the picker exists, so `heard` starts with what comes after its
 * construction. Each entry holds the text at the moment of the event, as in "change 4/2/2024".
 */
function create(text: string, settings: Given<DatePickerSettings> = {}) {
  const picker = new DatePicker(newField(text), settings);
  const heard: string[] = [];
  picker.element.on('change input', ({ type }) => void heard.push(`${type} ${picker.text}`));
  return { picker, heard };
}
/**
 * Setting a value by script sends no event, so the blur is what makes the picker read the text.
 * triggerHandler runs the bound handlers alone and needs no real focus.
 */
const type = ({ element }: DatePicker, text: string) => element.val(text).triggerHandler('blur');
const press = ({ element }: DatePicker, key: string) => element.trigger($.Event('keydown', { key }));
const click = (selector: string) => $(`#monthview-popup ${selector}`).trigger('click');
/**
 * A day's key is year, month from 1, and day, as in "20240306". Without keys this just opens the
 * popup.
 */
function pick(picker: DatePicker, ...keys: string[]): void {
  picker.openCalendar();
  for (const key of keys) click(`[data-key="${key}"]`);
}

onWinterDayInBerlin();
// Month 2 is March, so today is March 14, 2024, at 10:07; the tests of "+", "t" and Today count on
// it.
beforeEach(() => void vi.setSystemTime(new Date(2024, 2, 14, 10, 7)));
afterEach(() => void $('body').destroy());

describe('the field', () => {
  test('rewrites a date once, and leaves what is none to its rules', () => {
    const { picker, heard } = create('', { dateFormat: 'd MMMM yyyy', disable: { dayOfWeek: [0] } });
    // The first text is rewritten and gives the one pair of events, the second already has the
    // right form, and the third is no date and stays as typed.
    for (const text of ['04 march 2024', '4 March 2024', '30 February 2024']) type(picker, text);
    expect(heard).toEqual(['change 4 March 2024', 'input 4 March 2024']);
    expect([picker.text, errorsOf(picker)]).toEqual(['30 February 2024', 'This is not a date']);
    type(picker, '3 March 2024');
    // March 3, 2024 is a Sunday, which is disabled. The pattern allows a full stop only at the
    // end, so a second sentence in the message would fail.
    expect(errorsOf(picker)).toMatch(/^[^.]*available[^.]*\.?$/i);
    type(picker, '30 February 2024');
    expect(errorsOf(picker)).toBe('This is not a date');
  });

  // A promise is truthy, yet must not count as a "yes, disabled". The last row shows that
  // `maxDate` itself is already out of bounds.
  test.each([
    ['a callback that disables the day', { callback: () => true }, false],
    ['a callback that answers later', { callback: () => Promise.resolve(false) }, true],
    ['a bound on the day itself', { maxDate: '2024-3-4' }, false],
  ])('with %s, a typed date passes or not', (_name, disable, passes) => {
    const { picker } = create('', { disable });
    type(picker, '3/4/2024');
    expect(errorsOf(picker) === '').toBe(passes);
  });

  test('keeps its pattern through blurs and updates, and starts from the defaults with new settings', () => {
    const { picker } = create('3/4/2024 14:00', { showTime: true, timeFormat: 'HH:mm', placeholder: true });
    type(picker, picker.text);
    expect(picker.updated().element.attr('placeholder')).toBe('M/d/yyyy HH:mm');
    // New settings do not add to the old ones: `showTime` is gone here, and with it the time in
    // the pattern.
    expect(picker.updated({ tabbable: false }).pattern).toBe('M/d/yyyy');
  });

  test.each([
    ['picked', (picker: DatePicker) => picker.setValue(new Date(2024, 2, 5))],
    ['found by the user', ({ element }: DatePicker) => element.trigger('focus')],
  ])('a day that was %s is written anew in another format', (_how, begin) => {
    const { picker } = create('3/5/2024');
    begin(picker);
    picker.updated({ dateFormat: 'yyyy-MM-dd' });
    expect(picker.text).toBe('2024-03-05');
  });

  // Adding 48 hours to 3/30/2024 9:00 AM would give 10:00 AM in Berlin, and taking 48 from
  // midnight of 10/28 would give 1:00 AM. The steps must therefore go by calendar days. An empty
  // field steps from today, the 14th, to the 15th.
  test.each([
    ['2/29/2024', '+', '3/1/2024'],
    ['', '+', '3/15/2024'],
    ['1/1/2024', 't', '3/14/2024'],
    ['3/30/2024 9:00 AM', '++', '4/1/2024 9:00 AM'],
    ['10/28/2024 12:00 AM', '--', '10/26/2024 12:00 AM'],
  ])('from "%s" the keys %s give %s, whatever the clocks do', (text, keys, result) => {
    const { picker } = create(text, {
      incrementWithKeyboard: true,
      todayWithKeyboard: true,
      showTime: text.includes(':'),
    });
    for (const key of keys) press(picker, key);
    expect(picker.text).toBe(result);
  });
});

// The field starts with 3/5/2024, so the first two rows show that an earlier date is not handed
// out once the text is empty or no date.
test.each([
  ['', undefined],
  ['13/45/2024', undefined],
  ['3/9/2024', 'Sat Mar 09 2024'],
])('asked for its date, a picker gives what stands in the field: "%s"', (text, date) => {
  const { picker } = create('3/5/2024');
  type(picker, text);
  expect([picker.text, picker.getCurrentDate()?.toDateString()]).toEqual([text, date]);
});

test.each([1, 4])('the year of 3/%i/2024 is deleted and typed anew', (day) => {
  const { picker } = create(`3/${day}/2024`);
  const input = picker.element[0] as HTMLInputElement;
  // In "3/4/2024" the year takes up places 4 to 8, so the backspace leaves "3/4/" for the new year
  // to be typed after.
  input.setSelectionRange(4, 8);
  backspace(input);
  typeKeys(input, '2025');
  expect(picker.text).toBe(`3/${day}/2025`);
});

describe('the popup', () => {
  test('a tap writes a day unless it is disabled, and the popup stays until Clear empties the field', () => {
    const { picker, heard } = create('3/4/2024', { disable: { dates: ['3/6/2024'] } });
    pick(picker, '20240306');
    expect([picker.isOpen(), heard]).toEqual([true, []]);
    click('[data-key="20240402"]');
    expect([picker.text, picker.isOpen()]).toEqual(['4/2/2024', true]);
    click('.is-cancel');
    expect(picker.isOpen()).toBe(false);
    expect(heard).toEqual(['change 4/2/2024', 'input 4/2/2024', 'change ', 'input ']);
    expect(picker.currentDate).toBeNull();
  });

  test.each(['20240331', '20241027'])(
    'on the day of a clock change, %s, the time is the one that was chosen',
    (key) => {
      const day = `${Number(key.slice(4, 6))}/${key.slice(6)}/2024`;
      // The day is replaced by 20, so "3/31/2024" starts the field at "3/20/2024 12:15 AM" and the
      // pick has to carry the time over.
      const { picker } = create(`${day.replace(/\/\d+/, '/20')} 12:15 AM`, { showTime: true });
      pick(picker, key);
      expect([picker.text, picker.isOpen()]).toEqual([`${day} 12:15 AM`, true]);
      // No change event is sent, so PM is taken up when the select button is clicked. Adding 12
      // hours to 12:15 AM would give 1:15 PM on March 31 and 11:15 AM on October 27.
      picker.timepicker?.periodSelect.val('PM');
      click('.is-select');
      expect([picker.text, picker.isOpen()]).toEqual([`${day} 12:15 PM`, false]);
    },
  );

  test('a time that is chosen after the day is written too, and needs no Apply', () => {
    const { picker, heard } = create('', { showTime: true, timeFormat: 'HH:mm' });
    picker.openCalendar();
    // An hour without a day writes nothing yet, but is kept: the day picked next comes with 15:00.
    picker.timepicker?.hourSelect.val('15').trigger('change');
    expect(picker.text).toBe('');
    click('[data-key="20240305"]');
    picker.timepicker?.hourSelect.val('16').trigger('change');
    picker.closeCalendar();
    expect(picker.text).toBe('3/5/2024 16:00');
    expect(heard.filter((each) => each.startsWith('change'))).toEqual([
      'change 3/5/2024 15:00',
      'change 3/5/2024 16:00',
    ]);
  });

  test('Today keeps the present time on request', () => {
    const { picker } = create('', { showTime: true, useCurrentTime: true });
    pick(picker);
    expect(picker.timepicker?.minuteSelect.val()).toBe('07');
    click('.today');
    expect(picker.text).toBe('3/14/2024 10:07 AM');
    // The clock moves on between the two clicks, so the second Today must read it anew and not
    // repeat 10:07.
    vi.setSystemTime(new Date(2024, 2, 14, 15, 9));
    click('.today');
    click('.is-select');
    expect(picker.text).toBe('3/14/2024 3:09 PM');
  });

  test('a picker of years writes the year that is tapped', () => {
    const { picker } = create('2024', { dateFormat: 'yyyy', hideDays: true });
    pick(picker);
    click('[data-year="2026"]');
    expect([picker.text, picker.isOpen()]).toEqual(['2026', false]);
  });
});

describe('a range', () => {
  // The limits count the days between both ends: `minDays` 3 stretches 1 and 1 to 1 - 4, and 10
  // and 9 back to 7 - 10. A pick that is too far off, or in the wrong direction, starts a new
  // range. So with `selectBackward` 10 replaces 5, and 8 then completes 8 - 10.
  test.each([
    [{}, '10 05', '3/5/2024 - 3/10/2024'],
    [{}, '10 10', '3/10/2024 - 3/10/2024'],
    [{ minDays: 3 }, '01 01', '3/1/2024 - 3/4/2024'],
    [{ minDays: 3 }, '10 09', '3/7/2024 - 3/10/2024'],
    [{ maxDays: 5 }, '01 10', '3/10/2024'],
    [{ maxDays: 5 }, '01 06', '3/1/2024 - 3/6/2024'],
    [{ selectForward: true }, '10 05', '3/5/2024'],
    [{ selectBackward: true }, '05 10 08', '3/8/2024 - 3/10/2024'],
  ])('with %j the picks %s give %s', (limits, days, text) => {
    const { picker } = create('', { range: { useRange: true, ...limits } });
    pick(picker, ...days.split(' ').map((day) => `202403${day}`));
    // The popup stays open for as long as the text has no dash, that is, while just one end is
    // picked.
    expect([picker.text, picker.isOpen()]).toEqual([text, !text.includes('-')]);
  });

  test('names each of its days over a clock change, shows again, and gives way to what is typed', () => {
    const { picker } = create('', {
      range: { useRange: true, start: '3/9/2024', end: '3/2/2024' },
      placeholder: true,
    });
    expect(picker.text).toBe('3/2/2024 - 3/9/2024');
    let data: RangeData | undefined;
    picker.element.on('change', (_event, range?: RangeData) => {
      data = range;
    });
    pick(picker, '20240330');
    // A half-picked range shows the pattern in place of its end and is no error yet.
    expect([picker.text, errorsOf(picker)]).toEqual(['3/30/2024 - M/d/yyyy', '']);
    click('[data-key="20240401"]');
    // March 31, the day of the clock change, must appear exactly once between the two ends.
    expect(data?.dates.map((date) => (date as Date).getDate())).toEqual([30, 31, 1]);
    pick(picker);
    expect($('td[aria-selected]')).toHaveLength(3);
    click('.is-select');

    type(picker, '5/8/2024 - 5/2/2024');
    expect(picker.text).toBe('5/2/2024 - 5/8/2024');
    // One bad end leaves the whole text as typed, and the error names that end.
    type(picker, '5/2/2024 - 2/30/2025');
    expect([picker.text, errorsOf(picker)]).toEqual([
      '5/2/2024 - 2/30/2025',
      expect.stringContaining('2/30/2025'),
    ]);
  });

  test.each([
    [1, '3/25/2024 - 3/31/2024'],
    [6, '3/23/2024 - 3/29/2024'],
  ])('a week that begins on weekday %i is whole, also with disabled days', (firstDayOfWeek, text) => {
    const range = { useRange: true, selectWeek: true };
    const { picker, heard } = create('', { firstDayOfWeek, range, disable: { dayOfWeek: [0, 6] } });
    // March 27, 2024 is a Wednesday. A week from Monday is 25 - 31, one from Saturday 23 - 29, and
    // the disabled weekend days stay part of it. One click gives both ends, so there is a single
    // pair of events.
    pick(picker, '20240327');
    expect([picker.text, picker.isOpen(), heard]).toEqual([text, false, [`change ${text}`, `input ${text}`]]);
  });
});

test('in ar-SA it picks, steps and makes ranges by the Umm al-Qura calendar', async () => {
  await inCulture('ar-SA');
  const { picker } = create('', { incrementWithKeyboard: true });
  pick(picker, '14450930');
  // Sorting without a comparer goes by text, which puts 1445 before 30 and 9. The check thus holds
  // in whatever order the culture writes the parts.
  expect([picker.currentDate, picker.text.match(/\d+/g)?.map(Number).sort()]).toEqual([
    new Date(2024, 3, 9),
    [1445, 30, 9],
  ]);
  press(picker, '+');
  // The month in these arrays counts from 0, unlike in the keys: the day after 30 of month 9 is
  // the first of month 10, written as 9.
  expect([picker.currentDateIslamic?.slice(0, 3), errorsOf(picker)]).toEqual([[1445, 9, 1], '']);

  const range = create('', { range: { useRange: true, minDays: 2 } }).picker;
  pick(range, '14450929', '14450930');
  // The picks are one day apart, so `minDays` 2 moves the end from 30 to the first of the next
  // month.
  expect(range.settings.range.data?.endDate).toEqual([1445, 9, 1, 0, 0, 0, 0]);
});
