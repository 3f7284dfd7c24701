import { WebApiModes } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { ZelkUtils } from '../common/device/ZelkUtils';
import type { EntityRecord } from '../common/records/uploads';
import { forSameOwner } from '../core/auth/owner';
import { isUnanswered, RequestError } from '../core/errors';
import { noteOrigin } from '../core/read/answerOrigin';
import type { FileInformation, ReadResult, RequestOptions, Signer } from '../core/types';
import { zelk } from '../core/zelk';
import { isList, isRecordOrNone } from './answerForms';
import { confirmSignIn } from './executor/confirmSignIn';
import { asRequest, getErrorMessage, isWithoutWord, toRequestError } from './executor/errorText';
import { addImpersonationHeaders, prepareRawRequest } from './executor/prepareRequest';
import { place, popAndResetQueue, removeRequestInQueue } from './executor/queueMaintenance';
import { isRetryUnauthorized, retryWhenUnauthorized } from './executor/retryUnauthorized';
import {
  getForceRequestAuthTokenCallback,
  isCurrentTokenInvalid,
  isSignOutAwaited,
  pollForTokenRefresh,
  refreshAuthToken,
} from './executor/tokenRefresh';

type Queued = (typeof zelk)['create'];
interface Upload {
  readonly file?: FileInformation | null;
  readonly replacesLast?: boolean;
  readonly dependedQueueId?: string;
}

/**
 * Reads. A refusal fails the read even when an older answer is kept; a silent server does not, nor does one that has
 * refused the user himself: until he has left, he works with what is kept. For what is asked once a start, an error of the
 * server counts as silence.
 */
async function readWith<T>(sign: Signer, options: RequestOptions, read = zelk.read): Promise<ReadResult<T>> {
  try {
    const result = await read<T>(options, sign);
    const { serverError } = result;
    const hasNoWord = options.zelk?.mode === 'WAIT_UNLESS_KEPT' ? isWithoutWord : isUnanswered;
    if (serverError && !hasNoWord(serverError) && !isSignOutAwaited()) throw serverError;
    return result;
  } catch (error) {
    // That an answer was never kept is no failure: whoever asks for it wants to know.
    if (options.zelk?.mode !== 'ONLY_FROM_CACHE')
      LoggerUtils.logZelkError(
        '[webApiExecutor] A request has failed:',
        error,
        options.urlResource,
        options.data,
      );
    throw toRequestError(error);
  }
}

const signed = <T>(options: RequestOptions, read = zelk.read): Promise<ReadResult<T>> =>
  forSameOwner(() => readWith<T>(retryWhenUnauthorized, options, read));
const withOwnCredentials: Signer = async (options, send) => send(await prepareRawRequest(options));

const WRITES: Readonly<Partial<Record<WebApiModes, Queued>>> = {
  [WebApiModes.UPDATE]: zelk.update,
  [WebApiModes.SAVE]: zelk.create,
  [WebApiModes.UPDATE_WITHOUT_CACHE]: zelk.webapi.updateWithoutAffectingCache,
  [WebApiModes.SAVE_WITHOUT_CACHE]: zelk.webapi.createWithoutAffectingCache,
  [WebApiModes.DELETE]: queueRemoval,
};

function queuedBy(mode: WebApiModes): Queued {
  const write = WRITES[mode];
  if (!write) throw new RequestError(`postRequest invalid mode : ${mode}`);
  return write;
}

/** The document server's items are removed by their address alone, which no kept answer goes with. */
function queueRemoval(...[options, ...rest]: Parameters<Queued>): Promise<string> {
  return /^\/\w+\/Remove\?/.test(options.urlResource)
    ? zelk.delete(options, ...rest)
    : zelk.webapi.updateWithoutAffectingCache({ ...options, type: 'DELETE' }, ...rest);
}

const queued = (what: string, { urlResource, data }: RequestOptions, queue: () => Promise<string>) =>
  asRequest(`webApiExecutor - ${what}`, queue, urlResource, data);

/**
 * The one way to the server. Reads are sent at once and reject with a `RequestError`. Writes are queued: their promise
 * gives the id of the queue's event as soon as the change is stored, and `QmListenerService` tells what became of it.
 */
