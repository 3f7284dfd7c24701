/*
 * Drives time pickers on text fields in the page, through events and direct calls, and checks the
 * text, lists, messages and focus that result. Timers are fake and the day is a winter one in
 * Berlin, unless a test sets another.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import '../../locale/english';
import '../../page/findComponents';
import { onWinterDayInBerlin } from '../testing/clock';
import { errorsOf, newField } from '../testing/fields';
import { TimePicker } from './TimePicker';

const options = (select: JQuery) => [...select.children()].map((each) => each.textContent).join(' ');
onWinterDayInBerlin();
afterEach(() => void $('body').destroy());

// Rounding goes to the nearest step and carries: 52 lies 7 past 45 and falls back, while 53 lies 7
// before the full hour and becomes 11:00. At 23:58 the carry wraps to midnight. Seconds stay as
// typed, and text that is no time is left alone.
test.each([
  ['h:mm a', 15, '10:52 AM', '10:45 AM'],
  ['h:mm a', 15, '10:53 AM', '11:00 AM'],
  ['h:mm a', 5, '11:58 AM', '12:00 PM'],
  ['h:mm a', 5, '12:58 PM', '1:00 PM'],
  ['h:mm a', 5, '11:58 PM', '12:00 AM'],
  ['HH:mm', 5, '23:58', '00:00'],
  ['HH:mm:ss', 15, '14:08:20', '14:15:20'],
  ['HH:mm', 15, '14:', '14:'],
  ['HH:mm', 0, '9:30', '09:30'],
  ['h:mm a', 0, '12:30 PM', '12:30 PM'],
])(
  '%s in steps of %i makes of %s %s when the field is left',
  (timeFormat, minuteInterval, typed, rounded) => {
    const picker = new TimePicker(newField(), {
      timeFormat,
      minuteInterval,
      roundToInterval: minuteInterval > 0,
    });
    picker.element.trigger('focus').val(typed).trigger('input').trigger('blur');
    expect(picker.text).toBe(rounded);
    if (rounded !== '14:') expect(errorsOf(picker)).toBe('');
  },
);

// The format settles how wide the hour is and whether seconds come back. Empty text cannot be
// read, so it yields 1:00 in the morning.
test.each([
  ['h:mm a', '', { hours: '1', minutes: '00', period: 'AM' }],
  ['hh:mm:ss a', '3:7:09 pm', { hours: '03', minutes: '07', seconds: '09', period: 'PM' }],
  ['HHmm', '0930', { hours: '09', minutes: '30' }],
  ['no time', '4:15 PM', { hours: '4', minutes: '15', period: 'PM' }],
])('%s reads "%s"', (timeFormat, text, parts) => {
  expect(new TimePicker(newField(), { timeFormat }).getTimeFromField(text)).toEqual(parts);
});

test('offers a minute that is off the step, ends the afternoon at the last hour, and writes the choice', () => {
  const picker = new TimePicker(newField('9:07 AM'), { minuteInterval: 20, hourRange: [0, 17] });
  const changed = vi.fn();
  picker.element.on('change', changed);
  picker.trigger.trigger('click');
  expect(options(picker.minuteSelect)).toBe('07 00 20 40');
  picker.periodSelect.val('PM').trigger('change');
  // The last hour, 17, is 5 on the afternoon clock, so 9 is no longer offered and the choice falls
  // to 1.
  expect(options(picker.hourSelect)).toBe('1 2 3 4 5 12');

  $('.set-time').trigger('click');
  // Without its colon 1:07 has three digits, so the compact value gains a leading zero.
  expect([picker.text, picker.value(true), changed.mock.calls.length]).toEqual(['1:07 PM', '0107PM', 1]);
  expect([$('#timepicker-popup').length, document.activeElement]).toEqual([0, picker.element[0]]);
});

test('a time after the last hour stays when it is set untouched', () => {
  const picker = new TimePicker(newField('20:15'), { timeFormat: 'HH:mm', hourRange: [0, 17] });
  picker.trigger.trigger('click');
  $('.set-time').trigger('click');
  expect(picker.text).toBe('20:15');
});

test('2:30 is a time also on the day on which the clocks skip it; 25:00 is none', () => {
  vi.setSystemTime(new Date(2024, 2, 31, 12));
  // A Date moves 2:30 on to the third hour here, so the expected 02:30 shows that the picker's
  // time does not pass through this day.
  expect(new Date(2024, 2, 31, 2, 30).getHours()).toBe(3);
  const picker = new TimePicker(newField('02:29'), { timeFormat: 'HH:mm', roundToInterval: true });
  picker.openTimePopup();
  picker.setTimeOnField();
  expect([picker.text, errorsOf(picker)]).toEqual(['02:30', '']);
  picker.element.val('25:00');
  expect(errorsOf(picker)).not.toBe('');
});

test('a disabled field does not open, and one picker closes the other', () => {
  const [one, other] = [new TimePicker(newField()), new TimePicker(newField().prop('disabled', true))];
  // The disabled picker returns before it closes others, so the first popup stays open.
  for (const picker of [one, other]) picker.openTimePopup();
  expect([one.isOpen(), other.isOpen()]).toEqual([true, false]);
  other.enable();
  other.trigger.trigger('click');
  expect([one.isOpen(), other.isOpen(), $('.timepicker-popup').length]).toEqual([false, true, 1]);
});
