/*
 * Cuts one page out of a complete list, by the page number and size that the request gives.
 */
import type { Call } from '../Demo';
import { parameter } from '../http/input';
import { Refusal } from '../http/Refusal';

function wholeNumber(c: Call, name: string, otherwise: number): number {
  const value = Number(parameter(c, name) ?? otherwise);
  if (!Number.isInteger(value) || value < 0) throw new Refusal(400, `${name} is no whole number`);
  return value;
}

/** One page of a list. */
export function pageOf<T>(
  c: Call,
  all: readonly T[],
  { page = 'PageNumber', size = 'PageSize', usualSize = 100, first = 1 } = {},
): readonly T[] {
  const length = wholeNumber(c, size, usualSize);
  // With 100 rows a page, page 3 starts at 200. Page 0 counts as the first when pages start at 1.
  const start = Math.max(0, wholeNumber(c, page, first) - first) * length;
  return all.slice(start, start + length);
}
