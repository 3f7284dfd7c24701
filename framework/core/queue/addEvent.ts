import type { SqlStep } from 'platform/sql/engine';
import { currentOwner } from '../auth/owner';
import { database } from '../database/database';
import { environment } from '../environment';
import { readLocks } from '../read/readLocks';
import type { QmEvent } from '../types';
import { changeAnswer, changedAnswer, deltaOf } from '../write/localChanges';
import { nextId } from './eventIds';
import { deliverOutcomesSoon } from './outcomes';
import { withCorrectedValues, withValuesOf } from './passOnValues';
import { insertEvent, type NewEvent, queueName, readEvents } from './queueTables';
import { eventsReplacedBy, inPlaceOf, type Replaces, withProofLast } from './replaceEvent';
import type { StoredEvent } from './storedEvent';
import { maySend, syncQueue } from './syncLoop';
import { takeOut } from './takeOut';

type Change = Pick<
  QmEvent,
  'type' | 'queueId' | 'dependedQueueId' | 'ajaxOptions' | 'fileInformation' | 'carries'
>;

/** Puts a change into its queue and gives its event's id: from then on it is stored. */
export async function addEvent(change: Change, replaces?: Replaces): Promise<string> {
  const event: NewEvent = {
    ...change,
    owner: currentOwner(),
    eventId: String(await nextId()),
    queueId: queueName(change.queueId),
    dependedQueueId: queueName(change.dependedQueueId),
    inheritedPosts: 0,
    url: change.ajaxOptions.urlResource,
    createDate: new Date(environment.now()).toISOString(),
    postData: change.ajaxOptions.data,
    delta: '',
  };
  const key = changedAnswer(event);
  // The lock comes first: an answer on its way must not replace the change.
  if (key !== undefined) readLocks.add(event.eventId, key, event.owner);
  let stored: Stored;
  try {
    stored = await (replaces ? replace(event, key, replaces) : append(event, key));
  } catch (error) {
    // The database may have stored it before its answer was lost.
    if (maySend()) syncQueue(event.queueId);
    throw error;
  } finally {
    readLocks.release(event.eventId);
  }
  for (const eventId of stored.replaced) readLocks.release(eventId);
  if (key !== undefined && stored.isShown) readLocks.add(stored.eventId, key, event.owner);
  if (stored.replaced.length) deliverOutcomesSoon();
  if (maySend()) syncQueue(event.queueId);
  return stored.eventId;
}

interface Stored {
  eventId: string;
  /** Whether a kept answer shows the change. */
  isShown: boolean;
  /** Ids of the events that are gone for it. */
  replaced: readonly string[];
}

/** The statements that store an event and, given the key of a kept answer, show its change there. */
const stepsOf = (event: NewEvent, key: string | undefined): SqlStep[] =>
  key === undefined
    ? [insertEvent(event, { sql: '?', values: [''] })]
    : [insertEvent(event, deltaOf(event, key, event.owner)), changeAnswer(event, key, event.owner)];

async function append(event: NewEvent, key: string | undefined): Promise<Stored> {
  const [, shown] = await database().batch(stepsOf(event, key));
  return { eventId: event.eventId, isShown: Boolean(shown?.changes), replaced: [] };
}

function replace(event: NewEvent, key: string | undefined, replaces: Replaces): Promise<Stored> {
  return database().transaction(async (tx) => {
    const held = await readEvents(event.owner, event.queueId, tx);
    const replaced = eventsReplacedBy(event, held, replaces);
    // Records that go on in the new event have nothing to hear.
    await takeOut(replaced, tx, ({ carries }) => carries.length > 0 && event.carries.length === 0);
    const inPlace = replaced[0] ? inPlaceOf(replaced[0], event) : event;
    const staying = held.filter((older) => !replaced.includes(older));
    const { placed, later } = withProofLast(inPlace, staying);
    const rewrite = (column: 'carries' | 'postData', older: StoredEvent) =>
      void tx.run(`UPDATE QueueEvent SET ${column} = ? WHERE eventId = ?`, [
        JSON.stringify(older[column]),
        Number(older.eventId),
      ]);
    for (const older of later) rewrite('carries', older);
    const newer = [...withValuesOf(placed, staying), ...withCorrectedValues(placed, replaced[0], staying)];
    for (const older of newer) rewrite('postData', older);
    const [, shown] = await Promise.all(
      stepsOf(placed, key).map(({ sql, lists = [] }) => tx.runMany(sql, lists)),
    );
    const gone = replaced.map(({ eventId }) => eventId);
    return { eventId: placed.eventId, isShown: Boolean(shown?.changes), replaced: gone };
  });
}
