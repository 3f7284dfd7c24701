import { keySet } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { DetailStore } from './DetailStore';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

/** The last code list that a field of the open form has asked the server for. */
class DetailControls extends Store {
  readonly events = keySet('FETCH_CODE_GROUP_FROM_DB_DONE');
  #columnName = '';
  #codes: readonly EntityRecord[] = [];

  /** The id of the open form's main table. */
  getCurrentEntity(): string | undefined {
    return DetailStore.getMainTableAttributes()?.tableid;
  }
  /** The column that asked. */
  getCodeGroup(): string {
    return this.#columnName;
  }
  getCodes(): readonly EntityRecord[] {
    return this.#codes;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_CODE_GROUP_FROM_DB_DONE: ({ codeGroup, data }) => {
      this.#columnName = codeGroup;
      this.#codes = data;
      this.emit(this.events.FETCH_CODE_GROUP_FROM_DB_DONE);
    },
  };
}
export const DetailControlStore = new DetailControls();
