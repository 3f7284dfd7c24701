/*
 * Pins where splitAddress breaks a text into four lines of at most 36 characters, and what it
 * drops.
 */
import { expect, test } from 'vitest';
import { splitAddress } from './deliveryAddress';

const a = (count: number): string => 'a'.repeat(count);

// Of the 150 letters, 144 fill the lines and six are lost.
test.each([
  ['exactly one line', `${a(17)} ${a(18)}`, [`${a(17)} ${a(18)}`, '', '', '']],
  ['a word across the end', `${a(30)} ${a(9)}`, [a(30), a(9), '', '']],
  ['a blank just behind the end', `${a(17)} ${a(18)} b`, [`${a(17)} ${a(18)}`, 'b', '', '']],
  ['one long word', a(40), [a(36), a(4), '', '']],
  ['more than four lines', a(150), [a(36), a(36), a(36), a(36)]],
])('an address with %s', (_, address, lines) => {
  expect(splitAddress(address)).toEqual(lines);
});
