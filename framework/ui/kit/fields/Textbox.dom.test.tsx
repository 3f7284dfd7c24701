/*
 * Runs `Textbox` in a DOM with fake timers, and checks what its owner hears, when it hears it and
 * what stays in the box. `Owner` plays the form: it notes each reported text in `heard` and hands
 * it back as the value. The tests share `heard`, so one that looks at the reports empties it
 * first.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Textbox, type TextboxProps } from './Textbox';
import { flushChanges } from './useDelayedChange';

beforeEach(() => void vi.useFakeTimers());
afterEach(cleanup);

const heard: string[] = [];
let setValue: (value: string) => void;
function Owner(props: TextboxProps) {
  const [value, setIt] = useState('');
  // Lets a test change the value from outside, past `onValueChange`.
  setValue = setIt;
  const onValueChange = (text: string): void => {
    heard.push(text);
    setIt(text);
  };
  // The test's own props come last and win: one that gives a `value` pins it, whatever is
  // reported.
  return <Textbox label="Notes" applyChangeDelay value={value} onValueChange={onValueChange} {...props} />;
}
const box = () => screen.getByLabelText<HTMLInputElement>('Notes');
const type = (value: string) => fireEvent.change(box(), { target: { value } });
const pause = (ms: number) => act(() => vi.advanceTimersByTime(ms));

test('a typed text is reported once, when the typing pauses, and never lost', () => {
  heard.length = 0;
  const { unmount } = render(<Owner />);
  // 'ab' starts the pause anew: nothing after 299 ms, the report at 300. Then the blur brings out
  // 'abc', `flushChanges` 'abcd' and the unmount 'abcde'. The last pause shows that none comes
  // twice.
  type('a');
  pause(200);
  type('ab');
  pause(299);
  expect(heard).toEqual([]);
  pause(1);
  type('abc');
  fireEvent.blur(box());
  type('abcd');
  act(flushChanges);
  type('abcde');
  unmount();
  pause(1000);
  expect(heard).toEqual(['ab', 'abc', 'abcd', 'abcde']);
});

test('typing without a pause is reported within a second', () => {
  heard.length = 0;
  render(<Owner />);
  // Each key comes 250 ms after the last, too soon for the pause of 300. 'abcd', typed at 750 ms,
  // is out by 1000, and 'abcde' still waits when the test looks at 1250.
  for (const text of ['a', 'ab', 'abc', 'abcd', 'abcde']) {
    type(text);
    pause(250);
  }
  expect([heard, box().value]).toEqual([['abcd'], 'abcde']);
});

test('a value from outside replaces what is being typed, the echo of a report does not', () => {
  heard.length = 0;
  render(<Owner />);
  type('a');
  pause(300);
  // 'a' has come back as the value by now and must not overwrite 'ab'. 'scanned' does, and the
  // waiting 'ab' is dropped unheard.
  type('ab');
  expect(box().value).toBe('ab');
  act(() => setValue('scanned'));
  pause(1000);
  expect(box().value).toBe('scanned');
  expect(heard).toEqual(['a']);
});

test('a text that is no number yet stays in the box, and its owner hears what it is', () => {
  heard.length = 0;
  render(<Owner type="number" applyChangeDelay={false} />);
  for (const text of ['5', '-', '-7']) type(text);
  expect(box().value).toBe('-7');
  expect(heard).toEqual(['5', '-', '-7']);
});

test('a fraction is refused where a whole number is wanted, and never 15', () => {
  heard.length = 0;
  render(<Owner type="number" allowDecimal={false} applyChangeDelay={false} />);
  // `type` replaces the whole text, so each key is added to what the box shows. If the point were
  // dropped, this would end at 15.
  for (const key of '1.5') type(box().value + key);
  fireEvent.blur(box());
  expect([box().value, box().getAttribute('aria-invalid'), heard.at(-1)]).toEqual(['1.5', 'true', '1.5']);
});

test('a message belongs to its own box', () => {
  const valueValidators = (text: string) => (text === 'x' ? { type: 'Error', message: 'Not x' } : null);
  render(<Owner applyChangeDelay={false} valueValidators={valueValidators} />);
  type('x');
  expect(box().getAttribute('aria-invalid')).toBe('true');
  expect(document.getElementById(box().getAttribute('aria-describedby') ?? '')?.textContent).toBe('Not x');
});

test('a number that is typed takes the place of the one that stood in the box', () => {
  render(<Owner type="number" value="1240" />);
  act(() => box().focus());
  expect([box().selectionStart, box().selectionEnd]).toEqual([0, 4]);
});

test('a number goes on where it was once its rest has been looked up in another app', () => {
  render(<Owner type="number" value="1240" />);
  act(() => box().focus());
  box().setSelectionRange(4, 4);
  // The window loses the focus here, not the box. The focus that follows must leave the cursor at
  // 4 and not select everything again.
  fireEvent.blur(window);
  fireEvent.focusIn(box());
  expect([box().selectionStart, box().selectionEnd]).toEqual([4, 4]);
});
