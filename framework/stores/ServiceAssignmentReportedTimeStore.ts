import {
  isRunningReport,
  type ServiceAssignmentReportedTimeLineTypes,
  ServiceAssignmentReportedTimeStatus,
} from '../common/constants';
import type { ServiceAssignmentReportedTime } from '../common/records/transactions';
import { type ActionHandlers, Store } from './Store';

type Reports = readonly ServiceAssignmentReportedTime[];

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS: Reports;
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED: undefined;
  }
}

interface Events {
  FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS: undefined;
  FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED: undefined;
}

type Unheard =
  'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED' | 'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS';

class ReportedTime extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    /** Set by the screen that collects the reports of all assignments. */
    isFetchingAll: false,
    reports: [] as Reports,
    ofAllAssignments: [] as readonly Reports[],
    waitingStatusChange: null as unknown,
  }));

  get isFetchingAllServiceAssignmentReportedTimeEntries(): boolean {
    return this.#state.isFetchingAll;
  }
  setIsFetchingAllServiceAssignmentReportedTimeEntries(isFetchingAll: boolean): void {
    this.#state.set({ isFetchingAll });
  }

  /** Started and not finished. Only reports with start and finish can be that. */
  getIncompleteTimeReportFromStore(
    assignmentId: string,
    lineType?: ServiceAssignmentReportedTimeLineTypes | null,
  ): ServiceAssignmentReportedTime | undefined {
    return this.#state.reports.find(
      (report) =>
        report.ServiceAssignmentID === assignmentId &&
        isRunningReport(report) &&
        report.Status !== ServiceAssignmentReportedTimeStatus.Deleted &&
        (!lineType || report.TimeReportLineType === lineType),
    );
  }

  addToAllServiceAssignmentReportedTimeEntries(reports: Reports | null | undefined): void {
    if (reports?.length) this.#state.set({ ofAllAssignments: [...this.#state.ofAllAssignments, reports] });
  }
  deleteAllServiceAssignmentReportedTimeEntries(): void {
    this.#state.set({ ofAllAssignments: [] });
  }

  /** A status change that waits until the technician has reported labour time by hand; null when none does. */
  getReportLaborTimePriorToOperationCompletion(): unknown {
    return this.#state.waitingStatusChange;
  }
  setReportLaborTimePriorToOperationCompletion(statusChange: unknown): void {
    this.#state.set({ waitingStatusChange: statusChange ?? null });
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS: (reports) => {
      this.#state.set({ reports });
      this.emit('FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS');
    },
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED: () => {
      this.#state.set({ reports: [] });
      this.emit('FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED');
    },
  };

  // This app uses nothing of what follows.

  /** The reports of the open assignment. */
  getServiceAssignmentReportedTimeEntries(): Reports {
    return this.#state.reports;
  }

  /** One list for each assignment that has reports, in the order in which they came. */
  getAllServiceAssignmentReportedTimeEntries(): readonly Reports[] {
    return this.#state.ofAllAssignments;
  }
}
export const ServiceAssignmentReportedTimeStore = new ReportedTime();
