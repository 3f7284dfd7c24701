import { type ActionHandlers, type Relayed, Store } from './Store';

/** UTC date-time texts. */
export interface DateRange {
  readonly start: string;
  readonly end: string;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    DATE_RANGE_CHANGED: { dateRange: DateRange };
    DOWNLOAD_SELECTED_ASSIGNMENTS: { assignmentFilterGroupId: string };
    /** The download has ended. `isComplete` is false if a fetch failed; then nothing is marked as downloaded. */
    DOWNLOAD_SELECTED_ASSIGNMENTS_DONE: { isComplete: boolean };
  }
}

interface Events extends Relayed<'DOWNLOAD_SELECTED_ASSIGNMENTS' | 'DOWNLOAD_SELECTED_ASSIGNMENTS_DONE'> {
  DATE_RANGE_CHANGED: DateRange;
}

class AssignmentSelection extends Store<Events> {
  readonly #state = this.hold(() => ({
    dateRange: null as DateRange | null,
    filterGroupId: null as string | null,
  }));

  getDateRange(): DateRange | null {
    return this.#state.dateRange;
  }
  /** Makes all days count again. */
  clearDateRange(): void {
    this.#state.set({ dateRange: null });
  }
  getAssignmentFilterGroupId(): string | null {
    return this.#state.filterGroupId;
  }
  setAssignmentFilterGroupId(id: string | null): void {
    this.#state.set({ filterGroupId: id });
  }

  protected override readonly handlers: ActionHandlers = {
    DATE_RANGE_CHANGED: ({ dateRange }) => {
      this.#state.set({ dateRange });
      this.emit('DATE_RANGE_CHANGED', dateRange);
    },
    DOWNLOAD_SELECTED_ASSIGNMENTS: ({ assignmentFilterGroupId }) => {
      this.#state.set({ filterGroupId: assignmentFilterGroupId });
      this.emit('DOWNLOAD_SELECTED_ASSIGNMENTS', { assignmentFilterGroupId });
    },
    ...this.relay('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE'),
  };
}
export const AssignmentSelectionStore = new AssignmentSelection();
