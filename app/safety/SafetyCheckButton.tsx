import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../base/dialogs/ask';
import type { JobInQuestion } from '../base/dialogs/askAbout';
import { useOneAtATime } from '../documents/useOneAtATime';
import { runSafetyCheck, safetyCheckNotRead } from './runSafetyCheck';
import type { SafetyCheckEnd } from './SafetyCheckModel';

export interface SafetyCheckButtonProps {
  job: JobInQuestion;
  /** Whether tasks are still unreported has to be asked again after every end. */
  onEnd?: (end: SafetyCheckEnd) => void;
}

/** Opens the safety check of work that has started, with what was reported so far. */
export function SafetyCheckButton({ job, onEnd }: SafetyCheckButtonProps) {
  const [isRunning, run] = useOneAtATime();
  async function report(): Promise<void> {
    const end = await runSafetyCheck(job, { keepsValues: true });
    if (end === 'not read') await tell(safetyCheckNotRead());
    onEnd?.(end);
  }
  return (
    <button type="button" className="btn-primary" disabled={isRunning} onClick={() => run(report)}>
      {text('Button_ReportSafetyCheck', 'REPORT SAFETY CHECK')}
    </button>
  );
}
