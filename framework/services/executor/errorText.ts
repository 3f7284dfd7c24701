import { logged } from '../../common/device/logged';
import { noConnectionText } from '../../common/device/noConnectionText';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { getString } from '../../common/facts/texts';
import {
  isUnanswered,
  NoAnswerError,
  RequestError,
  ServerAndCacheError,
  ServerError,
  TimeOutError,
} from '../../core/errors';
import { messageOf } from '../../core/messageOf';
import type { ServerResponse } from '../../core/types';

const record = (value: unknown): Record<string, unknown> => Object(value) as Record<string, unknown>;

/** What the server itself says about its refusal. */
function ownWords(text: string): string {
  let answer: Record<string, unknown>;
  try {
    answer = record(JSON.parse(text));
  } catch {
    return text.trimStart().startsWith('<') ? '' : text; // a page tells the user nothing in one line
  }
  const { error, Title, message } = answer;
  if (error) return String(record(error).detail || record(error).message || '');
  return String(Title || message || text);
}

function responseLine({ status, statusText, responseText }: ServerResponse): string {
  const head = [status, statusText].filter(Boolean).join(' - ');
  const words = responseText ? ownWords(responseText) : '';
  return words ? `${head} : ${words}` : head;
}

const causeOf = (error: unknown): unknown =>
  error instanceof ServerAndCacheError ? (error.serverError ?? error.cacheError ?? error) : error;

/** The error in one line, "404 - Not Found : No such list"; undefined unless the server or a kept answer has failed. */
export function getErrorMessage(error: unknown): string | undefined {
  const cause = causeOf(error);
  if (cause instanceof ServerError) return responseLine(cause.data);
  return error instanceof ServerAndCacheError && cause instanceof Error ? cause.message : undefined;
}

/** The HTTP status of the refusal; undefined: the server has said nothing. */
export function refusalStatus(error: unknown): number | undefined {
  const cause = causeOf(error);
  if (cause instanceof RequestError) return cause.status;
  return cause instanceof ServerError && !isUnanswered(cause) ? cause.data.status : undefined;
}

/** Whether the server has turned the sender away, be it the user or the request. */
export const isRefusal = (error: unknown): boolean => [401, 403].includes(refusalStatus(error) ?? 0);

/** Whether the server has not given its word: it was not heard, or has failed itself. */
export const isWithoutWord = (error: unknown): boolean => (refusalStatus(error) ?? 500) >= 500;

/** Turns any failure into the error that services reject with. */
export function toRequestError(error: unknown): RequestError {
  const cause = causeOf(error);
  if (cause instanceof RequestError) return cause;
  const isOfRequest = cause instanceof TimeOutError || cause instanceof ServerError;
  const text = getErrorMessage(error) || (isOfRequest ? unansweredText() : messageOf(cause));
  if (isUnanswered(cause)) return new NoAnswerError(text);
  return new RequestError(text, refusalStatus(error), isOfRequest ? undefined : { cause });
}

/** Does the work of a service. Its failure is logged as it came, and goes on as a `RequestError`. */
export const asRequest = <T>(
  what: string,
  work: () => Promise<T>,
  ...details: readonly unknown[]
): Promise<T> =>
  logged(what, work, ...details).catch((error: unknown) => Promise.reject(toRequestError(error)));

/** Says that there was no answer, and why, as far as that is known by now. */
export const unansweredText = (): string =>
  ZelkUtils.isServerUsable()
    ? getString('Label_ServerDoesNotAnswer', 'The server does not answer')
    : noConnectionText();
