import { OrrexApiConstants, SecretKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { OrrexApiSettings } from '../../common/records/session';
import { storedSecret } from '../../common/storage/SecretStore';
import { orrexAPIService } from '../../services/orrexAPIService';
import { SettingsService } from '../../services/SettingsService';
import { formatHttpSlashes, isEndpointURLValid } from './endpointUrl';

const kept = storedSecret(SecretKeys.orrexApiClientSecret);

/** What administrators hand out as a QR code or through the device management. undefined: something is missing. */
export function parseORREXAPISecret(json: string): OrrexApiSettings | undefined {
  let record: Record<string, unknown>;
  try {
    record = Object(JSON.parse(json)) as Record<string, unknown>;
  } catch {
    // The parser's own message quotes the text, which may hold the client's secret.
    LoggerUtils.error('[gatewayCredentials] signin ERROR: the credentials are no JSON');
    return undefined;
  }
  const field = (key: string): string => (typeof record[key] === 'string' ? record[key] : '');
  if (['iu', 'ci', 'ru', 'pu', 'oa', 'ot', 'ti'].some((key) => !field(key))) return undefined;
  const path = [field('iu'), field('ti'), 'K8TVRCORE', OrrexApiConstants.ORREX_API_ENDPOINT];
  const endpointUrl = formatHttpSlashes(path.join('/'));
  if (!isEndpointURLValid(endpointUrl) || !isEndpointURLValid(field('pu'))) return undefined;
  return {
    endpointUrl,
    orrexApiUrl: field('iu'),
    orrexApiClientId: field('ci'),
    ...(field('cs') && { orrexApiClientSecret: field('cs') }),
    orrexApiRedirectURL: field('ru'),
    orrexApiAuthorizationServer: field('pu'),
    connectAuthorize: field('oa'),
    connectToken: field('ot'),
    tenantID: field('ti'),
  };
}

/** Stores the gateway for single sign-on. Whether the app works through it is for the caller to say. */
export async function keepGateway(gateway: OrrexApiSettings, json: string): Promise<void> {
  await SettingsService.setORREXApiClientSecret(json);
  await SettingsService.setEndpointUrlORREXAPI(gateway.endpointUrl);
  await orrexAPIService.saveORREXAPISettings(gateway);
}

/**
 * Signing out forgets how the gateway is reached, but not the credentials. They are written again each time, behind
 * whatever the last user's work is still storing. False: there are none.
 */
export async function hasGateway(): Promise<boolean> {
  const json = kept.get();
  const gateway = json ? parseORREXAPISecret(json) : undefined;
  if (gateway) await orrexAPIService.saveORREXAPISettings(gateway);
  return Boolean(await SettingsService.getOrrexApiClientId());
}
