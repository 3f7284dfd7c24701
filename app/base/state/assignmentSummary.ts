import { isRefused } from 'tavrin-common/api/transactions/failedTransactions';
import {
  type AssignmentSummary,
  LeftPanelLocalStorage,
} from 'tavrin-common/common/storage/LeftPanelLocalStorage';

export type { AssignmentSummary };

/** What the left panel has stored; undefined while no assignment is open. */
export const readAssignmentSummary = (): AssignmentSummary | undefined =>
  LeftPanelLocalStorage.serviceAssignmentData.get() ?? undefined;

/** Whether the job's row tells that the office has refused something of it. */
export const tellsOfRefusals = (summary: AssignmentSummary): boolean =>
  isRefused(summary) || Number(summary.noOfTransErrors) > 0;
