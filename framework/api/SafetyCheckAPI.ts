import { getSafetyInspectionTaskFromCache } from './safety/cachedTasks';
import { getParsedValue, validateUsingOperator } from './safety/checkValue';
import { clearReportedValue, clearReportedValueForNewVersion } from './safety/clearValues';
import { addEventLog, fetchSafetyNotebookLog } from './safety/eventLog';
import { fetchSafetyInspectionTasksFromFilter } from './safety/readTaskList';
import {
  fetchSafetyInspectionTasks,
  fetchUnreportedSafetyInspectionTasks,
  getSafetyInspectionTaskFromServer,
} from './safety/readTasks';
import { saveSafetyInspectionTasks } from './safety/saveTasks';
import { groupInspectionTasks } from './safety/tasks';
import { getErrorMessage, validateInspectionTasks } from './safety/validateTasks';

/** The safety check that a technician makes before work starts. The rules stand in `safety/`. */
export const SafetyCheckAPI = {
  fetchSafetyInspectionTasks,
  fetchUnreportedSafetyInspectionTasks,
  fetchSafetyInspectionTasksFromFilter,

  saveSafetyInspectionTasks,

  fetchSafetyNotebookLog,

  // This app uses nothing of what follows.
  getSafetyInspectionTaskFromServer,
  getSafetyInspectionTaskFromCache,
  groupInspectionTasks,

  validateInspectionTasks,
  getErrorMessage,
  validateUsingOperator,
  getParsedValue,

  addEventLog,
  clearReportedValue,
  clearReportedValueForNewVersion,
};
