import { LocalCache } from '../../common/cache/LocalCache';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { settleAll } from '../../common/utils/PromiseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { messageOf } from '../../core/messageOf';
import {
  SafetyCheckStore,
  type SafetyTask,
  type TaskFailures,
  type TasksByElement,
} from '../../stores/SafetyCheckStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { EntityAPI } from '../EntityAPI';
import { jobOnAgenda, knownRefusals } from '../transactions/failedTransactions';
import { correctValue } from './correctValue';
import { addEventLog, eventLogEntry } from './eventLog';
import { isUnreported } from './readTasks';
import { changeOfTask } from './taskChange';
import { hasRemarks, keyOf } from './tasks';
import { type SafetyCheckValidationResult, validateInspectionTasks } from './validateTasks';

/** A save that has failed says why: in the failures of its tasks, or in a message alone when they could not be kept. */
export type SafetyCheckSaveResult =
  { readonly status: 'success' } | { readonly status: 'failed'; readonly value: SafetyCheckValidationResult };

/** The failures that the settings don't let pass. */
function refusing({
  failedMandatorySafetyInspectionIDs: lacking,
  failedTaskSafetyInspectionIDs: wrong,
  failedSafetyInspectionIDs: always,
}: SafetyCheckValidationResult): TaskFailures {
  if (SettingsStore.getReportSafetyInspectionTaskFailed()) return { ...lacking, ...wrong, ...always };
  return hasRemarks() || SettingsStore.getReportSafetyInspection() ? { ...lacking, ...always } : always;
}

/**
 * Gives the list under which a task is kept. With remarks, tasks are read back from the list of inspection tasks.
 * Without, they stay in the list that has them.
 */
async function listOf(task: SafetyTask): Promise<string> {
  const inspectionList =
    hasRemarks() && ServiceAssignmentLocalStorage.inspectionTaskLayout.get()?.FilterGroupID;
  return (
    inspectionList ||
    (await LocalCache.getEntityUpload(keyOf(task)))?.filterGroupId ||
    UuidGenerator.generateUUID()
  );
}

/**
 * Validates the check, then saves and queues every value that was entered or taken back in it, and logs the check. One that
 * began empty takes the place of the last check as a whole. Never rejects.
 */
export async function saveSafetyInspectionTasks(
  assignmentId: string,
  tasks: TasksByElement,
): Promise<SafetyCheckSaveResult> {
  const result = validateInspectionTasks(tasks);
  const failedSafetyInspectionIDs = refusing(result);
  if (Object.keys(failedSafetyInspectionIDs).length)
    return { status: 'failed', value: { ...result, failedSafetyInspectionIDs } };

  const all = Object.values(tasks).flat();
  const reported = all.filter((task) => !isUnreported(task));
  // What was measured before keeps its day, and the name of who has measured it.
  const ofThisCheck = all
    .map((task) => ({ task, columns: SafetyCheckStore.getReportedColumns(keyOf(task)) }))
    .filter(({ columns }) => columns.length);
  const due = ofThisCheck.filter(
    ({ task }) => !isUnreported(task) || SafetyCheckStore.isEmptied(keyOf(task)),
  );
  try {
    const refused = await knownRefusals(jobOnAgenda(assignmentId));
    await settleAll(
      due.map(async ({ task, columns }) => {
        const change = changeOfTask(task, { assignmentId, filterGroupId: await listOf(task) }, columns);
        if (!(await correctValue(change, refused))) await EntityAPI.updateInspectionEntityOnly(change, true);
      }),
    );
  } catch (error) {
    LoggerUtils.logZelkError('[SafetyCheckAPI - saveSafetyInspectionTasks]', error);
    return { status: 'failed', value: { ...result, errorMessageList: [messageOf(error)] } };
  }

  if (reported.length && SettingsStore.getLogSafetyCheckEvent()) {
    const failures = {
      ...result.failedMandatorySafetyInspectionIDs,
      ...result.failedTaskSafetyInspectionIDs,
    };
    const entry = eventLogEntry(
      assignmentId,
      tasks,
      StringUtils.isEmpty(failures) && reported.length === all.length,
    );
    // The values are saved, whatever becomes of the entry; its failure is in the log.
    await addEventLog(entry, UuidGenerator.generateUUID()).catch(() => undefined);
  }
  return { status: 'success' };
}
