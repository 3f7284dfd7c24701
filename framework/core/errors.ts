import { isRecord } from './isRecord';
import type { ServerResponse } from './types';

export class ZelkError extends Error {}
export class TimeOutError extends ZelkError {}
export class TransactionError extends ZelkError {}
export class ServerError extends ZelkError {
  constructor(
    message: string,
    readonly data: ServerResponse,
  ) {
    super(message);
  }
}
export class ServerAndCacheError extends ZelkError {
  constructor(
    message: string,
    readonly serverError?: Error,
    readonly cacheError?: Error,
  ) {
    super(message);
  }
}
/** What services reject with: the executor's one-line text, and the HTTP status if there was one. */
export class RequestError extends Error {
  constructor(
    message: string,
    readonly status?: number,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
/** What services reject with when the server has said nothing. */
export class NoAnswerError extends RequestError {}

const UNAUTHORIZED = 401;
const FORBIDDEN = 403;
/** From and to: the statuses of proxies, networks and gateways in front of a server, and of one that is overloaded. */
const STATUSES_OF_OTHERS = [
  [0, 0],
  [407, 408],
  [429, 429],
  [502, 504],
  [511, 511],
  [520, 530],
] as const;

/** Whether an answer's status is that of somebody between the device and its server. */
export const isOfOthers = ({ status = 0 }: ServerResponse): boolean =>
  STATUSES_OF_OTHERS.some(([from, to]) => from <= status && status <= to);

/** Whether an answer's text is a web page. Networks and proxies answer with one in a server's place. */
export const isWebPage = (body: unknown): boolean =>
  /^\s*(<\?xml[^>]*>\s*)?<(!doctype html|html|head|title|body|meta|script)\b/i.test(String(body));

/**
 * Whether an error counts only once its server has proved itself: a web page may be a network's, and so may a ban without
 * data. A 401 counts as it is, since what follows it asks the server about the user.
 */
export function needsProof(error: unknown): error is ServerError {
  if (!(error instanceof ServerError) || error.data.isProven || isOfOthers(error.data)) return false;
  const { status, body } = error.data;
  return status === FORBIDDEN ? !isRecord(body) : status !== UNAUTHORIZED && isWebPage(body);
}

/** Whether all that has gone wrong is that the server itself has not answered. */
export function isUnanswered(error: unknown): boolean {
  if (error instanceof ServerAndCacheError) return isUnanswered(error.serverError);
  if (error instanceof ServerError) return isOfOthers(error.data) || needsProof(error);
  return error instanceof NoAnswerError || error instanceof TimeOutError;
}
