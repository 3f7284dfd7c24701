import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { RowLinks } from 'tavrin-common/common/constants';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import type { DetailRoute } from '../base/navigation/detailRoute';

/** The `InternalStatus` by which the assignment's form shows the one tab that is filled in for several assignments. */
const BATCH_STATUSES: Readonly<Partial<Record<string, number>>> = {
  [RowLinks.multipleServiceErrorReportUpdate]: 4,
  [RowLinks.multipleInspectionTaskReportUpdate]: 5,
};

export const isBatch = ({ rowLink = '' }: DetailRoute): boolean => rowLink in BATCH_STATUSES;

/** A job's own form has all its tabs, also when a batch's status was once saved in the job. */
function seenByTriggers({ rowLink = '' }: DetailRoute, InternalStatus: unknown): EntityMap | undefined {
  const ofBatch = BATCH_STATUSES[rowLink];
  if (ofBatch !== undefined)
    return { ServiceAssignment: { InternalStatus: ofBatch }, ServiceAssignmentElement: { Status: null } };
  const isLeftOver = Object.values(BATCH_STATUSES).includes(Number(InternalStatus));
  return isLeftOver ? { ServiceAssignment: { InternalStatus: null } } : undefined;
}

/** The columns of what a job's service report says. */
const OF_REPORT = /^(ServiceError|ServiceAction|ItemCausingFailure|Equipment\w+DATE$)/;

/** A report for several jobs begins empty: they get what is entered in it, and not what the first one has. */
const withoutReport = (job: EntityRecord = {}): EntityRecord =>
  Object.fromEntries(Object.entries(job).map(([name, value]) => [name, OF_REPORT.test(name) ? null : value]));

/** Hands the record to the form once more, with what picks its tabs beside it. False: it needs nothing, or has it. */
export function showBatchTab(route: DetailRoute): boolean {
  const reading = DetailStore.getReading();
  const loaded = DetailStore.getEntities();
  const { InternalStatus } = loaded.ServiceAssignment ?? {};
  const seen =
    InternalStatus !== undefined && !reading.seenByTriggers && seenByTriggers(route, InternalStatus);
  if (!seen) return false;
  EntityActionCreator.fetchAllEntityDone(
    isBatch(route) && !route.isFromTransaction
      ? { ...loaded, ServiceAssignment: withoutReport(loaded.ServiceAssignment) }
      : loaded,
    DetailStore.getCacheStatus(),
    DetailStore.getChildFilterParameters(),
    { ...reading, seenByTriggers: seen },
  );
  return true;
}
