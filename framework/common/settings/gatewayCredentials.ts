import { logger } from '../../core/log/logger';
import { OrrexApiConstants } from '../constants';
import type { OrrexApiSettings } from '../records/session';

/** Short names of the credential record that a QR code or a company's device management hands over. */
const REQUIRED = ['iu', 'ci', 'ru', 'pu', 'oa', 'ot', 'ti'] as const;
type Credentials = Record<(typeof REQUIRED)[number], string> & { cs?: string };

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

function isComplete(value: unknown): value is Credentials {
  const record = (value ?? {}) as Partial<Record<string, unknown>>;
  return REQUIRED.every((name) => isText(record[name]));
}

/** Undefined unless everything but the client secret is there. */
export function parseORREXAPISecret(text: string): OrrexApiSettings | undefined {
  let record: unknown;
  try {
    record = JSON.parse(text);
  } catch {
    // The parser's message would quote the text, which holds the secret.
    logger.error('signin ERROR: the gateway credentials are no JSON');
    return undefined;
  }
  if (!isComplete(record)) return undefined;
  return {
    orrexApiUrl: record.iu,
    orrexApiClientId: record.ci,
    orrexApiClientSecret: isText(record.cs) ? record.cs : undefined,
    orrexApiRedirectURL: record.ru,
    orrexApiAuthorizationServer: record.pu,
    connectAuthorize: record.oa,
    connectToken: record.ot,
    tenantID: record.ti,
    endpointUrl: `${record.iu}/${record.ti}/K8TVRCORE/${OrrexApiConstants.ORREX_API_ENDPOINT}`,
  };
}
