import { type Item, withNames } from './model';

/** What has happened in a run, and the first law that was broken. */
export class Diary {
  readonly #lines: string[] = [];
  #broken: string | undefined;

  note(line: string): void {
    if (!this.#broken) this.#lines.push(line);
  }

  /** Notes a broken law, if there is one. Throwing here would look to the app like a fault of the network. */
  blame(who: Item | string, law: string | undefined | false): void {
    if (law) this.#broken ??= `${typeof who === 'string' ? who : who.id} ${law}`;
  }

  throwIfBroken(): void {
    if (this.#broken) throw new Error(withNames(`${this.#broken}\n\n${this.#lines.join('\n')}`));
  }
}
