import { beforeEach, expect, test } from 'vitest';
import { setTexts } from '../facts/texts';
import { lengthInFull, lengthOfTime } from './lengthOfTime';

beforeEach(() =>
  setTexts([
    { KeyValue: 'Label_hours', Description: 'Std.' },
    { KeyValue: 'Label_minutes', Description: 'Min.' },
  ]),
);

test.each([
  [0, '0 Std.', '0 Std. 00 Min.'],
  [0.4, '0 Std.', '0 Std. 00 Min.'],
  [5, '5 Min.', '0 Std. 05 Min.'],
  [60, '1 Std.', '1 Std. 00 Min.'],
  [65, '1 Std. 05 Min.', '1 Std. 05 Min.'],
  [119.7, '2 Std.', '2 Std. 00 Min.'],
  [1500, '25 Std.', '25 Std. 00 Min.'],
  [-0.4, '0 Std.', '0 Std. 00 Min.'],
  [-30, '-30 Min.', '-0 Std. 30 Min.'],
  [-90, '-1 Std. 30 Min.', '-1 Std. 30 Min.'],
])('%d minutes read "%s", in full "%s"', (minutes, text, full) => {
  expect([lengthOfTime(minutes), lengthInFull(minutes)]).toEqual([text, full]);
});
