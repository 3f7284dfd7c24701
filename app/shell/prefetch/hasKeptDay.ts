/** Holds the id of the user whose prefetch has ended well since the last sign-in. */
export const KEPT_DAY_KEY = 'KEY_PREFETCH_COMPLETE_FOR';

/** Whether this start will most likely go straight to the agenda. The page's first script asks, so it imports nothing. */
export function hasKeptDay(): boolean {
  try {
    return Boolean(localStorage.getItem(KEPT_DAY_KEY));
  } catch {
    return false; // the browser keeps no data, which the start will say
  }
}
