import { withGatewayToken } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { constants } from '../constants';
import { environment } from '../environment';
import { ServerAndCacheError, ServerError, ZelkError } from '../errors';
import { logger } from '../log/logger';
import { isOnline } from '../net/connectivity';
import { sendRequest } from '../net/http';
import type { ReadResult, RequestOptions } from '../types';
import { readLocks } from './readLocks';
import { cacheKey, keep, readKept } from './responseCache';

/** The mode in the options' `zelk` decides between network and kept answers. */
export function read<T = unknown>(options: RequestOptions): Promise<ReadResult<T>> {
  return new Reading(options, false).run() as Promise<ReadResult<T>>;
}

/** `cancelAllOngoingRequests` stops it. */
export function readWithAbort<T = unknown>(options: RequestOptions): Promise<ReadResult<T>> {
  return new Reading(options, true).run() as Promise<ReadResult<T>>;
}

class Reading {
  readonly #options: RequestOptions;
  readonly #canAbort: boolean;
  readonly #key: string;
  /** Whoever asked; another user may sign in before the answer comes. */
  readonly #owner = currentOwner();

  constructor(options: RequestOptions, canAbort: boolean) {
    this.#options = options;
    this.#canAbort = canAbort;
    this.#key = cacheKey(options);
  }

  async run(): Promise<ReadResult> {
    const mode = this.#options.zelk?.mode;
    if (mode === constants.readModes.onlyFromCache) return this.#fromCache();
    if (mode === constants.readModes.onlyFromNetwork) return this.#fromNetwork();
    const changed = await this.#withLocalChange();
    if (changed) return changed;
    try {
      const answer = await this.#fromNetwork();
      return (await this.#withLocalChange()) ?? answer; // made while the answer was on its way
    } catch (error) {
      return this.#fromCache(error as Error);
    }
  }

  /** The kept answer while it holds a change that the server does not know yet. */
  async #withLocalChange(): Promise<ReadResult | undefined> {
    if (!this.#isGet || !readLocks.has(this.#key, this.#owner)) return undefined;
    return readKept(this.#key, undefined, this.#owner).catch(() => undefined);
  }

  async #fromCache(serverError?: Error): Promise<ReadResult> {
    let cacheError = new ZelkError('Found no user data results');
    try {
      const kept = this.#isGet ? await readKept(this.#key, undefined, this.#owner) : undefined;
      if (kept) return serverError ? { ...kept, serverError } : kept;
    } catch (error) {
      cacheError = error as Error;
    }
    throw new ServerAndCacheError(serverError?.message ?? cacheError.message, serverError, cacheError);
  }

  async #fromNetwork(): Promise<ReadResult> {
    if (!isOnline()) {
      throw new ServerError('The device is offline', { status: 0, statusText: '', textStatus: 'error' });
    }
    const { body } = await sendRequest(withGatewayToken(this.#options), { canAbort: this.#canAbort });
    const timestamp = new Date(environment.now()).toISOString();
    if (this.#mayKeep && !readLocks.has(this.#key, this.#owner)) {
      await keep(this.#key, body, undefined, this.#owner).catch((error: unknown) =>
        logger.warn(`ZELK | An answer could not be kept: ${String(error)}`),
      );
    }
    return { body, timestamp };
  }

  get #isGet(): boolean {
    return (this.#options.type ?? 'GET') === 'GET';
  }

  get #mayKeep(): boolean {
    const { cache, persistInCache } = this.#options.zelk ?? {};
    return this.#isGet && cache !== false && persistInCache !== false;
  }
}
