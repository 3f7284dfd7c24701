// What waits on this device for a job that was signed off on another one. The sign-off knew nothing of it, and the technician gives
// the job no status any more that would hand it in.
import { endedDrafts } from 'tavrin-common/api/time/endRunning';
import { changeOfReport, keepReport } from 'tavrin-common/api/time/keepReport';
import { readReports } from 'tavrin-common/api/time/readReports';
import { removeReport } from 'tavrin-common/api/time/removeReport';
import { getLastStatusAndUpdateDate } from 'tavrin-common/api/time/statusHistory';
import { dueChanges, isToBeSent } from 'tavrin-common/api/upload/due';
import { StatusType } from 'tavrin-common/common/constants';
import { automaticTimeOf } from 'tavrin-common/common/entities/standing';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { handIn } from '../../status/answers/answerRefusal';
import {
  getServiceAssignmentRecord,
  isOfNormalOrder,
  isSiteRequest,
} from '../../status/checks/assignmentRecord';
import { readPendingCosts } from '../../status/checks/pendingCosts';

type Job = Parameters<typeof getServiceAssignmentRecord>[0];

/** Reads what waits here. The server is asked only where that is to be handed in: a draft may wait through many loads. */
const readWaiting = async ({ assignmentID }: Job): Promise<readonly EntityUploadRecord[]> =>
  (await dueChanges([assignmentID])).map(({ dataForCache }) => dataForCache);

/** Hands in the job's automatic time. Typed hours stay the technician's to hand in, and so does what is reported in part. */
export async function handInTime(job: Job): Promise<void> {
  if (!(await readWaiting(job)).some(({ entityMap }) => automaticTimeOf(entityMap) === 'ENDED')) return;
  const { assignmentID, assignmentElementID } = job;
  const { WorkApprovedByCustomer: status } = StatusType;
  const last = await getLastStatusAndUpdateDate(assignmentID, assignmentElementID, { status });
  const { records, isCertain } = await readReports(assignmentID);
  if (!isCertain || last?.status !== status) return; // the next load asks again
  const { drafts, doubles, missing } = endedDrafts(records);
  for (const double of doubles) await removeReport(changeOfReport(double));
  // What ends after the sign-off was ended at a guess.
  const hours = missing.filter(({ ActualFinishDATE }) => Number(ActualFinishDATE) <= last.statusTimeStamp);
  await handIn({ hours, costs: [] });
  // No status hands in the rest any more: it is shown as a draft, which the technician corrects and hands in.
  const rest = drafts.filter((draft) => !doubles.includes(draft) && !hours.includes(draft));
  for (const report of rest) await keepReport({ ...report, AutoReporting: 0 });
}

/** Hands in the job's costs, unless its kind of work has none to approve. */
export async function handInCosts(job: Job): Promise<void> {
  const waiting = (await readWaiting(job)).filter(isToBeSent);
  if (!waiting.length) return;
  const isWaiting = (key: unknown): boolean =>
    waiting.some(({ entityId }) => StringUtils.equalsIgnoreCase(entityId, String(key)));
  const costs = (await readPendingCosts(job.assignmentID)).filter(({ PrimaryKey }) => isWaiting(PrimaryKey));
  if (!costs.length) return;
  const record = await getServiceAssignmentRecord(job, []);
  if (!isSiteRequest(record) && !isOfNormalOrder(record)) await handIn({ hours: [], costs });
}
