/*
 * Checks the protected store against an IndexedDB in memory. Each test writes through one store
 * and reads through a fresh one, which has only the database to go by.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { inRecords } from './records';

/** The protected store as the next start of the page finds it. */
async function restart() {
  // Makes the import below run the module anew, with an empty map and no key.
  vi.resetModules();
  const { secrets } = await import('./secrets');
  await secrets.open();
  return secrets;
}

test('secrets are known at once, outlive the run and lie on the disk sealed', async () => {
  const first = await restart();
  const stored = [first.set('token', 'old'), first.set('token', 'new-token'), first.set('user', 'anna')];
  expect(first.get('token')).toBe('new-token');
  await Promise.all([...stored, first.remove('user')]);

  const entry = await inRecords<{ content: ArrayBuffer }>('secrets', 'readonly', (all) => all.get('token'));
  expect(new TextDecoder().decode(entry.content)).not.toContain('token');
  const key = await inRecords<CryptoKey>('keys', 'readonly', (all) => all.get('secrets'));
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();

  const second = await restart();
  expect([second.get('token'), second.get('user')]).toEqual(['new-token', null]);
});

test('an entry in the place of another is as good as none', async () => {
  await (await restart()).set('password', 'secret');
  const sealed = await inRecords('secrets', 'readonly', (all) => all.get('password'));
  // The copy decrypts only under the name it was sealed with: under 'language' the check of the
  // additional data fails, and `open` leaves the entry out.
  await inRecords('secrets', 'readwrite', (all) => all.put(sealed, 'language'));
  const next = await restart();
  expect([next.get('password'), next.get('language')]).toEqual(['secret', null]);
});
