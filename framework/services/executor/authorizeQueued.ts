import type { SendHook } from '../../core/types';
import { withAccessToken } from '../entities/accessToken';
import { isDocumentUpload } from '../kabro/addresses';
import { runAsHeader } from './prepareRequest';
import { currentAuthorization, renewToken, usesGateway } from './tokenRefresh';

/** Gives a queued request the credentials that hold now. While nobody is signed in, the queue waits. */
export const authorizeQueued: SendHook = async (options) => {
  const headers = { ...(!isDocumentUpload(options) && runAsHeader()), ...withAccessToken(options.headers) };
  const isAtGateway = usesGateway(options);
  if (isAtGateway) await renewToken();
  const Authorization = currentAuthorization(isAtGateway);
  if (!Authorization) return null;
  // The core puts the gateway's token in anew just before it sends.
  const marks = isAtGateway ? ({ ...options.zelk, authType: 'OAUTH2' } as const) : options.zelk;
  return { ...options, headers: { ...headers, Authorization }, zelk: marks };
};
