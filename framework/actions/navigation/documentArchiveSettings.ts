import { withTimeout } from '../../api/withTimeout';
import { KabroConstants } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { appDoes } from '../../common/facts/application';
import { storedText } from '../../common/storage/LocalStore';
import { isUnanswered, NoAnswerError } from '../../core/errors';
import { KabroService } from '../../services/KabroService';
import { orrexAPIService } from '../../services/orrexAPIService';
import { SettingsService } from '../../services/SettingsService';
import { readSettingsDocument, type SettingsDocument } from '../../stores/settings/serverSettings';

const PATIENCE_MS = 15_000;

/** "true": this server has no documents for us, as far as the last settings tell. */
const guvDisabled = storedText('guvDisabled');

interface Credentials {
  /** Client id; only the other application's secret has it. */
  readonly ci?: string;
  readonly cs?: string;
  readonly ru?: string;
  readonly pu?: string;
  readonly oa?: string;
  readonly ot?: string;
  readonly ti?: string;
}

function credentialsOf(text: string | undefined): Credentials {
  if (!text) return {};
  try {
    return Object(JSON.parse(text));
  } catch {
    // The parser's message would quote the secret.
    LoggerUtils.error('[documentArchiveSettings] The gateway credentials are no JSON');
    return {};
  }
}

async function noDocuments(): Promise<void> {
  guvDisabled.set('true');
  await orrexAPIService.setToEmptyORREXAPISettings();
}

/** May open the gateway's sign-in page, so that only the request afterwards has a time limit. */
async function logIn(): Promise<void> {
  const connection = await KabroService.getKabroConnectionSettings();
  const login = KabroService.loginKabro(connection);
  await withTimeout(login, PATIENCE_MS, 'The login to the document server').catch((error: unknown) => {
    throw isUnanswered(error) ? new NoAnswerError(KabroConstants.KABRO_ERROR_CONNECTION_ERROR) : error;
  });
}

/** Connects to the document archive with the user's own credentials. */
async function connectArchive(url: string | undefined): Promise<void> {
  if (!url) return noDocuments();
  await orrexAPIService.setToEmptyORREXAPISettings();
  await SettingsService.setGuvUrl(url);
  await SettingsService.setConnectionType('Basic');
}

async function connectGateway(document: SettingsDocument): Promise<void> {
  const isInSecret = appDoes('hasClientIdInSecret');
  const credentials = credentialsOf(isInSecret ? document.huxmobilesecret : document.voklsecret);
  const { cs, ru = '', pu, oa, ot, ti = '' } = credentials;
  const url = document.kabroserverurlorrex;
  const clientId = isInSecret ? credentials.ci : document.voklclientid;
  if (!(url && clientId && pu && oa && ot)) return noDocuments();
  await orrexAPIService.saveORREXAPISettings({
    orrexApiUrl: url,
    orrexApiClientId: clientId,
    orrexApiClientSecret: cs,
    orrexApiRedirectURL: ru,
    orrexApiAuthorizationServer: pu,
    connectAuthorize: oa,
    connectToken: ot,
    tenantID: ti,
  });
}

/** Stores which document server there is. Gives whether there is one. */
export async function storeDocumentServer(fileData?: string | null): Promise<boolean> {
  if (!fileData) return false;
  const document = readSettingsDocument(fileData, 'guvsettings');
  guvDisabled.clear();
  if (document.usekabroguv === '1') await connectArchive(document.guvserverurl);
  else if (document.useorrexapi === '1') await connectGateway(document);
  else return false;
  return guvDisabled.get() === null;
}

/** Does the same, and logs in there. Rejects when it cannot be reached or refuses. */
export async function processGuvSettings(fileData?: string | null): Promise<void> {
  if (await storeDocumentServer(fileData)) await logIn();
}
