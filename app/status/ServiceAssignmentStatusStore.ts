import { type AppActionHandlers, BaseStore } from '../base/dispatch/BaseStore';
import type { StatusChangeRequest, StatusRefusal } from './StatusChange';

/** The number of "OperationClosed", a status that only the app knows. */
const CLOSED = 210;

declare module '../base/dispatch/AppActionData' {
  interface AppActionData {
    /** A retry does not count as the last request: the open record stays open after it. */
    CHANGE_ASSIGNMENT_STATUS: { params: StatusChangeRequest; isRetry: boolean };
    CLOSE_ASSIGNMENT: { assignmentID: string };
    CHANGE_ASSIGNMENT_STATUS_DONE: { assignmentID: string };
    CHANGE_ASSIGNMENT_STATUS_FAILED: { refusal: StatusRefusal };
    /** The change rests until the technician has reported labour time. */
    DISPLAY_MODAL_TO_REPORT_TIME: { params: StatusChangeRequest };
    VALIDATE_OVERLAP_TIME_EXIST: { message: string };
    /** The technician has read what the last change had to say. */
    CLEAR_ERROR_MESSAGE: undefined;
  }
}

interface Events {
  CHANGE_ASSIGNMENT_STATUS_DONE: { assignmentID: string };
  CHANGE_ASSIGNMENT_STATUS_FAILED: { refusal: StatusRefusal };
}

type Unheard = 'CHANGE_ASSIGNMENT_STATUS_FAILED';

/** The latest status change, for the screens that follow it. They show none of its messages: `carryThrough` does. */
class ServiceAssignmentStatus extends BaseStore<Events, Unheard> {
  readonly #state = this.hold(() => ({
    isLoading: false,
    assignmentId: null as string | null,
    lastRequest: null as string | number | null,
    refusal: null as StatusRefusal | null,
    overlapText: null as string | null,
    requested: new Map<string, string>(),
  }));

  isLoading(): boolean {
    return this.#state.isLoading;
  }
  getServiceAssignmentID(): string | null {
    return this.#state.assignmentId;
  }
  /** The number of the status that was asked for; null after a refusal. */
  getLastStatusRequest(): string | number | null {
    return this.#state.lastRequest;
  }
  /** The refusal that is not answered yet, with its records and its request. */
  getRefusal(): StatusRefusal | null {
    return this.#state.refusal;
  }

  /** Forgets the latest change, but not what was asked for each assignment. */
  initialize(): void {
    this.#state.reset('isLoading', 'assignmentId', 'lastRequest', 'refusal', 'overlapText');
  }

  protected override readonly handlers: AppActionHandlers = {
    CHANGE_ASSIGNMENT_STATUS: ({ params: { assignmentID, status }, isRetry }) => {
      this.#state.requested.set(assignmentID.toUpperCase(), status);
      this.#begin(assignmentID, isRetry ? null : status);
    },
    CLOSE_ASSIGNMENT: ({ assignmentID }) => this.#begin(assignmentID, CLOSED),
    CHANGE_ASSIGNMENT_STATUS_DONE: (done) => {
      this.#state.set({ isLoading: false, refusal: null });
      this.emit('CHANGE_ASSIGNMENT_STATUS_DONE', done);
    },
    CHANGE_ASSIGNMENT_STATUS_FAILED: ({ refusal }) => {
      this.#state.set({ isLoading: false, lastRequest: null, refusal });
      this.emit('CHANGE_ASSIGNMENT_STATUS_FAILED', { refusal });
    },
    DISPLAY_MODAL_TO_REPORT_TIME: () => this.#state.reset('isLoading', 'lastRequest'),
    VALIDATE_OVERLAP_TIME_EXIST: ({ message }) => this.#state.set({ overlapText: message }),
    CLEAR_ERROR_MESSAGE: () => this.#state.reset('refusal', 'overlapText'),
  };

  #begin(assignmentId: string, lastRequest: string | number | null): void {
    this.#state.set({ isLoading: true, assignmentId, lastRequest, refusal: null });
    this.emitChange();
  }

  // This app uses nothing of what follows.

  /** The status that was last asked for since the app started, granted or not. */
  getAssignmentLatestStatus(assignmentId: string): string | undefined {
    return this.#state.requested.get(assignmentId.toUpperCase());
  }
  getOverlappingTimeReport(): string | null {
    return this.#state.overlapText;
  }
}
export const ServiceAssignmentStatusStore = new ServiceAssignmentStatus();
