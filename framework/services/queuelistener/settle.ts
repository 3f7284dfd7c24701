/*
 * Brings the result of a queued event to the records that the event carried, and after that to the
 * listeners on the event emitter. Records come first because the screens read them again once
 * told. An event that was given up takes a shorter way: it ends with a dispatch for its statuses,
 * without cleanup, log entry or emitted event.
 */
import { notConfirmedText } from '../../common/cache/catchUpRecords';
import { assignmentOf } from '../../common/cache/jobOf';
import { unsentRecordsOf } from '../../common/cache/overtaking';
import { settleRecords } from '../../common/cache/settleRecords';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { getString } from '../../common/facts/texts';
import type { Outcome } from '../../core/queue/hooks';
import type { QmSyncEventPayload } from '../../core/types';
import { zelk } from '../../core/zelk';
import { cleanupAfterSuccess } from './cleanup';
import { type Answered, STATUS, verdictOf } from './outcomeTables';
import { outcomeText } from './outcomeText';
import { recordsOfEvent } from './recordsOfEvent';

/** Writes an outcome on the event's records, and then tells the screens, which read them again. */
export async function settle(outcome: Outcome): Promise<void> {
  const { kind, event, response = {} } = outcome;
  const entityIds = await recordsOfEvent(event);
  const isItsUser = (): boolean => zelk.auth.currentOwner() === event.owner;
  // Looked at after the first await, as the user may have changed meanwhile. Throwing here leaves
  // the records untouched.
  if (!isItsUser()) throw new Error('The outcome waits for its user to be back');
  if (kind === 'GIVEN_UP') {
    const { Error: fate } = response;
    // A status of whose fate the technician has heard already is given up in silence.
    const statuses = (await unsentRecordsOf(event)).filter((one) => fate && !one.linkEntityParams.fate);
    // The statuses had to be picked before this write: it hands over the very fate whose absence
    // the filter asks for.
    await settleRecords(outcome, entityIds, { status: 'CACHED', linkEntityParams: { fate } });
    for (const status of statuses) dispatch('STATUS_HELD_BACK', { assignmentId: assignmentOf(status) });
    return;
  }

  // All four texts are built before kind picks one, so outcomeText runs for a sent event too;
  // hence the empty default for response.
  const errorMsg = {
    SENT: '',
    REFUSED: await outcomeText(event, response),
    TIMED_OUT: notConfirmedText(),
    LOST: getString(
      'MessageBox_PrintLost',
      'The connection broke off, so nobody knows whether the office has this request. If nothing arrives, send it again.',
    ),
  }[kind];
  await settleRecords(outcome, entityIds, verdictOf(event, kind, errorMsg));
  const request = [event.url, event.queueId, event.dependedQueueId, event.postData];
  // TIMED_OUT and LOST share the last branch. If the cleanup throws, the records already have
  // their verdict, but no screen is told.
  if (kind === 'SENT') await cleanupAfterSuccess(event);
  else if (kind === 'REFUSED') LoggerUtils.logZelkError('SYNC STOPPED DUE TO ERROR: ', errorMsg, ...request);
  else LoggerUtils.logZelkError('SYNC STOPPED DUE TO TIMEOUT: ', ...request);
  // Asked again, since another user may have signed in during the awaits; the outcome is then kept
  // in the records only.
  if (isItsUser()) tellScreens(kind, outcome, errorMsg);
}

function tellScreens(kind: Answered, { event, response }: Outcome, errorMsg: string): void {
  // Screens and records can get different texts: a timeout is stored as notConfirmedText() but
  // emitted as 'ZELK Timeout'.
  const errorText = { SENT: undefined, REFUSED: errorMsg, TIMED_OUT: 'ZELK Timeout', LOST: errorMsg }[kind];
  const payload: QmSyncEventPayload = {
    queueId: event.queueId,
    queueEvent: event,
    errorText,
    serverResponse: response,
  };
  try {
    zelk.eventEmitter.emit(STATUS[kind], payload);
  } catch (error) {
    // The records have the outcome; a screen that fails must not hold back the next one.
    LoggerUtils.logZelkError(`[qmListenerService - ${STATUS[kind]}] A listener failed:`, error);
  }
}
