import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { authorize } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { isUnanswered, needsProof, ServerError } from '../errors';
import { DEFAULT_TIMEOUT_MS, sendRequest } from '../net/http';
import { serverProof } from '../net/serverProof';
import { watchForSilence } from '../net/silenceWatch';
import { serversNeeded } from '../net/usableServer';
import type { RequestOptions, ServerResponse } from '../types';
import type { StoredEvent } from './storedEvent';
import { uploadFileInterceptor } from './uploadFileInterceptor';

/** The ways in which any request for an event can fail. */
export type Failure =
  /** `isPage`: the refusal came as a web page while the server was there; the network may have opened in between. */
  | { is: 'REFUSED'; response: ServerResponse; isPage?: boolean }
  | { is: 'UNAUTHORIZED'; credentials: string | undefined; response: ServerResponse }
  /** Nobody knows whether it arrived. */
  | { is: 'UNANSWERED' }
  /** The request has not left the device: its credentials or its file are not there just now. */
  | { is: 'NOT_SENT' };

/** What a post or a poll has shown. */
export type Answer =
  | Failure
  | { is: 'COMPLETED' }
  /** A network may have answered the post, and the server is there by now: it is asked itself. */
  | { is: 'DOUBTFUL' }
  /** The server is at work on the event under this transaction. */
  | { is: 'TAKEN'; transactionId: string }
  | { is: 'PENDING' }
  /**
   * The server is there, but nobody knows whether it has the event: it answers that question with an error, and nothing
   * was posted; or something on the way has answered the post.
   */
  | { is: 'UNCLEAR'; isPosted: boolean }
  /** Nobody knows whether the server has done what must not be done twice. */
  | { is: 'LOST' }
  /** The server does not know the event's transaction. */
  | { is: 'FORGOTTEN' };

export const NOT_FOUND = 404;
export const UNAUTHORIZED = 401;
/** The slowest upload that still arrives: about 32 kbit/s, as at the edge of a mobile network. */
const BYTES_PER_MS = 4;
/** Up to this time a body counts as quickly sent. */
const QUICK_MS = 1_000;

type OnHeaders = (response: Pick<Response, 'ok' | 'status' | 'headers' | 'redirected' | 'type'>) => void;

/** Sends a request on behalf of the event's owner, with credentials that are fresh. */
export async function request(
  { owner, fileInformation }: StoredEvent,
  options: RequestOptions,
  onHeaders?: OnHeaders,
): Promise<Failure | { is: 'ANSWERED'; body: unknown }> {
  let credentials: string | undefined;
  try {
    const authorized = await authorize(options, fileInformation);
    const complete = authorized && (await uploadFileInterceptor.complete(authorized, fileInformation));
    // Asking took time, in which someone else may have signed in, or be about to.
    if (!complete || currentOwner() !== owner || areAuthenticatedRequestsLocked()) return { is: 'NOT_SENT' };
    credentials = complete.headers?.Authorization;
    const body = await send(complete, onHeaders);
    return { is: 'ANSWERED', body };
  } catch (error) {
    const response = error instanceof ServerError ? error.data : { Error: (error as Error).message };
    const isPage = needsProof(error) && (await serverProof.isThere(options));
    if (isUnanswered(error) && !isPage) return { is: 'UNANSWERED' };
    return response.status === UNAUTHORIZED
      ? { is: 'UNAUTHORIZED', credentials, response }
      : { is: 'REFUSED', response, isPage };
  }
}

/**
 * Sends the request, with the time that its body needs on a slow line. Only one that is quickly sent can show that its server
 * is silent.
 */
async function send(options: RequestOptions, onHeaders: OnHeaders | undefined): Promise<unknown> {
  const data =
    options.data === undefined || typeof options.data === 'string'
      ? options.data
      : JSON.stringify(options.data);
  const uploadMs = Math.ceil((data?.length ?? 0) / BYTES_PER_MS);
  const timeout = (options.timeout || DEFAULT_TIMEOUT_MS) + uploadMs;
  const watch = watchForSilence(uploadMs < QUICK_MS ? serversNeeded(options) : []);
  const { body } = await sendRequest({ ...options, data, timeout }, { onHeaders }).finally(watch.end);
  return body;
}
