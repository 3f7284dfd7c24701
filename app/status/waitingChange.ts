// An approval that waits while the technician reports labour time by hand.
import { ServiceAssignmentReportedTimeStore as ReportedTimeStore } from 'tavrin-common/stores/ServiceAssignmentReportedTimeStore';
import type { StatusChangeRequest } from './StatusChange';

export const keepWaitingChange = (request: StatusChangeRequest): void =>
  ReportedTimeStore.setReportLaborTimePriorToOperationCompletion(request);

export const waitingChange = (): StatusChangeRequest | undefined =>
  (ReportedTimeStore.getReportLaborTimePriorToOperationCompletion() as StatusChangeRequest | null) ??
  undefined;

/** Gives the approval up, or forgets it once it is made. */
export const dropWaitingChange = (): void =>
  ReportedTimeStore.setReportLaborTimePriorToOperationCompletion(null);
