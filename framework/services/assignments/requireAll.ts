import { refusalStatus } from '../executor/errorText';

const UNAUTHORIZED = 401;

/** Whether the server has answered a read with a refusal that it would repeat. What is refused so cannot be missed. */
export function isRefusedForGood(error: unknown): boolean {
  const status = refusalStatus(error) ?? 0;
  return status >= 400 && status < 500 && status !== UNAUTHORIZED;
}

/** Throws the first failure after which another try may bring what is missing. */
export function requireAll(reads: readonly PromiseSettledResult<unknown>[]): void {
  for (const read of reads)
    if (read.status === 'rejected' && !isRefusedForGood(read.reason)) throw read.reason;
}
