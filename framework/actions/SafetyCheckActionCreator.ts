import { DialogAPI } from '../api/DialogAPI';
import { SafetyCheckAPI } from '../api/SafetyCheckAPI';
import type { SafetyCheckSaveResult } from '../api/safety/saveTasks';
import { hasRemarks } from '../api/safety/tasks';
import type { ActionData } from '../common/dispatch/ActionData';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { StringUtils } from '../common/utils/StringUtils';
import type { ReadMode } from '../core/types';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import type { SafetyTask, TasksByElement } from '../stores/SafetyCheckStore';
import { announce } from './announce';

const announceTasks = <T extends ActionData['FETCH_SAFETY_INSPECTION_SUCCESS']>(
  operation: string,
  read: () => Promise<T>,
) =>
  announce(
    `SafetyCheckActionCreator - ${operation}`,
    read,
    (tasks) => dispatch('FETCH_SAFETY_INSPECTION_SUCCESS', tasks),
    () => dispatch('FETCH_SAFETY_INSPECTION_FAILED'),
  );

/** Loads, edits and saves the safety check that `SafetyCheckStore` holds. */
export const SafetyCheckActionCreator = {
  /** `clearsValues`: the technician is to report all values anew. */
  fetchSafetyInspectionTasks: (assignmentId: string, clearsValues = true) =>
    announceTasks('fetchSafetyInspectionTasks', () =>
      SafetyCheckAPI.fetchSafetyInspectionTasks(assignmentId, clearsValues),
    ),
  /** Does the same for tasks with remarks. */
  fetchSafetyInspectionTasksFromFilter: (assignmentId: string, clearsValues = true) =>
    announceTasks('fetchSafetyInspectionTasksFromFilter', () =>
      SafetyCheckAPI.fetchSafetyInspectionTasksFromFilter(assignmentId, clearsValues),
    ),
  /** Fills the store with what the device knows of the tasks, to be looked at until the server has answered. */
  async showKeptTasks(assignmentId: string): Promise<void> {
    const read = hasRemarks()
      ? SafetyCheckAPI.fetchSafetyInspectionTasksFromFilter
      : SafetyCheckAPI.fetchSafetyInspectionTasks;
    const tasks = await read(assignmentId, false, 'ONLY_FROM_CACHE').catch((): [] => []);
    if (tasks.length) dispatch('FETCH_SAFETY_INSPECTION_SUCCESS', tasks);
  },
  fetchUnreportedSafetyInspectionTasks: SafetyCheckAPI.fetchUnreportedSafetyInspectionTasks,

  /** Gives the tasks for which the assignment's card shows its safety icon. It leaves the store alone. */
  async getSafetyInspectionInCalendar(
    assignmentId: string,
    mode?: ReadMode,
  ): Promise<[active: SafetyTask[], cancelled: SafetyTask[]]> {
    const [active = {}, cancelled = {}] = await SafetyCheckAPI.fetchSafetyInspectionTasks(
      assignmentId,
      false,
      mode,
    );
    return [Object.values(active).flat(), Object.values(cancelled).flat()];
  },

  /** Loads the form that says which inputs the rows of the list get. */
  fetchDialogForInlineEdit: (mainTableId: string) =>
    announce(
      'SafetyCheckActionCreator - fetchDialogForInlineEdit',
      () => DialogAPI.getParsedDialogMeta(mainTableId),
      (dialog) => dispatch('FETCH_DIALOG_FOR_INLINE_EDIT_DONE', dialog),
      (error) => dispatch('FETCH_DIALOG_FOR_INLINE_EDIT_FAILED', { error }),
    ),
  fetchCodeGroups: (codeGroupIds: readonly string[]) =>
    announce(
      'SafetyCheckActionCreator - fetchCodeGroups',
      () => BaseDataDbService.fetchCodeGroupsFromDb(codeGroupIds),
      (codeGroups) => dispatch('FETCH_CODE_GROUPS_DONE', codeGroups),
      () => dispatch('FETCH_CODE_GROUPS_FAILED'),
    ),

  onInspectionItemChanged: (edit: ActionData['ON_SAFETY_INSPECTION_ITEM_CHANGED']): void =>
    dispatch('ON_SAFETY_INSPECTION_ITEM_CHANGED', edit),
  onInspectionCheckListValueSelected: (choice: ActionData['ON_SAFETY_CHECK_LIST_VALUE_SELECTED']): void =>
    dispatch('ON_SAFETY_CHECK_LIST_VALUE_SELECTED', choice),
  /** Drops what was entered and not saved. */
  removeUpdatedInspectionValues: (): void => dispatch('ON_SAFETY_CHECK_UPDATE_CHECK_LIST_CANCELLED'),

  /** Resolves with whether the check has passed and is saved. Never rejects. */
  async saveInspectionTasks(assignmentId: string, tasks: TasksByElement): Promise<SafetyCheckSaveResult> {
    const result = await SafetyCheckAPI.saveSafetyInspectionTasks(assignmentId, tasks);
    if (result.status === 'success') dispatch('ON_SAFETY_CHECK_PASSED');
    else dispatch('ON_SAFETY_CHECK_FAILED', result.value);
    return result;
  },

  fetchSafetyNotebookLog: (assignmentId: string, assignmentTimeId: string) =>
    announce(
      'SafetyCheckActionCreator - fetchSafetyNotebookLog',
      () => SafetyCheckAPI.fetchSafetyNotebookLog(assignmentId, assignmentTimeId),
      (entry) => dispatch('FETCH_SAFETY_NOTEBOOK_LOG_SUCCESS', StringUtils.isEmpty(entry) ? [] : [entry]),
      () => dispatch('FETCH_SAFETY_NOTEBOOK_LOG_FAILED'),
    ),

  // This app uses nothing of what follows.
  clearReportedValue: SafetyCheckAPI.clearReportedValue,
};
