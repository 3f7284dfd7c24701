import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { AgendaRow } from '../../base/state/AgendaList';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { calendarFilterSetting } from '../../base/state/calendarFilterSetting';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { COLUMN } from '../columns';
import type { AgendaCard } from './AgendaCard';
import type { CardWords } from './cardLines';
import { cardRecords, textOn } from './cardRecords';
import { type CardStatus, cardStatus, nextCard } from './cardStatus';
import { type CardGroup, groupCards } from './groupCards';
import { searchCards } from './searchCards';

/** The agenda's cards as the technician has searched, sorted and grouped them. */
export interface Arrangement {
  /** The groups that are shown, without their hidden cards. */
  readonly groups: readonly CardGroup[];
  /** All cards that the search finds, in their order, hidden or not. */
  readonly found: readonly AgendaCard[];
  readonly groupByColumn: string;
  readonly isAscending: boolean;
  readonly isSearching: boolean;
  /** The job to begin with. */
  readonly next?: AgendaCard;
  statusOf(card: AgendaCard): CardStatus;
}

function wordsNow(codeGroups: CardWords['codeGroups']): CardWords {
  return { codeGroups, statusList: StatusFlowLocalStorage.getStatusNames() };
}

/** Makes cards of the store's rows when they are asked for, and keeps the card of a row that has not changed. */
export class CardList {
  #words = wordsNow({});
  #made: { layout?: FilterLayoutResponse; rows?: readonly AgendaRow[]; cards: readonly AgendaCard[] } = {
    cards: [],
  };
  #arrangement?: Arrangement;

  get words(): CardWords {
    return this.#words;
  }
  get cards(): readonly AgendaCard[] {
    const [layout, rows] = [CalendarFilterStore.getLayout(), CalendarFilterStore.getFilterList()];
    if (!layout || !rows) return [];
    if (rows !== this.#made.rows) {
      const isSameLayout = JSON.stringify(layout) === JSON.stringify(this.#made.layout);
      this.#made = { layout, rows, cards: cardRecords(layout, rows, isSameLayout ? this.#made.cards : []) };
    }
    return this.#made.cards;
  }
  get arrangement(): Arrangement {
    this.#arrangement ??= this.#arrange();
    return this.#arrangement;
  }

  /** The rows, a status or the technician's settings have changed. */
  rearrange(): void {
    this.#arrangement = undefined;
  }
  /** Values read otherwise now, so every card is drawn again. */
  reword(codeGroups = this.#words.codeGroups): void {
    this.#words = wordsNow(codeGroups);
    this.rearrange();
  }

  #arrange(): Arrangement {
    const { searchString, isAscending } = calendarFilterSetting.get();
    const { ColumnName: columnName = COLUMN.plannedStart } =
      calendarFilterSetting.groupByColumn(CalendarFilterStore.getLayout()) ?? {};
    const changes = new Map(
      CalendarFilterStore.getMaxChangeStatusList().map((each) => [
        each.ServiceAssignmentElementId.toUpperCase(),
        each,
      ]),
    );
    const statusOf = (card: AgendaCard) =>
      cardStatus(card, changes.get(textOn(card, 'elementId').toUpperCase()));

    const found = searchCards(this.cards, searchString, this.#words, (card) => statusOf(card).status);
    const all = groupCards(found, { columnName, isAscending }, this.#words);
    const groups = all.map((group) => ({
      ...group,
      cards: group.cards.filter((card) => !statusOf(card).isHidden),
    }));
    return {
      groups: groups.filter(({ cards }) => cards.length),
      found: all.flatMap(({ cards }) => cards),
      groupByColumn: columnName,
      isAscending,
      isSearching: searchString !== '',
      next: nextCard(this.cards, statusOf),
      statusOf,
    };
  }
}
