/*
 * Checks the base64 codec both ways: byte order, line ends, cut-off input and refusal of other
 * text.
 */
import { expect, test } from 'vitest';
import { base64 } from './base64';

test('a text becomes its UTF-16 units and back, with line ends of one kind', () => {
  expect(base64.encode('aä')).toBe('YQDkAA==');
  const text = 'Grüße 🔧 \ud800\n'.repeat(50_000); // large, and with half a character
  expect(base64.decode(base64.encode(text.replaceAll('\n', '\r\n')))).toBe(text);
});

// In the third row three bytes come out, 61 00 62: the first two make "a", the lone last one is
// dropped.
test.each([
  ['low byte first', '//5hAA==', 'a'],
  ['high byte first', '/v8AYQ==', 'a'],
  ['half a unit at the end', 'YQBi', 'a'],
  ['nothing', '', ''],
])('decodes %s', (_, encoded, text) => expect(base64.decode(encoded)).toBe(text));

test('what is no base64 is refused', () => expect(() => base64.decode('%')).toThrow('not base64'));
