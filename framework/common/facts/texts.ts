import { writtenNumber } from '../utils/writtenNumber';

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

export const hasTexts = (): boolean => byKey.size > 0;

type Values = readonly unknown[];

/** "{0}" to "{9}" become the values, numbers as they are written here. */
export const withValues = (text: string, values: Values): string =>
  text.replace(/\{(\d)\}/g, (_, index) => {
    const value = values[Number(index)] ?? '';
    return typeof value === 'number' ? writtenNumber(value) : String(value);
  });

/** The text of that key in the user's language, else the fallback, else the key itself; with its "{0}" to "{9}" filled in. */
export function getString(key: string, fallback?: string, ...values: Values): string;
export function getString(
  key: string | null | undefined,
  fallback?: string,
  ...values: Values
): string | undefined;
export function getString(
  key: string | null | undefined,
  fallback?: string,
  ...values: Values
): string | undefined {
  if (!key) return undefined;
  const found = byKey.get(key.toLowerCase()) ?? (fallback || key);
  return values.length ? withValues(found, values) : found;
}
