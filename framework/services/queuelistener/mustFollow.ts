// The order in which requests about one job leave, though they stand in queues of their own.
import { jobOf } from '../../common/cache/jobOf';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import { readOn } from '../../common/cache/sharedRecords';
import { isCoreServer } from '../../core/net/serverAddress';
import { serverProof } from '../../core/net/serverProof';
import { mustWait } from '../../core/queue/mustWait';
import { readEvents, selectEvents } from '../../core/queue/queueTables';
import { idsInAddress } from '../../core/queue/sameRecord';
import { hasStopped, type StoredEvent } from '../../core/queue/storedEvent';
import { steersWork } from '../assignments/takenAway';
import { isOfReplacedWork } from '../CancelTransactionService';
import { toDocumentServer } from '../kabro/leaving';
import { isPatient } from './isPatient';
import { isOfResentRecord, isResending } from './resending';

const WAITING = "state = 'WAITING'";
const CANCELS = "url LIKE '/Transaction/Cancel?%'";
const RESENDS = "url LIKE '/Transaction/Resend?%'";
/** What is made of all that was entered for a job: its papers, the notes that say who has signed, its completion. */
const SUMS_UP = /^\/Print\/|[?&]AppendSignOff=true|^\/ServiceAssignment\/Update\/Complete\?/;

/** The other events that fulfil the condition and have a job in common with this one. */
export async function ofSameJob(event: StoredEvent, condition: string): Promise<readonly StoredEvent[]> {
  const { owner, eventId } = event;
  const others = await selectEvents(owner, {
    sql: `eventId <> ? AND ${condition}`,
    values: [Number(eventId)],
  });
  if (!others.length) return [];
  const all = [event, ...others].flatMap(({ carries }) => carries);
  const records = new Map((await unsentRecordsOf({ owner, carries: all })).map((one) => [one.entityId, one]));
  const jobsOf = (one: StoredEvent): readonly string[] => [
    ...idsInAddress(one).flatMap(([name, id]) => (name === 'ServiceAssignmentID' ? [id] : [])),
    ...one.carries.flatMap((save) => {
      const record = records.get(save.id);
      return readOn(save) ?? (record ? jobOf(record) : []); // a meter's record names the job on which it was read last
    }),
  ];
  const jobs = jobsOf(event);
  return others.filter((other) => jobsOf(other).some((job) => jobs.includes(job)));
}

/** Whether one of these events is on its way. Nobody waits for what was refused, or has to wait for something else. */
async function isLeaving(events: readonly StoredEvent[]): Promise<boolean> {
  for (const event of events) {
    const { ajaxOptions, owner, queueId } = event;
    if ((await mustWait(event)) || hasStopped(await readEvents(owner, queueId))) continue;
    if (isCoreServer(ajaxOptions.endpointUrl)) return true;
    if ((await toDocumentServer(event)) && (await serverProof.isThere(ajaxOptions))) return true;
  }
  return false;
}

/** Whether an event only says how the work goes on. The completion sums up what was reported, and follows it. */
export const isStatus = async (event: StoredEvent): Promise<boolean> =>
  !SUMS_UP.test(event.url) && (await unsentRecordsOf(event)).some(steersWork);

/** Whether the server may still carry out a cancellation of the job that has timed out, and takes what comes before that. */
const mayBeCancelledYet = async (event: StoredEvent): Promise<boolean> =>
  (await ofSameJob(event, `stoppedBy = 'TIMED_OUT' AND ${CANCELS}`)).some(isOfReplacedWork);

/** Whether an event has to follow others of its job. */
type Rule = (event: StoredEvent) => Promise<boolean>;

const followsCancellation: Rule = async (event) => {
  if (isResending(event) && (await mayBeCancelledYet(event))) return true;
  const order = isOfReplacedWork(event) ? `eventId < ${Number(event.eventId)} AND ` : '';
  const others = await ofSameJob(event, `${order}${WAITING} AND ${CANCELS}`);
  return isLeaving(others.filter(isOfReplacedWork));
};

/** Hours come before their deletion, also where they wait for a cancellation that has timed out. */
const followsEarlierReports: Rule = async (event) => {
  if (isOfReplacedWork(event) || isResending(event)) return false;
  const reports = await ofSameJob(event, `${WAITING} AND ${RESENDS}`);
  if (!reports.length || (await isStatus(event))) return false;
  const areHeld = await Promise.all(reports.map(mayBeCancelledYet));
  return isLeaving(reports.filter((one, index) => isOfResentRecord(event, one) || !areHeld[index]));
};

const followsWhatItSumsUp: Rule = async (event) => {
  if (!SUMS_UP.test(event.url) || !isPatient(event)) return false;
  const others = await ofSameJob(event, `eventId < ${Number(event.eventId)} AND ${WAITING}`);
  return isLeaving(others.filter(({ queueId }) => queueId !== event.queueId));
};

const RULES: readonly Rule[] = [
  followsCancellation, // until that has ended: it would be cancelled too
  followsEarlierReports, // until the reports that the cancellation has ended are passed on once more
  followsWhatItSumsUp, // for a day
];

/** Whether an event has to wait for others of its job to leave. Only the core server's requests are ordered. */
export async function mustFollow(event: StoredEvent): Promise<boolean> {
  const { endpointUrl, zelk } = event.ajaxOptions;
  if (!isCoreServer(endpointUrl) || zelk?.isTaken) return false;
  for (const rule of RULES) if (await rule(event)) return true;
  return false;
}
