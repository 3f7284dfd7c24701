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
    /** How the last download stands; null once the technician knows its end. */
    download: null as 'RUNNING' | 'COMPLETE' | 'FAILED' | null,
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

  isDownloading(): boolean {
    return this.#state.download === 'RUNNING';
  }
  /** Gives how a download has ended that nobody was told of yet. Whoever asks tells it. */
  takeEndOfDownload(): 'COMPLETE' | 'FAILED' | undefined {
    const { download } = this.#state;
    if (!download || download === 'RUNNING') return undefined;
    this.#state.set({ download: null });
    return download;
  }

  protected override readonly handlers: ActionHandlers = {
    DATE_RANGE_CHANGED: ({ dateRange }) => {
      this.#state.set({ dateRange });
      this.emit('DATE_RANGE_CHANGED', dateRange);
    },
    DOWNLOAD_SELECTED_ASSIGNMENTS: ({ assignmentFilterGroupId }) => {
      this.#state.set({ filterGroupId: assignmentFilterGroupId, download: 'RUNNING' });
      this.emit('DOWNLOAD_SELECTED_ASSIGNMENTS', { assignmentFilterGroupId });
    },
    DOWNLOAD_SELECTED_ASSIGNMENTS_DONE: ({ isComplete }) => {
      // One that another user had begun is no news for this one.
      if (this.isDownloading()) this.#state.set({ download: isComplete ? 'COMPLETE' : 'FAILED' });
      this.emit('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE', { isComplete });
    },
  };
}
export const AssignmentSelectionStore = new AssignmentSelection();
