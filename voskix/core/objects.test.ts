/*
 * Pins down how records are merged, copied and compared, on plain values that need no page.
 */
import { expect, test } from 'vitest';
import { deepCopy, equals, extend } from './objects';

test('extend changes the first record; with the flag it makes a new one and merges inside', () => {
  const first = { a: { x: 1 }, list: [1, 2, 3], kept: 1 };
  // The list merges by position: 9 takes the place of 1, while 2 and 3 stay. An undefined field is
  // skipped, whereas null counts as a value.
  expect(extend(true, first, { a: { y: 2 }, list: [9], kept: undefined, none: null })).toEqual({
    a: { x: 1, y: 2 },
    list: [9, 2, 3],
    kept: 1,
    none: null,
  });
  expect(first).toEqual({ a: { x: 1 }, list: [1, 2, 3], kept: 1 });
  expect(extend(first, { a: { y: 2 } })).toBe(first);
  expect(first.a).toEqual({ y: 2 });
});

test('no record from outside reaches the prototype of all others', () => {
  // `JSON.parse` makes `__proto__` an own key, which an object literal would not, so the loop in
  // `extend` really meets it.
  extend(true, {}, JSON.parse('{"__proto__": {"hacked": 1}, "constructor": {"prototype": {"hacked": 1}}}'));
  expect('hacked' in {}).toBe(false);
});

test('a copy shares nothing and equals its original', () => {
  const original = { day: new Date(2024, 1, 29), list: [{ a: [1] }], run: () => 1 };
  const copy = deepCopy(original);
  expect(equals(copy, original)).toBe(true);
  copy.list[0]?.a.push(2);
  expect(original.list).toEqual([{ a: [1] }]);
  expect(equals(copy, original)).toBe(false);
});

// For `{ a: undefined }` and `{ b: undefined }` the key counts and the values looked up agree; the
// own-key check alone tells them apart.
test.each<[unknown, unknown, boolean]>([
  [[], {}, false],
  [{ a: undefined }, { b: undefined }, false],
  [Number.NaN, Number.NaN, true],
  [{ a: 1, b: [2] }, { b: [2], a: 1 }, true],
  [null, {}, false],
])('%j equals %j: %s', (a, b, result) => {
  expect(equals(a, b)).toBe(result);
});
