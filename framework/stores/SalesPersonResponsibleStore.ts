/*
 * Keeps the list of people found for two pickers, salesperson and responsible, and tells screens
 * of each answer. A first page replaces the list and a next page is added to its end, while the
 * page number counts along so that a screen knows which page to ask for next. The state changes
 * before the event goes out, so a listener that reads the store finds the new rows. Failures and
 * full names only pass through as events and leave the list alone.
 */
import { type ActionHandlers, Store } from './Store';

export interface PersonRow {
  readonly FullName: string;
  readonly Identifier: string;
  readonly crmuser_FirstName: string;
  readonly crmuser_Surname: string;
}
type Rows = readonly PersonRow[];
type Name = { controlName: string; result: unknown };

type Kind = 'SALESPERSON' | 'RESPONSIBLE';
type Listed = `FETCH_${Kind}_${'' | 'NEXT_PAGE_'}LIST_SUCCESS`;
type Failed = `FETCH_${Kind}_${'LIST' | 'NEXT_PAGE_LIST' | 'FULL_NAME'}_FAILED`;
declare module '../common/dispatch/ActionData' {
  interface ActionData extends Record<Listed, Rows>, Record<Failed, undefined> {
    FETCH_SALESPERSON_FULL_NAME_SUCCESS: Name;
    FETCH_RESPONSIBLE_FULL_NAME_SUCCESS: Name;
  }
}

/**
 * A failure carries rows here, though its action carries nothing: listeners get an empty list.
 */
type Events = Record<Listed | Failed, Rows> & Record<`FETCH_${Kind}_FULL_NAME_SUCCESS`, Name>;

/** One list for both pickers; the event tells whose it is. */
class SalesPersonResponsible extends Store<Events> {
  readonly #state = this.hold(() => ({ rows: [] as Rows, pageNumber: 1 }));

  getSearchResult(): Rows {
    return this.#state.rows;
  }
  getPageNumber(): number {
    return this.#state.pageNumber;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_SALESPERSON_LIST_SUCCESS: this.#firstPage('FETCH_SALESPERSON_LIST_SUCCESS'),
    FETCH_RESPONSIBLE_LIST_SUCCESS: this.#firstPage('FETCH_RESPONSIBLE_LIST_SUCCESS'),
    FETCH_SALESPERSON_NEXT_PAGE_LIST_SUCCESS: this.#nextPage('FETCH_SALESPERSON_NEXT_PAGE_LIST_SUCCESS'),
    FETCH_RESPONSIBLE_NEXT_PAGE_LIST_SUCCESS: this.#nextPage('FETCH_RESPONSIBLE_NEXT_PAGE_LIST_SUCCESS'),
    ...this.relay('FETCH_SALESPERSON_FULL_NAME_SUCCESS', 'FETCH_RESPONSIBLE_FULL_NAME_SUCCESS'),
    FETCH_SALESPERSON_LIST_FAILED: this.#failed('FETCH_SALESPERSON_LIST_FAILED'),
    FETCH_RESPONSIBLE_LIST_FAILED: this.#failed('FETCH_RESPONSIBLE_LIST_FAILED'),
    FETCH_SALESPERSON_NEXT_PAGE_LIST_FAILED: this.#failed('FETCH_SALESPERSON_NEXT_PAGE_LIST_FAILED'),
    FETCH_RESPONSIBLE_NEXT_PAGE_LIST_FAILED: this.#failed('FETCH_RESPONSIBLE_NEXT_PAGE_LIST_FAILED'),
    FETCH_SALESPERSON_FULL_NAME_FAILED: this.#failed('FETCH_SALESPERSON_FULL_NAME_FAILED'),
    FETCH_RESPONSIBLE_FULL_NAME_FAILED: this.#failed('FETCH_RESPONSIBLE_FULL_NAME_FAILED'),
  };

  #firstPage(event: Listed) {
    return (rows: Rows): void => {
      this.#state.set({ rows, pageNumber: 1 });
      this.emit(event, rows);
    };
  }
  /** An empty page is not counted, so that the next request asks for it again. */
  #nextPage(event: Listed) {
    return (rows: Rows): void => {
      const { rows: known, pageNumber } = this.#state;
      // With 20 rows on page 1, a next page of 5 gives 25 rows and page 2. A new array is built,
      // so the one that readers already hold does not change.
      if (rows.length) this.#state.set({ rows: [...known, ...rows], pageNumber: pageNumber + 1 });
      // The event carries the rows of this page alone; the whole list comes from
      // `getSearchResult`.
      this.emit(event, rows);
    };
  }
  #failed(event: Failed) {
    return (): void => this.emit(event, []);
  }

  // This app uses nothing of what follows.
  clear(): void {
    this.#state.reset();
  }
}
export const SalesPersonResponsibleStore = new SalesPersonResponsible();
