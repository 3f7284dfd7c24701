import { removeRecord } from '../../common/cache/removeRecord';
import { ServiceAssignmentReportedTimeStatus as Status } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { EntityUpload } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import type { Carrying } from '../../services/executor/queueWrite';
import { ServiceAssignmentReportedTimeService } from '../../services/ServiceAssignmentReportedTimeService';
import { REPORT } from './readReports';

/** Queues the request that deletes a report, by default in the report's own queue, and gives the id of the event. */
export async function deleteServiceAssignmentReportedTime(
  reportId: string,
  parentQueueId = '',
  queueId?: string | null,
  carrying: Carrying = {},
): Promise<string> {
  const id = reportId.toUpperCase();
  const queue = StringUtils.isNullOrEmptyOrNULLString(queueId) ? id : queueId;
  try {
    return await ServiceAssignmentReportedTimeService.deleteServiceAssignmentReportedTime(
      id,
      queue,
      parentQueueId,
      carrying,
    );
  } catch (error) {
    LoggerUtils.logZelkError(
      '[ServiceAssignmentReportedTimeAPI - deleteServiceAssignmentReportedTime - ServiceAssignmentReportedTimeService.deleteServiceAssignmentReportedTime]',
      `Error encountered when executing DeleteServiceAssignmentReportedTime with serviceAssignmentReportedTimeID: ${id} error:`,
      error,
    );
    throw error;
  }
}

/** The change with which a report shows as deleted. Saved among others, it waits for `removeReport`. */
export function removalOf(change: EntityUpload): EntityUpload {
  const report = { PrimaryKey: change.entityId, ...change.entityMap?.[REPORT], Status: Status.Deleted };
  const entityMap = { ...change.entityMap, [REPORT]: report };
  return { ...change, entityName: REPORT, entityMap, isRemoved: true };
}

/** Removes a report. One that the server may have shows as deleted until its removal, which follows its saves, arrives. */
export const removeReport = (change: EntityUpload): Promise<void> =>
  removeRecord(removalOf(change), ({ entityId }, { queueId, dependedQueueId, carries }) =>
    deleteServiceAssignmentReportedTime(entityId, dependedQueueId, queueId, { carries }),
  );
