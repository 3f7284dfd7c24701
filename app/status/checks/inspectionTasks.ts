/*
 * Compares four lists of task ids, two from the device cache and two fetched through services, to
 * decide whether inspection work still blocks a status change. Each list is brought to upper case
 * first, because the comparisons are plain string matches. What remains is split into safety tasks
 * and other tasks; each group that isn't empty sets its own flag and gets a detail text naming a
 * few of its tasks.
 */
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { getChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import { text } from 'tavrin-common/ui/kit/text';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { type Check, logFailure } from './CheckRun';

const logError = logFailure('checkInspectionTasks', 'Checking of InspectionTasks fails:');

/** The ids in a list, in upper case as the cache has them. A read that fails, or gives no list, has none. */
async function idsIn<T>(read: Promise<readonly T[]>, idOf: (item: T) => unknown): Promise<string[]> {
  const list = await read.catch(logError);
  return Array.isArray(list) ? list.map((item) => String(idOf(item)).toUpperCase()) : [];
}

const NAMED = 3;

/** Names the first of these tasks as the job's list of inspections does; nothing where that cannot be read. */
async function stillMissing(taskIds: readonly string[], assignmentId: string): Promise<string> {
  const filterGroupId = ServiceAssignmentLocalStorage.inspectionTaskLayout.get()?.FilterGroupID;
  // Without a stored layout id there is no list to take names from, so the refusal goes without
  // them.
  if (!filterGroupId) return '';
  const ofJob = getChildFilterParameters(
    CalendarFilterStore.getFilterLayoutForTimeLogSummary(),
    CalendarFilterStore.getSelectedFilterRowForTimeLogSummary(assignmentId),
  );
  // The job's own parameters are spread last, so a P0 among them replaces the assignment id.
  const params = { P0: assignmentId, ...ofJob };
  const how = { mode: 'KEPT_FIRST' } as const;
  const { Layout, Content } = await FilterListService.getFilterLayoutAndContent(filterGroupId, params, how);
  const names = (Content?.FilterRow ?? [])
    .filter(({ PrimaryKey }) => taskIds.includes(PrimaryKey.toUpperCase()))
    .flatMap((row) => getValueFromFilterRow(Layout, row, 'ServiceCheckListTask.Description') || []);
  // With five names the last two give way to the ellipsis, leaving "A, B, C, …"; exactly three
  // stay as they are.
  if (names.length > NAMED) names.splice(NAMED, names.length, '…');
  return names.length ? text('MessageBox_TasksMissing', 'Still missing: {0}', names.join(', ')) : '';
}

/** Finds tasks that neither the server nor this device holds as reported. Safety tasks have a reason of their own. */
export const inspectionTasks: Check = async ({ request: { assignmentID }, flags, details }) => {
  try {
    const [ofServer, untouched, reported, ofSafety] = await Promise.all([
      idsIn(TransactionService.fetchUnreportedCheckLists(assignmentID), (id) => id),
      idsIn(LocalCache.getNoStatusInspectionTasks(assignmentID), ({ entityId }) => entityId),
      idsIn(LocalCache.getInspectionTasks(assignmentID), ({ entityId }) => entityId),
      idsIn(
        SafetyCheckActionCreator.fetchUnreportedSafetyInspectionTasks(assignmentID),
        (task) => task[VALUE].PrimaryKey,
      ),
    ]);
    // Server ids A and B with B reported on the device leave A; an untouched C is then added. An
    // id may occur twice, which does no harm, as only the length and membership are used.
    const unreported = [...ofServer.filter((id) => !reported.includes(id)), ...untouched];
    // A safety task is taken out of the general group, so one task never raises both flags.
    for (const [flag, taskIds] of [
      ['HAS_UNREPORTED_SAFETY_INSPECTION_TASKS', ofSafety],
      ['HAS_UNREPORTED_INSPECTION_TASKS', unreported.filter((id) => !ofSafety.includes(id))],
    ] as const) {
      if (!taskIds.length) continue;
      flags.add(flag);
      // The flag is already set here, so a failure to read the names costs only the detail text
      // and not the refusal.
      details.set(flag, (await stillMissing(taskIds, assignmentID).catch(logError)) ?? '');
    }
  } catch (error) {
    logError(error);
    // Errors that get past the catches in idsIn, such as one thrown while an id is picked, still
    // hold the change back.
    flags.add('HAS_UNREPORTED_INSPECTION_TASKS');
  }
};
