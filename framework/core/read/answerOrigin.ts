import type { ReadResult } from '../types';

export type AnswerOrigin = 'SERVER' | 'KEPT';

const origins = new WeakMap<object, AnswerOrigin>();
const isObject = (body: unknown): body is object => typeof body === 'object' && body !== null;

/** Notes where the result's body came from, for callers to whom a service hands on the body alone. */
export function noteOrigin<T>(result: ReadResult<T>): ReadResult<T> {
  if (isObject(result.body)) origins.set(result.body, result.isKept ? 'KEPT' : 'SERVER');
  return result;
}

/**
 * Where the body of a read came from; undefined for a copy or a plain value. Only 'SERVER' counts as downloaded, and
 * only 'SERVER' proves that what is missing in the body is gone.
 */
export const originOf = (body: unknown): AnswerOrigin | undefined =>
  isObject(body) ? origins.get(body) : undefined;
