import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The code of the chapter by the id of the record's table. */
    FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE: Readonly<Record<string, string>>;
  }
}

/** Which chapter of a record's notebook comes first. */
class DefaultNotebooks extends Store {
  #codes: ReadonlyMap<string, string> = new Map();

  getEntityDefaultNotebook(mainTableId: string): string | undefined {
    return this.#codes.get(mainTableId.toUpperCase());
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE: (codes) => {
      this.#codes = new Map(Object.entries(codes).map(([id, code]) => [id.toUpperCase(), code]));
      this.emitChange({ event: 'FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE' });
    },
  };
}
export const DefaultNotebookStore = new DefaultNotebooks();
