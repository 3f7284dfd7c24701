import { keySet } from '../common/constants';
import type { ActionData } from '../common/dispatch/ActionData';
import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    CREATE_NOTEBOOK_DONE: { entityData: EntityRecord; textData: string };
    SAVE_NOTEBOOK_DONE: { result: EntityRecord };
    SAVE_NOTEBOOK_FAILED: { error: unknown };
    UPDATE_NOTEBOOK_DONE: { result: EntityRecord };
    UPDATE_NOTEBOOK_FAILED: { error: unknown };
    UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE: undefined;
    UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED: { error: unknown };
  }
}
type SignOff = ActionData['SET_APPEND_SIGN_OFF_UPON_COMPLETION']['appendSignOffUponCompletion'];

/** The repair notes of an assignment. */
class Notebooks extends Store {
  readonly events = keySet(
    'CREATE_NOTEBOOK_DONE',
    'SAVE_NOTEBOOK_DONE',
    'SAVE_NOTEBOOK_FAILED',
    'UPDATE_NOTEBOOK_DONE',
    'UPDATE_NOTEBOOK_FAILED',
    'UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE',
    'UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED',
  );
  #notebook: EntityRecord | null = null;
  #textData: string | null = null;
  #signOff: SignOff = null;

  /** The one that was created, saved or updated last. */
  getNotebook(): EntityRecord | null {
    return this.#notebook;
  }
  /** What the technician wrote before there was a notebook for it. */
  getTextData(): string | null {
    return this.#textData;
  }
  /** Notes that wait for the technician to say whether the sign-offs are added to them. */
  getAppendSignOffUponCompletion(): SignOff {
    return this.#signOff;
  }

  protected override readonly handlers: ActionHandlers = {
    CREATE_NOTEBOOK_DONE: ({ entityData, textData }) => {
      this.#notebook = entityData;
      this.#textData = textData;
      this.emit(this.events.CREATE_NOTEBOOK_DONE);
    },
    SAVE_NOTEBOOK_DONE: ({ result }) => {
      this.#notebook = result;
      this.emit(this.events.SAVE_NOTEBOOK_DONE);
    },
    UPDATE_NOTEBOOK_DONE: ({ result }) => {
      this.#notebook = result;
      this.emit(this.events.UPDATE_NOTEBOOK_DONE);
    },
    ...relay(this, 'SAVE_NOTEBOOK_FAILED', 'UPDATE_NOTEBOOK_FAILED'),
    ...relay(this, 'UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE', 'UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED'),
    SET_APPEND_SIGN_OFF_UPON_COMPLETION: ({ appendSignOffUponCompletion }) => {
      this.#signOff = appendSignOffUponCompletion;
      this.emitChange();
    },
  };
}
export const NotebookStore = new Notebooks();
