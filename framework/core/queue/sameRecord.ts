// Rules that tell from two events whether they are about the same thing.
import type { QmEvent } from '../types';
import { entityRequest, isRecord } from '../write/entityRequests';

export const isRemoval = ({ type, url, ajaxOptions }: QmEvent): boolean =>
  type === 'DELETE' || ajaxOptions.type === 'DELETE' || url.includes('/Remove?');

/** Whether the older event is about no record but those of the newer one. */
export function isOfSameRecord(older: QmEvent, newer: QmEvent): boolean {
  if (older.carries.length && newer.carries.length) {
    return older.carries.every(({ id }) => newer.carries.some((other) => other.id === id));
  }
  const keys = keysIn(older);
  if (!keys.length) return older.url === newer.url;
  const newerKeys = keysIn(newer);
  if (isRemoval(older) || isRemoval(newer))
    return entityOf(older) === entityOf(newer) && keys[0] === newerKeys[0];
  return keys.every((key) => newerKeys.includes(key));
}

/**
 * Whether two events send the same part of a record. An assignment's report, its notes and its new date go to different
 * addresses, and none of them stands for another; "Save" and "Update" send the same.
 */
export const isOfSameKind = (one: QmEvent, other: QmEvent): boolean => kindOf(one) === kindOf(other);

function kindOf({ url }: QmEvent): string {
  const [path = '', query] = url.split('?');
  const ids = [...new URLSearchParams(query)].filter(([name]) => name.endsWith('ID'));
  return `${path.replace(/^(\/\w+)\/Save/, '$1/Update')} ${ids.join()}`.toUpperCase();
}

const entityOf = ({ url }: QmEvent): string | undefined => url.split('/')[1];

/** The primary keys that an event names: a removal in its address, all others in a record or a list of them. */
function keysIn(event: QmEvent): string[] {
  const { postData, ajaxOptions } = event;
  if (isRemoval(event))
    return [entityRequest(ajaxOptions)?.id.toUpperCase()].filter((id) => id !== undefined);
  const records: unknown[] = Array.isArray(postData) ? postData.map((item) => item?.Value) : [postData];
  return records.flatMap((record) =>
    isRecord(record) && record.PrimaryKey ? String(record.PrimaryKey).toUpperCase() : [],
  );
}
