import { LocalCache } from '../../common/cache/LocalCache';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { SafetyCheckService } from '../../services/SafetyCheckService';
import type { TasksByElement } from '../../stores/SafetyCheckStore';
import { readCachedTasks } from './cachedTasks';
import { hasRemarks, VALUE } from './tasks';

/** Offline the server keeps its value until the next check that begins online. */
async function clearOnServer(taskId: string, assignmentId: string): Promise<void> {
  if (!ZelkUtils.isOnline()) return;
  try {
    await SafetyCheckService.clearReportedValue(taskId, assignmentId);
    LoggerUtils.debug(
      `[SafetyCheckAPI - clearReportedValue] Successfully cleared ReportedValue of ServiceAssignmentElementValueID: ${taskId}`,
    );
  } catch (error) {
    LoggerUtils.logZelkError(
      '[SafetyCheckAPI - clearReportedValue - SafetyCheckService.clearReportedValue]',
      `Error encountered when clearing ReportedValue of ServiceAssignmentElementValueID: ${taskId} error:`,
      error,
    );
  }
}

/** Empties the value in the device's record of the task, if there is one. Its status stays, and nothing is sent. */
async function clearOnDevice(entityId: string): Promise<void> {
  const emptied = { ReportedValue: '', ...(hasRemarks() && { Remark: '' }) };
  try {
    if (await LocalCache.getEntityUpload(entityId))
      await LocalCache.amendEntityUpload({ entityId, entityMap: { [VALUE]: emptied } });
  } catch (error) {
    LoggerUtils.logZelkError('[SafetyCheckAPI - clearReportedValue] The kept value is not cleared:', error);
  }
}

/**
 * Empties the tasks' values on the server, and those of all the assignment's safety tasks on the device, so that a
 * new check starts from nothing. Values that are saved once this has resolved follow the clearing. Never rejects.
 */
export async function clearReportedValue(assignmentId: string, tasks: TasksByElement): Promise<void> {
  const taskIds = Object.values(tasks).flatMap((group) =>
    group.map((task) => String(task[VALUE].PrimaryKey)),
  );
  try {
    await Promise.all(taskIds.map((taskId) => clearOnServer(taskId, assignmentId)));
    await Promise.all((await readCachedTasks(assignmentId)).map(({ entityId }) => clearOnDevice(entityId)));
  } catch (error) {
    LoggerUtils.logZelkError('[SafetyCheckAPI - clearReportedValue] The kept values are not cleared:', error);
  }
}

/** Empties the value of one task whose element has a new version, on the server and on the device. Never rejects. */
export async function clearReportedValueForNewVersion(taskId: string, assignmentId: string): Promise<void> {
  await Promise.all([clearOnServer(taskId, assignmentId), clearOnDevice(taskId)]);
}
