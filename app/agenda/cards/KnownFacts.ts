import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { statusWork } from '../../status/statusWork';
import type { AgendaCard } from './AgendaCard';
import {
  type CardFacts,
  type FactsByCard,
  readCachedCounts,
  readSignatures,
  readSigns,
  readSignsTogether,
} from './cardFacts';

const SIDE_BY_SIDE = 5;
const NONE: CardFacts = {};

/** The facts of the listed cards. A card's record stays the same object until one of its facts changes. */
export class KnownFacts {
  readonly #byCard = new Map<string, CardFacts>();
  /** The cards whose signs the server was asked for. A row that changes gets a new card, and so is asked again. */
  #asked = new WeakSet<AgendaCard>();
  /** The latest question about each card: the answer to an earlier one may come later. */
  readonly #lastQuestion = new Map<string, object>();
  #waiting: AgendaCard[] = [];
  #isAsking = false;
  readonly #onChange: () => void;

  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  of({ PrimaryKey }: AgendaCard): CardFacts {
    return this.#byCard.get(PrimaryKey) ?? NONE;
  }

  /** Reads what the device knows: the unsent changes of all cards, and the signatures of those that can be approved. */
  async readDevice(cards: readonly AgendaCard[], approvable: readonly AgendaCard[]): Promise<void> {
    const facts = await Promise.all([readCachedCounts(cards), readSignatures(approvable)]);
    this.#take(facts.flat());
  }

  /** Asks the server about the cards that it was not asked about yet, in their order and a few at a time. */
  async askServer(cards: readonly AgendaCard[]): Promise<void> {
    this.#waiting = cards.filter((card) => !this.#asked.has(card));
    if (this.#isAsking) return;
    this.#isAsking = true;
    const isTogether = IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData');
    while (this.#waiting.length) {
      const next = this.#waiting.splice(0, isTogether ? this.#waiting.length : SIDE_BY_SIDE);
      await this.#ask(next, isTogether ? readSignsTogether : readSigns);
      await statusWork.ended(); // the answers are stored, and the technician's change would wait behind them
    }
    this.#isAsking = false;
  }
  askAbout(card: AgendaCard): Promise<void> {
    return this.#ask([card], readSigns);
  }

  /** Makes the next `askServer` ask about this card again; without one, about all. */
  doubt(card?: AgendaCard): void {
    if (card) this.#asked.delete(card);
    else this.#asked = new WeakSet();
  }
  stop(): void {
    this.#waiting = [];
  }

  async #ask(cards: readonly AgendaCard[], read: typeof readSigns): Promise<void> {
    for (const card of cards) {
      this.#asked.add(card);
      this.#lastQuestion.set(card.PrimaryKey, cards);
    }
    const facts = await read(cards);
    this.#take(facts.filter(([key]) => this.#lastQuestion.get(key) === cards));
  }

  #take(facts: FactsByCard): void {
    const news = facts.filter(([key, read]) => {
      const known: Readonly<Record<string, unknown>> = { ...this.#byCard.get(key) };
      return Object.entries(read).some(
        ([name, value]) => (value || undefined) !== (known[name] || undefined),
      );
    });
    for (const [key, read] of news) this.#byCard.set(key, { ...this.#byCard.get(key), ...read });
    if (news.length) this.#onChange();
  }
}
