import type { ReadResult } from '../types';

export type AnswerOrigin = 'SERVER' | 'KEPT';

const origins = new WeakMap<object, { readonly origin?: AnswerOrigin; readonly askedAt: number }>();
const isObject = (body: unknown): body is object => typeof body === 'object' && body !== null;

/** Notes where the result's body came from, for callers to whom a service hands on the body alone. */
export function noteOrigin<T>(result: ReadResult<T>): ReadResult<T> {
  const { body, isKept, timestamp } = result;
  if (isObject(body))
    origins.set(body, { origin: isKept ? 'KEPT' : 'SERVER', askedAt: Date.parse(timestamp) });
  return result;
}

/**
 * Where the body of a read came from; undefined for a copy or a plain value. Only 'SERVER' counts as downloaded, and
 * only 'SERVER' proves that what is missing in the body is gone.
 */
export const originOf = (body: unknown): AnswerOrigin | undefined =>
  isObject(body) ? origins.get(body)?.origin : undefined;

/** Notes when the server was asked for a part of an answer, such as a list's row. */
export function noteAskedAt<T extends object>(part: T, askedAt: number): T {
  origins.set(part, { ...origins.get(part), askedAt });
  return part;
}

/**
 * When the server was asked for the body, or for a part for which that was noted, in epoch ms; 0 for a copy or a plain
 * value, of which nothing is known.
 */
export const askedAtOf = (body: unknown): number => (isObject(body) && origins.get(body)?.askedAt) || 0;

/** Gives the copy the time of what it was made from: whoever copies a row or a record hands that on. */
export const asOldAs = <T extends object>(original: object, copy: T): T =>
  noteAskedAt(copy, askedAtOf(original));
