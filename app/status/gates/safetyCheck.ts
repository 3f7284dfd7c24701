import { zelk } from 'tavrin-common/core/zelk';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import type { JobInQuestion } from '../../base/dialogs/askAbout';
import { runSafetyCheck, safetyCheckNotRead } from '../../safety/runSafetyCheck';
import { askToGoOn, showRefusal } from '../answers/StatusMessage';
import type { Gate } from './StatusChoice';

/**
 * Whether work may start although nobody knows what has to be checked: only where the server is out of reach, and the
 * technician takes it on himself.
 */
async function startsUnchecked(job: JobInQuestion): Promise<boolean> {
  if (zelk.isServerUsable()) {
    await showRefusal(job, safetyCheckNotRead());
    return false;
  }
  return askToGoOn(
    job,
    text(
      'MessageBox_StartUnchecked',
      'The safety check cannot be read without a network. Start the work without it?',
    ),
  );
}

/** Every start of work has its safety check. Without it, work does not start where the settings insist on it. */
export const safetyCheck: Gate = async (choice) => {
  if (choice.newStatus !== 'WorkStarted' || !SettingsStore.getSelectedInspectionSkillCodes().length)
    return choice;
  const end = await runSafetyCheck(choice.assignment);
  if (end === 'left') return undefined;
  const isMandatory =
    SettingsStore.getReportSafetyInspection() || SettingsStore.getReportSafetyInspectionTaskFailed();
  if (!isMandatory) return choice;
  const isAdmitted = end === 'not read' ? await startsUnchecked(choice.assignment) : end !== 'closed';
  return isAdmitted ? choice : undefined;
};
