import { SettingsService } from '../../services/SettingsService';

/** Reads the code of the days to download: "ONE_WEEK", "TWO_WEEKS" or "ONE_MONTH". */
export const readDateRange = async (): Promise<string> =>
  (await SettingsService.getHUXDateRange()) || 'ONE_WEEK';

/** Reads the ids of the start menu's lists that were chosen for offline use, in upper case. */
export async function readChosenMenus(): Promise<string[]> {
  const ids: unknown = JSON.parse((await SettingsService.getSelectedStartMenuDownloads()) || '[]');
  return Array.isArray(ids) ? ids.map((id) => String(id).toUpperCase()) : [];
}
