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
