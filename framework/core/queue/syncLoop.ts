import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { currentOwner } from '../auth/owner';
import { events } from '../constants';
import { environment } from '../environment';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { isOnline } from '../net/connectivity';
import { readLocks } from '../read/readLocks';
import { firstEvent, mark, queuesThatWaitFor, queuesToSend, type StoredEvent } from './queueTables';
import type { Outcome } from './request';
import { sendEvent } from './sendEvent';
import { pollSettings, pollTransaction } from './transactionPoll';

/*
 * Each queue has a loop of its own that runs while there is something to do; REQUESTS_SIDE_BY_SIDE of them speak
 * with the server at a time. A loop looks at the first event, takes one step with it and looks again. It is asked
 * to when something was queued or resent, at the start, online, signed in, and when the queue it waited for is empty.
 *
 *   asked ──► FIRST EVENT ◄──────────────────────────────┐
 *               │                                        │
 *               ├─ none, stopped; offline, signed out ───┼──► REST until asked
 *               ├─ waits for another queue ──────────────┼──► REST until asked
 *               ├─ cannot be read ─ mark it ─────────────┤
 *               ▼                                        │
 *             SEND, or POLL the transaction that took it │
 *               │                                        │
 *               ├─ TAKEN ─────── note the transaction ───┤
 *               ├─ COMPLETED ─── remove the event ───────┤
 *               ├─ PENDING ───── pause ──────────────────┤
 *               ├─ UNANSWERED ── pause ──────────────────┘
 *               ├─ UNAUTHORIZED ────────────────────────────► REST until asked
 *               └─ REFUSED, PENDING too often ─ stop it ────► REST until resent
 *
 * When the device cannot note what came of a step, on a full disk for example, it tries again after a minute.
 * An event stays first in its queue until it is completed. An app that is closed in between takes its last step
 * again at the next start and never skips one; the server takes a repeated save as the same one.
 */

const REQUESTS_SIDE_BY_SIDE = 4;
const PAUSE_WHEN_UNANSWERED_MS = 5_000;
const PAUSE_WHEN_NOT_NOTED_MS = 60_000;

/** Queues with a loop → whether they were asked again while it ran. */
const loops = new Map<string, { isAskedAgain: boolean }>();

export const isSyncing = (queueId: string): boolean => loops.has(queueId);

export const maySend = (): boolean =>
  isOnline() && !areAuthenticatedRequestsLocked() && currentOwner() !== '';

/** Asks one queue to go on. */
export function syncQueue(queueId: string): void {
  const running = loops.get(queueId);
  if (running) {
    running.isAskedAgain = true;
    return;
  }
  const loop = { isAskedAgain: false };
  loops.set(queueId, loop);
  void emptyQueue(queueId)
    .catch((error: unknown) => {
      logger.error(`ZELK | Queue ${queueId} rests for a minute: ${String(error)}`);
      environment.schedule(() => syncQueue(queueId), PAUSE_WHEN_NOT_NOTED_MS);
    })
    .finally(() => {
      loops.delete(queueId);
      if (loop.isAskedAgain) syncQueue(queueId);
    });
}

/** Asks every queue of the signed-in user to go on. Never rejects. */
export async function syncAll(): Promise<void> {
  if (!maySend()) return;
  try {
    for (const queueId of await queuesToSend(currentOwner())) syncQueue(queueId);
  } catch (error) {
    logger.error(`ZELK | The queues are asked in a minute: ${String(error)}`);
    environment.schedule(() => void syncAll(), PAUSE_WHEN_NOT_NOTED_MS);
  }
}

/** What follows a step: the next one, at once or later, or rest until the queue is asked again. */
type Next = { inMs: number } | 'REST';
const AT_ONCE: Next = { inMs: 0 };

async function emptyQueue(queueId: string): Promise<void> {
  const transaction = { polls: 0 };
  for (;;) {
    const next = await sideBySide(() => takeStep(queueId, transaction));
    if (next === 'REST') return;
    if (next.inMs) await new Promise<void>((resolve) => environment.schedule(resolve, next.inMs));
  }
}

