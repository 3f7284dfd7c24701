// The safety tasks with remarks: the rows of a list that the server defines, merged with the device's changes.
import { LocalCache } from '../../common/cache/LocalCache';
import { convertMapToEntityAll, mergeEntityMaps } from '../../common/entities/entityMaps';
import { getMergedFilterRow } from '../../common/entities/mergeRows';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { askedAtOf } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { FilterListService } from '../../services/FilterListService';
import { type EditableColumn, SafetyCheckStore, type SafetyTask } from '../../stores/SafetyCheckStore';
import { hasAllTasks, isSafetyTask } from './cachedTasks';
import { clearReportedValueForNewVersion } from './clearValues';
import { isUnreported, logUnreadTasks } from './readTasks';
import { recordsOfRow, withEpochTimes } from './taskRows';
import { type GroupedTasks, groupInspectionTasks, isOutdated, keyOf, toTask, VALUE } from './tasks';

/**
 * A task and its row share an index, since the tasks are made by mapping the rows. Emptying a
 * value touches the task alone: the row goes on showing the merged value.
 */
export interface TaskList {
  readonly tasks: readonly SafetyTask[];
  readonly rows: readonly FilterRow[];
  readonly layout: FilterLayoutResponse;
  readonly columns: readonly EditableColumn[];
}
export type GroupedTaskList = [...GroupedTasks, TaskList['rows'], TaskList['layout'], TaskList['columns']];

async function readList(
  assignmentId: string,
  clearsValues: boolean,
  mode?: ReadMode,
): Promise<TaskList | null> {
  const field = ServiceAssignmentLocalStorage.safetyInspectionGroup.get();
  if (!field) return null;
  const params = { P0: assignmentId };
  const {
    Layout: layout,
    Content,
    error,
  } = await FilterListService.getFilterLayoutAndContent(field.FilterGroupID, params, { mode });
  // Without a layout, neither the server's cells nor the device's changes can be read as columns,
  // so this throws instead of giving null, which means that there is no list to show.
  if (!layout?.ColumnList) throw new Error('filter layout is missing');
  // A read without content is accepted when the device holds all tasks. The rows below then come
  // from its changes alone.
  if (!Content && !(await hasAllTasks(assignmentId))) throw new Error(error);

  // Safety tasks are saved among the other inspection tasks, which must not become rows here.
  const ofServer = Content?.FilterRow ?? [];
  const listed = new Set(ofServer.map(({ PrimaryKey }) => PrimaryKey.toUpperCase()));
  const inspectionList = ServiceAssignmentLocalStorage.inspectionTaskLayout.get()?.FilterGroupID ?? '';
  // A change to a listed task is kept by its key; one to a task that the server did not list is
  // kept if its own records show a safety task.
  const changes = (await LocalCache.getCachedFilterEntities(inspectionList, params)).filter(
    ({ entityId, entityMap }) => listed.has(entityId) || isSafetyTask(entityMap),
  );
  // A date that is already a number passes withEpochTimes unchanged, so rows from either side can
  // go through it.
  const rows = getMergedFilterRow(ofServer, layout, changes, askedAtOf(Content)).map((row) =>
    withEpochTimes(row, layout),
  );
  const columns = SafetyCheckStore.processEditableColumns(field);
  if (!rows.length || !columns?.length) return null;

  // This covers the editable columns, so a remark among them is emptied together with the value.
  const emptied = convertMapToEntityAll(
    Object.fromEntries(columns.map(({ columnName }) => [columnName, ''])),
  );
  const tasks = rows.map(async (row) => {
    // The key is laid over the records because the layout need not show it. Without it, keyOf
    // would give "UNDEFINED" and no saved change would be found.
    const task = toTask(
      mergeEntityMaps(recordsOfRow(row, layout), { [VALUE]: { PrimaryKey: row.PrimaryKey } }),
    );
    const saved = changes.find(({ entityId }) => entityId === keyOf(task))?.entityMap;
    // This is asked even when the values are cleared anyway, because isOutdated also notes the new
    // version.
    const hasNewVersion = isOutdated(task, saved, askedAtOf(Content));
    if (hasNewVersion && !isUnreported(task) && mode !== 'ONLY_FROM_CACHE')
      await clearReportedValueForNewVersion(keyOf(task), assignmentId);
    // toTask copies the merged records, so a later edit of one task cannot reach the `emptied`
    // records that the tasks share.
    return hasNewVersion || clearsValues ? toTask(mergeEntityMaps(task, emptied)) : task;
  });
  return { tasks: await Promise.all(tasks), rows, layout, columns };
}

/** Reads the list; null without its definition, its rows or a column to edit. */
export const readSafetyInspectionTaskList = (
  assignmentId: string,
  clearsValues = false,
  mode?: ReadMode,
): Promise<TaskList | null> =>
  readList(assignmentId, clearsValues, mode).catch((error: unknown) => {
    const callee =
      'fetchSafetyInspectionTasksFromFilter - Filterlistservice.getFilterLayoutAndContentAsPromise';
    if (mode !== 'ONLY_FROM_CACHE') logUnreadTasks(callee, assignmentId, error);
    throw error;
  });

/** The same with its tasks in groups. `clearsValues`: the technician is to report them all anew. */
export async function fetchSafetyInspectionTasksFromFilter(
  assignmentId: string,
  clearsValues = true,
  mode?: ReadMode,
): Promise<GroupedTaskList | []> {
  const list = await readSafetyInspectionTaskList(assignmentId, clearsValues, mode);
  // The groups take the first three places, then come rows, layout and columns. Without a list the
  // array is empty, so callers must check its length.
  return list ? [...groupInspectionTasks(list.tasks), list.rows, list.layout, list.columns] : [];
}
