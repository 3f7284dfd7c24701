/*
 * Holds the synchronisation states as fixed English texts and finds the translation from the text
 * itself.
 */
import type { ValueOf } from '../constants';
import { getString } from '../facts/texts';

/** State of the menu's data synchronisation. The English texts are compared; `getSyncStatusTranslation` is for display. */
export const OfflineSyncStatus = {
  ongoing: 'Syncing data',
  success: 'Data synced',
  failed: 'Data sync failed',
  offline: 'System offline',
  notification: 'Menu temporarily disabled while data is syncing',
  cancelled: 'Data sync cancelled',
} as const;
export type OfflineSyncStatus = ValueOf<typeof OfflineSyncStatus>;

/**
 * Leads from the text back to its key: "Syncing data" gives "OfflineSync_Ongoing". Renaming a
 * property therefore changes the key that is looked up.
 */
const keys = new Map<string, string>(
  Object.entries(OfflineSyncStatus).map(([name, text]) => [
    text,
    `OfflineSync_${name.charAt(0).toUpperCase()}${name.slice(1)}`,
  ]),
);

/**
 * A text that is no known state is shown as it stands.
 */
export const getSyncStatusTranslation = (text: string): string =>
  getString(keys.get(text) ?? '', text) ?? text;
