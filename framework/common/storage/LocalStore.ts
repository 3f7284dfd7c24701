import { logger } from '../../core/log/logger';

/** What local storage cannot take, because it is full or switched off, lives as long as the page. */
const held = new Map<string, string>();

function storage(): Storage | undefined {
  try {
    return globalThis.localStorage;
  } catch {
    return undefined;
  }
}

/** Local storage that never throws. */
export const LocalStore = {
  get: (key: string): string | null => held.get(key) ?? storage()?.getItem(key) ?? null,

  set(key: string, text: string): void {
    const place = storage();
    try {
      place?.setItem(key, text);
      if (place) held.delete(key);
      else held.set(key, text);
    } catch (error) {
      held.set(key, text);
      logger.error(
        `[LocalStore - set] "${key}" (${text.length} characters) is kept in memory only: ${error}`,
      );
    }
  },

  remove(key: string): void {
    held.delete(key);
    storage()?.removeItem(key);
  },

  keys(prefix = ''): string[] {
    const place = storage();
    const stored = Array.from({ length: place?.length ?? 0 }, (_, index) => place?.key(index) ?? '');
    return [...new Set([...stored, ...held.keys()])].filter((key) => key.startsWith(prefix));
  },

  /** Removes every key that begins so, but those to be kept. */
  removeAll(prefix = '', keep: readonly string[] = []): void {
    for (const key of LocalStore.keys(prefix)) if (!keep.includes(key)) LocalStore.remove(key);
  },
};

/** One entry of local storage. An absent value removes it. */
export interface Stored<T> {
  readonly key: string;
  get(): T;
  set(value: T | null | undefined): void;
  clear(): void;
}

/** `read` gives undefined for a text that makes no sense; it counts as absent. */
function stored<T, A>(
  key: string,
  absent: () => A,
  read: (text: string) => T | undefined,
  write: (value: T | A) => string,
): Stored<T | A> {
  return {
    key,
    get() {
      const text = LocalStore.get(key);
      return (text === null ? undefined : read(text)) ?? absent();
    },
    set: (value) =>
      value === null || value === undefined ? LocalStore.remove(key) : LocalStore.set(key, write(value)),
    clear: () => LocalStore.remove(key),
  };
}

export function storedText(key: string): Stored<string | null>;
export function storedText(key: string, absent: string): Stored<string>;
export function storedText(key: string, absent: string | null = null): Stored<string | null> {
  return stored(
    key,
    () => absent,
    (text) => text,
    String,
  );
}

/** A whole number. */
export function storedNumber<A = number>(key: string, absent: A): Stored<number | A> {
  const read = (text: string): number | undefined => {
    const number = Number.parseInt(text, 10);
    return Number.isNaN(number) ? undefined : number;
  };
  return stored(key, () => absent, read, String);
}

const isList = Array.isArray;

/** What is stored must be a list when the absent value is one, else a record, and fit, where a test is given. */
export function storedJson<T extends object | null>(
  key: string,
  absent: T,
  fits: (value: T) => boolean = () => true,
): Stored<T> {
  const read = (text: string): T | undefined => {
    try {
      const value = JSON.parse(text) as T;
      const isSameKind = typeof value === 'object' && (absent === null || isList(value) === isList(absent));
      return value && isSameKind && fits(value) ? value : undefined;
    } catch {
      return undefined;
    }
  };
  // A copy each time: callers change what they got and store it.
  return stored<T, T>(
    key,
    () => structuredClone(absent),
    read,
    (value) => JSON.stringify(value),
  );
}

/**
 * Entries of one kind, one for each id, which comes in either letter case. Without an id there is nothing to read,
 * and nothing is stored.
 */
export function storedById<T>(
  prefix: string,
  entry: (key: string) => Stored<T>,
): (id?: string | null) => Stored<T> {
  return (id) => (id ? entry(prefix + id.toUpperCase()) : { ...entry(prefix), set: () => undefined });
}

export interface StoredIdList extends Stored<readonly string[]> {
  has(id: string): boolean;
  /** Adds the ids that are not in the list yet. */
  add(...ids: readonly string[]): void;
  remove(id: string): void;
}

/** A list of ids without repeats; ids are the same in either letter case. */
export function storedIdList(key: string): StoredIdList {
  const list = storedJson<readonly string[]>(key, []);
  const without = (id: string): string[] =>
    list.get().filter((other) => other.toUpperCase() !== id.toUpperCase());
  return {
    ...list,
    has: (id) => without(id).length < list.get().length,
    add(...ids) {
      const known = new Set(list.get().map((id) => id.toUpperCase()));
      const isNew = (id: string): boolean => known.size < known.add(id.toUpperCase()).size;
      list.set([...list.get(), ...ids.filter(isNew)]);
    },
    remove: (id) => list.set(without(id)),
  };
}
