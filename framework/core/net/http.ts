import { events } from '../constants';
import { environment } from '../environment';
import { isOfOthers, isUnanswered, ServerError, TimeOutError, ZelkError } from '../errors';
import { eventEmitter } from '../eventEmitter';
import { isRecord } from '../isRecord';
import { settings } from '../settings';
import type { RequestOptions } from '../types';
import { resourceWithQuery } from './resource';
import { serverAddress } from './serverAddress';
import { silence } from './silence';

export interface HttpAnswer {
  status: number;
  statusText: string;
  /** Parsed JSON, unless the options' `dataType` asks for something else. */
  body: unknown;
  headers: Headers;
}

interface Sending {
  /** True: `cancelAllOngoingRequests` stops the request. */
  canAbort?: boolean;
  /** The server whose silence an answer ends, when that is not the request's endpoint. */
  server?: string;
  /** True: it only matters that an answer comes, so the server need not allow the app's origin to read it. */
  isOpaque?: boolean;
  /** True: the request is to show whether the server answers, so its failure raises no doubt of its own. */
  isProbe?: boolean;
  /** Hears the answer's status and headers before its body is read, which can still fail. */
  onHeaders?: (response: Pick<Response, 'ok' | 'status' | 'headers' | 'redirected' | 'type'>) => void;
}

export const DEFAULT_TIMEOUT_MS = 100_000;
const abortable = new Set<() => void>();

export function cancelAllOngoingRequests(): void {
  for (const abort of [...abortable]) abort();
}

/**
 * Sends one request. Rejects with a `ServerError` unless the server said yes, with a `TimeOutError` when it said
 * nothing in time.
 */
export async function sendRequest(
  options: RequestOptions,
  { canAbort = false, server, isOpaque = false, isProbe = false, onHeaders }: Sending = {},
): Promise<HttpAnswer> {
  const what = `${options.type ?? 'GET'} ${options.urlResource.split('?')[0]}`;
  const timeoutMs = options.timeout || DEFAULT_TIMEOUT_MS;
  const controller = new AbortController();
  const { signal } = controller;
  const endpoint = endpointOf(options);
  const request = buildRequest(endpoint, options, { signal, mode: isOpaque ? 'no-cors' : 'cors' });
  const stopped = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason));
  });
  const abort = (): void => controller.abort(noAnswer(`${what} was cancelled`, 'abort', 'abort'));
  const cancelTimeout = environment.schedule(
    () => controller.abort(new TimeOutError(`${what} got no answer within ${timeoutMs} ms`)),
    timeoutMs,
  );
  if (canAbort) abortable.add(abort);
  // A question is asked again. A change waits on: its answer may still come, and its server be at work on it.
  const lose = (): void => controller.abort(noAnswer(`${what} was lost with the network`));
  const endFollowing = (): unknown => eventEmitter.removeListener(events.network.offline, lose);
  if (request.method === 'GET' || options.zelk?.isProof) eventEmitter.on(events.network.offline, lose);
  try {
    const answer = environment.fetch(request).then(
      async (response) => {
        endFollowing();
        if (isOpaque || !isOfOthers(response)) silence.heardFrom(server ?? endpoint);
        onHeaders?.(response);
        return { response, text: await response.text() };
      },
      (error: unknown) => {
        if (!isProbe && !signal.aborted) silence.notReached(server ?? endpoint);
        throw error;
      },
    );
    const { response, text } = await Promise.race([answer, stopped]);
    const read = readAnswer(what, options.dataType, response, text);
    if (read instanceof ServerError) {
      if (isUnanswered(read)) silence.notReached(server ?? endpoint, true);
      throw read;
    }
    if (isRecord(read.body)) silence.heardFrom(server ?? endpoint, true);
    return read;
  } catch (error) {
    if (error instanceof ServerError || error instanceof TimeOutError) throw error;
    throw noAnswer(`${what} did not reach the server, or its answer was lost: ${String(error)}`, 'error');
  } finally {
    cancelTimeout();
    endFollowing();
    abortable.delete(abort);
  }
}

function buildRequest(endpoint: string, options: RequestOptions, init: RequestInit): Request {
  const method = options.type ?? 'GET';
  const hasBody = method !== 'GET' && method !== 'HEAD' && options.data !== undefined;
  const headers = headersOf(options);
  if (hasBody && !headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  return new Request(endpoint + resourceWithQuery(options), {
    method,
    headers,
    body: hasBody ? (typeof options.data === 'string' ? options.data : JSON.stringify(options.data)) : null,
    credentials: 'omit',
    cache: options.cache ? 'default' : 'no-store',
    ...init,
  });
}

/** Builds the headers. It throws an error of its own, since the browser's may quote a value that is a password. */
function headersOf(options: RequestOptions): Headers {
  const headers = new Headers();
  for (const [name, value] of Object.entries(options.headers ?? {})) {
    try {
      headers.set(name, value);
    } catch {
      throw new ZelkError(`The header ${name} has a value that cannot be sent`);
    }
  }
  return headers;
}

/** The request's endpoint. When that is no address, the error has the reason as status text, which users get to read. */
function endpointOf(options: RequestOptions): string {
  try {
    return serverAddress(options.endpointUrl ?? settings.peek('endpointUrl') ?? '');
  } catch (error) {
    const { message } = error as Error;
    throw noAnswer(message, 'error', message);
  }
}

/** The error for a request to which the server itself has said nothing. */
export function noAnswer(message: string, textStatus = 'error', statusText = ''): ServerError {
  return new ServerError(message, { status: 0, statusText, textStatus });
}

/** Reads an answer. Gives an error unless the server said yes, and with data where that was asked for. */
function readAnswer(
  what: string,
  dataType = 'json',
  response: Response,
  text: string,
): HttpAnswer | ServerError {
  const { status, statusText, headers } = response;
  const isJson = dataType === 'json' || /\bjson\b/.test(headers.get('Content-Type') ?? '');
  const body = isJson ? parseJson(text) : text;
  if (!response.ok) {
    return new ServerError(`${what} was refused: ${status} ${statusText}`.trimEnd(), {
      status,
      statusText,
      responseText: text,
      body: body ?? text,
      textStatus: 'error',
    });
  }
  if (body === undefined) {
    // A sign-in page of the network, say: it must neither be kept nor pass for a change that was taken.
    const reason = 'The server did not answer with data. Does the network ask for a sign-in of its own?';
    return noAnswer(`${what}: ${reason}`, 'parsererror', reason);
  }
  return { status, statusText, body, headers };
}

/** Parses the text. An empty one gives null, one that is no JSON undefined. */
function parseJson(text: string): unknown {
  if (!text.trim()) return null;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
