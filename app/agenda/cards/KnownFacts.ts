import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { isRefused } from 'tavrin-common/common/lists/transactionStatus';
import { environment } from 'tavrin-common/core/environment';
import { statusWork } from '../../status/statusWork';
import type { AgendaCard } from './AgendaCard';
import { CardFactsStore } from './CardFactsStore';
import { textOn } from './cardRecords';

const SIDE_BY_SIDE = 5;

/** What reads the facts is far larger than the cards, and they don't wait for it. */
const loadReaders = () => import('./cardFacts');
type Read = Awaited<ReturnType<typeof loadReaders>>['readSignsTogether'];

/** Reads the facts of the listed cards into `CardFactsStore`. */
export class KnownFacts {
  /** The latest question about each card: the answer to an earlier one may come later. */
  readonly #lastQuestion = new Map<string, object>();
  #waiting: AgendaCard[] = [];
  #isAsking = false;

  /** Reads what the device knows: the unsent changes of the cards. A receipt is looked at again once it should have left. */
  async readDevice(cards: readonly AgendaCard[]): Promise<void> {
    const { readCachedCounts, readSafetyCheck, readTransactionState, RECEIPT_MS } = await loadReaders();
    const facts = await readCachedCounts(cards);
    CardFactsStore.take(facts);
    // What is refused shows before the server has answered. The rows alone also tell of what was mended.
    for (const card of cards) {
      const isKnown = 'transactions' in CardFactsStore.of(card.PrimaryKey);
      if (isKnown || !isRefused({ requestStatus: textOn(card, 'requestStatus') })) continue;
      const { facts: log } = await readTransactionState(card, 'ONLY_FROM_CACHE');
      CardFactsStore.take([[card.PrimaryKey, log]]);
    }
    // An unsent change may report the safety check. The server's word on that comes later.
    for (const card of cards) {
      const { cachedCount, safetyCheck } = CardFactsStore.of(card.PrimaryKey);
      if (!cachedCount || safetyCheck !== 'Due') continue;
      const { facts: check } = await readSafetyCheck(card, 'ONLY_FROM_CACHE');
      CardFactsStore.take([[card.PrimaryKey, check]]);
    }
    if (facts.some(([, { isBeingReceived }]) => isBeingReceived))
      environment.schedule(() => void this.readDevice(cards), RECEIPT_MS);
  }

  /** Asks the server about these cards as far as that is due, in their order and a few at a time. */
  async askServer(cards: readonly AgendaCard[]): Promise<void> {
    const { readSigns, readSignsTogether } = await loadReaders();
    this.#waiting = cards.filter(({ PrimaryKey }) => CardFactsStore.isDue(PrimaryKey));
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
  async askAbout(card: AgendaCard): Promise<void> {
    const { readSigns } = await loadReaders();
    if (CardFactsStore.isDue(card.PrimaryKey)) await this.#ask([card], readSigns);
  }
  stop(): void {
    this.#waiting = [];
  }

  async #ask(cards: readonly AgendaCard[], read: Read): Promise<void> {
    const keys = cards.map(({ PrimaryKey }) => PrimaryKey);
    for (const key of keys) this.#lastQuestion.set(key, cards);
    const doubted = new Set(keys.filter((key) => CardFactsStore.isDoubted(key)));
    // What the device says in the server's place holds only until that can be asked.
    const isAsked = ZelkUtils.isServerUsable();
    if (isAsked) CardFactsStore.noteAsked(...keys);
    const { facts, unanswered } = await read(cards, doubted, (key) => CardFactsStore.of(key));
    const isLatest = (key: string): boolean => this.#lastQuestion.get(key) === cards;
    CardFactsStore.take(facts.filter(([key]) => isLatest(key)));
    if (isAsked) CardFactsStore.doubt(...unanswered.filter(isLatest));
  }
}
