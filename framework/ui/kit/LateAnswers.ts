import { gathered } from '../../common/utils/gathered';
import { events } from '../../core/constants';
import { eventEmitter } from '../../core/eventEmitter';
import { listen } from './follow';

/**
 * Brings a screen what the server says after a read had to go on without it. The answer of a silent server is kept, and is
 * shown from there: a read of its own would come too late again. Without a network nobody has asked, so the screen reads
 * anew once there is one.
 */
export class LateAnswers {
  readonly #show: () => void;
  readonly #readAgain: () => void;
  #reads = 0;
  #isNoted = false;

  constructor(show: () => void, readAgain: () => void) {
    this.#show = show;
    this.#readAgain = readAgain;
  }

  /** Follows the requests that name this id. Gives the function that ends it. */
  follow(id: string): () => void {
    const atAnswers = gathered(() => this.#take());
    const isOwn = (request: string): boolean => request.toUpperCase().includes(id.toUpperCase());
    const stop = listen(eventEmitter, {
      [events.reads.answeredLate]: (request: string) => isOwn(request) && atAnswers.ask(),
      [events.network.online]: this.#readAgain,
    });
    return () => {
      stop();
      atAnswers.stop();
      this.#isNoted = false;
    };
  }

  /** Lets the screen's own read end first: one that shows less must not take its place. */
  async during<T>(read: () => Promise<T>): Promise<T> {
    this.#reads++;
    try {
      return await read();
    } finally {
      this.#reads--;
      if (this.#isNoted) this.#take();
    }
  }

  #take(): void {
    this.#isNoted = this.#reads > 0;
    if (!this.#isNoted) this.#show();
  }
}
