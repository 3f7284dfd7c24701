import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import type { LatestStatusChange } from '../../base/state/AgendaList';
import { HANDED_BACK } from '../../status/statusNames';
import { type LoadStep, textIn } from './AgendaLoad';

const isHandedBack = (status: unknown): boolean => HANDED_BACK.includes(ParseUtils.parseInt(status));

/**
 * Forgets the technician's statuses of work that he has handed back and the office has given out again: it begins anew.
 * Until the office knew that it was handed back, the row has the technician's own status, or an unsent change.
 */
export const forgetHandedBack: LoadStep = async (load) => {
  if (load.kind === 'device') return load;
  const isGivenAgain = ({ ServiceAssignmentElementId, Status }: LatestStatusChange): boolean => {
    if (!isHandedBack(Status)) return false;
    const row = load.rows.find((each) => textIn(load, each, 'elementId') === ServiceAssignmentElementId);
    const isUnsent = [row?.CacheStatus, row?.elementSyncStatus].some(isUnsentStatus);
    return row !== undefined && !isUnsent && !isHandedBack(textIn(load, row, 'status'));
  };
  const outdated = load.latestChanges.filter(isGivenAgain);
  for (const { ServiceAssignmentId, ServiceAssignmentElementId } of outdated) {
    const own = [ServiceAssignmentId, ServiceAssignmentElementId, load.crmUserId] as const;
    for (const { ServiceAssignmentTimeId } of await LocalCache.getServiceAssignmentTime(...own))
      await LocalCache.removeServiceAssignmentTime(ServiceAssignmentTimeId);
  }
  return { ...load, latestChanges: load.latestChanges.filter((change) => !outdated.includes(change)) };
};
