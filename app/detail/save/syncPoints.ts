// Which changes of lines the server's settings want sent at once, with all that waits for their assignment.
import { isMaterialSyncPoint } from 'tavrin-common/api/material/cart';
import { ServiceLineMiscCostStatuses, ServiceLineTypes, StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';

const whole = ParseUtils.parseInt;

const isApproved = (summary?: AssignmentSummary): boolean =>
  whole(summary?.statusInNumeric) === StatusType.WorkApprovedByCustomer;
const isCost = (line: EntityRecord): boolean => whole(line.LineType) === ServiceLineTypes.MiscCost;

export const isCostForApproval = (line: EntityRecord, needsApproval: unknown): boolean =>
  isCost(line) && whole(needsApproval) === 1 && SettingsStore.getMiscCostLinesForApproval();

/** Whether saving or deleting a material or cost line is a sync point. */
export function isLineSyncPoint(
  { ServiceLine: line = {}, ServiceMiscCostItem: item }: EntityMap,
  summary?: AssignmentSummary,
): boolean {
  return (
    isMaterialSyncPoint(line) ||
    isCostForApproval(line, item?.MandatoryApprovalExpenses) ||
    (isCost(line) && isApproved(summary) && IsFeatureEnabled('FlagMiscCostsStatus10And20AsPending'))
  );
}

/** Asks the same of a cost that is a record of its own. */
export function isCostSyncPoint(
  { ServiceMiscCostLine: cost }: EntityMap,
  summary?: AssignmentSummary,
): boolean {
  return (
    IsFeatureEnabled('UseTkw402MiForMiscCost') &&
    whole(cost?.MiscCostStatus) !== ServiceLineMiscCostStatuses.Draft &&
    (SettingsStore.getMiscCostLinesForApproval() || isApproved(summary))
  );
}
