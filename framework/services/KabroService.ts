import { KabroConstants } from '../common/constants';
import type { KabroConnectionSettings } from '../common/records/session';
import { RequestError } from '../core/errors';
import type { FileInformation, RequestOptions } from '../core/types';
import type { KabroItem, KabroSearchAnswer } from '../stores/KabroDocumentStore';
import { documentServer, getKabroConnectionSettings, getKabroIsLogIn } from './kabro/connection';
import { downloadFile } from './kabro/download';
import { getDisplayTextFromError } from './kabro/errorTexts';
import {
  DOCUMENT_GROUPS,
  type DocumentGroup,
  type DocumentRequest,
  itemQuery,
  type SignatureRequest,
  signatureQuery,
} from './kabro/queries';
import { orrexAPIService } from './orrexAPIService';
import { SettingsService } from './SettingsService';
import { WebAPIExecutor } from './WebAPIExecutor';

const UPLOAD = '/api/items?%24checkout=false';
const JSON_TYPE = 'application/json; charset=utf-8';
const TEXT_TYPE = 'text/plain; charset=utf-8';
const NOTHING_FOUND: KabroSearchAnswer = { items: { searchCount: '0', item: [] } };

const itemPath = (pid: string): string => `/api/items/${encodeURIComponent(pid)}`;

function request(
  { url, isOAuth2 }: Pick<KabroConnectionSettings, 'url' | 'isOAuth2'>,
  { headers, ...options }: RequestOptions,
): RequestOptions {
  return {
    endpointUrl: url,
    headers: { Accept: 'application/json', ...headers },
    ...(isOAuth2 && { zelk: { authType: 'OAUTH2' } }),
    ...options,
  };
}

const send = <T = unknown>(
  settings: KabroConnectionSettings,
  options: RequestOptions,
  type = 'application/json',
): Promise<T> =>
  WebAPIExecutor.getRawRequest(
    request(settings, {
      ...options,
      headers: { 'Content-Type': type, Authorization: settings.authToken },
    }),
  );

/** At most 50, the first ones. */
async function find(settings: KabroConnectionSettings, query: string): Promise<KabroSearchAnswer> {
  if (!query) return NOTHING_FOUND;
  const data = { $query: query, $offset: 0, $limit: 50, $includeCount: true };
  return send(settings, { urlResource: '/api/items/search', data }, 'text/plain');
}

/** For a change that waits in a queue; it gets its credentials when it is sent. */
async function queued(options: RequestOptions): Promise<RequestOptions> {
  const server = await documentServer();
  if (!server.url) throw new RequestError(KabroConstants.KABRO_ERROR_USER_NOT_SIGNED_IN);
  return request(server, options);
}

/**
 * The document server: signatures, pictures and papers. Requests that are sent at once want its settings, which
 * `getKabroConnectionSettings` gives. Those that are queued can do without, and without a network.
 */
export const KabroService = {
  getKabroConnectionSettings,
  getKabroIsLogIn,
  getDisplayTextFromError,

  loginKabro: (settings: KabroConnectionSettings): Promise<unknown> =>
    send(settings, { urlResource: '/api/connection/login', zelk: { mode: 'ONLY_FROM_NETWORK' } }),
  logoutKabro: (settings: KabroConnectionSettings): Promise<unknown> =>
    send(settings, { urlResource: '/api/connection/logout', zelk: { mode: 'ONLY_FROM_NETWORK' } }),

  uploadToKabro: (settings: KabroConnectionSettings, item: object): Promise<unknown> =>
    send(settings, { type: 'POST', urlResource: UPLOAD, data: item }, JSON_TYPE),
  /** Gives the id of the queued event. `file` is put into the item when it is sent. */
  uploadToKabroUsingQM: async (
    queueId: string,
    item: object,
    { replacesLast = false, file = null }: { replacesLast?: boolean; file?: FileInformation | null } = {},
  ): Promise<string> => {
    const options = { urlResource: UPLOAD, data: item, headers: { 'Content-Type': JSON_TYPE } };
    return WebAPIExecutor.postRequestWithInterceptorParams(await queued(options), queueId.toUpperCase(), {
      file,
      replacesLast,
    });
  },

  /** undefined: there is no such document. */
  searchItem: async (settings: KabroConnectionSettings, itemId: string): Promise<KabroItem | undefined> => {
    const data = itemQuery(itemId);
    const options: RequestOptions = { type: 'POST', urlResource: '/api/items/search/item', data };
    return (await send<{ item?: KabroItem }>(settings, options, TEXT_TYPE)).item;
  },
  searchItemInKabro: async (itemId: string): Promise<KabroSearchAnswer> =>
    find(await getKabroConnectionSettings(), itemQuery(itemId)),
  getSignatureFromKabro: (
    settings: KabroConnectionSettings,
    signature: SignatureRequest,
  ): Promise<KabroSearchAnswer> => find(settings, signatureQuery(signature)),
  getEquipmentImageFromKabro: (
    settings: KabroConnectionSettings,
    request: Pick<DocumentRequest, 'item'>,
  ): Promise<KabroSearchAnswer> => find(settings, DOCUMENT_GROUPS.item(request)),
  /** Every group is there, if only without documents. */
  async getKABRODocuments(
    settings: KabroConnectionSettings,
    request: DocumentRequest,
  ): Promise<Record<DocumentGroup, KabroSearchAnswer>> {
    const groups = Object.entries(DOCUMENT_GROUPS).map(
      async ([group, queryFor]) => [group, await find(settings, queryFor(request))] as const,
    );
    return Object.fromEntries(await Promise.all(groups)) as Record<DocumentGroup, KabroSearchAnswer>;
  },

  /** `pid`: of this version of the document. */
  deleteItem: (settings: KabroConnectionSettings, pid: string): Promise<unknown> =>
    send(settings, { type: 'DELETE', urlResource: itemPath(pid) }, TEXT_TYPE),
  /** Gives the id of the queued event. */
  deleteItemInKabro: async (pid: string): Promise<string> =>
    WebAPIExecutor.deleteRequestAsRetry(await queued({ urlResource: itemPath(pid) }), pid.toUpperCase()),

  /** Gives the address of a file on this device. */
  downloadFileFromKabro: downloadFile,

  async setToEmptyKABROSettings(): Promise<void> {
    await SettingsService.setGuvUrl('');
    await orrexAPIService.setToEmptyORREXAPISettings();
  },
};
