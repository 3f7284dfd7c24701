import { zelk } from 'tavrin-common/core/zelk';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask, tell } from '../../base/dialogs/ask';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import { runSafetyCheck, safetyCheckNotRead } from '../../safety/runSafetyCheck';
import type { Gate } from './StatusChoice';

/**
 * Whether work may start although nobody knows what has to be checked: only where the server is out of reach, and the
 * technician takes it on himself.
 */
async function startsUnchecked(): Promise<boolean> {
  if (zelk.isServerUsable()) {
    await tell(safetyCheckNotRead());
    return false;
  }
  return (
    (await ask({
      title: text('Label_Warning', 'Warning'),
      message: text(
        'MessageBox_StartUnchecked',
        'The safety check cannot be read without a network. Start the work without it?',
      ),
      ...yesOrNo(),
    })) === true
  );
}

/** Every start of work has its safety check. Without it, work does not start where the settings insist on it. */
export const safetyCheck: Gate = async (choice) => {
  if (choice.newStatus !== 'WorkStarted' || !SettingsStore.getSelectedInspectionSkillCodes().length)
    return choice;
  const end = await runSafetyCheck(choice.assignment.id);
  const isMandatory =
    SettingsStore.getReportSafetyInspection() || SettingsStore.getReportSafetyInspectionTaskFailed();
  if (!isMandatory) return choice;
  const isAdmitted = end === 'not read' ? await startsUnchecked() : end !== 'closed';
  return isAdmitted ? choice : undefined;
};
