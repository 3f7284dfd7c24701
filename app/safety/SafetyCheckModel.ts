import { CancelEntityActionCreator } from 'tavrin-common/actions/CancelEntityActionCreator';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { SafetyCheckStore } from 'tavrin-common/stores/SafetyCheckStore';
import { ScreenModel } from 'tavrin-common/ui/kit/follow';
import { dueNotices, type SafetyNotice } from './safetyNotices';

/**
 * 'nothing to check': the assignment has no tasks, or only such as the back office has cancelled. 'not read': it may have
 * some. 'left': the technician had gone elsewhere before it could show.
 */
export type SafetyCheckEnd = 'passed' | 'closed' | 'left' | 'nothing to check' | 'not read';

export interface SafetyCheckProps {
  readonly assignmentId: string;
  /** Ends when the store has the server's tasks, with an end if there is nothing to be entered. */
  readonly word: Promise<SafetyCheckEnd | undefined>;
  readonly onEnd: (end: SafetyCheckEnd) => void;
}

interface State {
  /** The tasks are the server's, and can be reported. */
  readonly isReady: boolean;
  /** The notices that are still to be confirmed; the first one shows. */
  readonly notices: readonly SafetyNotice[];
  /** Why the last save was refused, until it is read. */
  readonly messages: readonly string[];
  readonly isAskingToDiscard: boolean;
}

const GIVE_UP = {
  cancelled: CancelEntityActionCreator.cancelServiceAssignmentElement,
  newVersion: CancelEntityActionCreator.revertNewVersionServiceAssignmentElement,
};

/** The check that `SafetyCheckStore` holds, from its notices to its save. */
export class SafetyCheckModel extends ScreenModel {
  readonly #props: SafetyCheckProps;
  #state: State = { isReady: false, notices: [], messages: [], isAskingToDiscard: false };
  #isWriting = false;

  constructor(props: SafetyCheckProps) {
    super();
    this.#props = props;
  }
  get state(): State {
    return this.#state;
  }
  override start(): () => void {
    void this.#props.word.then(async (end) => {
      if (end) this.#props.onEnd(end);
      else this.#set({ isReady: true, notices: await dueNotices() });
    });
    return () => undefined;
  }

  /** Saves the values. A check that is refused stays open, with its tasks marked. */
  confirm(): Promise<void> {
    return this.#write(async () => {
      const { assignmentId, onEnd } = this.#props;
      const tasks = SafetyCheckStore.getSafetyCheckList();
      const result = await SafetyCheckActionCreator.saveInspectionTasks(assignmentId, tasks);
      if (result.status === 'success') onEnd('passed');
      else this.#set({ messages: result.value.errorMessageList });
    });
  }
  dismissMessages(): void {
    this.#set({ messages: [] });
  }

  /** Closes the check, after a question if something was entered. */
  cancel(): void {
    if (this.#isWriting) return;
    if (SafetyCheckStore.hasEntries()) this.#set({ isAskingToDiscard: true });
    else this.#props.onEnd('closed');
  }
  answerDiscard(isDiscarded: boolean): void {
    this.#set({ isAskingToDiscard: false });
    if (!isDiscarded) return;
    SafetyCheckStore.dropEntries();
    this.#props.onEnd('closed');
  }

  /** Gives up the elements that the notice names. After a new version the check has to be begun again. */
  confirmNotice(): Promise<void> {
    return this.#write(async () => {
      const [notice, ...notices] = this.#state.notices;
      if (!notice) return;
      const { assignmentId, onEnd } = this.#props;
      await Promise.all(
        Object.entries(notice.elements).map(([elementId, tasks]) => {
          const valueIds = tasks.map((task) => String(task[VALUE].PrimaryKey));
          return GIVE_UP[notice.kind](elementId, valueIds, assignmentId);
        }),
      );
      if (notice.kind === 'newVersion') {
        SafetyCheckStore.dropEntries();
        onEnd('closed');
      } else if (Object.keys(SafetyCheckStore.getSafetyCheckList()).length) this.#set({ notices });
      else onEnd('nothing to check');
    });
  }

  /** Does the work unless other work runs: a double tap queues nothing twice. */
  async #write(work: () => Promise<void>): Promise<void> {
    if (this.#isWriting) return;
    this.#isWriting = true;
    try {
      await work();
    } finally {
      this.#isWriting = false;
    }
  }
  #set(changes: Partial<State>): void {
    this.#state = { ...this.#state, ...changes };
    this.changed();
  }
}
