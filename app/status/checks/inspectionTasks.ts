import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import { type Check, logFailure } from './CheckRun';

const logError = logFailure('checkInspectionTasks', 'Checking of InspectionTasks fails:');

/** The ids in a list, in upper case as the cache has them. A read that fails, or gives no list, has none. */
async function idsIn<T>(read: Promise<readonly T[]>, idOf: (item: T) => unknown): Promise<string[]> {
  const list = await read.catch(logError);
  return Array.isArray(list) ? list.map((item) => String(idOf(item)).toUpperCase()) : [];
}

/** Finds tasks that neither the server nor this device holds as reported. Safety tasks have a reason of their own. */
export const inspectionTasks: Check = async ({ request: { assignmentID }, flags }) => {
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
    const unreported = [...ofServer.filter((id) => !reported.includes(id)), ...untouched];
    if (ofSafety.length) flags.add('HAS_UNREPORTED_SAFETY_INSPECTION_TASKS');
    if (unreported.some((id) => !ofSafety.includes(id))) flags.add('HAS_UNREPORTED_INSPECTION_TASKS');
  } catch (error) {
    logError(error);
    flags.add('HAS_UNREPORTED_INSPECTION_TASKS');
  }
};
