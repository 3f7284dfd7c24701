/*
 * Keeps fresh ids in memory, each standing for a subject for ten minutes. A ticket can be read
 * repeatedly until then.
 */
import type { Demo } from '../Demo';

const lifeMs = 10 * 60_000;

/** Short-lived names for things that may be read without a sign-in. */
export class Tickets {
  readonly #demo: Pick<Demo, 'clock' | 'newId'>;
  readonly #tickets = new Map<string, { subject: string; endsAt: number }>();

  constructor(demo: Pick<Demo, 'clock' | 'newId'>) {
    this.#demo = demo;
  }

  of(subject: string): string {
    const now = this.#demo.clock.now();
    // Ended tickets are swept only here, so `read` has to compare the time itself.
    for (const [ticket, { endsAt }] of this.#tickets) if (endsAt <= now) this.#tickets.delete(ticket);
    const ticket = this.#demo.newId();
    this.#tickets.set(ticket, { subject, endsAt: now + lifeMs });
    return ticket;
  }

  read(ticket: string): string | undefined {
    const found = this.#tickets.get(ticket);
    return found && found.endsAt > this.#demo.clock.now() ? found.subject : undefined;
  }
}
