import { OrrexApiConstants } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { SignInPage, SignInWindowError } from '../../common/device/SignInPage';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { expiryOf, tokenRequest } from '../../core/auth/oauth2';
import { RequestError } from '../../core/errors';
import { sendRequest } from '../../core/net/http';
import { serverAddress, withSlash } from '../../core/net/serverAddress';
import { refusalStatus } from '../executor/errorText';
import { SettingsService } from '../SettingsService';

export interface GatewayTokens {
  readonly tokenType: string;
  readonly accessToken: string;
  /** The time at which the token expires, in epoch ms. */
  readonly expiryTime: number;
  readonly refreshToken: string;
  /** What the gateway's client has besides its id; often nothing. */
  readonly clientSecret: string;
  /** The name of the user whose tokens they are. */
  readonly loginName: string;
}
/** What the gateway answers when the user has cancelled on its page. Some say the same of one whom they don't let in. */
const CANCELLED = 'access_denied';
type Code = Extract<keyof typeof OrrexApiConstants, `ERROR_${string}`>;

/** Logs the reason, and gives an error with the code from which a message is made. */
function failure(code: Code, reason: unknown): RequestError {
  LoggerUtils.logZelkError(`[codeGrant] ${code}:`, reason);
  return new RequestError(OrrexApiConstants[code]);
}

const base64Url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');

/**
 * Signs in at the gateway: the user on its own page, the app with the code that comes back from there. The code is
 * worth nothing without the verifier, which never leaves the app before. `question` says what the sign-in is for.
 */
export async function askForTokens(question?: string): Promise<GatewayTokens> {
  if (!ZelkUtils.isOnline()) throw failure('ERROR_OFFLINE', 'The device is offline');
  const [clientId, redirectUrl] = await Promise.all([
    SettingsService.getOrrexApiClientId(),
    SettingsService.getOrrexApiRedirectURL(),
  ]);
  if (redirectUrl !== SignInPage.callbackUrl()) {
    const reason = `The gateway would answer to ${redirectUrl}, not to ${SignInPage.callbackUrl()}`;
    throw failure('ERROR_AUTHORIZATION_ERROR', reason);
  }
  const verifier = base64Url(crypto.getRandomValues(new Uint8Array(32)));
  const code = await askForCode(clientId, redirectUrl, verifier, question);
  return exchange(clientId, {
    grant_type: 'authorization_code',
    code,
    redirect_uri: redirectUrl,
    client_id: clientId,
    code_verifier: verifier,
  });
}

async function askForCode(
  clientId: string,
  redirectUrl: string,
  verifier: string,
  question?: string,
): Promise<string> {
  const [server, path, digest] = await Promise.all([
    SettingsService.getOrrexApiAuthorizationServer(),
    SettingsService.getOrrexApiConnectAuthorize(),
    crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier)),
  ]);
  try {
    const page = new URL(serverAddress(server) + withSlash(path));
    page.searchParams.set('response_type', 'code');
    page.searchParams.set('client_id', clientId);
    page.searchParams.set('redirect_uri', redirectUrl);
    page.searchParams.set('code_challenge', base64Url(new Uint8Array(digest)));
    page.searchParams.set('code_challenge_method', 'S256');
    const answer = new URL(await SignInPage.open(page.href, question)).searchParams;
    const reason = answer.get('error');
    if (reason === CANCELLED) throw failure('ERROR_USER_NOT_SIGNED_IN', reason);
    if (reason !== null) throw failure('ERROR_AUTHORIZATION_ERROR', reason);
    const code = answer.get('code');
    if (!code) throw failure('ERROR_NO_CODE_RETRIEVED', 'The gateway answered without a code');
    return code;
  } catch (error) {
    if (error instanceof RequestError) throw error;
    if (!(error instanceof SignInWindowError)) throw failure('ERROR_AUTHORIZATION_ERROR', error);
    throw failure(error.reason === 'closed' ? 'ERROR_SIGNED_IN_SKIPPED' : 'ERROR_CONNECTION_ERROR', error);
  }
}

async function exchange(clientId: string, form: Readonly<Record<string, string>>): Promise<GatewayTokens> {
  const clientSecret = UserLocalStorage.orrexApiClientSecretToken.get() ?? '';
  try {
    const server = await SettingsService.getOrrexApiAuthorizationServer();
    const path = await SettingsService.getOrrexApiConnectToken();
    // Not through the executor, which would log what was sent.
    const { body } = await sendRequest(tokenRequest({ server, path, clientId, clientSecret }, form));
    const answer = Object(body) as Record<string, unknown>;
    const text = (name: string): string => String(answer[name] ?? '');
    if (!text('access_token')) throw new Error('The gateway answered without an access token');
    return {
      tokenType: text('token_type') || 'Bearer',
      accessToken: text('access_token'),
      expiryTime: expiryOf(answer),
      refreshToken: text('refresh_token'),
      clientSecret,
      loginName: text('login_name'),
    };
  } catch (error) {
    throw failure(refusalStatus(error) ? 'ERROR_AUTHORIZATION_ERROR' : 'ERROR_CONNECTION_ERROR', error);
  }
}
