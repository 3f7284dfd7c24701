import { LocalCache } from '../../common/cache/LocalCache';
import { StatusType } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { AssignmentStatusTime } from '../../common/records/transactions';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { EntityService } from '../../services/EntityService';
import { ServiceAssignmentReportedTimeService } from '../../services/ServiceAssignmentReportedTimeService';
import type { MergedReading } from '../assignmentRecords';
import type { TimeRange } from './timeRanges';

type Id = string | null | undefined;
type Times = readonly AssignmentStatusTime[];
/** What is missing among these times did not happen if `isRead`, as far as this device can know. */
export type StatusHistory = Pick<MergedReading<AssignmentStatusTime>, 'records' | 'isRead'>;

async function askServer(assignmentId: string): Promise<Times> {
  try {
    const times = await ServiceAssignmentReportedTimeService.getServiceAssignmentTimeList(assignmentId);
    return Array.isArray(times) ? times : [];
  } catch (error) {
    LoggerUtils.logZelkError(
      '[ServiceAssignmentReportedTimeAPI - getServiceAssignmentTimeListFromServer - ServiceAssignmentReportedTimeService.getServiceAssignmentTimeList]',
      `Error encountered when retreiving Service Assignment Time List with serviceAssignmentID: ${assignmentId} error:`,
      error,
    );
    throw error;
  }
}

/** The technician's own status changes, as far as they were made on this device. */
async function readOwn(assignmentId: Id, elementId: Id, crmUserId: Id): Promise<Times> {
  const own = await LocalCache.getServiceAssignmentTime(
    assignmentId ?? null,
    elementId ?? null,
    crmUserId ?? null,
  );
  return own.map(({ ServiceAssignmentTimeId, Status, ChangeStatusDate }) => ({
    ServiceAssignmentTimeID: ServiceAssignmentTimeId,
    Status,
    UpdateDATE: DateUtils.utcDateTimeToEpochTime(ChangeStatusDate),
  }));
}

async function readBoth(assignmentId: Id, elementId: Id, crmUserId: Id): Promise<StatusHistory> {
  if (!assignmentId) return { records: [], isRead: true };
  const sides = await Promise.allSettled([
    askServer(assignmentId),
    readOwn(assignmentId, elementId, crmUserId),
  ]);
  const [ofServer, own] = sides;
  const ownTimes = own.status === 'fulfilled' ? own.value : [];
  const ownIds = new Set<Id>(
    ownTimes.map(({ ServiceAssignmentTimeID }) => ServiceAssignmentTimeID?.toUpperCase()),
  );
  const others = (ofServer.status === 'fulfilled' ? ofServer.value : []).filter(
    ({ ServiceAssignmentTimeID }) => !ownIds.has(ServiceAssignmentTimeID?.toUpperCase()),
  );
  return {
    records: [...others, ...ownTimes],
    isRead: sides.every(({ status }) => status === 'fulfilled'),
  };
}

/** The status changes that the server knows, for those who only show them; none when it cannot be asked. */
export const getServiceAssignmentTimeListFromServer = (assignmentId: string): Promise<Times> =>
  askServer(assignmentId).catch(() => []);

/** The server's status changes, followed by those made on this device, for those who only show them. Never rejects. */
export const getAllServiceAssignmentTimeList = async (
  assignmentId: Id,
  elementId: Id,
  crmUserId: Id = UserLocalStorage.getCrmUserId(),
): Promise<Times> => (await readBoth(assignmentId, elementId, crmUserId)).records;

/** Gives status changes in the order of time. A safety check is logged among them, but is none. */
const inOrder = (times: Times): Times =>
  times
    .map((time) => ({ ...time, Status: ParseUtils.parseInt(time.Status) }))
    .filter(({ Status }) => Status !== StatusType.SafetyCheck)
    .sort((one, other) => one.UpdateDATE - other.UpdateDATE);

/** Reads both in the order of time. Never rejects. */
export async function readStatusHistory(
  assignmentId: Id,
  elementId: Id,
  crmUserId: Id = UserLocalStorage.getCrmUserId(),
): Promise<StatusHistory> {
  const { records, isRead } = await readBoth(assignmentId, elementId, crmUserId);
  return { records: inOrder(records), isRead };
}

/**
 * Gives the time that the status changes propose for a new report. The technician's own ones on this device say it, if they
 * have its start: the assignment's are those of all who are on the job, and name nobody. Never rejects.
 */
export async function proposedRange(
  rangeOf: (times: Times, now: number) => TimeRange,
  ...work: Parameters<typeof readStatusHistory>
): Promise<TimeRange> {
  const [assignmentId, elementId, crmUserId = UserLocalStorage.getCrmUserId()] = work;
  const now = DateUtils.nowToEpochTimeZeroSec();
  const own = await readOwn(assignmentId, elementId, crmUserId).catch(() => []);
  const range = rangeOf(inOrder(own), now);
  return range.start === undefined ? rangeOf((await readStatusHistory(...work)).records, now) : range;
}

/** A status as a card or a form shows it. */
export interface StatusSince {
  readonly status: number;
  /** When it was reached, in epoch ms. */
  readonly since?: number;
}

/**
 * Gives the element's latest status change; undefined when none is known. That is the technician's last one on this device,
 * unless the element is `shown` with another status since. The assignment's history can't tell: it has the changes of all who
 * are on the job, and names nobody. Rejects when the server is silent and nothing shown says since when.
 */
export async function getLastStatusAndUpdateDate(
  assignmentId: string,
  elementId: string,
  shown?: StatusSince,
): Promise<{ status: number; statusTimeStamp: number; isOfDevice?: boolean } | undefined> {
  const own = (await readOwn(assignmentId, elementId, UserLocalStorage.getCrmUserId())).findLast(
    ({ Status }) => Status !== StatusType.SafetyCheck,
  );
  if (own && own.Status === (shown?.status ?? own.Status))
    return { status: own.Status, statusTimeStamp: own.UpdateDATE, isOfDevice: true };
  // Another device may have ended it since it was shown. Without a network, what is shown has to do.
  const element = await EntityService.getFromServer('ServiceAssignmentElement', elementId).catch((error) => {
    if (!shown?.since) throw error;
    return { Status: shown.status, StatusChangeDATE: shown.since };
  });
  const statusTimeStamp = Number(element?.StatusChangeDATE);
  return statusTimeStamp ? { status: ParseUtils.parseInt(element?.Status), statusTimeStamp } : undefined;
}
