import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import type { SendHook } from '../../core/types';
import { zelk } from '../../core/zelk';
import { withAccessToken } from '../entities/accessToken';
import { isDocumentUpload } from '../kabro/addresses';
import { runAsHeader } from './prepareRequest';
import { renewToken, usesGateway } from './tokenRefresh';

/** Gives a queued request the credentials that hold now. While nobody is signed in, the queue waits. */
export const authorizeQueued: SendHook = async (options) => {
  const headers = { ...(!isDocumentUpload(options) && runAsHeader()), ...withAccessToken(options.headers) };
  if (await usesGateway(options)) {
    await renewToken();
    if (!zelk.auth.oauth2.hasAuthToken()) return null;
    return { ...options, headers, zelk: { ...options.zelk, authType: 'OAUTH2' } }; // the core puts the token in
  }
  const token = UserLocalStorage.authToken.get();
  return token ? { ...options, headers: { ...headers, Authorization: token } } : null;
};
