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

/** Whether all that has gone wrong is that the server is out of reach. */
export function isOutOfReach(error: unknown): boolean {
  if (error instanceof ServerAndCacheError) return isOutOfReach(error.serverError);
  if (error instanceof ServerError) return !error.data.status;
  return error instanceof NoAnswerError || error instanceof TimeOutError;
}
