// Records and lists without jQuery: culture data is merged and copied in plain Node too.

type PlainRecord = Record<string, unknown>;

export function isPlainObject(value: unknown): value is PlainRecord {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

export const isCollection = (value: unknown): value is JQuery =>
  typeof value === 'object' && value !== null && 'jquery' in value;

/**
 * Copies the fields of records into the first one and gives it back. With `true` in front the result is a new
 * record, and plain records inside are merged too. Lists are merged by position; a missing value changes nothing.
 */
export function extend(deep: true, ...sources: unknown[]): PlainRecord;
export function extend<T extends object>(
  target: T | null | undefined,
  ...sources: unknown[]
): T & PlainRecord;
export function extend(first: unknown, ...rest: unknown[]): unknown {
  const deep = first === true;
  const isNew = typeof first === 'boolean';
  const result = (isNew ? (Array.isArray(rest[0]) ? [] : {}) : (first ?? {})) as PlainRecord;
  for (const source of rest as (PlainRecord | null | undefined)[]) {
    for (const key in source) {
      const value = source[key];
      if (key === '__proto__' || value === undefined) continue;
      if (!Object.hasOwn(source, key)) {
        if (typeof value === 'function') result[key] ??= value;
      } else if (isCollection(value)) result[key] = (value.constructor as JQueryStatic)(value);
      else if (Array.isArray(value)) result[key] = mergeByPosition(result[key], value);
      else result[key] = deep && isPlainObject(value) ? extend(true, result[key], value) : value;
    }
  }
  return result;
}

/** Merges the second list over the first one, item by item: what the first has beyond the second's end stays. */
export function mergeByPosition(target: unknown, source: readonly unknown[]): unknown[] {
  const base = Array.isArray(target) ? target : [];
  const merged = source.map((item, index) =>
    isPlainObject(item) ? extend(true, isPlainObject(base[index]) ? base[index] : {}, item) : item,
  );
  return [...merged, ...base.slice(source.length)];
}

/** A copy that shares no list, record or date. Functions, elements and instances are taken as they are. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T;
  if (value instanceof Date) return new Date(value) as T;
  if (!isPlainObject(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, deepCopy(each)])) as T;
}

/** Whether two values are equal in what they hold. */
export function equals(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (a instanceof Date && b instanceof Date) return a.getTime() === b.getTime();
  const areLists = Array.isArray(a) && Array.isArray(b);
  if (!areLists && !(isPlainObject(a) && isPlainObject(b))) return false;
  const [left, right] = [a as PlainRecord, b as PlainRecord];
  const keys = Object.keys(left);
  return (
    keys.length === Object.keys(right).length &&
    keys.every((key) => Object.hasOwn(right, key) && equals(left[key], right[key]))
  );
}

export const objectUtils = {
  isEmpty: (value: object | null | undefined): boolean => Object.keys(value ?? {}).length === 0,
};

/** A copy without the entries that are undefined, which would hide the defaults that it is laid over. */
export const definedOnly = <T extends object>(record: T): Partial<T> =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as Partial<T>;
