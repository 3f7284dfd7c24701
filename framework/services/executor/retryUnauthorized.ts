import { ZelkUtils } from '../../common/device/ZelkUtils';
import { RequestError } from '../../core/errors';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { toRequestError } from './errorText';
import { prepareRequest } from './prepareRequest';
import { renewToken, requireSignOut } from './tokenRefresh';

const UNAUTHORIZED = 401;
const TRIES = 3;

/** Sends with fresh credentials each time. The third refusal of them ends the sign-in. */
export async function retryWhenUnauthorized<T>(
  options: RequestOptions,
  send: (prepared: RequestOptions) => Promise<T>,
): Promise<T> {
  const owner = zelk.auth.currentOwner();
  let refused: string | undefined;
  let hasGivenUp = false;
  try {
    return await ZelkUtils.retryRequest({
      async attempt() {
        const prepared = await prepareRequest(options);
        refused = prepared.headers?.Authorization;
        return send(prepared);
      },
      retries: TRIES,
      isRetryable: (error) => error instanceof RequestError && error.status === UNAUTHORIZED,
      beforeRetry: () => renewToken(refused),
      onGiveUp() {
        hasGivenUp = true;
        requireSignOut(owner);
      },
    });
  } catch (error) {
    throw hasGivenUp ? new RequestError((error as Error).message, UNAUTHORIZED) : toRequestError(error);
  }
}
