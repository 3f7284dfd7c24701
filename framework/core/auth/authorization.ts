import { logger } from '../log/logger';
import type { FileInformation, RequestOptions, SendHook } from '../types';
import { oauth2 } from './oauth2';

let provider: SendHook | undefined;

/** Registers the hook that adds the signed-in user's credentials. Queued requests are stored without any. */
export function registerAuthorization(hook: SendHook): void {
  provider = hook;
}

/** Gives the request with its credentials, or null when it cannot be sent now and has to wait. */
export async function authorize(
  options: RequestOptions,
  file: FileInformation | null,
): Promise<RequestOptions | null> {
  try {
    const authorized = (await provider?.(options, file)) ?? null;
    return authorized && withGatewayToken(authorized);
  } catch (error) {
    logger.error(`ZELK | No authorization for a request: ${String(error)}`);
    return null;
  }
}

/** A request marked for the gateway carries the token that holds now. */
export function withGatewayToken(options: RequestOptions): RequestOptions {
  const token = options.zelk?.authType === oauth2.type ? oauth2.getAuthToken() : undefined;
  return token ? { ...options, headers: { ...options.headers, Authorization: token } } : options;
}
