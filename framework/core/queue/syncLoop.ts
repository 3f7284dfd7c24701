import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { currentOwner } from '../auth/owner';
import { environment } from '../environment';
import { logger } from '../log/logger';
import { isOnline } from '../net/connectivity';
import { serverProof } from '../net/serverProof';
import { hooks } from './hooks';
import { mark } from './mark';
import { mustWait } from './mustWait';
import { deliverOutcomesOf, deliverOutcomesSoon } from './outcomes';
import { Pauses } from './Pauses';
import { firstEvent, queuesThatWaitFor, queuesToSend } from './queueTables';
import type { Answer } from './request';
import { sendEvent } from './sendEvent';
import { sideBySide } from './sideBySide';
import { mayHaveArrived, type StoredEvent } from './storedEvent';
import { pollSettings, pollTransaction } from './transactionPoll';
import { unsentChanges } from './unsentChanges';

/*
 * Each queue has a loop of its own that runs while there is something to do. A loop looks at the first event, takes
 * one step with it and looks again. It is asked to when something was queued, given up or resent, at the start, online,
 * signed in, and when the queue it waited for is empty.
 *
 *   asked ──► FIRST EVENT ◄─────────────────────────────────────────┐
 *               │                                                   │
 *               ├─ none, stopped; offline, signed out ──────────────┼──► REST until asked
 *               ├─ waits for another queue ─────────────────────────┼──► REST until asked
 *               ├─ cannot be read ─ mark it ────────────────────────┤
 *               ├─ obsolete ─ give it up; nobody says ─ pause, ─────┤
 *               │              but not for ever                     │
 *               ├─ has to follow others ─ pause until one of them ──┤
 *               │              has ended, or longer ones            │
 *               ▼                                                   │
 *             POLL its transaction; or tell the records what became │
 *             of the earlier events, count the post and SEND        │
 *               │                                                   │
 *               ├─ TAKEN ──────────────── note the transaction ─────┤
 *               ├─ COMPLETED ──────────── remove the event ─────────┤
 *               ├─ FORGOTTEN ──────────── drop the transaction ─────┤
 *               ├─ LOST ───────────────── remove the event, tell ───┤
 *               ├─ DOUBTFUL ───────────── send again at once ───────┤
 *               ├─ PENDING ────────────── pause ────────────────────┤
 *               ├─ UNANSWERED, NOT_SENT ─ growing pause ────────────┤
 *               ├─ UNCLEAR ────────────── growing pause ────────────┤
 *               ├─ UNAUTHORIZED ───────── renew the credentials; ───┘
 *               │                         the third time, ask about the user: one who is accepted was not meant
 *               └─ REFUSED; PENDING or UNCLEAR too often ─ stop it ────► REST until resent
 *
 * When the device cannot note what came of a step, on a full disk for example, it tries again after a minute.
 * An event stays first in its queue until it is completed. An app that is closed in between takes its last step
 * again at the next start and never skips one; the server takes a repeated save as the same one, and is asked first for what
 * it would make twice.
 */

const PAUSE_WHEN_NOT_NOTED_MS = 60_000;
const TRIES_WHEN_UNAUTHORIZED = 3;
const TRIES_WHEN_UNCLEAR = 5;
const TRIES_WHEN_NOT_TOLD = 7;

interface Loop {
  readonly queueId: string;
  readonly pauses: Pauses;
  isAskedAgain: boolean;
  /** Whether the first event has to follow others: whoever asks the queue to go on then ends its pause. */
  isFollowing: boolean;
  /** Polls of the first event's transaction, or unclear checks of its arrival, so far. */
  polls: number;
  /** How often in a row a server that was there has not said whether the first event is obsolete. */
  notTold: number;
  /** Answers 401 in a row. */
  refusedCredentials: number;
  /** Whether the last answer may have been a network's. */
  isInDoubt: boolean;
  /** An answer that could not be noted. Nobody sends a change again and again because of a full disk. */
  notNoted?: { event: StoredEvent; answer: Answer };
}

/** What follows a step: the next one, at once or later, or rest until the queue is asked again. */
type Next = { inMs: number } | 'REST';
const AT_ONCE: Next = { inMs: 0 };

