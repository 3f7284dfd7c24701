import { LocalCache } from '../../common/cache/LocalCache';
import { StatusType } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { AssignmentStatusTime } from '../../common/records/transactions';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { ServiceAssignmentReportedTimeService } from '../../services/ServiceAssignmentReportedTimeService';

type Id = string | null | undefined;
type Times = readonly AssignmentStatusTime[];

/** The status changes that the server knows; none when it cannot be asked. */
export async function getServiceAssignmentTimeListFromServer(assignmentId: string): Promise<Times> {
  try {
    const times = await ServiceAssignmentReportedTimeService.getServiceAssignmentTimeList(assignmentId);
    return Array.isArray(times) ? times : [];
  } catch (error) {
    LoggerUtils.logZelkError(
      '[ServiceAssignmentReportedTimeAPI - getServiceAssignmentTimeListFromServer - ServiceAssignmentReportedTimeService.getServiceAssignmentTimeList]',
      `Error encountered when retreiving Service Assignment Time List with serviceAssignmentID: ${assignmentId} error:`,
      error,
    );
    return [];
  }
}

/** The server's status changes, followed by those made on this device. Never rejects. */
export async function getAllServiceAssignmentTimeList(
  assignmentId: Id,
  elementId: Id,
  crmUserId: Id = UserLocalStorage.getCrmUserId(),
): Promise<Times> {
  if (!assignmentId) return [];
  const [ofServer, own] = await Promise.all([
    getServiceAssignmentTimeListFromServer(assignmentId),
    LocalCache.getServiceAssignmentTime(assignmentId, elementId ?? null, crmUserId ?? null).catch(() => []),
  ]);
  const ownIds = new Set<Id>(own.map(({ ServiceAssignmentTimeId }) => ServiceAssignmentTimeId.toUpperCase()));
  return [
    ...ofServer.filter(({ ServiceAssignmentTimeID }) => !ownIds.has(ServiceAssignmentTimeID?.toUpperCase())),
    ...own.map(({ ServiceAssignmentTimeId, Status, ChangeStatusDate }) => ({
      ServiceAssignmentTimeID: ServiceAssignmentTimeId,
      Status,
      UpdateDATE: DateUtils.utcDateTimeToEpochTime(ChangeStatusDate),
    })),
  ];
}

/** The same in the order of time. A safety check is logged among the status changes, but is none. */
export async function readStatusHistory(
  ...asked: Parameters<typeof getAllServiceAssignmentTimeList>
): Promise<Times> {
  return (await getAllServiceAssignmentTimeList(...asked))
    .map((time) => ({ ...time, Status: ParseUtils.parseInt(time.Status) }))
    .filter(({ Status }) => Status !== StatusType.SafetyCheck)
    .sort((one, other) => one.UpdateDATE - other.UpdateDATE);
}

/** The element's latest status change; undefined when it has none. */
export async function getLastStatusAndUpdateDate(
  assignmentId: string,
  elementId: Id,
): Promise<{ status: number; statusTimeStamp: number } | undefined> {
  const last = (await readStatusHistory(assignmentId, elementId)).at(-1);
  return last && { status: last.Status, statusTimeStamp: last.UpdateDATE };
}
