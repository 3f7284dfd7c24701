import type { Carried } from '../types';
import { keptOutcomes } from './outcomes';
import { readEvent, readEvents, selectEvents } from './queueTables';
import { isRemoval } from './sameRecord';
import { hasStopped, isRefusedOrUnposted, mayHaveArrived, type StoredEvent } from './storedEvent';
import { syncAll } from './syncLoop';
import { takeOutChosen } from './takeOut';
import { unsentChanges } from './unsentChanges';

/** Gives up the events that `choose` picks; what waited behind them goes on. */
async function giveUp(choose: Parameters<typeof takeOutChosen>[0]): Promise<readonly StoredEvent[]> {
  const given = await takeOutChosen(choose);
  if (given.length) void syncAll();
  return given;
}

/** Gives up one event, wherever it stands; undefined when there is none of that id. */
export async function giveUpEvent(owner: string, eventId: string): Promise<StoredEvent | undefined> {
  const [event] = await giveUp(async (tx) =>
    [await readEvent(owner, eventId, tx)].filter((found) => !!found),
  );
  return event;
}

/** Gives up a queue's events in one step. One by one, a change that is queued meanwhile would overtake them. */
export async function giveUpQueue(owner: string, queueId: string, isForced: boolean): Promise<void> {
  await giveUp(async (tx) => {
    const held = await readEvents(owner, queueId, tx);
    return isForced || hasStopped(held) ? held : [];
  });
}

/** Gives up the changes of a new record that stand ahead of its creation, or have none: they would be refused for ever. */
export async function giveUpUncreated(owner: string, id: string): Promise<void> {
  await giveUp(async (tx) => {
    const mentions = { sql: 'instr(carries, ?)', values: [JSON.stringify(id)] };
    const mentioned = await selectEvents(owner, mentions, tx);
    const own = mentioned.filter(({ carries }) => carries.some((carried) => carried.id === id));
    const creation = own.findIndex(({ type }) => type === 'CREATE');
    return own
      .slice(0, creation < 0 ? undefined : creation)
      .filter((event) => !isRemoval(event) && isRefusedOrUnposted(event));
  });
}

/** A pending record. `eventId` finds its last event when that does not say what it carries. */
export interface Withdrawn {
  readonly owner: string;
  readonly id: string;
  readonly eventId: string;
  /** Picks the saves of the record that are meant; without it, all are. */
  readonly isMeant?: (carried: Carried) => boolean;
}
export interface Withdrawal {
  /** Whether anything that was meant can have reached the server. */
  readonly isInDoubt: boolean;
  readonly given: readonly StoredEvent[];
  /** The record's other events, and those whose outcome it has yet to hear. */
  readonly left: readonly StoredEvent[];
}

/**
 * Gives up the events of a record. For a REMOVAL that is all of them or none, since a removal follows whatever may be
 * under way; to DISCARD its change is to give up each one that rests. An UPLOAD goes wherever it stands: no later event
 * has to follow it.
 */
export async function withdrawRecord(
  record: Withdrawn,
  purpose: 'REMOVAL' | 'DISCARD' | 'UPLOAD',
): Promise<Withdrawal> {
  const { owner, id, eventId, isMeant = () => true } = record;
  const carriedBy = (event: StoredEvent) => event.carries.find((carried) => carried.id === id);
  const isOwn = (event: StoredEvent): boolean =>
    event.carries.length ? carriedBy(event) !== undefined : event.eventId === eventId;
  const canGo = (event: StoredEvent): boolean =>
    purpose === 'UPLOAD' ||
    (event.carries.length <= 1 &&
      (isRefusedOrUnposted(event) || (purpose === 'DISCARD' && event.state !== 'WAITING')));

  let isInDoubt = unsentChanges.lieAside();
  let left: readonly StoredEvent[] = [];
  const given = await giveUp(async (tx) => {
    const mentions = { sql: 'instr(carries, ?) OR eventId = ?', values: [JSON.stringify(id), eventId] };
    const own = (await selectEvents(owner, mentions, tx)).filter(isOwn);
    const unheard = (await keptOutcomes(owner, tx)).filter(({ event }) => isOwn(event));
    const meant = own.filter((event) => {
      const carried = carriedBy(event);
      return !carried || isMeant(carried);
    });
    isInDoubt ||=
      meant.some((event) => mayHaveArrived(event) || !canGo(event)) ||
      unheard.some(({ kind, event }) => kind !== 'REFUSED' && mayHaveArrived(event));
    const chosen = purpose !== 'REMOVAL' || meant.every(canGo) ? meant.filter(canGo) : [];
    const others = own.filter((event) => !chosen.includes(event));
    const isGiven = ({ eventId }: StoredEvent): boolean => chosen.some((one) => one.eventId === eventId);
    const heardLater = unheard.filter(({ kind, event }) => kind !== 'GIVEN_UP' && !isGiven(event));
    left = [...heardLater.map(({ event }) => event), ...others];
    return chosen;
  });
  return { isInDoubt, given, left };
}
