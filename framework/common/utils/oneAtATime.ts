/** Gives a function that does its work unless earlier work is still running. Then it answers `whenBusy` at once. */
export function oneAtATime<T>(whenBusy: T): (work: () => Promise<T>) => Promise<T> {
  let isBusy = false;
  return async (work) => {
    if (isBusy) return whenBusy;
    isBusy = true;
    try {
      return await work();
    } finally {
      isBusy = false;
    }
  };
}
