import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { withGatewayToken } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { events } from '../constants';
import { environment } from '../environment';
import { isUnanswered, ServerAndCacheError, ZelkError } from '../errors';
import { eventEmitter } from '../eventEmitter';
import { logger } from '../log/logger';
import { isOnline } from '../net/connectivity';
import { DEFAULT_TIMEOUT_MS, type HttpAnswer, noAnswer, sendRequest } from '../net/http';
import { serverProof } from '../net/serverProof';
import { silence } from '../net/silence';
import { watchForSilence, whenAnswering } from '../net/silenceWatch';
import { serversNeeded } from '../net/usableServer';
import type { ReadResult, RequestOptions, Signer } from '../types';
import { noteOrigin } from './answerOrigin';
import { readLocks } from './readLocks';
import { type ReadRules, rulesOf } from './readModes';
import { cacheKey, keepUnlessNewer, readKept } from './responseCache';
import { atOnce, inTurn, noteAnswered, pauseBeforeResend, resendsLeft, takingAlong } from './takingAlong';

/*
 * A read in the usual mode; `readModes` says which exits the other modes leave out.
 *
 *   asked ─┬─ the kept answer holds an unsent change ─────────► KEPT ANSWER
 *          ├─ offline ────────────────────────────────────────► KEPT ANSWER, or failure
 *          ├─ the server is silent ───────────────────────────► KEPT ANSWER, or failure; sent when it answers again
 *          └─ sign, send ─┬─ answered ─ keep it ──────────────► SERVER'S ANSWER
 *                         ├─ failed ──────────────────────────► KEPT ANSWER, or failure; a lost one is sent once more
 *                         ├─ overdue, and an answer is kept ──► KEPT ANSWER;             the late answer is kept
 *                         └─ the server falls silent ─────────► KEPT ANSWER, or failure; the late answer is kept
 *
 * Whoever shows a kept answer hears by `answeredLate` that the late one is there.
 */

/** What a refusal keeps from being taken along is missed only when nobody can ask for it any more. */
const TRIES_FOR_LATER = 5;

/** A lost read is sent once more after this time: by then it is known whether the server is silent. */
const AFTER_LOSS_MS = 5_000;

const asItIs: Signer = (options, send) => send(options);

/** Reads from the server or the kept answers, as the mode says. The time that `sign` takes counts as waiting. */
export function read<T = unknown>(options: RequestOptions, sign = asItIs): Promise<ReadResult<T>> {
  return new Reading(options, sign, false).run().then(noteOrigin) as Promise<ReadResult<T>>;
}

/** A read that `cancelAllOngoingRequests` stops. */
export function readWithAbort<T = unknown>(options: RequestOptions, sign = asItIs): Promise<ReadResult<T>> {
  return new Reading(options, sign, true).run().then(noteOrigin) as Promise<ReadResult<T>>;
}

const dayOf = (time: number): string => new Date(time).toDateString();

/** Owner and key of each read that waits for its silent server. A screen may ask for the same one many times. */
const postponed = new Set<string>();

class Reading {
  readonly #options: RequestOptions;
  readonly #sign: Signer;
  readonly #canAbort: boolean;
  readonly #key: string;
  /** The user who asked; another one may sign in before the answer comes. */
  readonly #owner = currentOwner();
  #sentAt = 0;
  /** The caller had to go on without the server's answer. */
  #isLate = false;

  constructor(options: RequestOptions, sign: Signer, canAbort: boolean) {
    this.#options = options;
    this.#sign = sign;
    this.#canAbort = canAbort;
    this.#key = cacheKey(options);
  }

