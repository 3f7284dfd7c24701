import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

export interface PersonRow {
  readonly FullName: string;
  readonly Identifier: string;
  readonly crmuser_FirstName: string;
  readonly crmuser_Surname: string;
}
type Rows = readonly PersonRow[];
type Name = { controlName: string; result: unknown };

type Kind = 'SALESPERSON' | 'RESPONSIBLE';
type ListActions = Record<`FETCH_${Kind}_${'' | 'NEXT_PAGE_'}LIST_SUCCESS`, Rows>;
type FailedActions = Record<`FETCH_${Kind}_${'LIST' | 'NEXT_PAGE_LIST' | 'FULL_NAME'}_FAILED`, undefined>;
declare module '../common/dispatch/ActionData' {
  interface ActionData extends ListActions, FailedActions {
    FETCH_SALESPERSON_FULL_NAME_SUCCESS: Name;
    FETCH_RESPONSIBLE_FULL_NAME_SUCCESS: Name;
  }
}

/** One list for both pickers; the event tells whose it is. */
class SalesPersonResponsible extends Store {
  #rows: Rows = [];
  #pageNumber = 1;

  getSearchResult(): Rows {
    return this.#rows;
  }
  getPageNumber(): number {
    return this.#pageNumber;
  }
  clear(): void {
    this.#rows = [];
    this.#pageNumber = 1;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_SALESPERSON_LIST_SUCCESS: this.#firstPage('FETCH_SALESPERSON_LIST_SUCCESS'),
    FETCH_RESPONSIBLE_LIST_SUCCESS: this.#firstPage('FETCH_RESPONSIBLE_LIST_SUCCESS'),
    FETCH_SALESPERSON_NEXT_PAGE_LIST_SUCCESS: this.#nextPage('FETCH_SALESPERSON_NEXT_PAGE_LIST_SUCCESS'),
    FETCH_RESPONSIBLE_NEXT_PAGE_LIST_SUCCESS: this.#nextPage('FETCH_RESPONSIBLE_NEXT_PAGE_LIST_SUCCESS'),
    ...announce(this, 'FETCH_SALESPERSON_FULL_NAME_SUCCESS', 'FETCH_RESPONSIBLE_FULL_NAME_SUCCESS'),
    FETCH_SALESPERSON_LIST_FAILED: this.#failed('FETCH_SALESPERSON_LIST_FAILED'),
    FETCH_RESPONSIBLE_LIST_FAILED: this.#failed('FETCH_RESPONSIBLE_LIST_FAILED'),
    FETCH_SALESPERSON_NEXT_PAGE_LIST_FAILED: this.#failed('FETCH_SALESPERSON_NEXT_PAGE_LIST_FAILED'),
    FETCH_RESPONSIBLE_NEXT_PAGE_LIST_FAILED: this.#failed('FETCH_RESPONSIBLE_NEXT_PAGE_LIST_FAILED'),
    FETCH_SALESPERSON_FULL_NAME_FAILED: this.#failed('FETCH_SALESPERSON_FULL_NAME_FAILED'),
    FETCH_RESPONSIBLE_FULL_NAME_FAILED: this.#failed('FETCH_RESPONSIBLE_FULL_NAME_FAILED'),
  };

  #firstPage(event: string) {
    return (rows: Rows): void => {
      this.#rows = rows;
      this.#pageNumber = 1;
      this.emitChange({ event, data: rows });
    };
  }
  /** An empty page is not counted, so that the next request asks for it again. */
  #nextPage(event: string) {
    return (rows: Rows): void => {
      if (rows.length) {
        this.#rows = [...this.#rows, ...rows];
        this.#pageNumber++;
      }
      this.emitChange({ event, data: rows });
    };
  }
  #failed(event: string) {
    return (): void => this.emitChange({ event, data: [] });
  }
}
export const SalesPersonResponsibleStore = new SalesPersonResponsible();
