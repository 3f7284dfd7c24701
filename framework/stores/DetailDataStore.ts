import type { LayoutAndContent } from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    UPDATE_FILTER_DONE: LayoutAndContent;
    CLOSE_AGENDA_DETAIL: undefined;
  }
}

/** A record opened from the agenda, with the row that its left panel shows. */
export interface AgendaDetail {
  readonly primaryKey: string | null;
  readonly mergedFilter: LayoutAndContent | { readonly Layout: null; readonly Content: null };
  readonly codeIds: readonly EntityRecord[];
  /** Nothing is open. */
  readonly isTempData?: true;
}
const NOTHING: AgendaDetail = {
  primaryKey: null,
  mergedFilter: { Layout: null, Content: null },
  codeIds: [],
};

const rowKey = ({ Content }: AgendaDetail['mergedFilter']): string | undefined =>
  Content?.FilterRow[0]?.PrimaryKey.toUpperCase();

class DetailData extends Store {
  readonly #state = this.hold(() => ({
    /** The newest last: a record can be opened from within another. */
    open: [] as readonly AgendaDetail[],
  }));

  getData(): AgendaDetail {
    return this.#state.open.at(-1) ?? { ...NOTHING, isTempData: true };
  }

  protected override readonly handlers: ActionHandlers = {
    OPEN_AGENDA_DETAIL: (detail) => this.#set([...this.#state.open, detail ?? NOTHING]),
    CLOSE_AGENDA_DETAIL: () => this.#set(this.#state.open.slice(0, -1)),
    // The answer may come when another record has been opened meanwhile, and without a row it says nothing of any.
    UPDATE_FILTER_DONE: (mergedFilter) => {
      const key = rowKey(mergedFilter);
      const at = this.#state.open.findLastIndex(
        ({ mergedFilter: shown, primaryKey }) => key && (rowKey(shown) ?? primaryKey?.toUpperCase()) === key,
      );
      const detail = this.#state.open[at];
      this.#set(detail ? this.#state.open.with(at, { ...detail, mergedFilter }) : this.#state.open);
    },
  };

  #set(open: readonly AgendaDetail[]): void {
    this.#state.set({ open });
    this.emitChange();
  }
}
export const DetailDataStore = new DetailData();
