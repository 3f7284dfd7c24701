import type { SqlParam, SqlStep } from 'platform/sql/engine';
import { currentOwner } from '../auth/owner';
import { events } from '../constants';
import { database } from '../database/database';
import { type CoreRow, selectRows } from '../database/rows';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { readLocks } from '../read/readLocks';
import type { ServerResponse } from '../types';
import type { Outcome } from './hooks';
import { deliverOutcomesSoon, IS_STILL_IT, outcomeStep } from './outcomes';
import { readEvent } from './queueTables';
import { eventOf, type StoredEvent } from './storedEvent';
import { takeOutChosen } from './takeOut';

const { eventSyncedWithSuccess, syncStoppedSinceError, syncStoppedSinceTimeout } = events.queue;

/**
 * Notes on an event's row how far it has come. Nothing happens when its owner has given it up meanwhile, or has it posted
 * anew.
 */
export const mark = {
  /**
   * Counts a post before it is made, so that no kill hides it and nobody replaces the event under it. Gives the event
   * as it is now, which may be a replacement; undefined when it is gone or waits for another queue than before.
   */
  async posting({ eventId, dependedQueueId }: StoredEvent): Promise<StoredEvent | undefined> {
    const rows = await selectRows<CoreRow<'QueueEvent'>>(
      'UPDATE QueueEvent SET openPosts = openPosts + 1 WHERE eventId = ? AND dependedQueueId = ? RETURNING *',
      [Number(eventId), dependedQueueId],
    );
    return rows.map(eventOf)[0];
  },
  /** Takes that count back: the post was not made, or the server did not let it in. */
  notPosted: (event: StoredEvent) => run(update(event, 'openPosts = ?', event.openPosts - 1)),

  /** Keeps with the event the body with which it leaves: what the server has by then may tell whether that has arrived. */
  leaving: (event: StoredEvent, body: unknown) =>
    run(update(event, "ajaxOptions = json_set(ajaxOptions, '$.zelk.posted', json(?))", JSON.stringify(body))),

  taken: (event: StoredEvent, transactionId: string) =>
    run(update(event, "transactionId = ?, stoppedBy = ''", transactionId)),
  /** Drops a transaction that the server does not know, so that the event is posted anew. */
  forgotten: (event: StoredEvent) => run(update(event, 'transactionId = NULL')),
  /** Has the event posted anew, whatever the server makes of the posts so far: they count as those of an older event. */
  anew: (event: StoredEvent) =>
    run(update(event, 'inheritedPosts = inheritedPosts + openPosts, openPosts = 0, transactionId = NULL')),

  async sent(event: StoredEvent): Promise<void> {
    await conclude({ kind: 'SENT', event }, removal(event), [eventSyncedWithSuccess, event, event.queueId]);
    readLocks.release(event.eventId);
  },
  /** Ends an event that must not be repeated. What follows it in its queue goes on. */
  lost: (event: StoredEvent): Promise<void> =>
    conclude({ kind: 'LOST', event }, removal(event), [syncStoppedSinceTimeout, event]),
  async givenUp({ owner, eventId }: StoredEvent, why?: ServerResponse): Promise<void> {
    await takeOutChosen(async (tx) => [await readEvent(owner, eventId, tx)].filter((found) => !!found), why);
  },
  refused(event: StoredEvent, response: ServerResponse): Promise<void> {
    const set = "state = 'STOPPED', stoppedBy = 'REFUSED', transactionId = NULL, openPosts = ?";
    return concludeRefusal(event, response, update(event, set, event.openPosts - 1));
  },
  unreadable: (event: StoredEvent): Promise<void> =>
    concludeRefusal(event, { Error: event.fault }, update(event, "state = 'UNREADABLE'")),
  /** Stops the event and keeps its transaction, which is asked about first when the event is resent. */
  timedOut(event: StoredEvent): Promise<void> {
    const stop = update(event, "state = 'STOPPED', stoppedBy = 'TIMED_OUT'");
    return conclude({ kind: 'TIMED_OUT', event }, stop, [syncStoppedSinceTimeout, event]);
  },
};

const removal = ({ eventId, inheritedPosts }: StoredEvent): SqlStep => ({
  sql: `DELETE FROM QueueEvent WHERE ${IS_STILL_IT}`,
  lists: [[Number(eventId), inheritedPosts]],
});
const update = ({ eventId, inheritedPosts }: StoredEvent, set: string, ...values: SqlParam[]): SqlStep => ({
  sql: `UPDATE QueueEvent SET ${set} WHERE ${IS_STILL_IT}`,
  lists: [[...values, Number(eventId), inheritedPosts]],
});

async function run(step: SqlStep): Promise<void> {
  await database().batch([step]);
}

const concludeRefusal = (event: StoredEvent, response: ServerResponse, step: SqlStep): Promise<void> =>
  conclude({ kind: 'REFUSED', event, response }, step, [
    syncStoppedSinceError,
    event.queueId,
    event,
    response,
  ]);

/** Stores the outcome together with the step that ends or stops its event, and announces it to its owner alone. */
async function conclude(
  outcome: Outcome,
  step: SqlStep,
  [name, ...args]: [name: string, ...args: unknown[]],
): Promise<void> {
  const [kept] = await database().batch([await outcomeStep(outcome), step]);
  if (!kept?.changes || currentOwner() !== outcome.event.owner) return;
  deliverOutcomesSoon();
  try {
    eventEmitter.emit(name, ...args);
  } catch (error) {
    logger.error(`ZELK | A listener of ${name} failed: ${String(error)}`);
  }
}
