import $ from 'jquery';

/** What a caller may hand over of a settings record: any part of it, and any part of its nested records. */
export type Given<S> = { [K in keyof S]?: Part<S[K]> };
type Part<T> = T extends readonly unknown[] | ((...args: never[]) => unknown)
  ? T
  : T extends object
    ? Partial<T>
    : T;
type PlainRecord = Record<string, unknown>;

/**
 * Settings of a control: its defaults, over them the options in the markup, over them what the caller gave.
 * Nested records are merged key by key; lists, elements and instances are taken as they are; a missing value
 * changes nothing.
 */
export function mergeSettings<S extends object>(
  element: JQuery | Element | null | undefined,
  given: Given<S> | undefined,
  defaults: S,
): S {
  return overlay(overlay(overlay({}, defaults), parseSettings(element)), given ?? {}) as S;
}

function overlay(base: PlainRecord, source: object): PlainRecord {
  for (const [key, value] of Object.entries(source)) {
    if (value === undefined) continue;
    const old = base[key];
    base[key] = $.isPlainObject(value)
      ? overlay($.isPlainObject(old) ? { ...(old as PlainRecord) } : {}, value)
      : value;
  }
  return base;
}
