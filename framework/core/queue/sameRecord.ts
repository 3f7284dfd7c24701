// Rules that tell from two events whether they are about the same thing.

import { isRecord } from '../isRecord';
import type { QmEvent } from '../types';
import { entityRequest } from '../write/entityRequests';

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

/** Whether the older event carries an earlier save of one of the newer one's records. */
export const isOlderSave = (older: QmEvent, newer: QmEvent): boolean =>
  older.carries.some(({ id, revision }) =>
    newer.carries.some((other) => other.id === id && other.revision > revision),
  );

/**
 * Whether two events send the same part of a record. An assignment's report, its notes and its new date go to different
 * addresses, and none of them stands for another; "Save" and "Update" send the same.
 */
export const isOfSameKind = (one: QmEvent, other: QmEvent): boolean => kindOf(one) === kindOf(other);

function kindOf(event: QmEvent): string {
  const [path = ''] = event.url.split('?');
  return `${path.replace(/^(\/\w+)\/Save/, '$1/Update')} ${idsInAddress(event).join()}`.toUpperCase();
}

/** The parameters of an event's address that name a record. */
export const idsInAddress = ({ url }: QmEvent): (readonly [name: string, id: string])[] =>
  [...new URLSearchParams(url.split('?')[1])]
    .filter(([name]) => name.endsWith('ID'))
    .map(([name, id]) => [name, id.toUpperCase()]);

const entityOf = ({ url }: QmEvent): string | undefined => url.split('/')[1];

/** The primary keys that an event names: a removal in its address, all others in a record or a list of them. */
export function keysIn(event: QmEvent): string[] {
  const keys = isRemoval(event)
    ? [entityRequest(event.ajaxOptions)?.id.toUpperCase()]
    : rowsIn(event).map(keyOf);
  return keys.filter((key) => key !== undefined);
}

/** The rows in an event's body, which is one row or a list of tables and their rows. */
export const rowsIn = ({ postData }: QmEvent): unknown[] =>
  Array.isArray(postData) ? postData.map((item) => item?.Value) : [postData];

export const keyOf = (row: unknown): string | undefined =>
  isRecord(row) && row.PrimaryKey ? String(row.PrimaryKey).toUpperCase() : undefined;
