import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { SendHook } from '../../core/types';
import { withAccessToken } from '../entities/accessToken';
import { isDocumentUpload } from '../kabro/addresses';
import { runAsHeader } from './prepareRequest';
import { currentAuthorization, lacksGatewaySignIn, renewToken, usesGateway } from './tokenRefresh';

/**
 * Gives a queued request the credentials that hold now. While nobody is signed in, the queue waits. For documents behind the
 * gateway it says so each time: their sign-in is one of its own.
 */
export const authorizeQueued: SendHook = async (options) => {
  const headers = { ...(!isDocumentUpload(options) && runAsHeader()), ...withAccessToken(options.headers) };
  const isAtGateway = usesGateway(options);
  if (isAtGateway) await renewToken();
  if (isAtGateway && lacksGatewaySignIn()) {
    dispatch('DOCUMENT_SIGN_IN_REQUIRED');
    return null;
  }
  const Authorization = currentAuthorization(isAtGateway);
  if (!Authorization) return null;
  // The core puts the gateway's token in anew just before it sends.
  const marks = isAtGateway ? ({ ...options.zelk, authType: 'OAUTH2' } as const) : options.zelk;
  return { ...options, headers: { ...headers, Authorization }, zelk: marks };
};
