// When a change that waits on this device is sent. Cards, the transaction manager and "Send changes again" all ask here.
import { isToBeSent } from 'tavrin-common/api/upload/senders';
import { jobOf } from 'tavrin-common/common/cache/overtaking';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { text } from 'tavrin-common/ui/kit/text';
import { listedJob } from '../base/state/jobStatus';
import { statusActionText } from './statusNames';
import { nextSyncPoint, waitsForStatus } from './syncPoints';

/** Names the button with which a job of this status sends its waiting changes; nothing where none is to come. */
function senderAfter(status: unknown): string | undefined {
  const next = nextSyncPoint(status);
  return next && statusActionText(next);
}

/** Says with which step a job of this status sends its waiting changes. */
export function whenSent(status: unknown): string | undefined {
  const sender = senderAfter(status);
  return sender && text('Label_UnsentUntil', 'To be sent, with "{0}" at the latest', sender);
}

/** Says the same of several jobs' changes, and how to send them at once; nothing where none of them waits for a status. */
export function whenAllSent(changes: readonly EntityUploadRecord[]): string {
  const waiting = changes.filter(waitsForStatus);
  const senders = waiting.flatMap((change) => senderAfter(listedJob(jobOf(change)).status) ?? []);
  const steps = [...new Set(senders)].join(', ');
  return [
    steps &&
      text(
        'MessageBox_WaitsForStatus',
        'What waits on this device is sent with the next of these steps: {0}.',
        steps,
      ),
    // Time that still runs cannot be handed in before.
    waiting.some(isToBeSent) &&
      text(
        'MessageBox_SendAtOnce',
        'To send it at once, open a tab of the job and tap the cloud at the top.',
      ),
  ]
    .filter(Boolean)
    .join(' ');
}
