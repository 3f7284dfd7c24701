/*
 * Keeps the notebook record of the last successful action, the text that came with its creation,
 * and the choice about sign-offs. The handlers of the three successes store the record first and
 * then emit an event without data, so listeners fetch the record through the getters. Failures and
 * the results of the status update go through `relay` and leave this state alone.
 */
import type { ActionData } from '../common/dispatch/ActionData';
import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, type Relayed, Store } from './Store';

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
/**
 * Taken from the declaration of the action, so the state and its getter follow when the type there
 * changes.
 */
type SignOff = ActionData['SET_APPEND_SIGN_OFF_UPON_COMPLETION']['appendSignOffUponCompletion'];

interface Events
  extends Relayed<
    | 'SAVE_NOTEBOOK_FAILED'
    | 'UPDATE_NOTEBOOK_FAILED'
    | 'UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE'
    | 'UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED'
  > {
  /**
   * These three are declared apart from the relayed events because their actions carry data and
   * the events do not.
   */
  CREATE_NOTEBOOK_DONE: undefined;
  SAVE_NOTEBOOK_DONE: undefined;
  UPDATE_NOTEBOOK_DONE: undefined;
}

type Unheard =
  | 'CREATE_NOTEBOOK_DONE'
  | 'SAVE_NOTEBOOK_DONE'
  | 'SAVE_NOTEBOOK_FAILED'
  | 'UPDATE_NOTEBOOK_DONE'
  | 'UPDATE_NOTEBOOK_FAILED'
  | 'UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED';

/** The repair notes of an assignment. */
class Notebooks extends Store<Events, Unheard> {
  /**
   * All three begin as null, so readers must expect null until the matching action has come.
   */
  readonly #state = this.hold(() => ({
    notebook: null as EntityRecord | null,
    textData: null as string | null,
    signOff: null as SignOff,
  }));

  protected override readonly handlers: ActionHandlers = {
    // The one handler that writes `textData`; it sets it together with the record, so listeners
    // find both when the event arrives.
    CREATE_NOTEBOOK_DONE: ({ entityData, textData }) => {
      this.#state.set({ notebook: entityData, textData });
      this.emit('CREATE_NOTEBOOK_DONE');
    },
    // Replaces the whole record with the one in the result. The text from the creation is not
    // touched and can still be read afterwards.
    SAVE_NOTEBOOK_DONE: ({ result }) => {
      this.#state.set({ notebook: result });
      this.emit('SAVE_NOTEBOOK_DONE');
    },
    UPDATE_NOTEBOOK_DONE: ({ result }) => {
      this.#state.set({ notebook: result });
      this.emit('UPDATE_NOTEBOOK_DONE');
    },
    ...this.relay('SAVE_NOTEBOOK_FAILED', 'UPDATE_NOTEBOOK_FAILED'),
    ...this.relay('UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE', 'UPDATE_SERVICE_ERROR_REPORT_STATUS_FAILED'),
    // This action has no event of its own in `Events`, so listeners learn of it through the
    // general change.
    SET_APPEND_SIGN_OFF_UPON_COMPLETION: ({ appendSignOffUponCompletion }) => {
      this.#state.set({ signOff: appendSignOffUponCompletion });
      this.emitChange();
    },
  };

  // This app uses nothing of what follows.

  /** Notes that wait for the technician to say whether the sign-offs are added to them. */
  getAppendSignOffUponCompletion(): SignOff {
    return this.#state.signOff;
  }

  /** The one that was created, saved or updated last. */
  getNotebook(): EntityRecord | null {
    return this.#state.notebook;
  }
  /** The same notebook as `getNotebook`. */
  getCreatedNotebook(): EntityRecord | null {
    return this.getNotebook();
  }
  /** What the technician wrote before there was a notebook for it. */
  getTextData(): string | null {
    return this.#state.textData;
  }
}
export const NotebookStore = new Notebooks();
