import type { SqlTx } from 'platform/sql/database';
import { database } from '../database/database';
import { readLocks } from '../read/readLocks';
import { nextId } from './eventIds';
import { deliverOutcomesSoon, keptOutcomes } from './outcomes';
import { readEvent, selectEvents } from './queueTables';
import { isRefusedOrUnposted, mayHaveArrived, type StoredEvent } from './storedEvent';
import { syncAll } from './syncLoop';
import { takeOut } from './takeOut';
import { unsentChanges } from './unsentChanges';

/** Takes the events that `choose` picks out of their queues, in one transaction; what waited behind them goes on. */
async function giveUp(
  choose: (tx: SqlTx) => Promise<readonly StoredEvent[]>,
): Promise<readonly StoredEvent[]> {
  await nextId(); // its first call reads the database, which would wait for the transaction for ever
  const given = await database().transaction(async (tx) => {
    const chosen = await choose(tx);
    await takeOut(chosen, tx);
    return chosen;
  });
  if (!given.length) return given;
  for (const { eventId } of given) readLocks.release(eventId);
  deliverOutcomesSoon();
  void syncAll();
  return given;
}

/** Gives up one event, wherever it stands; undefined when there is none of that id. */
export async function giveUpEvent(owner: string, eventId: string): Promise<StoredEvent | undefined> {
  const [event] = await giveUp(async (tx) =>
    [await readEvent(owner, eventId, tx)].filter((found) => !!found),
  );
  return event;
}

/** A pending record. `eventId` finds its last event when that does not say what it carries. */
export interface Withdrawn {
  readonly owner: string;
  readonly id: string;
  readonly eventId: string;
}

/**
 * Gives up the events of a record. For a REMOVAL that is all of them or none, since a removal follows whatever may be
 * under way; to DISCARD its change is to give up each one that rests. Gives whether any of them can have reached the
 * server.
 */
export async function withdrawRecord(record: Withdrawn, purpose: 'REMOVAL' | 'DISCARD'): Promise<boolean> {
  const { owner, id, eventId } = record;
  const isOwn = (event: StoredEvent): boolean =>
    event.carries.length ? event.carries.some((carried) => carried.id === id) : event.eventId === eventId;
  const canGo = (event: StoredEvent): boolean =>
    event.carries.length <= 1 &&
    (isRefusedOrUnposted(event) || (purpose === 'DISCARD' && event.state !== 'WAITING'));

  let isInDoubt = unsentChanges.lieAside();
  await giveUp(async (tx) => {
    const mentions = { sql: 'instr(carries, ?) OR eventId = ?', values: [JSON.stringify(id), eventId] };
    const own = (await selectEvents(owner, mentions, tx)).filter(isOwn);
    const unheard = (await keptOutcomes(owner, tx)).filter(({ event }) => isOwn(event));
    isInDoubt ||=
      own.some((event) => mayHaveArrived(event) || !canGo(event)) ||
      unheard.some(({ kind, event }) => kind !== 'REFUSED' && mayHaveArrived(event));
    return purpose === 'DISCARD' || own.every(canGo) ? own.filter(canGo) : [];
  });
  return isInDoubt;
}
