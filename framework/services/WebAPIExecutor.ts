import { WebApiModes } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import type { FileInformation, ReadResult, RequestOptions } from '../core/types';
import { zelk } from '../core/zelk';
import { getErrorMessage, refusalStatus, toRequestError } from './executor/errorText';
import { prepareRawRequest } from './executor/prepareRequest';
import { popAndResetQueue, removeRequestInQueue, replaceEvent } from './executor/queueMaintenance';
import { retryWhenUnauthorized } from './executor/retryUnauthorized';

type Read = <T>(options: RequestOptions) => Promise<ReadResult<T>>;
type Queued = (typeof zelk)['create'];

/** What the server refuses counts, even when an older answer is kept; a server that is silent is no reason to fail. */
async function readWith<T>(read: Read, options: RequestOptions): Promise<ReadResult<T>> {
  try {
    const result = await read<T>(options);
    if (result.serverError && refusalStatus(result.serverError)) throw result.serverError;
    return result;
  } catch (error) {
    LoggerUtils.logZelkError(
      '[webApiExecutor] A request has failed:',
      error,
      options.urlResource,
      options.data,
    );
    throw toRequestError(error);
  }
}

/** A kept answer needs no credentials, whose renewal could take its time. */
const signed = <T>(options: RequestOptions, read: Read = zelk.read): Promise<ReadResult<T>> =>
  options.zelk?.mode === 'ONLY_FROM_CACHE'
    ? readWith<T>(read, options)
    : retryWhenUnauthorized(options, (prepared) => readWith<T>(read, prepared));

const queuedBy: Record<WebApiModes, Queued> = {
  [WebApiModes.UPDATE]: zelk.update,
  [WebApiModes.SAVE]: zelk.create,
  [WebApiModes.UPDATE_WITHOUT_CACHE]: zelk.webapi.updateWithoutAffectingCache,
  [WebApiModes.SAVE_WITHOUT_CACHE]: zelk.webapi.createWithoutAffectingCache,
  [WebApiModes.DELETE]: queueRemoval,
};

/** The document server's items are removed by their address alone, which no kept answer goes with. */
function queueRemoval(...[options, ...rest]: Parameters<Queued>): Promise<string> {
  return /^\/\w+\/Remove\?/.test(options.urlResource)
    ? zelk.delete(options, ...rest)
    : zelk.webapi.updateWithoutAffectingCache({ ...options, type: 'DELETE' }, ...rest);
}

async function logged(what: string, options: RequestOptions, queue: () => Promise<string>): Promise<string> {
  try {
    return await queue();
  } catch (error) {
    LoggerUtils.logZelkError(`[webApiExecutor - ${what}]`, error, options.urlResource, options.data);
    throw toRequestError(error);
  }
}

/**
 * The one way to the server. Reads are sent at once and reject with a `RequestError`. Writes are queued: their promise
 * gives the id of the queue's event as soon as the change is stored, and `QmListenerService` tells what became of it.
 */
export const WebAPIExecutor = {
  /** The answer's body. */
  getRequest: async <T = unknown>(options: RequestOptions): Promise<T> => (await signed<T>(options)).body,
  /** Also says when the answer came from the server. */
  getRequestWithTimestamp: async <T = unknown>(
    options: RequestOptions,
  ): Promise<{ body: T; timestamp: string }> => {
    const { body, timestamp } = await signed<T>(options);
    return { body, timestamp };
  },
  /** `ZelkUtils.zelkAbortOngoingAPIRequest` stops it. */
  getRequestWithAbort: async <T = unknown>(options: RequestOptions): Promise<T> =>
    (await signed<T>(options, zelk.readWithAbort)).body,
  /** With the caller's own method, endpoint and credentials; tried once. */
  getRawRequest: async <T = unknown>(options: RequestOptions): Promise<T> =>
    (await readWith<T>(zelk.read, await prepareRawRequest(options))).body,

  /** A queue that had stopped goes on, too. The queue `dependedQueueId` is emptied first. */
  postRequest: (
    options: RequestOptions,
    queueId: string,
    dependedQueueId = '',
    mode: WebApiModes = WebApiModes.UPDATE,
  ): Promise<string> =>
    logged('postRequest', options, async () => {
      await ZelkUtils.setAutoSyncMode(queueId);
      return queuedBy[mode](options, queueId, dependedQueueId);
    }),
  deleteRequest: (options: RequestOptions, queueId: string, dependedQueueId = ''): Promise<string> =>
    logged('deleteRequest', options, () => queueRemoval(options, queueId, dependedQueueId)),

  /** The change takes the place of the queue's first one. */
  postRequestAsRetry: (
    options: RequestOptions,
    queueId: string,
    dependedQueueId = '',
    mode: WebApiModes = WebApiModes.UPDATE,
  ): Promise<string> =>
    logged('postRequestAsRetry', options, () =>
      replaceEvent(queueId, 'FIRST', () => queuedBy[mode](options, queueId, dependedQueueId)),
    ),
  deleteRequestAsRetry: (options: RequestOptions, queueId: string, dependedQueueId = ''): Promise<string> =>
    WebAPIExecutor.postRequestAsRetry(options, queueId, dependedQueueId, WebApiModes.DELETE),

  /** An upload; its file is put in when it is sent. `replacesLast`: it takes the place of the queue's last change. */
  postRequestWithInterceptorParams: (
    options: RequestOptions,
    queueId: string,
    { file = null, replacesLast = false }: { file?: FileInformation | null; replacesLast?: boolean } = {},
  ): Promise<string> =>
    logged('postRequestWithInterceptorParams', options, () => {
      const write = () => ZelkUtils.updateWithoutAffectingCache(options, queueId, '', file);
      return replacesLast ? replaceEvent(queueId, 'LAST', write) : write();
    }),

  removeRequestInQueue,
  popAndResetQueue,
  getErrorMessage,
};
