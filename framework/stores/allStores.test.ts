/*
 * Checks the names of the store files in this folder against the source text of allStores.ts.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import './allStores';

test('every store is loaded', () => {
  const folder = new URL('.', import.meta.url);
  // The `\w` leaves out Store.ts itself; allStores.ts fails on its plural "s".
  const stores = readdirSync(folder).filter((name) => /\wStore(V2)?\.ts$/.test(name));
  const loaded = readFileSync(new URL('allStores.ts', folder), 'utf8');
  expect(stores.filter((name) => !loaded.includes(`'./${name.replace('.ts', '')}'`))).toEqual([]);
});
