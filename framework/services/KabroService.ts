import { queueAndMark } from '../common/cache/queueAndMark';
import { WebApiModes } from '../common/constants';
import type { KabroConnectionSettings } from '../common/records/session';
import type { EntityUpload } from '../common/records/uploads';
import { forSameOwner } from '../core/auth/owner';
import { RequestError } from '../core/errors';
import { askedAtOf, noteOrigin, originOf } from '../core/read/answerOrigin';
import type { FileInformation, ReadMode, RequestOptions } from '../core/types';
import type { KabroItem, KabroSearchAnswer } from '../stores/KabroDocumentStore';
import { type QueuedRequest, queueRequest } from './executor/queueRequest';
import type { Carrying } from './executor/queueWrite';
import { itemPath, UPLOAD_PATH } from './kabro/addresses';
import {
  askDocumentServer,
  askForSignIn,
  currentConnection,
  getKabroConnectionSettings,
  getKabroIsLogIn,
  getNewAuthTokenByRefresh,
  requireDocumentServer,
} from './kabro/connection';
import { downloadFile } from './kabro/download';
import { getDisplayTextFromError, getSkipKABROSignInText } from './kabro/errorTexts';
import {
  buildItemImageQuery,
  buildSignatureByGuvIdQuery,
  DOCUMENT_GROUPS,
  type DocumentGroup,
  type DocumentRequest,
  itemQuery,
  type SignatureRequest,
  singleItemQuery,
} from './kabro/queries';
import { directRequest, getKabroOptions, JSON_TYPE, TEXT_TYPE, toDocumentServer } from './kabro/requests';
import { orrexAPIService } from './orrexAPIService';
import { SettingsService } from './SettingsService';
import { WebAPIExecutor } from './WebAPIExecutor';

type Settings = KabroConnectionSettings;

const NOTHING_FOUND: KabroSearchAnswer = { items: { searchCount: '0', item: [] } };

/** Sends a request once; a 401 is its failure. */
const sendOnce = <T>(settings: Settings, options: RequestOptions, contentType: string): Promise<T> =>
  WebAPIExecutor.getRawRequest(directRequest(settings, options, contentType));

const askConnection = (settings: Settings, operation: 'login' | 'logout'): Promise<unknown> =>
  WebAPIExecutor.getRequest(
    directRequest(settings, {
      urlResource: `/api/connection/${operation}`,
      zelk: { mode: 'WAIT_FOR_NETWORK' },
    }),
  );

/** Searches documents, page by page. The empty query, which a builder gives when a value is missing, finds none. */
async function getKABRODocumentsFromQuery(
  settings: Settings,
  query: string,
  mode?: ReadMode,
): Promise<KabroSearchAnswer> {
  if (!query) return NOTHING_FOUND;
  const found: KabroItem[] = [];
  let isKept = false;
  for (;;) {
    const { zelk, ...options } = getKabroOptions(settings, query, true, found.length);
    const page: KabroSearchAnswer = await WebAPIExecutor.getRequest({ ...options, zelk: { ...zelk, mode } });
    const { searchCount } = page.items;
    const item = page.items.item ?? []; // the server may leave out an empty list
    const isFirst = !found.length;
    found.push(...item);
    isKept ||= originOf(page) === 'KEPT';
    if (item.length && found.length < Number(searchCount)) continue;
    if (isFirst) return page;
    const timestamp = new Date(askedAtOf(page)).toISOString();
    return noteOrigin({ body: { items: { searchCount, item: found } }, isKept, timestamp }).body;
  }
}

const findSignature = (
  settings: Settings,
  signature: SignatureRequest,
  mode?: ReadMode,
): Promise<KabroSearchAnswer> =>
  getKABRODocumentsFromQuery(settings, buildSignatureByGuvIdQuery(signature), mode);

/**
 * The document server: signatures, pictures and papers. Requests that are sent at once want its settings, which
 * `getKabroConnectionSettings` gives. Queued ones need neither settings nor a network: they get their credentials when
 * they are sent.
 */