const loops = new Map<string, Loop>();

export const isSyncing = (queueId: string): boolean => loops.has(queueId);

/** Whether queues may send now. Nothing new goes out while older changes lie aside from a rebuild. */
export const maySend = (): boolean =>
  isOnline() && !areAuthenticatedRequestsLocked() && currentOwner() !== '' && !unsentChanges.lieAside();

/** Asks one queue to go on. */
export function syncQueue(queueId: string): void {
  const running = loops.get(queueId);
  if (running) {
    running.isAskedAgain = true;
    if (running.isFollowing) running.pauses.end();
  } else
    void emptyQueue({
      queueId,
      pauses: new Pauses(),
      isAskedAgain: false,
      isFollowing: false,
      polls: 0,
      notTold: 0,
      refusedCredentials: 0,
      isInDoubt: false,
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

/** Asks every queue to go on without waiting out its pause: the network is back, or the technician has asked. */
export function syncAllNow(): Promise<void> {
  for (const loop of loops.values()) {
    loop.refusedCredentials = 0;
    loop.pauses.end();
  }
  return syncAll();
}

/** Asks every queue to go on soon: a server answers again, though perhaps not to them. */
export function syncAllSoon(): Promise<void> {
  for (const loop of loops.values()) {
    loop.refusedCredentials = 0;
    loop.pauses.endSoon();
  }
  return syncAll();
}

async function emptyQueue(loop: Loop): Promise<void> {
  loops.set(loop.queueId, loop);
  for (;;) {
    loop.isAskedAgain = false;
    loop.isFollowing = false;
    const next = await sideBySide(() => takeStep(loop)).catch((error: unknown): Next => {
      logger.error(`ZELK | Queue ${loop.queueId} rests for a minute: ${String(error)}`);
      deliverOutcomesSoon(); // the step may have stored one before the database's answer was lost
      return { inMs: PAUSE_WHEN_NOT_NOTED_MS };
    });
    if (next === AT_ONCE) askFollowing();
    if (next === 'REST' && !loop.isAskedAgain) break;
    const isDue = loop.isFollowing && loop.isAskedAgain;
    if (next !== 'REST' && next.inMs && !isDue) await loop.pauses.wait(next.inMs);
  }
  loops.delete(loop.queueId);
}

/** Asks the queues whose first event follows others to go on: one of those may just have ended or stopped. */
function askFollowing(): void {
  for (const { queueId, isFollowing } of loops.values()) if (isFollowing) syncQueue(queueId);
}

async function takeStep(loop: Loop): Promise<Next> {
  if (!maySend()) return 'REST';
  const owner = currentOwner();
  const event = await firstEvent(owner, loop.queueId);
  if (!event) {
    for (const waiting of await queuesThatWaitFor(owner, loop.queueId)) syncQueue(waiting);
    return 'REST';
  }
  if (event.state === 'STOPPED') return 'REST';
  const { notNoted } = loop;
  if (notNoted && isAtSameStep(notNoted.event, event)) return note(loop, event, notNoted.answer);
  if (event.transactionId) return note(loop, event, await pollTransaction(event));
  if (await mustWait(event)) {
    syncQueue(event.dependedQueueId); // it may rest since before this event closed a ring
    return 'REST';
  }
  if (event.fault) {
    logger.error(`ZELK | ${event.fault}`);
    await mark.unreadable(event);
    return AT_ONCE;
  }
  await deliverOutcomesOf(event);
  const isObsolete = !mayHaveArrived(event) && (await hooks.isObsolete?.(event));
  if (isObsolete !== 'UNANSWERED') loop.notTold = 0;
  else if (await mayBeTold(event, loop)) return { inMs: loop.pauses.afterFailure() };
  if (isObsolete && isObsolete !== 'UNANSWERED') {
    await mark.givenUp(event, isObsolete === true ? undefined : { Error: isObsolete.reason });
    return AT_ONCE;
  }
  loop.isFollowing = true; // before it asks, so that it misses no end
  if (await hooks.mustFollow?.(event)) return { inMs: loop.pauses.afterFailure() };
  loop.isFollowing = false;
  // What must not be repeated is counted only as it leaves: a kill before that has printed nothing.
  const { isOnce } = event.ajaxOptions.zelk ?? {};
  const posted = isOnce ? { ...event, openPosts: event.openPosts + 1 } : await mark.posting(event);
  return posted ? note(loop, posted, await sendEvent(posted, loop.isInDoubt)) : AT_ONCE;
}

/** A server that is there, and leaves open again and again whether an event is obsolete, judges the event itself. */
const mayBeTold = async ({ ajaxOptions }: StoredEvent, loop: Loop): Promise<boolean> =>
  !(await serverProof.isThere(ajaxOptions)) || ++loop.notTold < TRIES_WHEN_NOT_TOLD;

const isAtSameStep = (one: StoredEvent, other: StoredEvent): boolean =>
  one.eventId === other.eventId &&
  one.openPosts === other.openPosts &&
  one.transactionId === other.transactionId;

async function note(loop: Loop, event: StoredEvent, answer: Answer): Promise<Next> {
  loop.notNoted = { event, answer };
  const next = await actOn(answer, event, loop);
  loop.notNoted = undefined;
  return next;
}

async function actOn(answer: Answer, event: StoredEvent, loop: Loop): Promise<Next> {
  const isPost = !event.transactionId;
  loop.isInDoubt = answer.is === 'DOUBTFUL';
  if (answer.is === 'DOUBTFUL') {
    await mark.notPosted(event);
    return AT_ONCE;
  }
  if (answer.is === 'UNANSWERED') return { inMs: loop.pauses.afterFailure() };
  if (answer.is === 'NOT_SENT' || answer.is === 'UNAUTHORIZED') {
    const chance = answer.is === 'UNAUTHORIZED' ? await renew(answer, event, loop) : 'LATER';
    if (typeof chance === 'object') return actOn(isPost ? chance : { is: 'PENDING' }, event, loop);
    if (isPost) await mark.notPosted(event);
    return chance === 'NOW' ? AT_ONCE : { inMs: loop.pauses.afterFailure() };
  }
  if (answer.is === 'UNCLEAR') {
    if (!answer.isPosted) await mark.notPosted(event);
    if (++loop.polls < TRIES_WHEN_UNCLEAR) return { inMs: loop.pauses.afterFailure() };
  }
  loop.pauses.reset();
  loop.notTold = 0;
  loop.refusedCredentials = 0;
  if (answer.is === 'PENDING' && ++loop.polls < pollSettings.count())
    return { inMs: pollSettings.intervalMs() };
  switch (answer.is) {
    case 'TAKEN':
      await mark.taken(event, answer.transactionId);
      break;
    case 'COMPLETED':
      await mark.sent(event);
      break;
    case 'FORGOTTEN':
      await mark.forgotten(event);
      break;
    case 'LOST':
      await mark.lost(event);
      break;
    case 'PENDING':
    case 'UNCLEAR':
      await mark.timedOut(event);
      break;
    case 'REFUSED':
      await mark.refused(event, answer.response);
  }
  loop.polls = 0;
  return AT_ONCE;
}

/**
 * Renews refused credentials, and gives when to try again. Once they were refused too often, the server is asked about the
 * user. If it accepts the user, it has refused this request alone.
 */
async function renew(
  { credentials, response }: Extract<Answer, { is: 'UNAUTHORIZED' }>,
  { owner }: StoredEvent,
  loop: Loop,
): Promise<'NOW' | 'LATER' | Answer> {
  if (currentOwner() !== owner) return 'NOW'; // the next step is the new user's
  if (++loop.refusedCredentials >= TRIES_WHEN_UNAUTHORIZED) {
    const word = await hooks.confirmSignIn?.();
    return word === 'ACCEPTED' && currentOwner() === owner ? { is: 'REFUSED', response } : 'LATER';
  }
  const isRenewed = (await hooks.renewCredentials?.(credentials)) ?? true;
  if (!isRenewed) loop.refusedCredentials = 0;
  return isRenewed ? 'NOW' : 'LATER';
}
