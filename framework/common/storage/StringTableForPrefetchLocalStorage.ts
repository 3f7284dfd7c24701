import { getString, type StringTableEntry } from '../facts/texts';
import { storedJson } from './LocalStore';

/** Texts that are shown before the string table has been loaded. */
const KEYS = [
  'AppConfig_Downloading',
  'MessageBox_ErrorConfigRetrieval',
  'AppData_Initializing',
  'AppData_DownloadComplete',
  'AppData_DownloadStarted',
  'Button_Close',
  'MessageBox_SkipKABRO_Ios',
  'MessageBox_SkipKABRO_Android',
  'MessageBox_SkipKABRO_Windows',
  'MessageBox_UserNotSigned_KABRO',
  'MessageBox_ErrorConnectingToKABRO',
  'Label_ErrorTitle',
  'Label_ShowMore',
  'Label_ShowLess',
  'Label_SyncInProgress',
  'Label_Error',
  'Label_Confirm',
  'Label_ChangesAreKept',
  'MessageBox_ErrorPreparingData',
] as const;
export type PrefetchTextKey = (typeof KEYS)[number];
type Texts = { readonly [K in PrefetchTextKey]?: string };

const texts = storedJson<Texts>('KEY_STRING_TABLE_FOR_PREFETCH', {});

/** Gives a text of the string table, or of this copy while that has not come. */
export const firstText = (key: PrefetchTextKey, fallback: string): string =>
  getString(key, texts.get()[key] || fallback);

export const StringTableForPrefetchLocalStorage = {
  saveStringTable(entries: readonly StringTableEntry[]): void {
    const wanted: readonly string[] = KEYS;
    const kept = entries.filter((entry) => wanted.includes(entry.KeyValue));
    texts.set(Object.fromEntries(kept.map((entry) => [entry.KeyValue, entry.Description])));
  },

  // This app uses nothing of what follows.
  getString: (key: PrefetchTextKey, fallback?: string): string | undefined => texts.get()[key] || fallback,
  getStringTable: texts.get,
};
