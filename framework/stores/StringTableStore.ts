/*
 * Hands the server's texts to the shared text lookup, keeps the raw entries and announces their
 * arrival. The lookup is filled first, so screens that redraw on the state change or the event
 * already find the new texts.
 */
import { getString, type StringTableEntry, setTexts } from '../common/facts/texts';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_STRING_TABLE_DONE: { stringTable: readonly (StringTableEntry | null)[] };
  }
}
interface Events {
  STRING_TABLE_FETCHED: readonly (StringTableEntry | null)[];
}

type Unheard = 'STRING_TABLE_FETCHED';

class StringTable extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({ entries: [] as readonly (StringTableEntry | null)[] }));

  readonly getString = getString;

  protected override readonly handlers: ActionHandlers = {
    // The lookup lies outside the held state, which the base resets by itself, so the last user's
    // texts are removed here.
    USER_CHANGED: () => setTexts([]),
    FETCH_STRING_TABLE_DONE: ({ stringTable }) => {
      setTexts(stringTable);
      this.#state.set({ entries: stringTable });
      this.emit('STRING_TABLE_FETCHED', stringTable);
    },
  };

  // This app uses nothing of what follows.

  /** All texts by key, in the letter case in which the server sent it. */
  getStringTable(): Readonly<Record<string, string>> {
    // Null entries are skipped; of two with the same key the later one wins.
    return Object.fromEntries(
      this.#state.entries.flatMap((entry) => (entry ? [[entry.KeyValue, entry.Description]] : [])),
    );
  }
}
export const StringTableStore = new StringTable();
