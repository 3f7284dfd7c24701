import { ServiceAssignmentReportedTimeLineTypes } from '../common/constants';
import type { ServiceAssignmentReportedTime } from '../common/records/transactions';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

type Reports = readonly ServiceAssignmentReportedTime[];

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS: Reports;
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED: undefined;
  }
}

const { LaborByHours, TravelByHours } = ServiceAssignmentReportedTimeLineTypes;
const isByHours = (lineType: number): boolean => lineType === LaborByHours || lineType === TravelByHours;

class ReportedTime extends Store {
  /** Set by the screen that collects the reports of all assignments. */
  isFetchingAllServiceAssignmentReportedTimeEntries = false;
  #reports: Reports = [];
  #ofAllAssignments: readonly Reports[] = [];
  #waitingStatusChange: unknown = null;

  /** Of the open assignment. */
  getServiceAssignmentReportedTimeEntries(): Reports {
    return this.#reports;
  }
  /** Started and not finished. Only reports with start and finish can be that. */
  getIncompleteTimeReportFromStore(
    assignmentId: string,
    lineType?: ServiceAssignmentReportedTimeLineTypes | null,
  ): ServiceAssignmentReportedTime | undefined {
    return this.#reports.find(
      (report) =>
        report.ServiceAssignmentID === assignmentId &&
        !report.ActualFinishDATE &&
        !isByHours(report.TimeReportLineType) &&
        (!lineType || report.TimeReportLineType === lineType),
    );
  }

  /** One list for each assignment that has reports, in the order in which they came. */
  getAllServiceAssignmentReportedTimeEntries(): readonly Reports[] {
    return this.#ofAllAssignments;
  }
  addToAllServiceAssignmentReportedTimeEntries(reports: Reports | null | undefined): void {
    if (reports?.length) this.#ofAllAssignments = [...this.#ofAllAssignments, reports];
  }
  deleteAllServiceAssignmentReportedTimeEntries(): void {
    this.#ofAllAssignments = [];
  }

  /** A status change that waits until the technician has reported labour time by hand; null when none does. */
  getReportLaborTimePriorToOperationCompletion(): unknown {
    return this.#waitingStatusChange;
  }
  setReportLaborTimePriorToOperationCompletion(statusChange: unknown): void {
    this.#waitingStatusChange = statusChange ?? null;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS: (reports) => {
      this.#reports = reports;
      this.emitChange({ event: 'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_SUCCESS' });
    },
    FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED: () => {
      this.#reports = [];
      this.emitChange({ event: 'FETCH_SERVICE_ASSIGNMENT_REPORTED_TIME_FAILED' });
    },
  };
}
export const ServiceAssignmentReportedTimeStore = new ReportedTime();
