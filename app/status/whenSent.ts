// When a change that waits on this device is sent. Cards, the transaction manager and "Send failed changes again" all ask here.
import { isToBeSent } from 'tavrin-common/api/upload/due';
import { jobOf } from 'tavrin-common/common/cache/jobOf';
import { stepWaitsForNetworkText, waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { jobNumber, noNumberYet } from 'tavrin-common/common/entities/jobNumber';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { isServerUsable } from 'tavrin-common/core/net/usableServer';
import { text } from 'tavrin-common/ui/kit/text';
import { listedJob } from '../base/state/jobStatus';
import { statusActionText } from './statusNames';
import { nextSyncPoint, waitsForStatus } from './syncPoints';

/** Names the button with which a job of this status sends its waiting changes; nothing where none is to come. */
function senderAfter(status: unknown): string | undefined {
  const next = nextSyncPoint(status);
  return next && statusActionText(next);
}

/** Says with which step a job of this status sends its waiting changes, and what keeps them here until then. */
export function whenSent(status: unknown): string | undefined {
  const sender = senderAfter(status);
  if (!sender) return undefined;
  return isServerUsable()
    ? text('Label_UnsentUntil', 'To be sent with "{0}" at the latest', sender)
    : stepWaitsForNetworkText(sender);
}

/** Says how many changes of the open job an upload has left behind, when they are sent, and how to send them at once. */
export function whenRestSent(assignmentId: string, count: number): string {
  const until = whenSent(listedJob(assignmentId).status);
  return [
    text('MessageBox_LeftBehind', 'Not sent yet: {0}.', count),
    until && `${until}.`,
    text('Label_TapCloudToSend', 'Tap the cloud above to send it now.'),
  ]
    .filter(Boolean)
    .join(' ');
}

/** Says how the technician sends what no step sends. */
export const howToSendDraft = (): string =>
  text('MessageBox_SendDraft', 'To send a draft, open it, take the tick "Save as draft" away, and save it.');

/** Names the jobs of these changes as their cards do. One that is done in several visits is listed once for each. */
function jobsOf(changes: readonly EntityUploadRecord[]): string {
  const ids = new Set(changes.map(jobOf));
  const jobs = ListedJobsLocalStorage.ofUser(UserLocalStorage.getCrmUserId()).get();
  const named = jobs.filter(({ assignmentId }) => ids.has(assignmentId.toUpperCase()));
  const names = named.map(({ orderNumber, operationNumber }) => jobNumber([orderNumber, operationNumber]));
  return [...new Set(names)].join(', ') || noNumberYet();
}

/**
 * Says the same of several jobs' changes and, where the servers can be reached, how to send them at once; nothing where none
 * of them waits for a status.
 */
export function whenAllSent(changes: readonly EntityUploadRecord[]): string {
  const waiting = changes.filter(waitsForStatus);
  const senders = waiting.flatMap((change) => senderAfter(listedJob(jobOf(change)).status) ?? []);
  const steps = [...new Set(senders)].join(', ');
  const untilStep =
    steps &&
    text(
      'MessageBox_WaitsForStatus',
      'What waits on this device is sent with the next of these steps of its job: {0}.',
      steps,
    );
  // Time that still runs cannot be handed in before.
  const toBeSent = waiting.filter(isToBeSent);
  if (!toBeSent.length) return untilStep;
  // The agenda sends what no step will send, once it can be loaded.
  if (!isServerUsable()) return untilStep || waitsForNetworkText();
  const atOnce = text(
    'MessageBox_SendAtOnce',
    'To send it at once, open the "Details" of {0} and tap the cloud at the top.',
    jobsOf(toBeSent),
  );
  return `${untilStep} ${atOnce}`.trim();
}
