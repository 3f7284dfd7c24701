// Which changes are sent at once, with all that waits for their assignment.
import { SyncPointActions } from 'tavrin-common/actions/SyncPointActions';
import { isMaterialSyncPoint } from 'tavrin-common/api/material/cart';
import { ServiceLineMiscCostStatuses, ServiceLineTypes } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { hasPassedSyncPoints } from '../../status/syncPoints';

const whole = ParseUtils.parseInt;

/**
 * Uploads what waits for a job, once something was written there that the server's settings want at once, or that no later
 * status of the job would send. A job's own record may not name it: that is known by its `entityId`.
 */
export function uploadIfDue(isSyncPoint: boolean, job: unknown, entityId?: string): void {
  if (isSyncPoint || hasPassedSyncPoints(job)) SyncPointActions.uploadAtSyncPoint(job || entityId);
}

const isCost = (line: EntityRecord): boolean => whole(line.LineType) === ServiceLineTypes.MiscCost;

export const isCostForApproval = (line: EntityRecord, needsApproval: unknown): boolean =>
  isCost(line) && whole(needsApproval) === 1 && SettingsStore.getMiscCostLinesForApproval();

/** Whether saving or deleting a material or cost line is a sync point. */
export const isLineSyncPoint = ({ ServiceLine: line = {}, ServiceMiscCostItem: item }: EntityMap): boolean =>
  isMaterialSyncPoint(line) || isCostForApproval(line, item?.MandatoryApprovalExpenses);

/** Asks the same of a cost that is a record of its own. */
export const isCostSyncPoint = ({ ServiceMiscCostLine: cost }: EntityMap): boolean =>
  IsFeatureEnabled('UseTkw402MiForMiscCost') &&
  whole(cost?.MiscCostStatus) !== ServiceLineMiscCostStatuses.Draft &&
  SettingsStore.getMiscCostLinesForApproval();
