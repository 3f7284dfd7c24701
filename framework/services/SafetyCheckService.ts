import { WebApiModes } from '../common/constants';
import type { EntityMap } from '../common/records/uploads';
import { queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

/** One safety check in the log of an assignment. */
export interface SafetyCheckEventLogEntry {
  readonly ServiceAssignmentID: string;
  readonly TextLine1: string;
  /** Encoded by the core's `base64`. */
  readonly TextData: string;
  /** Epoch ms. */
  readonly ReportingDATE: number;
  readonly SequenceNumbers?: string;
}

export const SafetyCheckService = {
  /** Gives each task with the records that belong to it, by table name. */
  fetchSafetyInspectionTasks: (assignmentId: string): Promise<readonly EntityMap[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ServiceAssignmentElementValue/GetSafetyTasks',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** Gives what was checked at that status change; the record is empty when nothing was. */
  fetchSafetyNotebookLog: (
    assignmentId: string,
    assignmentTimeId: string,
  ): Promise<{ Block?: string; TextData?: string }> =>
    WebAPIExecutor.getRequest({
      urlResource: '/SafetyCheck/GetNotebookLog',
      data: { ServiceAssignmentID: assignmentId, ServiceAssignmentTimeID: assignmentTimeId },
    }),

  /** Queues an entry for the assignment's log and gives the id of the event. */
  addEventLog: (entry: SafetyCheckEventLogEntry, entryId: string, parentQueueId: string): Promise<string> =>
    queueWrite(['SafetyCheck', 'AddEventLog'], entry, {
      queueId: entryId,
      dependedQueueId: parentQueueId,
      mode: WebApiModes.SAVE_WITHOUT_CACHE,
      query: { ID: entryId },
    }),
  /** Queues the emptying of a task's reported value in the task's own queue, so that it keeps its place among the saves. */
  clearReportedValue: (taskId: string, parentQueueId = ''): Promise<string> =>
    queueWrite(['ServiceAssignmentElementValue', 'Update', 'ClearReportedValue'], undefined, {
      queueId: taskId,
      dependedQueueId: parentQueueId,
      mode: WebApiModes.UPDATE_WITHOUT_CACHE,
      query: { ServiceAssignmentElementValueID: taskId },
    }),
};
