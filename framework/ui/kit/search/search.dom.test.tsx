/*
 * Drives the search bars by typing, tapping and pressing Enter, and compares what their owners get
 * to hear. One shared mock collects the reports and is cleared before each test. Fake timers
 * replace the real pauses, so a test decides to the millisecond when a pause in typing ends.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dispatch } from '../../../common/dispatch/CommonDispatcher';
import { scanCode } from '../device';
import { FilterSearchBar } from './FilterSearchBar';
import { FilterSearchBarV2 } from './FilterSearchBarV2';
import { ListToolbar, useListSearch } from './ListToolbar';
import { VoskSearchField } from './VoskSearchField';

vi.mock('../device', () => ({ scanCode: vi.fn() }));

const heard = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  heard.mockClear();
});
afterEach(cleanup);

const box = () => screen.getByRole<HTMLInputElement>('searchbox');
const type = (value: string) => fireEvent.change(box(), { target: { value } });
const tap = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
/**
 * Inside `act`, so that what a timer changes is drawn before the next check.
 */
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const enter = () => fireEvent.keyDown(box(), { key: 'Enter' });

/**
 * The second button resets the search from outside, since the modern toolbar hides its own search
 * button while the field is open.
 */
function List() {
  const search = useListSearch(heard);
  return (
    <>
      <ListToolbar search={search} listName="Material" />
      <button type="button" onClick={search.reset}>
        Again
      </button>
    </>
  );
}
function openList(isModern: boolean): void {
  dispatch('USE_MODERN_UI_CHANGED', isModern);
  render(<List />);
  tap('Search');
}

test('the classic bar reports once after the pause, a clearing at once, and nothing that was typed before it closed', () => {
  openList(false);
  expect(document.activeElement).toBe(box());
  // Each key starts the pause of 200 ms anew: 597 ms pass in all, but never more than 199 after a
  // key, so one more millisecond brings the first report.
  for (const text of ['s', 'se', 'sea']) {
    type(text);
    wait(199);
  }
  expect(heard).not.toHaveBeenCalled();
  wait(1);
  type('seal');
  tap('Clear');
  expect(heard.mock.calls).toEqual([['sea'], ['']]);
  // Closing the bar must drop this text while its pause still runs, so the count stays at 2.
  type('oil');
  tap('Search');
  wait(1000);
  expect([heard.mock.calls.length, screen.queryByRole('searchbox')]).toEqual([2, null]);
});

test('the modern field stays with its text when it is left, and closes when it is left empty', () => {
  openList(true);
  expect(box().placeholder).toBe('Search For Material');
  type('seal');
  enter();
  wait(1000);
  // A single report after a full second shows that Enter also ended the pending pause.
  expect([heard.mock.calls, box().value, document.activeElement]).toEqual([
    [['seal']],
    'seal',
    document.body,
  ]);
  tap('Again');
  expect([heard.mock.lastCall, box().value, document.activeElement]).toEqual([[''], '', box()]);
  act(() => box().blur());
  expect(screen.queryByRole('searchbox')).toBeNull();
});

function Header() {
  const [text, setText] = useState('');
  const onSearchClick = (typed: string, takesOnlyResult: boolean): void => {
    heard(typed, takesOnlyResult);
    // Differs from the typed text on purpose: "PUMP" comes back as `text` while the field must
    // still show "pump " with its blank.
    setText(typed.toUpperCase());
  };
  return <FilterSearchBar text={text} hasBarcode onSearchClick={onSearchClick} onClearSearchText={heard} />;
}

test("an owner's capitals don't change what is being typed", () => {
  render(<Header />);
  type('pump ');
  wait(300);
  expect(box().value).toBe('pump ');
  tap('Clear');
  // The report is trimmed, and the empty list is the clearing, which calls its handler without
  // arguments.
  expect(heard.mock.calls).toEqual([['pump', false], []]);
});

test('a scanned code is searched at once; a cancelled scan and a missing camera search nothing', async () => {
  vi.mocked(scanCode)
    .mockResolvedValueOnce({ cancelled: true, text: '' } as never)
    .mockRejectedValueOnce(new Error('denied'))
    .mockResolvedValueOnce({ cancelled: false, text: 'SEAL-12' } as never);
  render(<Header />);
  // The async `act` lets each scan settle before the next tap, so the three answers are used in
  // order.
  for (let scans = 0; scans < 3; scans++) await act(async () => tap('Scan barcode'));
  expect([heard.mock.calls, box().value]).toEqual([[['SEAL-12', true]], 'SEAL-12']);
  screen.getByText(/camera cannot be used/);
});

test('the modern header searches at Enter only', () => {
  render(<FilterSearchBarV2 text="" onSearchClick={heard} onClearSearchText={vi.fn()} />);
  type('seal');
  wait(1000);
  expect(heard).not.toHaveBeenCalled();
  enter();
  expect(heard.mock.calls).toEqual([['seal']]);
});

// Enter and the button report to the same mock, one call each, which makes 2; disabled, neither
// gets through.
test.each([
  [false, 2],
  [true, 0],
])('with the go button disabled: %s, it and Enter start %i searches', (isDisabled, count) => {
  const search = { onSearchClick: heard, goButtonAction: heard, disableSearchButton: isDisabled };
  render(<VoskSearchField text="seal" showGoButton onTextChange={vi.fn()} {...search} />);
  enter();
  tap('Go');
  expect(heard).toHaveBeenCalledTimes(count);
});
