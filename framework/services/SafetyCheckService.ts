import { discardChange } from '../common/cache/removeRecord';
import { WebApiModes } from '../common/constants';
import { ZelkUtils } from '../common/device/ZelkUtils';
import type { EntityMap } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import { zelk } from '../core/zelk';
import { calledOffTasks } from './assignments/calledOffTasks';
import { queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

/** One safety check in the log of an assignment. */
export interface SafetyCheckEventLogEntry {
  readonly ServiceAssignmentID: string;
  readonly TextLine1: string;
  /** Encoded by the core's `base64`. */
  readonly TextData: string;
  /** The time of the report, in epoch ms. */
  readonly ReportingDATE: number;
  readonly SequenceNumbers?: string;
}

export const SafetyCheckService = {
  /** Gives each task with the records that belong to it, by table name. */
  async fetchSafetyInspectionTasks(assignmentId: string, mode?: ReadMode): Promise<readonly EntityMap[]> {
    const tasks = await WebAPIExecutor.getList<EntityMap>({
      urlResource: '/ServiceAssignmentElementValue/GetSafetyTasks',
      data: { ServiceAssignmentID: assignmentId },
      ...(mode && { zelk: { mode } }),
    });
    return calledOffTasks.leaveOut(tasks, (task) => task.ServiceAssignmentElementValue?.PrimaryKey);
  },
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
  addEventLog: (entry: SafetyCheckEventLogEntry, entryId: string): Promise<string> =>
    queueWrite(['SafetyCheck', 'AddEventLog'], entry, {
      about: { kind: 'AddSafetyCheckLog', assignmentId: entry.ServiceAssignmentID },
      queueId: entryId,
      mode: WebApiModes.SAVE_WITHOUT_CACHE,
      query: { ID: entryId },
    }),
  /** Queues the emptying of a task's reported value in the task's own queue, so that it keeps its place among the saves. */
  clearReportedValue: (taskId: string, assignmentId?: string): Promise<string> =>
    queueWrite(['ServiceAssignmentElementValue', 'Update', 'ClearReportedValue'], undefined, {
      about: { kind: 'ClearInspection', assignmentId },
      queueId: taskId,
      mode: WebApiModes.UPDATE_WITHOUT_CACHE,
      query: { ServiceAssignmentElementValueID: taskId },
    }),
  /**
   * Gives up the emptyings that wait in the task's queue, before a new value is queued. That value may take the place
   * of an older one ahead of them, and they would wipe it.
   */
  async withdrawClearing(taskId: string): Promise<void> {
    for (const [place, event] of (await zelk.queue.getEvents(taskId)).entries()) {
      const isWaiting = place > 0 || event.stoppedBy === 'REFUSED';
      if (!isWaiting || !event.url.includes('/ClearReportedValue?')) continue;
      for (const { id } of event.carries) await discardChange(id);
      await ZelkUtils.deleteEventFromQueue(event.eventId);
    }
  },
};
