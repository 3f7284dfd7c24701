import { keySet } from '../common/constants';
import { getString, type StringTableEntry, setTexts } from '../common/facts/texts';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_STRING_TABLE_DONE: { stringTable: readonly (StringTableEntry | null)[] };
  }
}
type Texts = Readonly<Record<string, string>>;

class StringTable extends Store {
  readonly events = keySet('STRING_TABLE_FETCHED');
  #texts: Texts = {};

  readonly getString = getString;
  /** By key, in the letter case in which the server sent it. */
  getStringTable(): Texts {
    return this.#texts;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_STRING_TABLE_DONE: ({ stringTable }) => {
      setTexts(stringTable);
      this.#texts = Object.fromEntries(
        stringTable.flatMap((entry) => (entry ? [[entry.KeyValue, entry.Description]] : [])),
      );
      this.emit(this.events.STRING_TABLE_FETCHED, stringTable);
    },
  };
}
export const StringTableStore = new StringTable();
