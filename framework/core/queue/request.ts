import { areAuthenticatedRequestsLocked } from '../auth/authenticatedRequests';
import { authorize } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { ServerError, TimeOutError } from '../errors';
import { DEFAULT_TIMEOUT_MS, sendRequest } from '../net/http';
import type { RequestOptions, ServerResponse } from '../types';
import type { StoredEvent } from './storedEvent';
import { uploadFileInterceptor } from './uploadFileInterceptor';

/** The ways in which any request for an event can fail. */
export type Failure =
  | { is: 'REFUSED'; response: ServerResponse }
  | { is: 'UNAUTHORIZED'; credentials: string | undefined }
  /** Nobody knows whether it arrived. */
  | { is: 'UNANSWERED' }
  /** The request has not left the device: its credentials or its file are not there just now. */
  | { is: 'NOT_SENT' };

/** What a post or a poll has shown. */
export type Answer =
  | Failure
  | { is: 'COMPLETED' }
  /** The server is at work on the event under this transaction. */
  | { is: 'TAKEN'; transactionId: string }
  | { is: 'PENDING' }
  /** The server has answered the question whether a creation has arrived with an error. Nothing was posted. */
  | { is: 'UNCLEAR' }
  /** The server does not know the event's transaction. */
  | { is: 'FORGOTTEN' };

export const NOT_FOUND = 404;
export const UNAUTHORIZED = 401;
/** Statuses of an overloaded server, or of a gateway that cannot reach it. They say nothing about the change. */
export const NO_ANSWER: readonly number[] = [0, 429, 502, 503, 504];
/** The slowest upload that still arrives: about 32 kbit/s, as at the edge of a mobile network. */
const BYTES_PER_MS = 4;

/** Sends a request on behalf of the event's owner, with credentials that are fresh. */
export async function request(
  { owner, fileInformation }: StoredEvent,
  options: RequestOptions,
  onHeaders?: (response: Pick<Response, 'ok' | 'headers'>) => void,
): Promise<Failure | { is: 'ANSWERED'; body: unknown }> {
  let credentials: string | undefined;
  try {
    const authorized = await authorize(options, fileInformation);
    const complete = authorized && (await uploadFileInterceptor.complete(authorized, fileInformation));
    // Asking took time, in which someone else may have signed in, or be about to.
    if (!complete || currentOwner() !== owner || areAuthenticatedRequestsLocked()) return { is: 'NOT_SENT' };
    credentials = complete.headers?.Authorization;
    const { body } = await sendRequest(withTimeToUpload(complete), { onHeaders });
    return { is: 'ANSWERED', body };
  } catch (error) {
    if (error instanceof TimeOutError) return { is: 'UNANSWERED' };
    if (!(error instanceof ServerError))
      return { is: 'REFUSED', response: { Error: (error as Error).message } };
    const { status = 0 } = error.data;
    if (NO_ANSWER.includes(status)) return { is: 'UNANSWERED' };
    return status === UNAUTHORIZED
      ? { is: 'UNAUTHORIZED', credentials }
      : { is: 'REFUSED', response: error.data };
  }
}

/** Adds to the request's time limit what its body needs on a slow line. */
function withTimeToUpload(options: RequestOptions): RequestOptions {
  if (options.data === undefined) return options;
  const data = typeof options.data === 'string' ? options.data : JSON.stringify(options.data);
  const timeout = (options.timeout || DEFAULT_TIMEOUT_MS) + Math.ceil(data.length / BYTES_PER_MS);
  return { ...options, data, timeout };
}
