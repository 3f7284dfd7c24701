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

function isOfServer({ status = 0, body }: ServerResponse): boolean {
  if (STATUSES_OF_OTHERS.some(([from, to]) => from <= status && status <= to)) return false;
  return status !== FORBIDDEN || isRecord(body); // else it is the page of a proxy
}

/** Whether all that has gone wrong is that the server itself has not answered. */
export function isUnanswered(error: unknown): boolean {
  if (error instanceof ServerAndCacheError) return isUnanswered(error.serverError);
  if (error instanceof ServerError) return !isOfServer(error.data);
  return error instanceof NoAnswerError || error instanceof TimeOutError;
}
