// Which events a new one replaces, and what it looks like in their place.

import { isRecord } from '../isRecord';
import type { QmEvent, RequestOptions } from '../types';
import type { NewEvent } from './queueTables';
import { isOfSameKind, isOfSameRecord, isRemoval } from './sameRecord';
import { isRefused, isRefusedOrUnposted, type StoredEvent } from './storedEvent';

export type Replaces = NonNullable<NonNullable<RequestOptions['zelk']>['replaces']>;

/**
 * The events of a queue that the new one makes needless; it takes the place of the first. The others are older saves
 * of the same record: left behind it, they would land last. An empty list means that the new event is appended.
 */
export function eventsReplacedBy(
  event: QmEvent,
  held: readonly StoredEvent[],
  replaces: Replaces,
): readonly StoredEvent[] {
  const own = held.filter((older) => older.state !== 'UNREADABLE' && isOfSameRecord(older, event));
  const replaced = isRemoval(event) ? replacedByRemoval(own) : replacedBySave(event, own);
  return replaces === 'REFUSED' && !own.some(isRefused) ? [] : replaced;
}

/** A removal takes all of its record's events away or none: it follows whatever may be under way. */
const replacedByRemoval = (own: readonly StoredEvent[]): readonly StoredEvent[] =>
  own.every(isRefusedOrUnposted) ? own : [];

/** A save never gets ahead of its record's removal. */
const replacedBySave = (event: QmEvent, own: readonly StoredEvent[]): readonly StoredEvent[] =>
  own
    .slice(own.findLastIndex(isRemoval) + 1)
    .filter((older) => isOfSameKind(older, event) && isRefusedOrUnposted(older));

/** The new event in the place of an older one. It still waits for that one's parent, and a creation stays a creation. */
export function inPlaceOf(older: StoredEvent, event: NewEvent): NewEvent {
  const placed = {
    ...event,
    eventId: older.eventId,
    dependedQueueId: event.dependedQueueId || older.dependedQueueId,
    inheritedPosts: older.inheritedPosts + older.openPosts,
  };
  if (older.type !== 'CREATE' || event.type === 'CREATE' || isRemoval(event)) return placed;
  const { type, url } = older;
  const isFieldwise = isRecord(older.postData) && isRecord(event.postData);
  const postData = isFieldwise ? { ...Object(older.postData), ...Object(event.postData) } : event.postData;
  return {
    ...placed,
    type,
    url,
    postData,
    ajaxOptions: { ...event.ajaxOptions, urlResource: url, data: postData },
  };
}

/**
 * Lets a record's last event in the queue be the one that proves its save. A replacement can stand ahead of other
 * requests of its record, which is not sent before those have arrived too. Gives the events that now carry more.
 */
export function withProofLast(
  event: NewEvent,
  others: readonly StoredEvent[],
): { placed: NewEvent; later: readonly StoredEvent[] } {
  const behind = others.filter(
    ({ eventId, state }) => state !== 'UNREADABLE' && Number(eventId) > Number(event.eventId),
  );
  const heirs = event.carries.map(({ id, isLast }) =>
    isLast ? behind.findLast(({ carries }) => carries.some((other) => other.id === id)) : undefined,
  );
  const inherited = (heir: StoredEvent) => event.carries.filter((_, index) => heirs[index] === heir);
  const carries = event.carries.map((own, index) =>
    heirs[index] ? { ...own, isLast: false, isAhead: true } : own,
  );
  const later = behind
    .filter((heir) => heirs.includes(heir))
    .map((heir) => ({
      ...heir,
      carries: heir.carries.map((own) => {
        const proof = inherited(heir).find(({ id }) => id === own.id);
        return proof ? { ...proof, repeats: own.repeats, request: own.request } : own;
      }),
    }));
  return { placed: { ...event, carries }, later };
}
