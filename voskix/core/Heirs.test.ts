/*
 * Each case hands `Heirs` an old and a new list and checks the position in the new one of the heir
 * of the second old record, with -1 for none.
 */
import { expect, test } from 'vitest';
import { Heirs } from './Heirs';

type Part = Record<string, unknown>;
/**
 * The stock is the same everywhere, so only the name can tell these records apart.
 */
const named = (...names: string[]): Part[] => names.map((name) => ({ name, stock: 1 }));
const [A, B, C] = named('A', 'B', 'C') as [Part, Part, Part];
const numbered = (...parts: Part[]): Part[] => parts.map((part, place) => ({ place, ...part }));
/**
 * The stock repeats the id, so a case can give one record's content to another id and show that
 * the id decides.
 */
const withIds = [4, 5].map((id) => ({ id, stock: id }));

// Each case asks for the second record.
test.each<[string, Part[], Part[], number]>([
  ['moved', [A, B, C], named('new', 'C', 'B', 'A'), 2],
  ['changed in its place', [A, B, C], [{ ...A }, { ...B, stock: 0 }, { ...C }], 1],
  ['replaced by another in its place', [A, B, C], named('A', 'X', 'C'), -1],
  ['replaced where nothing else has stayed', [A, B], numbered(A, C), -1],
  ['removed', [A, B, C], named('A', 'C'), -1],
  ['sent among others like it', named('A', 'A', 'A'), named('A', 'A', 'A'), 1],
  ['numbered by its place, and one came before it', numbered(A, B, C), numbered({ name: 'X' }, A, B, C), -1],
  [
    'changed and moved, and has an id',
    withIds,
    [
      { id: 5, stock: 0 },
      { id: 4, stock: 5 },
    ],
    0,
  ],
  [
    'removed, and another has come with its content',
    withIds,
    [
      { id: 4, stock: 4 },
      { id: 6, stock: 5 },
    ],
    -1,
  ],
])('a record that was %s', (_name, old, fresh, place) => {
  // `indexOf` compares by identity, so even among three equal records the heir must be the one at
  // position 1.
  const heir = new Heirs(old, fresh).of(old[1] ?? {});
  expect(heir ? fresh.indexOf(heir) : -1).toBe(place);
});
