import { environment } from '../../core/environment';

export const promiseDelay = (ms: number): Promise<void> =>
  new Promise((resolve) => {
    environment.schedule(resolve, ms);
  });

/** Waits until every promise has settled, and only then rejects with the first failure. */
export async function settleAll<T>(promises: readonly Promise<T>[]): Promise<T[]> {
  await Promise.allSettled(promises);
  return Promise.all(promises);
}

export const PromiseUtils = {
  // This app uses nothing of what follows.
  promiseDelay,
};
