import { ServiceAssignmentReportedTimeAPI as TimeReports } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { StatusType } from 'tavrin-common/common/constants';
import { isNews } from 'tavrin-common/common/entities/news';
import type { LatestStatusChange } from '../../base/state/AgendaList';
import { isOfficesWord } from '../../base/state/jobStatus';
import { type AgendaLoad, type LoadStep, textIn } from './AgendaLoad';

/** Statuses whose time runs by itself, each with the one that ends it. An overtaken job's card no longer offers that one. */
const ENDS: Readonly<Record<number, StatusType>> = {
  [StatusType.TravelStarted]: StatusType.TravelStopped,
  [StatusType.WorkStarted]: StatusType.WorkStopped,
};

/** Whether the office has given the element another status since it had the technician's. */
function saysOtherwise(
  load: AgendaLoad,
  { ServiceAssignmentElementId, Status }: LatestStatusChange,
): boolean {
  const row = load.rows.find((each) => textIn(load, each, 'elementId') === ServiceAssignmentElementId);
  const ofRow = row && !row.HasNoFilterContent ? Number(textIn(load, row, 'status')) : 0;
  return ofRow > 0 && ofRow !== Number(Status) && isOfficesWord(ofRow);
}

/**
 * Forgets the technician's statuses of work to which the office has given a newer one: it has opened the work again, given
 * it out again, or ended it. As long as one of them is news, the row has that, or will have it with the next load.
 */
export const forgetOvertaken: LoadStep = async (load) => {
  if (load.kind === 'device') return load;
  const outdated = new Set<LatestStatusChange>();
  for (const change of load.latestChanges.filter((each) => saysOtherwise(load, each))) {
    const { ServiceAssignmentId, ServiceAssignmentElementId, Status } = change;
    // The times come first: one that is kept meanwhile has its record by then.
    const own = [ServiceAssignmentId, ServiceAssignmentElementId, load.crmUserId] as const;
    const times = await LocalCache.getServiceAssignmentTime(...own);
    const entries = await LocalCache.getEntriesOf(ServiceAssignmentId);
    const isStatus = ({ entityMap }: (typeof entries)[number]) =>
      entityMap.ServiceAssignmentElement?.Status !== undefined;
    if (entries.some((entry) => isStatus(entry) && isNews(entry, load.rowsAskedAt))) continue;
    const end = ENDS[Number(Status)];
    if (end) await TimeReports.processAutoTimeReporting(end, ServiceAssignmentId, ServiceAssignmentElementId);
    for (const { ServiceAssignmentTimeId } of times)
      await LocalCache.removeServiceAssignmentTime(ServiceAssignmentTimeId);
    outdated.add(change);
  }
  return { ...load, latestChanges: load.latestChanges.filter((change) => !outdated.has(change)) };
};
