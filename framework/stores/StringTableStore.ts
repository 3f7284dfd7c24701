import { getString, type StringTableEntry, setTexts } from '../common/facts/texts';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_STRING_TABLE_DONE: { stringTable: readonly (StringTableEntry | null)[] };
  }
}
type Texts = Readonly<Record<string, string>>;

interface Events {
  STRING_TABLE_FETCHED: readonly (StringTableEntry | null)[];
}

type Unheard = 'STRING_TABLE_FETCHED';

class StringTable extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({ texts: {} as Texts }));

  readonly getString = getString;
  /** All texts by key, in the letter case in which the server sent it. */
  getStringTable(): Texts {
    return this.#state.texts;
  }

  protected override readonly handlers: ActionHandlers = {
    USER_CHANGED: () => setTexts([]),
    FETCH_STRING_TABLE_DONE: ({ stringTable }) => {
      setTexts(stringTable);
      this.#state.set({
        texts: Object.fromEntries(
          stringTable.flatMap((entry) => (entry ? [[entry.KeyValue, entry.Description]] : [])),
        ),
      });
      this.emit('STRING_TABLE_FETCHED', stringTable);
    },
  };
}
export const StringTableStore = new StringTable();
