import { expect, test } from 'vitest';
import { joinNotes } from './earlierNotes';

/** The texts are written as their lines, "a b c", two blanks being an empty one: those from before, the technician's, those that are there now, and all joined. */
test.each([
  ['new lines come below those of others', ['a'], 'a b', 'a x', 'a x b'],
  ['a line that only begins like another is new', [''], '12', 'a 1', 'a 1 12'],
  ['words that have arrived stand once', ['', 'b'], 'b c', 'a x b', 'a x b c'],
  ['own words give way to newer ones', ['', 'b'], 'c', 'x b y', 'x y c'],
  ['a new line keeps its place', ['a c'], 'a b c', 'a c x', 'a b c x'],
  ['a line that the office has changed stays so', ['a b'], 'a b c', 'A b', 'A b c'],
  ['a line that both have changed stands twice', ['a b'], 'y b', 'x b', 'x y b'],
  ['lines that are left out go', ['a b'], 'a', 'a b x', 'a x'],
  ['the same words can be written once more', ['a'], 'a b a', 'a x', 'a x b a'],
  ['paragraphs stay apart', ['a'], 'a  b  c', 'a  x  y', 'a  x  y  b  c'],
  ['paragraphs that have arrived stand once', ['a'], 'a  b  c', 'a  b  c  x', 'a  b  c  x'],
  ['paragraphs that have arrived below those of others stand once', ['a'], 'a  b', 'a x  b', 'a x  b'],
  ['where nobody else has written, all stands as the technician has it', ['a b'], 'b a', 'a b', 'b a'],
])('%s', (_, before, wanted, now, joined) => {
  const linesOf = (text: string): string => text.replaceAll(' ', '\n');
  expect(joinNotes(linesOf(now), linesOf(wanted), before.map(linesOf))).toBe(linesOf(joined));
});
