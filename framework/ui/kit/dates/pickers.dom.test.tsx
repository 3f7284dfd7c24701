/*
 * Drives the rendered pickers as a user would, by the names and roles of their controls, and
 * checks the instants they report. The current time is fixed and the display zone is set before
 * each test, so expected values can be written as wall times at +05:30. Together the tests cover
 * typed minutes, bounds, paging, ranges and the written time.
 */
import '../../testing/jsdom';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DateUtils } from '../../../common/dates/DateUtils';
import { features } from '../../../common/facts/features';
import { regional } from '../../../common/facts/regional';
import { setEnvironment } from '../../../core/environment';
import { DateRangeSelector } from './DateRangeSelector';
import { DateTimePicker } from './DateTimePicker';
import { DateTimePickerPopup } from './DateTimePickerPopup';

/** An instant by the clocks of the display zone, which is not the device's. */
const at = (time: string): number => Date.parse(`2026-${time}+05:30`);
/**
 * The seconds matter: choices are whole minutes, so 15:20 must be accepted although now is
 * 15:20:45. The 31st also tests months that are shorter.
 */
const NOW = at('03-31T15:20:45');

beforeEach(() => {
  setEnvironment({ now: () => NOW });
  features.list = [];
  Object.assign(regional, {
    useDeviceLocale: false,
    serverLocale: 'en-US',
    useDeviceTimeZone: false,
    serverTimeZone: 'Asia/Kolkata',
  });
});
// Unmounts what a test rendered, since the queries search the whole document and would find
// controls of an earlier test.
afterEach(cleanup);

/**
 * `getByRole` throws unless exactly one element matches, so each tap also asserts that its button
 * exists once.
 */
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });
const tap = (name: string | RegExp) => fireEvent.click(button(name));
const open = (name: string) => fireEvent.click(screen.getByRole('combobox', { name }));
function choose(list: string, name: string): void {
  open(list);
  fireEvent.click(screen.getByRole('option', { name }));
}

test('minutes cannot be typed unless a feature allows it', () => {
  render(
    <DateTimePicker controlName="A.B" label="Ready" value={NOW} isTimeEnabled onValueChange={vi.fn()} />,
  );
  open('Ready');
  open('Minute');
  // No interval is given, so the list has a minute for each of 00 to 59. The search box is what
  // would allow typing.
  expect([screen.getAllByRole('option').length, screen.queryByRole('searchbox')]).toEqual([60, null]);
});

test('a field shows and picks on the clocks of the display zone, and reports the true instant', () => {
  features.list = [{ FeatureID: 'MinuteIntervalOptions', Enabled: true }];
  const heard = vi.fn();
  render(
    <DateTimePicker
      controlName="A.B"
      label="Ready"
      value={at('03-10T00:10')}
      isTimeEnabled
      onValueChange={heard}
    />,
  );
  expect(screen.getByRole('combobox').textContent).toBe('March 10, 2026 12:10 AM');
  open('Ready');
  tap(/April 2, 2026/);
  // 2 April is in the trailing cells of March's grid, and choosing it there doesn't turn the page.
  expect(screen.getByRole('grid').ariaLabel).toBe('March 2026');
  // The field opens at 0:10. PM makes the hour 12 and the hour list that of the afternoon, so 3
  // then stands for 15.
  choose('AM/PM', 'PM');
  choose('Hour', '3');
  const typeMinute = (value: string, key: string): void => {
    open('Minute');
    fireEvent.change(screen.getByRole('searchbox'), { target: { value } });
    fireEvent.keyDown(screen.getByRole('searchbox'), { key });
    // A dispatched key event doesn't set off the browser's own closing of a dialog, so the
    // `cancel` event that Escape would cause is sent by hand.
    if (key === 'Escape') fireEvent(screen.getByRole('dialog', { name: 'Minute' }), new Event('cancel'));
  };
  const minute = () => screen.getByRole('combobox', { name: 'Minute' }).textContent;
  typeMinute('5', 'Enter');
  expect(minute()).toBe('05');
  typeMinute('9', 'Escape');
  expect(minute()).toBe('05');
  typeMinute('', 'Enter');
  expect(minute()).toBe('05');
  typeMinute('90', 'Enter');
  // 90 is above the maximum of 59: the box stays open with the text marked invalid, so it can be
  // corrected to 7 and accepted with Tab.
  expect(screen.getByRole<HTMLInputElement>('searchbox')).toMatchObject({ value: '90', ariaInvalid: 'true' });
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: '7' } });
  fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Tab' });
  tap('OK');
  // One call in all: the changes of day, hour and minute stay inside the popup until OK.
  expect(heard.mock.calls).toEqual([['A.B', at('04-02T15:07')]]);
  expect(screen.queryByRole('dialog')).toBeNull();
});

