import { ZelkUtils } from '../../common/device/ZelkUtils';
import { getString } from '../../common/facts/texts';
import { RequestError } from '../../core/errors';
import { noAnswer } from '../../core/net/http';
import type { RequestOptions } from '../../core/types';
import { confirmSignIn } from './confirmSignIn';
import { refusalStatus, toRequestError } from './errorText';
import { prepareRequest } from './prepareRequest';
import { isSignOutAwaited, type Renewal, renewToken, sayIfLapsed, signInLapse } from './tokenRefresh';

const UNAUTHORIZED = 401;
const TRIES = 3;
/** Screens show it where they have no words of their own. */
const REFUSED = 'The sign-in is no longer accepted';

/** Whether the error is a 401, after which fresh credentials may help. */
export const isRetryUnauthorized = (error: unknown): boolean => refusalStatus(error) === UNAUTHORIZED;

/**
 * Sends with fresh credentials each time. After the third refusal the core server is asked about the user himself. A
 * refused token that the gateway cannot renew just now says nothing about the user: that counts as no answer.
 */
export async function retryWhenUnauthorized<T>(
  options: RequestOptions,
  send: (prepared: RequestOptions) => Promise<T>,
): Promise<T> {
  let refused: string | undefined;
  let renewal: Renewal = 'DONE';
  let hasGivenUp = false;
  if (isSignOutAwaited()) throw new RequestError(REFUSED, UNAUTHORIZED);
  try {
    return await ZelkUtils.retryRequest({
      async attempt() {
        if (renewal === 'UNANSWERED') {
          sayIfLapsed();
          throw noAnswer('The gateway gives no new token just now');
        }
        const prepared = await prepareRequest(options);
        refused = prepared.headers?.Authorization;
        const answer = await send(prepared);
        signInLapse.end();
        return answer;
      },
      retries: TRIES,
      isRetryable: isRetryUnauthorized,
      async beforeRetry() {
        renewal = await renewToken(refused);
      },
      onGiveUp() {
        hasGivenUp = true;
      },
    });
  } catch (error) {
    if (!hasGivenUp) throw toRequestError(error);
    // Whether a kept answer may stand in depends on it.
    const { is } = await confirmSignIn();
    if (is === 'UNANSWERED') throw noAnswer('Nobody knows whose refusal this was');
    // Who is accepted may still have no access to another server, such as that of the documents.
    const noAccess = getString('Label_NoAccessInThisArea', 'You have no access in this area');
    throw new RequestError(is === 'ACCEPTED' ? noAccess : REFUSED, UNAUTHORIZED);
  }
}
