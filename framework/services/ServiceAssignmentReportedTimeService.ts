import type { AssignmentStatusTime, ServiceAssignmentReportedTime } from '../common/records/transactions';
import type { ReadMode } from '../core/types';
import { address, type Carrying } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

export const ServiceAssignmentReportedTimeService = {
  getServiceAssignmentReportedTimeEntries: (
    assignmentId: string,
    mode?: ReadMode,
  ): Promise<readonly ServiceAssignmentReportedTime[]> =>
    WebAPIExecutor.getList({
      urlResource: '/ServiceAssignmentReportedTime/GetList',
      data: { ServiceAssignmentID: assignmentId },
      zelk: { mode },
    }),
  /** Lists when the assignment has changed its status. */
  getServiceAssignmentTimeList: (assignmentId: string): Promise<readonly AssignmentStatusTime[]> =>
    WebAPIExecutor.getList({
      urlResource: '/ServiceAssignmentTime/GetList',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** Queues the removal of a time report and gives the id of the event. */
  deleteServiceAssignmentReportedTime: (
    reportId: string,
    queueId: string,
    parentQueueId = '',
    { carries }: Carrying = {},
  ): Promise<string> =>
    WebAPIExecutor.deleteRequest(
      {
        urlResource: address(['ServiceAssignmentReportedTime', 'Remove'], {
          ServiceAssignmentReportedTimeID: reportId,
        }),
        zelk: { carries },
      },
      queueId,
      parentQueueId,
    ),
};
