// A correction that goes to another address than its record's older events cannot take their place: each address does
// work of its own on the server. It hands them its values instead.

import { isRecord } from '../isRecord';
import type { QmEvent } from '../types';
import { idsInAddress, isOlderSave, isRemoval, keyOf, rowsIn } from './sameRecord';
import { isRefused, isRefusedOrUnposted, type StoredEvent } from './storedEvent';

/**
 * The events of a queue that take the new one's values, each with its new body: the record's refused event, which would
 * be refused again, and the older saves behind that or behind the new event, which would bring old values back.
 */
export function withValuesOf(event: QmEvent, others: readonly StoredEvent[]): readonly StoredEvent[] {
  const own = others.filter((older) => older.state !== 'UNREADABLE' && isOlderSave(older, event));
  const saves = own.slice(own.findLastIndex(isRemoval) + 1);
  const first = saves.findIndex((older) => isRefused(older) || Number(older.eventId) > Number(event.eventId));
  if (first < 0 || isRemoval(event)) return [];
  return saves
    .slice(first)
    .filter((older) => isRefusedOrUnposted(older) && !older.fault && !isForAnother(older, event))
    .filter((older) => rowsIn(older).some(keyOf))
    .map((older) => ({ ...older, postData: overlaid(older.postData, rowsIn(event)) }));
}

/** Whether the addresses name different records, as the readings of one meter for two assignments do. */
function isForAnother(older: QmEvent, newer: QmEvent): boolean {
  const ids = new Map(idsInAddress(newer));
  return idsInAddress(older).some(([name, id]) => (ids.get(name) ?? id) !== id);
}

/** Lays each row over that with the same key in a body, which is one row or a list of tables and their rows. */
function overlaid(body: unknown, rows: readonly unknown[]): unknown {
  if (Array.isArray(body))
    return body.map((item) =>
      isRecord(item?.Value) ? { ...item, Value: overlaid(item.Value, rows) } : item,
    );
  const newer = keyOf(body) && rows.find((row) => keyOf(row) === keyOf(body));
  return newer ? { ...Object(body), ...newer } : body;
}