// Without a time, OK reports 00:00 of the day in the display zone, although the clock stands at
// 15:20.
test.each([
  ['an empty field gets the start of the day', '', 'OK', [['A.B', at('03-31T00:00')]]],
  ['Clear empties it', NOW, 'Clear', [['A.B', null]]],
  ['Cancel reports nothing', NOW, 'Cancel', []],
])('without a time: %s', (_, value, name, calls) => {
  const heard = vi.fn();
  render(
    <DateTimePicker controlName="A.B" label="Day" value={value} isClearButtonShown onValueChange={heard} />,
  );
  open('Day');
  tap(name);
  expect(heard.mock.calls).toEqual(calls);
});

test.each([true, false])(
  'now is accepted and tomorrow is not; in the display zone: %s',
  (isInDisplayZone) => {
    // Outside the display zone the popup works on shifted instants, so the value, the bound and
    // the expected result all carry the same shift and the texts stay equal.
    const shift = isInDisplayZone ? 0 : DateUtils.getOffsetInEpochTime(false);
    const heard = vi.fn();
    render(
      <DateTimePickerPopup
        value={DateUtils.nowToEpochTimeZeroSec() + shift}
        minValueAllowed={at('03-31T09:00') + shift}
        isTimeEnabled
        isFutureAllowed={false}
        isInDisplayZone={isInDisplayZone}
        onOkClicked={heard}
        onCancelClicked={vi.fn()}
      />,
    );
    // The time stays 15:20 while the day changes, so each tap breaks one bound by a day and must
    // name that bound.
    for (const [day, bound] of [
      [/April 1,/, 'latest that can be chosen is March 31, 2026 3:20 PM'],
      [/March 30,/, 'earliest that can be chosen is March 31, 2026 9:00 AM'],
    ] as const) {
      tap(day);
      expect(button('OK').disabled).toBe(true);
      expect(screen.getByRole('status').textContent).toContain(bound);
    }
    tap(/March 31,/);
    tap('OK');
    expect(heard.mock.calls).toEqual([[at('03-31T15:20') + shift]]);
  },
);

test('turning pages keeps the choice; a chosen month or year is the one that shows, also on the 31st', () => {
  const heard = vi.fn();
  render(<DateTimePickerPopup isInDisplayZone onOkClicked={heard} onCancelClicked={vi.fn()} />);
  // Next only turns the page to April, so OK still reports 31 March. The popup stays open because
  // closing is its owner's task, and the test goes on with it.
  tap('Next');
  tap('OK');
  tap('April');
  tap('Feb');
  expect(document.activeElement).toBe(button(/February 28, 2026/));
  tap('2026');
  // The year list starts seven years before 2026 and runs from 2019 to 2030, so 2028 needs no
  // turning.
  tap('2028');
  fireEvent.keyDown(button(/February 29, 2028/), { key: 'ArrowRight' });
  expect([screen.getByRole('grid').ariaLabel, document.activeElement]).toEqual([
    'March 2028',
    button(/March 1, 2028/),
  ]);
  tap('OK');
  // The 31st is fitted to the month: 28 February in 2026, 29 in 2028. The arrow key moved the
  // focus to 1 March without choosing it, so the 29th is reported.
  expect(heard.mock.calls).toEqual([[at('03-31T15:20')], [Date.parse('2028-02-29T15:20+05:30')]]);
});

test('a range that ends before it starts says so, and is reported once its other end has moved', () => {
  const [changed, invalid] = [vi.fn(), vi.fn()];
  const range = (start: number) => (
    <DateRangeSelector
      startDateValue={start}
      endDateValue={at('03-12T00:00')}
      onDateRangeChangedListener={changed}
      onInvalidDateRangeListener={invalid}
    />
  );
  const { rerender } = render(range(at('03-10T08:00')));
  open('Start date');
  tap(/March 20,/);
  tap('OK');
  // A new start from the owner must not discard the pending choice of 20 March, which is reported
  // later with its time of 08:00.
  rerender(range(at('03-10T08:01')));
  expect([changed.mock.calls, invalid.mock.calls]).toEqual([[], [[]]]);
  screen.getByText('The end date is before the start date');
  open('End date');
  tap(/March 20,/);
  tap('OK');
  // The end, 00:00, is earlier than the start, 08:00, but on the same day, and the range is
  // accepted.
  expect(changed.mock.calls).toEqual([[at('03-20T08:00'), at('03-20T00:00')]]);
});

test.each([
  ['en-US', '4:00 AM'],
  ['de-DE', undefined],
])('an hour chosen from 24 is also shown as %s writes it', (serverLocale, written) => {
  // With the device's locale and no feature set, the hours run to 24 even in American English,
  // which is when the extra line can appear.
  Object.assign(regional, { useDeviceLocale: true, serverLocale });
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(serverLocale);
  render(
    <DateTimePickerPopup
      isTimeEnabled
      isInDisplayZone
      value={at('03-31T04:00')}
      onOkClicked={vi.fn()}
      onCancelClicked={vi.fn()}
    />,
  );
  expect(screen.getByRole('combobox', { name: 'Hour' }).textContent).toBe('04');
  // `undefined` means that the paragraph isn't rendered at all, not that it is empty.
  expect(document.querySelector('.written-time')?.textContent).toBe(written);
});
