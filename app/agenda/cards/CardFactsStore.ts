import { PENDING_RECORDS_CHANGED } from 'tavrin-common/common/cache/changeRecords';
import { environment } from 'tavrin-common/core/environment';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { type ActionHandlers, Store } from 'tavrin-common/stores/Store';
import { listen } from 'tavrin-common/ui/kit/follow';

/** What a card shows beside its row. */
export interface CardFacts {
  readonly transactions?: 'Failed' | 'Pending';
  /** How its safety check stands; absent without one. */
  readonly safetyCheck?: 'Due' | 'Reported';
  /** The unsent changes without drafts: none while that is a fresh receipt alone. Undefined when they could not be counted. */
  readonly cachedCount?: number;
  /** The app is about to tell the office by itself that the technician has the job. */
  readonly isBeingReceived?: boolean;
  /** Some of them wait for the next status that sends all. */
  readonly waitsForStatus?: boolean;
  /** One of them was refused, and holds up what follows until the technician corrects it or gives it up. */
  readonly isHeldUp?: boolean;
  /** What stays on the device until the technician makes more of it than a draft. */
  readonly draftCount?: number;
  /** Travel or labor is being reported by itself. */
  readonly isTimeRunning?: boolean;
}
/** Facts by the card's key. What a read leaves out stays as it was. */
export type FactsByCard = readonly (readonly [primaryKey: string, facts: CardFacts])[];

/** So long the server's word on a card's signs holds. */
export const VALID_MS = 300_000;

const NONE: CardFacts = {};

/** What the cards show beside their rows. It outlives the agenda's screen, so a return to it has nothing to ask. */
class CardFactsOfUser extends Store {
  readonly #state = this.hold(() => ({
    byCard: new Map<string, CardFacts>(),
    /** When the server was asked about each card's signs, in epoch ms. 0: something has happened to them since. */
    askedAt: new Map<string, number>(),
    /** Something has left since the app was started, and a log that was read before it does not tell of that. */
    hasSent: false,
  }));

  constructor() {
    super();
    // Most changes have queues of their own, which name no card, and are sent while the agenda is closed.
    // A look at the signs empties outdated safety results itself, and must not lead to the next look.
    const onOutcome = ({ queueEvent }: QmSyncEventPayload): void => {
      if (queueEvent.url.includes('/ClearReportedValue?')) return;
      this.#state.set({ hasSent: true });
      this.doubt(...this.#state.askedAt.keys());
    };
    listen(eventEmitter, {
      QM_SYNC_WITH_SUCCESS: onOutcome,
      QM_SYNC_STOPPED_SINCE_ERROR: onOutcome,
      QM_SYNC_STOPPED_SINCE_TIMEOUT: onOutcome,
      // What was refused may be mended by that, which the device knows without the server.
      [PENDING_RECORDS_CHANGED]: () => this.#lookAgain(({ transactions }) => transactions === 'Failed'),
    });
  }

  protected override readonly handlers: ActionHandlers = {
    ON_SAFETY_CHECK_PASSED: () => this.#lookAgain(),
  };

  /** Makes the cards with such facts due for another look. A doubt, which is 0, stays one. */
  #lookAgain(isMeant: (facts: CardFacts) => boolean = () => true): void {
    for (const [key, at] of this.#state.askedAt)
      if (at && isMeant(this.of(key))) this.#state.askedAt.delete(key);
  }

  /** The record of a card stays the same object until one of its facts changes. */
  of(primaryKey: string): CardFacts {
    return this.#state.byCard.get(primaryKey) ?? NONE;
  }
  take(facts: FactsByCard): void {
    const { byCard } = this.#state;
    const news = facts.filter(([key, read]) => {
      const known: Readonly<Record<string, unknown>> = { ...byCard.get(key) };
      return Object.entries(read).some(([name, value]) => value !== known[name]);
    });
    for (const [key, read] of news) byCard.set(key, { ...byCard.get(key), ...read });
    if (news.length) this.changed();
  }

  isDue(primaryKey: string): boolean {
    const askedAt = this.#state.askedAt.get(primaryKey) ?? 0;
    const age = environment.now() - askedAt;
    return age < 0 || age >= VALID_MS;
  }
  /** Whether only a new answer of the server's will do. */
  isDoubted(primaryKey: string): boolean {
    const askedAt = this.#state.askedAt.get(primaryKey);
    return askedAt === 0 || (askedAt === undefined && this.#state.hasSent);
  }
  noteAsked(...primaryKeys: readonly string[]): void {
    for (const key of primaryKeys) this.#state.askedAt.set(key, environment.now());
  }
  /** Makes the next look at these cards ask the server anew. */
  doubt(...primaryKeys: readonly string[]): void {
    for (const key of primaryKeys) this.#state.askedAt.set(key, 0);
  }
}
export const CardFactsStore = new CardFactsOfUser();
