import type { EntityRecord } from '../common/records/uploads';
import { DetailStore } from './DetailStore';
import { type ActionHandlers, Store } from './Store';

interface Events {
  FETCH_CODE_GROUP_FROM_DB_DONE: undefined;
}

type Unheard = 'FETCH_CODE_GROUP_FROM_DB_DONE';

/** The last code list that a field of the open form has asked the server for. */
class DetailControls extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    columnName: '',
    codes: [] as readonly EntityRecord[],
    columnToChange: '',
  }));

  /** The id of the open form's main table. */
  getCurrentEntity(): string | undefined {
    return DetailStore.getMainTableAttributes()?.tableid;
  }
  setColumnToChange(columnName: string): void {
    this.#state.set({ columnToChange: columnName });
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_CODE_GROUP_FROM_DB_DONE: ({ codeGroup, data }) => {
      this.#state.set({ columnName: codeGroup, codes: data });
      this.emit('FETCH_CODE_GROUP_FROM_DB_DONE');
    },
  };

  // This app uses nothing of what follows.

  /** The column that asked. */
  getCodeGroup(): string {
    return this.#state.columnName;
  }
  getCodes(): readonly EntityRecord[] {
    return this.#state.codes;
  }
  /** The column in which a code was chosen last. */
  getColumnToChange(): string {
    return this.#state.columnToChange;
  }
}
export const DetailControlStore = new DetailControls();
