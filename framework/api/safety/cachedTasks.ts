import { upper } from '../../common/cache/cacheDatabase';
import { LocalCache } from '../../common/cache/LocalCache';
import type { EntityMap, EntityUploadRecord } from '../../common/records/uploads';
import { SafetyCheckService } from '../../services/SafetyCheckService';
import type { SafetyTask } from '../../stores/SafetyCheckStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { keyOf, toTask } from './tasks';

/** Whether an inspection task belongs to the safety check: its check list asks for one of the user's skills. */
export const isSafetyTask = ({ ServiceCheckList }: EntityMap): boolean =>
  SettingsStore.getSelectedInspectionSkillCodes().some(
    (code) => code === ServiceCheckList?.InspectionSkillCODE,
  );

/** The device's records of the safety tasks: those that came with a new assignment, then the reported ones. */
export async function readCachedTasks(assignmentId: string): Promise<readonly EntityUploadRecord[]> {
  if (!SettingsStore.getSelectedInspectionSkillCodes().length) return [];
  const records = await Promise.all([
    LocalCache.getNoStatusInspectionTasks(assignmentId),
    LocalCache.getInspectionTasks(assignmentId),
  ]);
  return records.flat().filter(({ entityMap }) => isSafetyTask(entityMap));
}

/** The keys of an assignment's safety tasks, as far as the server's answer and the device's records tell. */
export async function safetyTaskKeysOf(assignmentId: string): Promise<ReadonlySet<string>> {
  const [ofServer, cached] = await Promise.all([
    SafetyCheckService.fetchSafetyInspectionTasks(assignmentId).catch(() => []),
    readCachedTasks(assignmentId),
  ]);
  const keys = [...ofServer.map((task) => keyOf(toTask(task))), ...cached.map(({ entityId }) => entityId)];
  return new Set(keys.map(upper));
}

/** Whether the device has all tasks itself: an assignment that was made here brought them, and the server may not know it. */
export async function hasAllTasks(assignmentId: string): Promise<boolean> {
  const assignment = await LocalCache.getEntityUpload(assignmentId);
  if (assignment && assignment.serverHasIt !== 'YES') return true;
  return (await LocalCache.getNoStatusInspectionTasks(assignmentId)).length > 0;
}

export const getSafetyInspectionTaskFromCache = async (
  assignmentId: string,
): Promise<readonly SafetyTask[]> =>
  (await readCachedTasks(assignmentId)).map(({ entityMap }) => toTask(entityMap));
