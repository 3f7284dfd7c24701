import { currentOwner } from '../auth/owner';
import { isWebPage } from '../errors';
import { logger } from '../log/logger';
import { isCoreServer } from '../net/serverAddress';
import { serverProof } from '../net/serverProof';
import type { RequestOptions } from '../types';
import { hooks } from './hooks';
import { type Answer, NOT_FOUND, request } from './request';
import { isRemoval } from './sameRecord';
import type { StoredEvent } from './storedEvent';

const TRANSACTION_HEADER = 'TavrinCore-TransactionID';

/**
 * Posts an event whose post `mark.posting` has counted. A creation that was posted before is looked for first.
 * `isInDoubt`: the last answer was DOUBTFUL, so that another of its kind is the server's own.
 */
export async function sendEvent(event: StoredEvent, isInDoubt: boolean): Promise<Answer> {
  if (event.ajaxOptions.zelk?.isTaken) return { is: 'COMPLETED' };
  const wasPosted = event.openPosts > 1 || event.stoppedBy !== '' || isInDoubt;
  const hasArrived = wasPosted && (await checkArrival(event));
  if (hasArrived === undefined) return { is: 'NOT_SENT' };
  // One that has stopped and was resent goes out all the same: the server takes a repeated save as the same one.
  if (hasArrived === 'UNCLEAR' && event.stoppedBy === '') return { is: 'UNCLEAR', isPosted: false };
  return hasArrived === true ? { is: 'COMPLETED' } : post(event, isInDoubt);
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

const isData = (body: unknown): body is object => typeof body === 'object' && body !== null;

/**
 * Asks at the address of an upload whose server is out of reach. The upload itself waits: nobody could tell who has taken it,
 * and repeated it is filed twice. A sign-in that is missing is still heard of.
 */
async function askWithoutBody(event: StoredEvent, { data: _, ...options }: RequestOptions): Promise<Answer> {
  const answer = await request({ ...event, fileInformation: null }, { ...options, type: 'HEAD' });
  return answer.is === 'UNAUTHORIZED' ? answer : { is: 'NOT_SENT' };
}

async function post(event: StoredEvent, isInDoubt: boolean): Promise<Answer> {
  const isToCore = isCoreServer(event.ajaxOptions.endpointUrl);
  const leaving = isToCore || !hooks.asItLeaves ? event.ajaxOptions : await hooks.asItLeaves(event);
  if (!leaving) return { is: 'NOT_SENT' };
  // Other servers may answer with any text.
  const options = isToCore ? leaving : { ...leaving, dataType: '*' };
  if (!isToCore && !(await serverProof.isThere(options))) return askWithoutBody(event, options);
  let transactionId = '';
  let isRedirected = false;
  let isOfOtherOrigin = false;
  const answer = await request(event, options, ({ ok, headers, redirected, type }) => {
    if (ok) transactionId = headers.get(TRANSACTION_HEADER) ?? '';
    isRedirected = redirected;
    isOfOtherOrigin = type === 'cors';
  });
  // The header proves that the change was taken, whatever the body is or however it broke off.
  if (transactionId) return { is: 'TAKEN', transactionId };
  if (answer.is === 'REFUSED') {
    if (answer.isPage && !isInDoubt) return { is: 'DOUBTFUL' };
    const isGoneAlready = answer.response.status === NOT_FOUND && isRemoval(event);
    return isGoneAlready ? { is: 'COMPLETED' } : answer;
  }
  if (answer.is !== 'ANSWERED') return answer;
  // A redirect makes a read of the post.
  if ((isToCore && isRedirected) || isWebPage(answer.body)) return { is: 'UNANSWERED' };
  // Only the server itself allows the app to read an answer from another origin. Without a transaction the core server
  // answers with an empty record.
  const { body } = answer;
  if (isOfOtherOrigin || (isToCore && isData(body) && !Object.keys(body).length)) return { is: 'COMPLETED' };
  // Any other answer may be a network's, which may have opened since. Another server has answered if it was there before
  // and after: an upload that is repeated is filed twice.
  if (!(await serverProof.isThere(options))) return { is: 'UNANSWERED' };
  if (isToCore && !isData(body)) return { is: 'UNCLEAR', isPosted: true };
  return isToCore && !isInDoubt ? { is: 'DOUBTFUL' } : { is: 'COMPLETED' };
}
