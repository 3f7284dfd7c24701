import {
  type EntitySyncStatus,
  ServiceAssignmentReportedTimeStatus as Status,
} from 'tavrin-common/common/constants';
import { isDraftStatus } from 'tavrin-common/common/constants/syncStatuses';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';

/** The time report in the form as it was loaded, and how it stands with the server. */
export interface OpenReport {
  readonly report: EntityRecord | undefined;
  readonly cacheStatus: EntitySyncStatus | null;
  readonly hasFailedTransaction: boolean;
}

const statusOf = (report: OpenReport['report']): number => ParseUtils.parseInt(report?.Status);
const isDraft = (report: OpenReport['report']): boolean => statusOf(report) === Status.Draft;
/** Past the draft, and not yet handed in for approval. */
const isPreliminary = (report: OpenReport['report']): boolean =>
  statusOf(report) > Status.Draft && statusOf(report) <= Status.Rejected;

/** Whether the time log offers its edit button. */
export const timeReportIsForEdit = ({ report, cacheStatus }: OpenReport): boolean =>
  IsFeatureEnabled('EnhancedTimeReporting') &&
  (isDraft(report) || isPreliminary(report) || isDraftStatus(cacheStatus));

/** What the edit button of the time log does: a report that is half on its way can only be deleted. */
export function timeReportEdit({
  report,
  cacheStatus,
  hasFailedTransaction,
}: OpenReport): 'refused' | 'edit or delete' | 'edit' {
  if (isPreliminary(report) && (isDraftStatus(cacheStatus) || hasFailedTransaction)) return 'refused';
  return !hasFailedTransaction && (isDraft(report) || isPreliminary(report)) ? 'edit or delete' : 'edit';
}
