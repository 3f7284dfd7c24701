import type { BreadcrumbItem } from '../breadcrumbitem/BreadcrumbItem';

/** An entry, its link, its list item, or its position in the trail. */
export type EntryReference = BreadcrumbItem | HTMLElement | number | string;
export interface EntryPlace {
  api: BreadcrumbItem;
  li: HTMLElement | undefined;
  i: number;
}

function positionOf(entries: readonly BreadcrumbItem[], reference: EntryReference): number {
  if (typeof reference !== 'object') return reference === '' ? -1 : Number(reference);
  if (!(reference instanceof HTMLElement)) return entries.indexOf(reference);
  const item = reference.closest('li');
  // The list item itself counts first, or a click on one of two equal entries would run the other.
  const own = entries.findIndex(({ element }) => element === item);
  return own < 0 ? entries.findIndex(({ element }) => element?.isEqualNode(item)) : own;
}

/** Finds the entry that a reference means, and throws when the trail has none. */
export function locate(entries: readonly BreadcrumbItem[], reference: EntryReference): EntryPlace {
  const i = positionOf(entries, reference);
  const api = entries[i];
  if (api) return { api, li: api.element, i };
  const how = typeof reference === 'object' ? ' with matching HTML List Item' : 'at index ';
  throw new Error(`No matching Breadcrumb was found by ${how} "${reference}"`);
}
