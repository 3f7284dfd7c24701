// The safety tasks without remarks: the server's, merged with the device's.
import { StatusType } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { isNews, newsOf } from '../../common/entities/news';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { askedAtOf, asOldAs } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { SafetyCheckService } from '../../services/SafetyCheckService';
import type { SafetyTask } from '../../stores/SafetyCheckStore';
import { hasAllTasks, readCachedTasks } from './cachedTasks';
import { clearReportedValueForNewVersion } from './clearValues';
import {
  elementStatusOf,
  type GroupedTasks,
  groupInspectionTasks,
  isOutdated,
  keyOf,
  toTask,
  VALUE,
} from './tasks';

/**
 * The reported value alone decides: a task that has just a remark is still unreported.
 */
export const isUnreported = (task: SafetyTask): boolean => StringUtils.isEmpty(task[VALUE].ReportedValue);

export function logUnreadTasks(callee: string, assignmentId: string, error: unknown): void {
  LoggerUtils.logZelkError(
    `[SafetyCheckAPI - ${callee}]`,
    `Error encountered when retreiving safety inspections with serviceAssignmentID: ${assignmentId} error:`,
    error,
  );
}

/** The server's tasks. */
export async function getSafetyInspectionTaskFromServer(
  assignmentId: string,
  mode?: ReadMode,
): Promise<readonly SafetyTask[]> {
  try {
    const tasks = await SafetyCheckService.fetchSafetyInspectionTasks(assignmentId, mode);
    // Mapping makes a new array, so the age of the answer is carried over to it.
    // readSafetyInspectionTasks needs it to tell which of the device's values are newer.
    return asOldAs(tasks, tasks.map(toTask));
  } catch (error) {
    if (mode !== 'ONLY_FROM_CACHE')
      logUnreadTasks(
        'getSafetyInspectionTaskFromServer - SafetyCheckService.fetchSafetyInspectionTasks',
        assignmentId,
        error,
      );
    throw error;
  }
}

/** The server's task, with the value that the device has reported since the server was asked at `askedAt`. */
async function merged(
  assignmentId: string,
  ofServer: SafetyTask,
  askedAt: number,
  record: EntityUploadRecord | undefined,
  mode: ReadMode | undefined,
): Promise<SafetyTask> {
  const own = record && toTask(record.entityMap);
  const hasNewVersion = isOutdated(ofServer, own, askedAt);
  // An outdated value is shown as empty in any case. Clearing what is stored also needs the
  // feature, and a read from the cache alone leaves it out.
  const isCleared =
    hasNewVersion && mode !== 'ONLY_FROM_CACHE' && IsFeatureEnabled('HandleCreateEventsWithExistingEntities');
  // The clearing is skipped when neither side has a value. With '' from the server and '5' on the
  // device it still runs.
  if (isCleared && !(isUnreported(ofServer) && (!own || isUnreported(own))))
    await clearReportedValueForNewVersion(keyOf(ofServer), assignmentId);
  const since = record && newsOf(record, () => askedAt)[VALUE];
  // The order of the spreads decides. With '3' from the server and a newer '5' from the device the
  // result is '5', but '' if the element has a new version. Tables other than the value's stay as
  // the server gave them.
  return {
    ...ofServer,
    [VALUE]: { ...ofServer[VALUE], ...since, ...(hasNewVersion && { ReportedValue: '' }) },
  };
}

/**
 * The assignment's tasks with their values, without those of cancelled elements. Rejects when there may be others that
 * could not be read: work must not start as if there was nothing to check.
 */
export async function readSafetyInspectionTasks(
  assignmentId: string,
  mode?: ReadMode,
): Promise<readonly SafetyTask[]> {
  // Both reads start at once. The catch belongs to the server's read, so a failure to read the
  // cache still rejects.
  const [ofServer, cached] = await Promise.all([
    getSafetyInspectionTaskFromServer(assignmentId, mode).catch(async (error: unknown) => {
      // With an empty answer, `known` is empty too, and the tasks come from the cached records
      // that pass isNews.
      if (await hasAllTasks(assignmentId)) return [];
      throw error;
    }),
    readCachedTasks(assignmentId),
  ]);
  // Keys are in upper case to match keyOf, whatever case the record was saved in.
  const own = new Map(cached.map((record) => [record.entityId.toUpperCase(), record]));
  const known = new Set(ofServer.map(keyOf));
  const askedAt = askedAtOf(ofServer);
  const tasks = await Promise.all(
    ofServer.map((task) => merged(assignmentId, task, askedAt, own.get(keyOf(task)), mode)),
  );
  // A cached task that the server did not list is kept if it is news since the answer. An older
  // one is dropped, as the server's list counts for it.
  const onlyHere = [...own].flatMap(([key, record]) =>
    known.has(key) || !isNews(record, askedAt) ? [] : toTask(record.entityMap),
  );
  // Tasks with the status CancelledNotification stay in: groupInspectionTasks puts them in a group
  // of their own.
  return [...tasks, ...onlyHere].filter((task) => elementStatusOf(task) !== StatusType.Cancelled);
}

/** The same in groups; nothing without any task. `clearsValues`: the technician is to report them all anew. */
export async function fetchSafetyInspectionTasks(
  assignmentId: string,
  clearsValues = true,
  mode?: ReadMode,
): Promise<GroupedTasks | []> {
  const tasks = await readSafetyInspectionTasks(assignmentId, mode);
  // Writing into the tasks is allowed here because they are fresh copies, not the cached records.
  // Other columns, such as the remark, keep their content.
  if (clearsValues) for (const task of tasks) task[VALUE].ReportedValue = '';
  return tasks.length ? groupInspectionTasks(tasks) : [];
}

/**
 * This reads the values as they stand. Going through fetchSafetyInspectionTasks would empty them
 * by default, and every task would count as unreported.
 */
export const fetchUnreportedSafetyInspectionTasks = async (
  assignmentId: string,
): Promise<readonly SafetyTask[]> => (await readSafetyInspectionTasks(assignmentId)).filter(isUnreported);
