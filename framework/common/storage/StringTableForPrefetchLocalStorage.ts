import type { StringTableEntry } from '../facts/texts';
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
] as const;
export type PrefetchTextKey = (typeof KEYS)[number];
type Texts = { readonly [K in PrefetchTextKey]?: string };

const texts = storedJson<Texts>('KEY_STRING_TABLE_FOR_PREFETCH', {});

export const StringTableForPrefetchLocalStorage = {
  saveStringTable(entries: readonly StringTableEntry[]): void {
    const wanted: readonly string[] = KEYS;
    const kept = entries.filter((entry) => wanted.includes(entry.KeyValue));
    texts.set(Object.fromEntries(kept.map((entry) => [entry.KeyValue, entry.Description])));
  },
  getString: (key: PrefetchTextKey, fallback?: string): string | undefined => texts.get()[key] || fallback,

  // This app uses nothing of what follows.
  getStringTable: texts.get,
};
