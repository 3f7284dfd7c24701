import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { runSafetyCheck } from '../../safety/runSafetyCheck';
import type { Gate } from './StatusChoice';

/** Every start of work has its safety check. Closing it unsaved stops the start where the settings insist on it. */
export const safetyCheck: Gate = async (choice) => {
  if (choice.newStatus !== 'WorkStarted' || !SettingsStore.getSelectedInspectionSkillCodes().length)
    return choice;
  const end = await runSafetyCheck(choice.assignment.id);
  const isMandatory =
    SettingsStore.getReportSafetyInspection() || SettingsStore.getReportSafetyInspectionTaskFailed();
  return end === 'closed' && isMandatory ? undefined : choice;
};
