/** Reads the results of `Promise.allSettled`. */
export const PromiseInspectionUtils = {
  // This app uses nothing of what follows.

  /** Gives the value of a fulfilled promise, and undefined for a rejected one. */
  convertInspectionToValue: <T>(result: PromiseSettledResult<T>): T | undefined =>
    result.status === 'fulfilled' ? result.value : undefined,
};