async function takeStep(queueId: string, transaction: { polls: number }): Promise<Next> {
  if (!maySend()) return 'REST';
  const owner = currentOwner();
  const event = await firstEvent(owner, queueId);
  if (!event) {
    for (const waiting of await queuesThatWaitFor(owner, queueId)) syncQueue(waiting);
    return 'REST';
  }
  if (event.state === 'STOPPED') return 'REST';
  if (event.transactionId) return ask(event, pollTransaction, transaction);
  if (await mustWait(event)) {
    syncQueue(event.dependedQueueId); // it may rest since before this event closed a ring
    return 'REST';
  }
  if (!event.fault) return ask(event, sendEvent, transaction);

  await mark.unreadable(event.eventId);
  logger.error(`ZELK | ${event.fault}`);
  announce(event, events.queue.syncStoppedSinceError, queueId, event, { Error: event.fault });
  return AT_ONCE;
}

/** Event → an answer that could not be noted. Nobody sends a change again and again because of a full disk. */
const notNoted = new Map<string, Outcome>();

async function ask(
  event: StoredEvent,
  server: (event: StoredEvent) => Promise<Outcome>,
  transaction: { polls: number },
): Promise<Next> {
  const outcome = notNoted.get(event.eventId) ?? (await server(event));
  notNoted.set(event.eventId, outcome);
  const next = await settle(event, outcome, transaction);
  notNoted.delete(event.eventId);
  return next;
}

async function settle(event: StoredEvent, outcome: Outcome, transaction: { polls: number }): Promise<Next> {
  const { eventId, queueId } = event;
  switch (outcome.is) {
    case 'UNAUTHORIZED':
      return 'REST';
    case 'UNANSWERED':
      return { inMs: PAUSE_WHEN_UNANSWERED_MS };
    case 'TAKEN':
      transaction.polls = 0;
      await mark.taken(eventId, outcome.transactionId);
      return AT_ONCE;
    case 'PENDING':
      transaction.polls++;
      if (transaction.polls < pollSettings.count()) return { inMs: pollSettings.intervalMs() };
      if (await mark.stopped(eventId)) announce(event, events.queue.syncStoppedSinceTimeout, event);
      return 'REST';
    case 'REFUSED':
      if (await mark.stopped(eventId)) {
        announce(event, events.queue.syncStoppedSinceError, queueId, event, outcome.response);
      }
      return 'REST';
    case 'COMPLETED':
      if (await mark.sent(eventId)) {
        readLocks.release(eventId);
        announce(event, events.queue.eventSyncedWithSuccess, event, queueId);
      }
      return AT_ONCE;
  }
}

/** While its parent's queue holds changes. Where queues wait for each other in a ring, the oldest change opens it. */
async function mustWait(event: StoredEvent): Promise<boolean> {
  const chain = [event];
  for (let last = event; last.dependedQueueId; ) {
    const parent = await firstEvent(event.owner, last.dependedQueueId);
    if (!parent) break;
    if (chain.some(({ queueId }) => queueId === parent.queueId)) {
      const isInRing = parent.queueId === event.queueId;
      return !isInRing || chain.some(({ eventId }) => Number(eventId) < Number(event.eventId));
    }
    chain.push(parent);
    last = parent;
  }
  return chain.length > 1;
}

/** To the listeners of the one who made the change; nobody else may take it for their own. */
function announce({ owner }: StoredEvent, name: string, ...args: unknown[]): void {
  if (currentOwner() !== owner) return;
  try {
    eventEmitter.emit(name, ...args);
  } catch (error) {
    logger.error(`ZELK | A listener of ${name} failed: ${String(error)}`);
  }
}

let free = REQUESTS_SIDE_BY_SIDE;
const inLine: (() => void)[] = [];

async function sideBySide<T>(job: () => Promise<T>): Promise<T> {
  if (free > 0) free--;
  else await new Promise<void>((resolve) => inLine.push(resolve));
  try {
    return await job();
  } finally {
    const next = inLine.shift();
    if (next) next();
    else free++;
  }
}
