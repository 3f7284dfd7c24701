import { text } from 'tavrin-common/ui/kit/text';
import { hasUnsavedEntries } from '../../base/state/unsavedEntries';
import { statusActionText } from '../statusNames';
import { type JobTab, showInJob } from './jobTabs';
import { showRefusal } from './StatusMessage';

interface Way {
  /** The name of the wanted status. */
  readonly newStatus: string;
  readonly tab: JobTab;
  readonly assignmentId: string;
  readonly parentQueueId?: string;
}

/**
 * Says why the status stays as it is, and leads to where that is mended. While something is typed and not saved, that
 * comes first: it may be the very thing that is missing, and the technician finds it as he has left it.
 */
export async function refuseWithWay(message: string, details: string, way: Way): Promise<void> {
  const towards = statusActionText(way.newStatus);
  if (hasUnsavedEntries()) {
    const saveFirst = text(
      'MessageBox_SaveEntriesFirst',
      'What you have entered here is not saved yet. Save it first.',
    );
    await showRefusal(message, `${details}\n\n${saveFirst}`, { towards });
    return;
  }
  const wayOn = { towards, button: text('Button_ShowMe', 'Show me') };
  if (await showRefusal(message, details, wayOn)) showInJob(way.tab, way.assignmentId, way.parentQueueId);
}
