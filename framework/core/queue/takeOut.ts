import type { SqlTx } from 'platform/sql/database';
import { database } from '../database/database';
import { readLocks } from '../read/readLocks';
import type { ServerResponse } from '../types';
import { takeBack } from '../write/localChanges';
import { nextId } from './eventIds';
import { deliverOutcomesSoon, outcomeStep } from './outcomes';
import type { StoredEvent } from './storedEvent';

/**
 * Deletes events that were not sent, and undoes what they changed in kept answers. Their records hear of it by the
 * outcome GIVEN_UP, unless `isTold` says that they need not.
 */
export async function takeOut(
  events: readonly StoredEvent[],
  tx: SqlTx,
  isTold: (event: StoredEvent) => boolean = () => true,
  why?: ServerResponse,
): Promise<void> {
  // The oldest first: a sync point must not find a later record waiting without the earlier one.
  for (const event of events.filter(isTold)) {
    const { sql, lists = [] } = await outcomeStep({ kind: 'GIVEN_UP', event, response: why });
    await tx.runMany(sql, lists);
  }
  // The latest first: undoing a change rewrites the deltas of those after it.
  for (const event of events.toReversed()) {
    await takeBack(event, tx);
    await tx.run('DELETE FROM QueueEvent WHERE eventId = ?', [Number(event.eventId)]);
  }
}

/** Takes the events that `choose` picks out of their queues, in one transaction, and has their records told. */
export async function takeOutChosen(
  choose: (tx: SqlTx) => Promise<readonly StoredEvent[]>,
  why?: ServerResponse,
): Promise<readonly StoredEvent[]> {
  await nextId(); // its first call reads the database, which would wait for the transaction for ever
  const taken = await database().transaction(async (tx) => {
    const chosen = await choose(tx);
    await takeOut(chosen, tx, undefined, why);
    return chosen;
  });
  for (const { eventId } of taken) readLocks.release(eventId);
  if (taken.length) deliverOutcomesSoon();
  return taken;
}
