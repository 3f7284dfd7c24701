import { type ActionHandlers, Store } from 'tavrin-common/stores/Store';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import type { Selection, ServiceAssignmentDetail } from './Batch';
import { MultipleSelectionAPI } from './MultipleSelectionAPI';

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    ADD_SERVICE_ASSIGNMENT: { serviceAssignmentID: string; addressValue?: string; contactNumber?: string };
    REMOVE_SERVICE_ASSIGNMENT: { serviceAssignmentID: string };
    CLEAR_SELECTION: undefined;
  }
}

interface Events {
  /** Carries the assignment that was added, and nothing when the selection has shrunk. */
  SELECTION_CHANGED: Partial<ServiceAssignmentDetail>;
}

/** The office may write the key of a job that was made here in other letters. */
const keyOf = (serviceAssignmentID: string): string => serviceAssignmentID.toUpperCase();

/**
 * The cards that are marked on the agenda, in the order in which they were marked. One that does not show is not selected:
 * nobody would know that the next signature is for it, too. Found again after a search, it is marked as before.
 */
class MultipleSelection extends Store<Events> {
  readonly #state = this.hold(() => ({
    byCard: new Map<string, ServiceAssignmentDetail>(),
    /** The keys of the cards that the agenda shows; undefined before it has said so. */
    shown: undefined as ReadonlySet<string> | undefined,
  }));

  /** The assignments as their rows were when they were selected. */
  get serviceAssignmentDetails(): Selection {
    const { byCard, shown } = this.#state;
    return [...byCard].flatMap(([key, detail]) => (shown?.has(key) === false ? [] : detail));
  }
  get assignmentCount(): number {
    return this.serviceAssignmentDetails.length;
  }
  isEmpty(): boolean {
    return this.assignmentCount === 0;
  }
  containsServiceAssignment(serviceAssignmentID: string): boolean {
    const { byCard, shown } = this.#state;
    const key = keyOf(serviceAssignmentID);
    return byCard.has(key) && shown?.has(key) !== false;
  }
  /** The agenda shows these cards now. */
  showCards(primaryKeys: readonly string[]): void {
    const before = this.assignmentCount;
    this.#state.set({ shown: new Set(primaryKeys.map(keyOf)) });
    if (this.assignmentCount !== before) this.emit('SELECTION_CHANGED', {});
  }

  protected override readonly handlers: ActionHandlers = {
    ADD_SERVICE_ASSIGNMENT: ({ serviceAssignmentID, ...shownOnCard }) => {
      if (this.containsServiceAssignment(serviceAssignmentID)) return;
      const ofRow = MultipleSelectionAPI.getServiceAssignmentDetail(
        serviceAssignmentID,
        CalendarFilterStore.getFilterList(),
        CalendarFilterStore.getLayout(),
      );
      // A card whose row has just left the agenda cannot be selected.
      if (!ofRow) return;
      const detail = { ...ofRow, ...shownOnCard };
      this.#state.byCard.set(keyOf(serviceAssignmentID), detail);
      this.emit('SELECTION_CHANGED', detail);
    },
    REMOVE_SERVICE_ASSIGNMENT: ({ serviceAssignmentID }) => {
      this.#state.byCard.delete(keyOf(serviceAssignmentID));
      this.emit('SELECTION_CHANGED', {});
    },
    CLEAR_SELECTION: () => {
      this.#state.byCard.clear();
      this.emit('SELECTION_CHANGED', {});
    },
  };
}
export const MultipleSelectionStore = new MultipleSelection();
