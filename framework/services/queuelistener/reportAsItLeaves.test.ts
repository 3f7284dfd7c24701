/*
 * Checks that addBelow does not repeat lines the present text already ends with, but adds one that
 * merely begins like them: "Pump 12" after "Pump 1".
 */
import { expect, test } from 'vitest';
import { addBelow } from './reportAsItLeaves';

test.each([
  [
    'a last line that only begins like them',
    'Checked\nPump 1',
    'Pump 12 leaks',
    'Checked\nPump 1\nPump 12 leaks',
  ],
  [
    'themselves, after a lost answer',
    'Checked\nPump leaks',
    'Pump leaks\nMended',
    'Checked\nPump leaks\nMended',
  ],
  ['nothing', '', 'Pump leaks', 'Pump leaks'],
])('notes are added below %s', (_, present, notes, together) => {
  expect(addBelow(present, notes)).toBe(together);
});
