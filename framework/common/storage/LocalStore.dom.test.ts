/*
 * Checks the stored entries against the DOM's local storage: texts that make no sense, absent
 * values, a failing write, removal by prefix and ids in either letter case. The store is emptied
 * before each test, which also drops what it holds in memory.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../../core/log/logger';
import { LocalStore, storedById, storedIdList, storedJson, storedNumber, storedText } from './LocalStore';

beforeEach(() => LocalStore.removeAll());
afterEach(() => vi.restoreAllMocks());

// The first does not parse, `null` and the two plain values are no objects, and the last object is
// refused because the absent value is a list.
test.each(['{"a":', 'null', '"text"', '{"0":"x"}', '7'])(
  'a stored %s is no list and reads as absent',
  (text) => {
    localStorage.setItem('key', text);
    expect(storedJson<readonly string[]>('key', ['absent']).get()).toEqual(['absent']);
  },
);

test('what was read can be changed without changing what is absent', () => {
  const entry = storedJson<{ open: string[] }>('key', { open: [] });
  // This changes only the copy made by `structuredClone`; the next `get` makes a fresh one.
  entry.get().open.push('x');
  expect(entry.get()).toEqual({ open: [] });
});

test('an absent value removes the entry, 0 and "" stay', () => {
  const [text, number] = [storedText('text'), storedNumber('number', null)];
  text.set('');
  number.set(0);
  expect([text.get(), number.get()]).toEqual(['', 0]);
  text.set(null);
  number.set(undefined);
  expect(localStorage).toHaveLength(0);
});

test('a full local storage is logged, and the app goes on with the new value', () => {
  const logged = vi.spyOn(logger, 'error').mockImplementation(() => undefined);
  const entry = storedText('key');
  entry.set('old');
  // The old text stays in local storage, so the new one is read back only because the text held in
  // memory goes first.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  entry.set('new');
  expect(entry.get()).toBe('new');
  expect(logged).toHaveBeenCalledOnce();
  vi.restoreAllMocks();
  // A write that succeeds must also drop the held text, or "new" would go on hiding "newer".
  entry.set('newer');
  expect(localStorage.getItem('key')).toBe('newer');
});

test('keys that begin alike go together, but those to be kept', () => {
  for (const key of ['a1', 'a2', 'a3', 'b']) localStorage.setItem(key, 'x');
  LocalStore.removeAll('a', ['a2']);
  expect(LocalStore.keys().toSorted()).toEqual(['a2', 'b']);
});

test('ids are the same in either letter case; without one nothing is stored', () => {
  const rows = storedById('ROW_', (key) => storedText(key));
  rows('ab').set('x');
  rows(null).set('y');
  expect([rows('AB').get(), rows('').get()]).toEqual(['x', null]);

  const list = storedIdList('list');
  // "AB" is dropped as a repeat of "ab" within the same call, so the list is "ab", "cd" before the
  // removal.
  list.add('ab', 'AB', 'cd');
  list.remove('Ab');
  expect([list.get(), list.has('CD')]).toEqual([['cd'], true]);
});
