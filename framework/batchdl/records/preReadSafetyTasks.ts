import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { FilterListService } from '../../services/FilterListService';
import { SafetyCheckService } from '../../services/SafetyCheckService';
import { SettingsStore } from '../../stores/SettingsStore';
import { FROM_SERVER as mode } from '../steps';

/**
 * Reads an assignment's safety tasks from the server, so that the core keeps them: offline, tasks that were never read
 * look like none to check. Gives false when the settings ask for no safety check, and rejects when a read fails.
 */
export async function preReadSafetyTasks(assignmentId: string): Promise<boolean> {
  if (!SettingsStore.getSelectedInspectionSkillCodes()?.length) return false;
  await SafetyCheckService.fetchSafetyInspectionTasks(assignmentId, mode);
  const filterGroupId = ServiceAssignmentLocalStorage.safetyInspectionGroup.get()?.FilterGroupID;
  if (filterGroupId) {
    const withRemarks = { filterGroupId, filterId: filterGroupId, mode };
    await FilterListService.getFilterContent(withRemarks, { P0: assignmentId });
  }
  return true;
}
