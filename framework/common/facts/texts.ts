export interface StringTableEntry {
  readonly KeyValue: string;
  readonly Description: string;
}

let byKey: ReadonlyMap<string, string> = new Map();

/** Written by `StringTableStore`. Of keys that differ only in case, the first one counts. */
export function setTexts(entries: readonly (StringTableEntry | null | undefined)[]): void {
  const first = new Map<string, string>();
  for (const entry of entries) {
    const key = entry?.KeyValue?.toLowerCase();
    if (key && !first.has(key)) first.set(key, entry?.Description ?? '');
  }
  byKey = first;
}

/** The text of that key in the user's language, else the fallback, else the key itself. */
export function getString(key: string, fallback?: string): string;
export function getString(key: string | null | undefined, fallback?: string): string | undefined;
export function getString(key: string | null | undefined, fallback?: string): string | undefined {
  if (!key) return undefined;
  return byKey.get(key.toLowerCase()) ?? (fallback || key);
}