export const WebAPIExecutor = {
  /** The answer's body. */
  getRequest: async <T = unknown>(options: RequestOptions): Promise<T> => (await signed<T>(options)).body,
  /** A list. `null` or nothing is an empty one, and anything else is no answer. */
  getList: async <T>(options: RequestOptions): Promise<readonly T[]> => {
    const zelk = { ...options.zelk, isWellFormed: isList };
    const result = await signed<readonly T[] | null>({ ...options, zelk });
    return result.body ?? noteOrigin({ ...result, body: [] }).body;
  },
  /** A record. One that does not exist is undefined, whether the server says so by `null`, by nothing or by `{}`. */
  getRecord: async (options: RequestOptions): Promise<EntityRecord | undefined> => {
    const record = await WebAPIExecutor.getRecordOrEmpty(options);
    return Object.keys(record).length ? record : undefined;
  },
  /** A record. One that does not exist is empty, and so tells when the server was asked for it. */
  getRecordOrEmpty: async (options: RequestOptions): Promise<EntityRecord> => {
    const zelk = { isWellFormed: isRecordOrNone, ...options.zelk };
    const result = await signed<EntityRecord | null>({ ...options, zelk });
    return result.body || noteOrigin({ ...result, body: {} }).body;
  },
  /** The body, the time at which it came from the server, and whether it is a kept answer. */
  getRequestWithTimestamp: async <T = unknown>(
    options: RequestOptions,
  ): Promise<{ body: T; timestamp: string; isKept: boolean }> => {
    const { body, timestamp, isKept } = await signed<T>(options);
    return { body, timestamp, isKept };
  },
  /** A read that `ZelkUtils.zelkAbortOngoingAPIRequest` stops. */
  getRequestWithAbort: async <T = unknown>(options: RequestOptions): Promise<T> =>
    (await signed<T>(options, zelk.readWithAbort)).body,
  /** Sends a request once, with the caller's own method, endpoint and credentials. */
  getRawRequest: async <T = unknown>(options: RequestOptions): Promise<T> =>
    (await readWith<T>(withOwnCredentials, options)).body,

  /** Queues a write, and lets a queue that had stopped go on. The queue `dependedQueueId` is emptied first. */
  postRequest: (
    options: RequestOptions,
    queueId: string,
    dependedQueueId = '',
    mode: WebApiModes = WebApiModes.UPDATE,
  ): Promise<string> =>
    queued('postRequest', options, () =>
      place(options, queueId, {}, (placed) => queuedBy(mode)(placed, queueId, dependedQueueId)),
    ),
  deleteRequest: (options: RequestOptions, queueId: string, dependedQueueId = ''): Promise<string> =>
    queued('deleteRequest', options, () =>
      place(options, queueId, { resumes: false }, (placed) => queueRemoval(placed, queueId, dependedQueueId)),
    ),

  /** Queues a write in the place of its record's event that was refused or is not posted yet; without one, at the end. */
  postRequestAsRetry: (
    options: RequestOptions,
    queueId: string,
    dependedQueueId = '',
    mode: WebApiModes = WebApiModes.UPDATE,
  ): Promise<string> =>
    queued('postRequestAsRetry', options, () =>
      place(options, queueId, { isRetry: true }, (placed) =>
        queuedBy(mode)(placed, queueId, dependedQueueId),
      ),
    ),

  /** Queues an upload, whose file is put in when it is sent. `replacesLast` makes it a retry. */
  postRequestWithInterceptorParams: (
    options: RequestOptions,
    queueId: string,
    { file = null, replacesLast = false, dependedQueueId = '' }: Upload = {},
  ): Promise<string> =>
    queued('postRequestWithInterceptorParams', options, async () => {
      if (!queueId) throw new RequestError('postRequestWithInterceptorParams requires options and queueId');
      return place(options, queueId, { isRetry: replacesLast, resumes: replacesLast }, (placed) =>
        ZelkUtils.updateWithoutAffectingCache(placed, queueId, dependedQueueId, file),
      );
    }),

  removeRequestInQueue,

  // This app uses nothing of what follows.
  deleteRequestAsRetry: (options: RequestOptions, queueId: string, dependedQueueId = ''): Promise<string> =>
    WebAPIExecutor.postRequestAsRetry(options, queueId, dependedQueueId, WebApiModes.DELETE),
  popAndResetQueue,
  getErrorMessage,

  // The steps of a signed request, for callers that send one themselves.
  addImpersonationHeaders,
  isCurrentTokenInvalid,
  refreshAuthToken,
  pollForTokenRefresh,
  retryWhenUnauthorized,
  isRetryUnauthorized,
  getForceRequestAuthTokenCallback,
  signOutOnMaxRetryReached: (): void => void confirmSignIn(),
};
