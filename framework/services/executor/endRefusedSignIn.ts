import { SettingsKeys } from '../../common/constants';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { zelk } from '../../core/zelk';
import { refusalStatus } from './errorText';
import { isTokenStale } from './tokenRefresh';

/** Ends the sign-in if the server has refused the user; one that is silent or in trouble counts as being offline. */
export async function endRefusedSignIn(error: unknown): Promise<void> {
  const status = refusalStatus(error) ?? (error as { status?: number }).status;
  if (status !== 401 && status !== 403) return;
  if (status === 401 && (await isTokenStale())) return;
  await UserLocalStorage.authToken.set(null);
  await zelk.settings.set(SettingsKeys.isLoggedIn, '0');
}
