/*
 * Checks `overlaps` against one fixed span, with reports that are finished, running or without
 * times.
 */
import { expect, test } from 'vitest';
import { overlaps } from './overlaps';

// Touching ends share nothing: for 5 to 10, the later start and the earlier finish are both 10.
test.each([
  ['within', 12, 18, true],
  ['around', 5, 25, true],
  ['across the start', 5, 11, true],
  ['across the finish', 19, 25, true],
  ['ending at the start', 5, 10, false],
  ['beginning at the finish', 20, 25, false],
  ['without length within', 15, 15, false],
  ['running since within', 15, null, true],
  ['running since before', 5, null, false],
  ['running since the finish', 20, null, false],
  ['by hours', null, null, false],
])('the span from 10 to 20 and a report %s', (_, ActualStartDATE, ActualFinishDATE, expected) => {
  expect(overlaps(10, 20, { ActualStartDATE, ActualFinishDATE })).toBe(expected);
});
