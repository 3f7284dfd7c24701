import { afterEach, expect, test, vi } from 'vitest';
import { startWork } from './testing/work';

afterEach(() => void vi.unstubAllGlobals());

test('a sign-out deletes the cookies, and goes on when one of them stays', async () => {
  const { UserLocalStorage } = await startWork();
  const { SettingsService } = await import('./SettingsService');
  const remove = vi.fn(() => Promise.reject(new Error('Not allowed')));
  vi.stubGlobal('cookieStore', { getAll: async () => [{ name: 'session' }], delete: remove });
  await SettingsService.setUserToSignOut();
  expect(remove).toHaveBeenCalledWith('session');
  expect(UserLocalStorage.authToken.get()).toBeNull();
});
