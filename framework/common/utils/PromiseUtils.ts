import { environment } from '../../core/environment';

export const promiseDelay = (ms: number): Promise<void> =>
  new Promise((resolve) => {
    environment.schedule(resolve, ms);
  });

export const PromiseUtils = { promiseDelay };
