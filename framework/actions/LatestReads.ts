import { askedIn, type Place } from '../common/dispatch/visits';
import { announce, type Outcome } from './announce';

interface Read<T> {
  /** Names the read in the log. */
  readonly what: string;
  /** Reads with the same key replace each other, such as those of one list. */
  readonly key?: string;
  /** True for a further page: it belongs to the last read instead of replacing it. */
  readonly continues?: boolean;
  /** Asks `isLatest` before it writes anything, and gives undefined when it has given up. */
  work(isLatest: () => boolean): Promise<T | undefined>;
  done(result: T): void;
  failed(error: Error): void;
}

/**
 * Lets only the last of several reads count. Answers come in any order, and a slow one would show the sub-filter or the
 * record that the technician has just left. None counts once the place is left that they were asked from.
 */
export class LatestReads {
  readonly #place: Place;
  readonly #counts = new Map<string, number>();

  constructor(place: Place = 'user') {
    this.#place = place;
  }

  /** The reads that are under way count no more. */
  dropAll(): void {
    for (const [key, count] of this.#counts) this.#counts.set(key, count + 1);
  }

  /** Begins a read, and gives the test of whether it still counts. */
  begin(read: Pick<Read<unknown>, 'key' | 'continues'> = {}): () => boolean {
    const key = read.key?.toUpperCase() ?? '';
    const own = (this.#counts.get(key) ?? 0) + (read.continues ? 0 : 1);
    this.#counts.set(key, own);
    const isStillThere = askedIn(this.#place);
    return () => this.#counts.get(key) === own && isStillThere();
  }

  /** Works like `announce`. A read that a later one has replaced announces nothing, and its result is undefined. */
  async announce<T>(read: Read<T>): Promise<Outcome<T | undefined>> {
    const isLatest = this.begin(read);

    const outcome = await announce(read.what, () => read.work(isLatest));
    if (!isLatest()) return { ok: true, result: undefined };
    if (!outcome.ok) read.failed(outcome.error);
    else if (outcome.result !== undefined) read.done(outcome.result);
    return outcome;
  }
}
