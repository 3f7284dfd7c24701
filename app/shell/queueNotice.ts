import { EntitySyncStatus } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { CommonDispatcher } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { gathered } from 'tavrin-common/common/utils/gathered';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { requestName, sayDeletionEnd, sayUploadEnd } from '../base/kit/sayUploading';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import { refusedUploadText } from '../documents/failureText';

const TOAST_MS = 10_000;

function onStopped(): void {
  if (!CalendarFilterStore.isQMSyncErrorEncounterred())
    CalendarActionCreator.displayQMSyncErrorNotification(true);
}

/** The notice stays while any queue still holds changes. */
async function onSent(): Promise<void> {
  if (!CalendarFilterStore.isQMSyncErrorEncounterred()) return;
  try {
    const waiting = await QmListenerService.getQueueIdForAllNonEmptyQueues();
    if (!waiting.length) CalendarActionCreator.displayQMSyncErrorNotification(false);
  } catch (error) {
    LoggerUtils.error(`[queueNotice] ${error}`);
  }
}

function sayNotDeleted(): void {
  const words = text(
    'MessageBox_ClosedNotDeleted',
    'What the office has approved or closed meanwhile was not deleted.',
  );
  ToastActionCreator.displayToast(words, TOAST_MS, 'warn', 'not deleted');
}

const isWorkRequest = ({ queueEvent }: QmSyncEventPayload): boolean =>
  queueEvent.url.includes('/WorkRequest');

/** Says that a work request has arrived. The work is the technician's own until the office gives it to somebody else. */
function sayRequested(sent: QmSyncEventPayload): void {
  if (!isWorkRequest(sent)) return;
  const words = text(
    'MessageBox_WorkRequested',
    'The office has your request. While the job is in your agenda, it is yours to do.',
  );
  sayUploadEnd(words, { item: requestName(), autoCloseMs: TOAST_MS });
}

/** Says that a work request was not taken, in place of its being on its way. */
function sayNotRequested(stopped: QmSyncEventPayload): void {
  if (isWorkRequest(stopped))
    sayUploadEnd(refusedUploadText(requestName()), { item: requestName(), hasFailed: true });
}

/** Says how what was sent has ended, in place of a deletion's still waiting for that: its row may call it refused by now. */
const sayDeletionsEnd =
  (hasFailed: boolean) =>
  ({ queueEvent }: QmSyncEventPayload): void => {
    for (const { id } of queueEvent.carries) sayDeletionEnd(id, hasFailed);
  };

/**
 * Tells the agenda when changes wait for the technician's help to be sent, and when that is over. What leaves otherwise than
 * he has asked for is said at once.
 */
export function followQueues(): void {
  const { qmSyncStoppedSinceError, qmStoppedSinceTimeout, qmEventSyncedWithSuccess } = EntitySyncStatus;
  for (const event of [qmSyncStoppedSinceError, qmStoppedSinceTimeout]) {
    zelk.eventEmitter.on(event, onStopped);
    zelk.eventEmitter.on(event, sayNotRequested);
    zelk.eventEmitter.on(event, sayDeletionsEnd(true));
  }
  CommonDispatcher.register(({ type, data }) => {
    if (type === 'DELETION_DROPPED') sayNotDeleted();
    if (type === 'STATUS_HELD_BACK')
      void import('../agenda/takenback/heldBack').then(({ followHeldBack }) =>
        followHeldBack(data.assignmentId),
      );
  });
  zelk.eventEmitter.on(qmEventSyncedWithSuccess, sayRequested);
  zelk.eventEmitter.on(qmEventSyncedWithSuccess, sayDeletionsEnd(false));
  zelk.eventEmitter.on(qmEventSyncedWithSuccess, gathered(() => void onSent()).ask);
}
