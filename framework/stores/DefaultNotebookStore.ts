/*
 * Finds the code of a chapter by table id, whatever the letter case of the id. Ids are put in
 * upper case both when an answer is stored and when one is looked up, and the two conversions must
 * stay alike.
 */
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The code of the chapter by the id of the record's table. */
    FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE: Readonly<Record<string, string>>;
  }
}

interface Events {
  FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE: undefined;
}

type Unheard = 'FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE';

/** Which chapter of a record's notebook comes first. */
class DefaultNotebooks extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({ codes: new Map() as ReadonlyMap<string, string> }));

  getEntityDefaultNotebook(mainTableId: string): string | undefined {
    return this.#state.codes.get(mainTableId.toUpperCase());
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE: (codes) => {
      // Replaces the whole map, so ids absent from the new answer are forgotten. It comes before
      // the emit, so that a listener reading at once finds the new codes.
      this.#state.set({
        codes: new Map(Object.entries(codes).map(([id, code]) => [id.toUpperCase(), code])),
      });
      this.emit('FETCH_DEFAULT_NOTEBOOK_DESCRIPTIONS_DONE');
    },
  };
}
export const DefaultNotebookStore = new DefaultNotebooks();
