import { currentOwner } from '../auth/owner';
import { logger } from '../log/logger';
import { hooks } from './hooks';
import { type Answer, NOT_FOUND, request } from './request';
import { isRemoval } from './sameRecord';
import type { StoredEvent } from './storedEvent';

const TRANSACTION_HEADER = 'TavrinCore-TransactionID';

/** Posts an event whose post `mark.posting` has counted. A creation that was posted before is looked for first. */
export async function sendEvent(event: StoredEvent): Promise<Answer> {
  const wasPosted = event.openPosts > 1 || event.stoppedBy !== '';
  const hasArrived = wasPosted && (await checkArrival(event));
  if (hasArrived === undefined) return { is: 'NOT_SENT' };
  // One that has stopped and was resent goes out all the same: the server takes a repeated save as the same one.
  if (hasArrived === 'UNCLEAR' && event.stoppedBy === '') return { is: 'UNCLEAR' };
  return hasArrived === true ? { is: 'COMPLETED' } : post(event);
}

/** Whether the server already holds what the event is to create; undefined when the check got no answer. */
export async function checkArrival(event: StoredEvent): Promise<boolean | 'UNCLEAR' | undefined> {
  // What the server holds may come from the event that this one has replaced, and then lacks the correction.
  if (event.type !== 'CREATE' || event.inheritedPosts > 0 || !hooks.hasArrived) return false;
  try {
    const hasArrived = await hooks.hasArrived(event);
    return currentOwner() === event.owner ? hasArrived : undefined;
  } catch (error) {
    logger.warn(`ZELK | Nobody knows yet whether change ${event.eventId} has arrived: ${String(error)}`);
    return undefined;
  }
}

async function post(event: StoredEvent): Promise<Answer> {
  let transactionId = '';
  const answer = await request(event, event.ajaxOptions, ({ ok, headers }) => {
    if (ok) transactionId = headers.get(TRANSACTION_HEADER) ?? '';
  });
  // The header proves that the change was taken, whatever the body is or however it broke off.
  if (transactionId) return { is: 'TAKEN', transactionId };
  if (answer.is === 'ANSWERED') return { is: 'COMPLETED' };
  const isGoneAlready = answer.is === 'REFUSED' && answer.response.status === NOT_FOUND && isRemoval(event);
  return isGoneAlready ? { is: 'COMPLETED' } : answer;
}
