import { environment } from '../environment';

const FIRST_MS = 5_000;
const LONGEST_PAUSE_MS = 300_000;
/** So many in vain make the pause before the next try longer. */
const MOST_COMEBACKS = 3;

/** The pauses of one queue's loop, or of whatever else is tried again and again. */
export class Pauses {
  readonly #longestMs: number;
  #failures = 0;
  /** How often a silent server has answered again since the last success. */
  #comebacks = 0;
  #wake: (() => void) | undefined;

  constructor(longestMs = LONGEST_PAUSE_MS) {
    this.#longestMs = longestMs;
  }

  /** Gives the length of the pause after one more failure in a row: twice the last, up to the longest. */
  afterFailure(): number {
    return Math.min(FIRST_MS * 2 ** this.#failures++, this.#longestMs);
  }

  /** Lets the next failure count as the first. */
  reset(): void {
    this.#failures = 0;
    this.#comebacks = 0;
  }

  wait(ms: number): Promise<void> {
    return new Promise((resolve) => {
      const wake = (): void => {
        this.#wake = undefined;
        cancel();
        resolve();
      };
      const cancel = environment.schedule(wake, ms);
      this.#wake = wake;
    });
  }

  /** Ends the pause that is running, because there is reason to think that the next try will work. */
  end(): void {
    this.reset();
    this.#wake?.();
  }

  /**
   * Ends it because a silent server answers again: at once and, as long as that is in vain, later each time. Some lines let
   * small requests through and lose each change. A try that is under way may be lost with the silence, and is followed by
   * the next one just as soon.
   */
  endSoon(): void {
    const inVain = Math.min(this.#comebacks++, MOST_COMEBACKS);
    this.#failures = Math.min(this.#failures, inVain);
    const wake = this.#wake;
    if (!inVain) wake?.();
    else environment.schedule(() => this.#wake === wake && wake?.(), FIRST_MS * 2 ** inVain);
  }
}
