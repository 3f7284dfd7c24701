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
    .map((older) => ({ ...older, postData: overlaid(older.postData, (row) => sameRowIn(event, row)) }));
}

/**
 * The events of other changes of the record that stand behind a correction, each with its new body. A deferral, say, has a new
 * date there that was entered before the correction: a date that this names for the first time counts.
 */
export function withCorrectedValues(
  event: QmEvent,
  replaced: QmEvent | undefined,
  others: readonly StoredEvent[],
): readonly StoredEvent[] {
  const correctedIn = (row: Row): Row => {
    const [before, now] = [replaced && sameRowIn(replaced, row), sameRowIn(event, row)];
    const isOwn = event.carries.some(({ id }) => id === keyOf(row));
    if (!before || !now || !isOwn) return {};
    const corrected = Object.entries(now).filter(
      ([column, value]) => column in row && column in before && value !== before[column],
    );
    return Object.fromEntries(corrected);
  };
  return others
    .filter((older) => Number(older.eventId) > Number(event.eventId) && !isOlderSave(older, event))
    .filter((older) => isRefusedOrUnposted(older) && !older.fault)
    .filter((older) => rowsIn(older).some((row) => isRecord(row) && Object.keys(correctedIn(row)).length))
    .map((older) => ({ ...older, postData: overlaid(older.postData, correctedIn) }));
}

/** Whether the addresses name different records, as the readings of one meter for two assignments do. */
function isForAnother(older: QmEvent, newer: QmEvent): boolean {
  const ids = new Map(idsInAddress(newer));
  return idsInAddress(older).some(([name, id]) => (ids.get(name) ?? id) !== id);
}

type Row = Readonly<Record<string, unknown>>;

const sameRowIn = (event: QmEvent, row: Row): Row | undefined =>
  rowsIn(event)
    .filter(isRecord)
    .find((other) => keyOf(other) === keyOf(row));

/** Lays its newer values over each row in a body that has a key. The body is one row or a list of tables and their rows. */
function overlaid(body: unknown, newerOf: (row: Row) => Row | undefined): unknown {
  if (Array.isArray(body))
    return body.map((item) =>
      isRecord(item?.Value) ? { ...item, Value: overlaid(item.Value, newerOf) } : item,
    );
  return isRecord(body) && keyOf(body) ? { ...body, ...newerOf(body) } : body;
}
