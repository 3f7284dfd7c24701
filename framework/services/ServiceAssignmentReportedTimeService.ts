import type { AssignmentStatusTime, ServiceAssignmentReportedTime } from '../common/records/transactions';
import { address } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

export const ServiceAssignmentReportedTimeService = {
  getServiceAssignmentReportedTimeEntries: (
    assignmentId: string,
  ): Promise<readonly ServiceAssignmentReportedTime[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ServiceAssignmentReportedTime/GetList',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** When the assignment has changed its status. */
  getServiceAssignmentTimeList: (assignmentId: string): Promise<readonly AssignmentStatusTime[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ServiceAssignmentTime/GetList',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** Queued; gives the id of the event. */
  deleteServiceAssignmentReportedTime: (
    reportId: string,
    queueId: string,
    parentQueueId = '',
  ): Promise<string> =>
    WebAPIExecutor.deleteRequest(
      {
        urlResource: address(['ServiceAssignmentReportedTime', 'Remove'], {
          ServiceAssignmentReportedTimeID: reportId,
        }),
      },
      queueId,
      parentQueueId,
    ),
};
