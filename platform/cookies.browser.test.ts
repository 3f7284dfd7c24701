/*
 * Sets two cookies through `cookieStore`, then expects `clearCookies` to leave `document.cookie`
 * empty.
 */
import { expect, test } from 'vitest';
import { clearCookies } from './cookies';

test('no cookie of the page is left', async () => {
  await cookieStore.set('session', '1');
  await cookieStore.set('language', 'sv');
  await clearCookies();
  expect(document.cookie).toBe('');
});
