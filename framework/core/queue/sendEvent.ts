import { authorize } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { isWebPage } from '../errors';
import { isRecord } from '../isRecord';
import { logger } from '../log/logger';
import { isCoreServer } from '../net/serverAddress';
import { serverProof } from '../net/serverProof';
import type { RequestOptions } from '../types';
import { hooks, type Leaving } from './hooks';
import { mark } from './mark';
import { type Answer, NOT_FOUND, request } from './request';
import { isRemoval } from './sameRecord';
import type { StoredEvent } from './storedEvent';

/** What is to be done with an event that need not wait. */
type Ready = NonNullable<Leaving>;

const TRANSACTION_HEADER = 'TavrinCore-TransactionID';

/**
 * Posts an event whose `openPosts` counts this post already. What was posted before is looked for first.
 * `isInDoubt`: the last answer was DOUBTFUL, so that another of its kind is the server's own.
 */
export async function sendEvent(event: StoredEvent, isInDoubt: boolean): Promise<Answer> {
  const { isTaken, isOnce } = event.ajaxOptions.zelk ?? {};
  if (isTaken) return { is: 'COMPLETED' };
  if (isOnce && event.openPosts > 1 && event.stoppedBy !== 'TIMED_OUT') return { is: 'LOST' };
  // What the request repeats of the server is read before that is asked for the change: later, it may hold the change itself.
  const leaving = await asItLeaves(event);
  if (!leaving) return { is: 'NOT_SENT' };
  const hindrance = await hindranceOf(event, leaving);
  if (hindrance) return hindrance;
  if (isOnce) return sendOnce(event, leaving, isInDoubt);
  const wasPosted = event.openPosts + event.inheritedPosts > 1 || event.stoppedBy !== '' || isInDoubt;
  const hasArrived = wasPosted && (await checkArrival(event));
  if (hasArrived === undefined) return { is: 'NOT_SENT' };
  // One that has stopped and was resent goes out all the same, since it might never leave otherwise.
  if (hasArrived === 'UNCLEAR' && event.stoppedBy === '') return { is: 'UNCLEAR', isPosted: false };
  if (hasArrived === true) return { is: 'COMPLETED' };
  const isFilledIn = event.type === 'CREATE' && event.ajaxOptions.zelk?.whole;
  if (isFilledIn && isRecord(leaving) && 'data' in leaving) await mark.leaving(event, leaving.data);
  return post(event, leaving, isInDoubt);
}

/**
 * Posts an event that must not be repeated unasked; its row counts the post just before. Only a post that the server cannot
 * have got is made again, or one that the technician has resent.
 */
async function sendOnce(event: StoredEvent, leaving: Ready, isInDoubt: boolean): Promise<Answer> {
  let status = 0;
  const answer = await post(event, leaving, isInDoubt, (heard) => {
    status = heard;
  });
  const isUnheard = answer.is === 'UNANSWERED' || answer.is === 'DOUBTFUL';
  if (answer.is === 'UNCLEAR' || (isUnheard && mayHavePassedOn(status))) return { is: 'LOST' };
  return answer.is === 'UNANSWERED' ? { is: 'NOT_SENT' } : answer;
}

/** Whether the server already holds what the event is to bring; undefined when the check got no answer. */
export async function checkArrival(event: StoredEvent): Promise<boolean | 'UNCLEAR' | undefined> {
  try {
    const hasArrived = (await hooks.hasArrived?.(event)) ?? false;
    return currentOwner() === event.owner ? hasArrived : undefined;
  } catch (error) {
    logger.warn(`ZELK | Nobody knows yet whether change ${event.eventId} has arrived: ${String(error)}`);
    return undefined;
  }
}

const isData = (body: unknown): body is object => typeof body === 'object' && body !== null;

const isRequest = (leaving: Ready): leaving is RequestOptions =>
  leaving !== 'NEEDLESS' && 'urlResource' in leaving;

/**
 * What keeps on the device what must not be sent twice: a sign-in that is missing, or its server. Without that, nobody could
 * tell who has taken it.
 */
async function hindranceOf(
  { ajaxOptions, fileInformation }: StoredEvent,
  leaving: Ready,
): Promise<Answer | undefined> {
  const canBeRepeated = isCoreServer(ajaxOptions.endpointUrl) && !ajaxOptions.zelk?.isOnce;
  if (canBeRepeated || !isRequest(leaving)) return undefined;
  const authorized = await authorize(leaving, fileInformation);
  const word = authorized ? await serverProof.ask(leaving) : 'NOT_THERE';
  if (word === 'THERE') return undefined;
  if (word === 'NOT_THERE') return { is: 'NOT_SENT' };
  return { is: 'UNAUTHORIZED', credentials: authorized?.headers?.Authorization, response: word.unauthorized };
}

/**
 * Whether a request without an answer in the server's own words may have reached it: no status came, that of a gateway in
 * front, or that of a server which has failed at its work.
 */
const mayHavePassedOn = (status: number): boolean => [0, 500, 502, 504].includes(status) || status >= 520;

const asItLeaves = async (event: StoredEvent): Promise<Leaving> =>
  hooks.asItLeaves ? hooks.asItLeaves(event) : event.ajaxOptions;

/** Counts a post just before it is made. False: the event was given up, or another has taken its place, since it was read. */
async function isCounted(event: StoredEvent): Promise<boolean> {
  const present = await mark.posting(event);
  return JSON.stringify(present?.carries) === JSON.stringify(event.carries);
}

async function post(
  event: StoredEvent,
  leaving: Ready,
  isInDoubt: boolean,
  onStatus?: (status: number) => void,
): Promise<Answer> {
  const isToCore = isCoreServer(event.ajaxOptions.endpointUrl);
  if (leaving === 'NEEDLESS') return { is: 'COMPLETED' };
  if ('refusal' in leaving) return { is: 'REFUSED', response: { Error: leaving.refusal } };
  // Other servers may answer with any text.
  const options = isToCore ? leaving : { ...leaving, dataType: '*' };
  if (options.zelk?.isOnce && !(await isCounted(event))) return { is: 'NOT_SENT' };
  let transactionId = '';
  let isRedirected = false;
  let isOfOtherOrigin = false;
  const answer = await request(event, options, ({ ok, status, headers, redirected, type }) => {
    onStatus?.(status);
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
  // and after.
  if (!(await serverProof.isThere(options))) return { is: 'UNANSWERED' };
  if (isToCore && !isData(body)) return { is: 'UNCLEAR', isPosted: true };
  return isToCore && !isInDoubt ? { is: 'DOUBTFUL' } : { is: 'COMPLETED' };
}
