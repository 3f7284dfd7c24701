import { text } from 'tavrin-common/ui/kit/text';
import type { JobInQuestion } from '../../base/dialogs/askAbout';
import { type JobTab, showInJob } from '../../base/navigation/showInJob';
import { statusActionText } from '../statusNames';
import { showRefusal } from './StatusMessage';

interface Refused {
  /** The name of the wanted status. */
  readonly newStatus: string;
  readonly message: string;
  readonly details?: string;
  /** Where in the job each line of the details is mended. */
  readonly tabs: readonly (JobTab | undefined)[];
}

/** Says why the status stays as it is, and leads to where that is mended, from one place to the next. */
export async function refuseWithWay(
  job: JobInQuestion,
  { newStatus, message, details = '', tabs }: Refused,
): Promise<void> {
  const towards = statusActionText(newStatus);
  // What was missing is there in the end, and the status button stands in the job's panel.
  const leadFrom = (line: number): void =>
    showInJob(job, ...new Set([...tabs.slice(line), ...tabs.slice(0, line), 'status' as const]));
  const ways = tabs.map((tab, line) => tab && (() => leadFrom(line)));
  const wayOn = { towards, button: text('Button_ShowMe', 'Show me'), ways };
  if (await showRefusal(job, message, details, wayOn)) leadFrom(0);
}
