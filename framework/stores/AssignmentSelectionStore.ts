import { keySet } from '../common/constants';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

/** UTC date-time texts. */
export interface DateRange {
  readonly start: string;
  readonly end: string;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    DATE_RANGE_CHANGED: { dateRange: DateRange };
    DOWNLOAD_SELECTED_ASSIGNMENTS: { assignmentFilterGroupId: string };
  }
}

class AssignmentSelection extends Store {
  readonly events = keySet(
    'DATE_RANGE_CHANGED',
    'DOWNLOAD_SELECTED_ASSIGNMENTS',
    'DOWNLOAD_SELECTED_ASSIGNMENTS_DONE',
  );
  #dateRange: DateRange | null = null;
  #filterGroupId: string | null = null;

  getDateRange(): DateRange | null {
    return this.#dateRange;
  }
  getAssignmentFilterGroupId(): string | null {
    return this.#filterGroupId;
  }
  setAssignmentFilterGroupId(id: string | null): void {
    this.#filterGroupId = id;
  }

  protected override readonly handlers: ActionHandlers = {
    DATE_RANGE_CHANGED: ({ dateRange }) => {
      this.#dateRange = dateRange;
      this.emit(this.events.DATE_RANGE_CHANGED, dateRange);
    },
    DOWNLOAD_SELECTED_ASSIGNMENTS: ({ assignmentFilterGroupId }) => {
      this.#filterGroupId = assignmentFilterGroupId;
      this.emit(this.events.DOWNLOAD_SELECTED_ASSIGNMENTS, { assignmentFilterGroupId });
    },
    ...relay(this, 'DOWNLOAD_SELECTED_ASSIGNMENTS_DONE'),
  };
}
export const AssignmentSelectionStore = new AssignmentSelection();
