import { endOvertaken } from 'tavrin-common/api/time/endRunning';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnderWay } from 'tavrin-common/common/constants';
import { isNews } from 'tavrin-common/common/entities/news';
import type { LatestStatusChange } from '../../base/state/AgendaList';
import { isOfficesWord } from '../../base/state/jobStatus';
import { type AgendaLoad, type LoadStep, textIn, unlistedJob } from './AgendaLoad';
import { statusOnRecord } from './statusOnRecord';

/** Gives the status to which the office has set the element since it had the technician's; 0: there is none. */
function overtakingStatus(
  load: AgendaLoad,
  { ServiceAssignmentElementId, Status }: LatestStatusChange,
): number {
  const row = load.rows.find((each) => textIn(load, each, 'elementId') === ServiceAssignmentElementId);
  const ofOffice = row?.HasNoFilterContent
    ? unlistedJob(load, row.PrimaryKey)?.status
    : row && textIn(load, row, 'status');
  const ofRow = Number(ofOffice) || 0;
  return ofRow !== Number(Status) && isOfficesWord(ofRow) ? ofRow : 0;
}

/**
 * Forgets the technician's statuses of work to which the office has given a newer one: it has opened the work again, given
 * it out again, or ended it. As long as one of them is news, the row has that, or will have it with the next load. Where the
 * element's record still has the technician's status, the list lags behind.
 */
export const forgetOvertaken: LoadStep = async (load) => {
  if (load.kind === 'device') return load;
  const outdated = new Set<LatestStatusChange>();
  for (const change of load.latestChanges) {
    const status = overtakingStatus(load, change);
    if (!status) continue;
    const { ServiceAssignmentId, ServiceAssignmentElementId, Status } = change;
    // The times come first: one that is kept meanwhile has its record by then.
    const own = [ServiceAssignmentId, ServiceAssignmentElementId, load.crmUserId] as const;
    const times = await LocalCache.getServiceAssignmentTime(...own);
    const entries = await LocalCache.getEntriesOf(ServiceAssignmentId);
    const statuses = entries.filter(
      ({ entityMap }) => entityMap.ServiceAssignmentElement?.Status !== undefined,
    );
    if (statuses.some((entry) => isNews(entry, load.rowsAskedAt))) continue;
    const work = { assignmentId: ServiceAssignmentId, elementId: ServiceAssignmentElementId };
    const present = await statusOnRecord(load, work, status);
    if (!present || present === Number(Status)) continue;
    if (isUnderWay(Number(Status)) && !(await endOvertaken({ ...work, status: present }))) continue;
    for (const { ServiceAssignmentTimeId } of times)
      await LocalCache.removeServiceAssignmentTime(ServiceAssignmentTimeId);
    outdated.add(change);
  }
  return { ...load, latestChanges: load.latestChanges.filter((change) => !outdated.has(change)) };
};