  async run(): Promise<ReadResult> {
    const rules = rulesOf(this.#options);
    if (!rules) return this.#fromCache();
    if (rules.takesKept === 'AT_ONCE') {
      const kept = await this.#keptIfReadable();
      // What the server fills in for a new record may go by the date.
      if (kept && dayOf(Date.parse(kept.timestamp)) === dayOf(environment.now())) {
        this.#ask(rules).catch(() => undefined); // the caller has had its answer
        return kept;
      }
    }
    const recent = await this.#recent(rules);
    if (recent) return recent;
    if (!rules.isForLater) return atOnce(() => this.#ask(rules));
    // Another read for later may have brought the answer while this one waited for its turn.
    return inTurn(async () => (await this.#recent(rules)) ?? this.#ask(rules));
  }

  /** A recent answer, with which nobody needs to ask. */
  async #recent({ takesRecent }: ReadRules): Promise<ReadResult | undefined> {
    if (!takesRecent || readLocks.has(this.#key, this.#owner)) return undefined;
    const kept = await this.#keptIfReadable();
    return kept && takingAlong.counts(Date.parse(kept.timestamp)) ? kept : undefined;
  }

  async #ask(rules: ReadRules): Promise<ReadResult> {
    if (rules.takesKept === 'NEVER') return this.#fromServerInTime(rules);
    const changed = await this.#withLocalChange();
    if (changed) return changed;
    try {
      const answer = await this.#fromServerInTime(rules);
      return (await this.#withLocalChange()) ?? answer; // made while the answer was on its way
    } catch (error) {
      this.#isLate = true;
      return this.#fromCache(error as Error);
    }
  }

  /** The server's answer. Rejects as soon as the rules say that the caller has waited enough. */
  async #fromServerInTime({ takesKept, endsOnSilence }: ReadRules): Promise<ReadResult> {
    if (!isOnline()) throw offline();
    const servers = serversNeeded(this.#options);
    const canTakeKept = async (): Promise<boolean> =>
      takesKept === 'WHEN_OVERDUE' && (await this.#keptIfReadable()) !== undefined;
    const unanswered = (): Error => noAnswer(`${this.#key.split('?')[0]} is not answered`);
    if (servers.some(silence.isSilent) && (endsOnSilence || (await canTakeKept()))) {
      if (takesKept !== 'NEVER') void this.#refreshWhenAnswering(servers);
      throw unanswered();
    }
    const watch = watchForSilence(servers);
    return new Promise<ReadResult>((resolve, reject) => {
      this.#fromServer()
        .finally(watch.end)
        .then(resolve, (error: unknown) => {
          reject(error);
          if (takesKept !== 'NEVER' && isUnanswered(error))
            environment.schedule(() => void this.#refreshWhenAnswering(servers), AFTER_LOSS_MS);
        });
      void watch.overdue.then(async () => (await canTakeKept()) && reject(unanswered()));
      if (endsOnSilence) void watch.silent.then(() => reject(unanswered()));
    });
  }

  /** A very slow server is silent again and again; without this the later reads of a row would never reach it. */
  async #refreshWhenAnswering(servers: readonly string[]): Promise<void> {
    const id = `${this.#owner} ${this.#key}`;
    if (!this.#mayKeep || this.#canAbort || postponed.has(id)) return;
    postponed.add(id);
    const isAnswering = await whenAnswering(servers, this.#options.timeout || DEFAULT_TIMEOUT_MS);
    // Without credentials it could only be refused, and that may end the next sign-in.
    if (isAnswering && !areAuthenticatedRequestsLocked()) await this.#fromServer().catch(() => undefined); // the caller has had its answer
    postponed.delete(id);
  }

  async #fromServer(isAskedAgain = false): Promise<ReadResult> {
    const beside = Promise.resolve(this.#options.zelk?.askBeside?.()).catch((error: unknown) =>
      noAnswer(`The answer to ${this.#key.split('?')[0]} lacks what it is read by: ${String(error)}`),
    );
    const { body } = await this.#sign(this.#options, (signed) => this.#send(signed));
    if (!this.#isWellFormed(body)) {
      const reason = `The answer to ${this.#key.split('?')[0]} is malformed`;
      throw noAnswer(reason, 'parsererror', reason);
    }
    if (body === null || body === '') {
      if (!(await serverProof.isThere(this.#options)))
        throw noAnswer(`The answer to ${this.#key.split('?')[0]} is empty, and may come from the network`);
      // The network may have opened since. Before a kept answer is given up for that, the server is asked again.
      if (!isAskedAgain && (await this.#keptIfReadable())?.body) return this.#fromServer(true);
    }
    const timestamp = new Date(this.#sentAt).toISOString();
    const more = await beside;
    if (more instanceof Error) throw more; // the body's own failure is told first
    const whole = more ? { ...Object(body), ...more } : body;
    if (this.#mayKeep && !readLocks.has(this.#key, this.#owner)) {
      await keepUnlessNewer(this.#key, whole, timestamp, this.#owner).catch((error: unknown) =>
        logger.warn(`ZELK | An answer could not be kept: ${String(error)}`),
      );
      if (this.#isLate) eventEmitter.emit(events.reads.answeredLate, this.#key);
    }
    return { body: whole, timestamp, isKept: false };
  }

  /** Signing, or a silent server, may have taken long enough for the network or the user to change. */
  async #send(signed: RequestOptions): Promise<HttpAnswer> {
    const isForLater = rulesOf(this.#options)?.isForLater ?? false;
    for (let resend = 0; ; resend++) {
      if (!isOnline()) throw offline();
      if (currentOwner() !== this.#owner) throw noAnswer('Another user has signed in', 'abort', 'abort');
      this.#sentAt = environment.now();
      try {
        const answer = await serverProof.hear(
          this.#options,
          () => sendRequest(withGatewayToken(signed), { canAbort: this.#canAbort }),
          isForLater ? TRIES_FOR_LATER : undefined,
        );
        if (isForLater) noteAnswered(true);
        return answer;
      } catch (error) {
        const isSilent = serversNeeded(this.#options).some(silence.isSilent);
        if (isForLater && !isUnanswered(error)) noteAnswered(true);
        if (!isForLater || !isUnanswered(error) || isSilent) throw error;
        if (resend >= resendsLeft()) {
          noteAnswered(false);
          throw error;
        }
      }
      await pauseBeforeResend(resend);
    }
  }

  /** The kept answer while it holds a change that the server does not know yet. */
  async #withLocalChange(): Promise<ReadResult | undefined> {
    return readLocks.has(this.#key, this.#owner) ? this.#keptIfReadable() : undefined;
  }

  async #fromCache(serverError?: Error): Promise<ReadResult> {
    let cacheError: Error | undefined;
    try {
      const kept = await this.#kept();
      if (kept) return serverError ? { ...kept, serverError } : kept;
    } catch (error) {
      cacheError = error as Error;
    }
    cacheError ??= new ZelkError('Found no user data results');
    throw new ServerAndCacheError(serverError?.message ?? cacheError.message, serverError, cacheError);
  }

  /** Gives the kept answer to those who can do without it: the server's replaces one that cannot be read. */
  #keptIfReadable(): Promise<ReadResult | undefined> {
    return this.#kept().catch(() => undefined);
  }

  async #kept(): Promise<ReadResult | undefined> {
    const kept = this.#isGet ? await readKept(this.#key, undefined, this.#owner) : undefined;
    return kept && this.#isWellFormed(kept.body) ? { ...kept, isKept: true } : undefined;
  }

  #isWellFormed(body: unknown): boolean {
    return this.#options.zelk?.isWellFormed?.(body) ?? true;
  }

  get #isGet(): boolean {
    return (this.#options.type ?? 'GET') === 'GET';
  }

  get #mayKeep(): boolean {
    const { cache, persistInCache } = this.#options.zelk ?? {};
    return this.#isGet && cache !== false && persistInCache !== false;
  }
}

const offline = (): Error => noAnswer('The device is offline');
