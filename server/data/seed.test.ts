import { expect, test } from 'vitest';
import { seed } from './seed';

test('no record of the demo takes the place of another with the same key', () => {
  const tables = Object.entries(seed(Date.UTC(2030, 4, 6, 12), () => true));
  const repeated = tables.flatMap(([table, records]) =>
    records
      .map(({ PrimaryKey }) => `${table} ${String(PrimaryKey).toUpperCase()}`)
      .filter((key, place, keys) => keys.indexOf(key) < place),
  );
  expect(repeated).toEqual([]);
});
