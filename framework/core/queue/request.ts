import { authorize } from '../auth/authorization';
import { currentOwner } from '../auth/owner';
import { ServerError, TimeOutError } from '../errors';
import { type HttpAnswer, sendRequest } from '../net/http';
import type { RequestOptions, ServerResponse } from '../types';
import type { StoredEvent } from './queueTables';
import { uploadFileInterceptor } from './uploadFileInterceptor';

/** What one request for an event has shown. */
export type Outcome =
  | { is: 'COMPLETED' }
  /** The server is at work on it under this transaction. */
  | { is: 'TAKEN'; transactionId: string }
  | { is: 'PENDING' }
  | { is: 'REFUSED'; response: ServerResponse }
  /** Nobody is signed in who could send it. */
  | { is: 'UNAUTHORIZED' }
  /** Nobody knows whether it arrived. */
  | { is: 'UNANSWERED' };

const UNAUTHORIZED = 401;

/** Sends a request on behalf of the event's owner, with credentials that are fresh. */
export async function request(
  { owner, fileInformation }: StoredEvent,
  options: RequestOptions,
  understand: (answer: HttpAnswer) => Outcome,
): Promise<Outcome> {
  try {
    const authorized = await authorize(options, fileInformation);
    const complete = authorized && (await uploadFileInterceptor.complete(authorized, fileInformation));
    // Asking took time, in which someone else may have signed in.
    if (!complete || currentOwner() !== owner) return { is: 'UNAUTHORIZED' };
    return understand(await sendRequest(complete));
  } catch (error) {
    if (error instanceof TimeOutError) return { is: 'UNANSWERED' };
    if (!(error instanceof ServerError))
      return { is: 'REFUSED', response: { Error: (error as Error).message } };
    if (!error.data.status) return { is: 'UNANSWERED' };
    return error.data.status === UNAUTHORIZED
      ? { is: 'UNAUTHORIZED' }
      : { is: 'REFUSED', response: error.data };
  }
}
