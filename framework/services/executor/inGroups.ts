const SIDE_BY_SIDE = 5;

/** Does the job for all, a few at a time. Failures of single ones don't stop the others. */
export async function inGroups<T>(
  list: readonly T[],
  job: (item: T) => Promise<unknown>,
  sideBySide = SIDE_BY_SIDE,
): Promise<void> {
  for (let start = 0; start < list.length; start += sideBySide) {
    await Promise.allSettled(list.slice(start, start + sideBySide).map(job));
  }
}
