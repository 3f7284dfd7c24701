import { environment } from '../core/environment';
import { TimeOutError } from '../core/errors';

/** Waits for the work, and rejects with a `TimeOutError` when it takes longer than `ms`; the work itself goes on. */
export async function withTimeout<T>(work: Promise<T>, ms: number, what = 'Operation'): Promise<T> {
  let cancel = (): void => undefined;
  const timeout = new Promise<never>((_, reject) => {
    cancel = environment.schedule(() => reject(new TimeOutError(`${what} timed out.`)), ms);
  });
  try {
    return await Promise.race([work, timeout]);
  } finally {
    cancel();
  }
}
