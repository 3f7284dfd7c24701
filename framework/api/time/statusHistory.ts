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

async function readBoth(assignmentId: Id, elementId: Id, crmUserId: Id): Promise<StatusHistory> {
  if (!assignmentId) return { records: [], isRead: true };
  const sides = await Promise.allSettled([
    askServer(assignmentId),
    LocalCache.getServiceAssignmentTime(assignmentId, elementId ?? null, crmUserId ?? null),
  ]);
  const [ofServer, own] = sides;
  const ownTimes = own.status === 'fulfilled' ? own.value : [];
  const ownIds = new Set<Id>(
    ownTimes.map(({ ServiceAssignmentTimeId }) => ServiceAssignmentTimeId.toUpperCase()),
  );
  const others = (ofServer.status === 'fulfilled' ? ofServer.value : []).filter(
    ({ ServiceAssignmentTimeID }) => !ownIds.has(ServiceAssignmentTimeID?.toUpperCase()),
  );
  return {
    records: [
      ...others,
      ...ownTimes.map(({ ServiceAssignmentTimeId, Status, ChangeStatusDate }) => ({
        ServiceAssignmentTimeID: ServiceAssignmentTimeId,
        Status,
        UpdateDATE: DateUtils.utcDateTimeToEpochTime(ChangeStatusDate),
      })),
    ],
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

/** Reads both in the order of time. A safety check is logged among the status changes, but is none. Never rejects. */
export async function readStatusHistory(
  assignmentId: Id,
  elementId: Id,
  crmUserId: Id = UserLocalStorage.getCrmUserId(),
): Promise<StatusHistory> {
  const { records, isRead } = await readBoth(assignmentId, elementId, crmUserId);
  return {
    records: records
      .map((time) => ({ ...time, Status: ParseUtils.parseInt(time.Status) }))
      .filter(({ Status }) => Status !== StatusType.SafetyCheck)
      .sort((one, other) => one.UpdateDATE - other.UpdateDATE),
    isRead,
  };
}

/**
 * Gives the element's latest status change; undefined when none is known. That is the technician's last one on this device,
 * unless the element is `shown` with another status since; then the server's record says it. The assignment's history can't:
 * it has the changes of all who are on the job, and names nobody. Rejects when the server has to be asked and is silent.
 */
export async function getLastStatusAndUpdateDate(
  assignmentId: string,
  elementId: string,
  shown?: number,
): Promise<{ status: number; statusTimeStamp: number } | undefined> {
  const user = UserLocalStorage.getCrmUserId() ?? null;
  const own = (await LocalCache.getServiceAssignmentTime(assignmentId, elementId, user)).findLast(
    ({ Status }) => Status !== StatusType.SafetyCheck,
  );
  if (own && own.Status === (shown ?? own.Status))
    return { status: own.Status, statusTimeStamp: DateUtils.utcDateTimeToEpochTime(own.ChangeStatusDate) };
  const element = await EntityService.getFromServer('ServiceAssignmentElement', elementId);
  const statusTimeStamp = Number(element?.StatusChangeDATE);
  return statusTimeStamp ? { status: ParseUtils.parseInt(element?.Status), statusTimeStamp } : undefined;
}