export const KabroService = {
  getKabroConnectionSettings,
  currentConnection,
  askDocumentServer,
  askForSignIn,
  requireDocumentServer,
  getKabroIsLogIn,
  getDisplayTextFromError,

  loginKabro: (settings: Settings): Promise<unknown> => askConnection(settings, 'login'),

  /** Queues an upload and gives the id of its event. `file` is put into the item when it is sent. */
  async uploadToKabroUsingQM(
    queueId: string,
    item: object,
    {
      replacesLast = false,
      file = null,
      dependedQueueId,
      carries,
      assignmentId,
    }: Carrying & {
      replacesLast?: boolean;
      file?: FileInformation | null;
      dependedQueueId?: string;
      /** The job that the document belongs to. */
      assignmentId?: string;
    } = {},
  ): Promise<string> {
    if (!queueId) throw new RequestError('uploadToKabroUsingQM requires kabroSettings and queueId');
    const server = await forSameOwner(requireDocumentServer);
    const headers = { 'Content-Type': JSON_TYPE, Accept: 'application/json' };
    const options = toDocumentServer(server, { urlResource: UPLOAD_PATH, data: item, headers });
    if (!carries)
      return queueRequest(
        { kind: 'AddDocument', assignmentId },
        { queueId, dependedQueueId },
        { options, isRetry: replacesLast, upload: { file } },
      );
    return WebAPIExecutor.postRequestWithInterceptorParams(
      { ...options, zelk: { ...options.zelk, carries } },
      queueId.toUpperCase(),
      { file, replacesLast, dependedQueueId },
    );
  },
  /** Queues the upload of a signature that is kept as a pending record. One that waits already is replaced. */
  saveSignature: (record: EntityUpload): Promise<void> =>
    queueAndMark(record, ({ entityMap }, { queueId, dependedQueueId, carries }) =>
      KabroService.uploadToKabroUsingQM(queueId, entityMap.Signature ?? {}, {
        replacesLast: true,
        dependedQueueId,
        carries,
      }),
    ),

  /** Gives undefined when there is no such document. */
  async searchItem(settings: Settings, itemId: string): Promise<KabroItem | undefined> {
    const data = singleItemQuery(itemId);
    const zelk = { mode: 'ONLY_FROM_NETWORK' } as const;
    const options: RequestOptions = { type: 'POST', urlResource: '/api/items/search/item', data, zelk };
    return (await sendOnce<{ item?: KabroItem } | null>(settings, options, TEXT_TYPE))?.item;
  },

  getSignatureFromKabro: findSignature,
  getEquipmentImageFromKabro: (
    settings: Settings,
    request: Pick<DocumentRequest, 'item'>,
    mode?: ReadMode,
  ): Promise<KabroSearchAnswer> => getKABRODocumentsFromQuery(settings, buildItemImageQuery(request), mode),
  /**
   * Searches every group of documents; a group without any is there, too. One whose search fails is left out, and
   * `onFailure` hears why. Rejects when all fail.
   */
  async getKABRODocuments(
    settings: Settings,
    request: DocumentRequest,
    onFailure: (error: unknown) => void = () => undefined,
  ): Promise<Partial<Record<DocumentGroup, KabroSearchAnswer>>> {
    const searches = await Promise.allSettled(
      Object.entries(DOCUMENT_GROUPS).map(
        async ([group, queryFor]) =>
          [group, await getKABRODocumentsFromQuery(settings, queryFor(request))] as const,
      ),
    );
    const found = searches.flatMap((search) => (search.status === 'fulfilled' ? [search.value] : []));
    const failed = searches.find((search) => search.status === 'rejected');
    if (failed && !found.some(([, answer]) => answer !== NOTHING_FOUND)) throw failed.reason;
    if (failed) onFailure(failed.reason);
    return Object.fromEntries(found);
  },

  /** Removes the version `pid` of a document at once. */
  deleteItem: (settings: Settings, pid: string): Promise<unknown> =>
    sendOnce(settings, { type: 'DELETE', urlResource: itemPath(pid) }, TEXT_TYPE),
  /** The request that removes it from a queue. */
  async removalOf(pid: string): Promise<QueuedRequest> {
    const options = { urlResource: itemPath(pid), headers: { 'Content-Type': 'application/json' } };
    return [
      { kind: 'DeleteDocument' },
      { queueId: pid.toUpperCase() },
      {
        options: toDocumentServer(await currentConnection(), options),
        isRetry: true,
        mode: WebApiModes.DELETE,
      },
    ];
  },
  /** Queues the removal and gives the id of its event. */
  deleteItemInKabro: async (pid: string): Promise<string> =>
    queueRequest(...(await KabroService.removalOf(pid))),

  /** Stores a document's content on this device and gives the file's address. Its `signal` stops it. */
  downloadFileFromKabro: downloadFile,
  /** Stops the download that was given this controller's signal, if there is one. */
  abortFileDownloadFromKABRO: (download?: AbortController): void => download?.abort(),

  // This app uses nothing of what follows.
  getNewAuthTokenByRefresh,
  getSkipKABROSignInText,
  logoutKabro: (settings: Settings): Promise<unknown> => askConnection(settings, 'logout'),

  async uploadToKabro(settings: Settings | undefined, item: object): Promise<unknown> {
    if (!settings) throw new RequestError('uploadToKabro requires kabroSettings');
    return sendOnce(settings, { type: 'POST', urlResource: UPLOAD_PATH, data: item }, JSON_TYPE);
  },
  searchItemInKabro: (itemId: string): Promise<KabroSearchAnswer> =>
    KabroService.runKabroSearchQuery(itemQuery(itemId)),
  /** Searches with the credentials there are; it never opens the gateway's page. */
  async runKabroSearchQuery(query: string): Promise<KabroSearchAnswer> {
    const settings = await currentConnection();
    if (!query) return NOTHING_FOUND;
    return WebAPIExecutor.getRequest(directRequest(settings, getKabroOptions(settings, query)));
  },

  getKabroOptions,
  getKABRODocumentsFromQuery,
  getKABRODocumentForMerging: findSignature,

  async setToEmptyKABROSettings(): Promise<void> {
    await SettingsService.setGuvUrl('');
    await orrexAPIService.setToEmptyORREXAPISettings();
  },
};
