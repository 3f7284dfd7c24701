import { environment } from 'tavrin-common/core/environment';

/** An office that books and approves by itself needs about a minute. */
const FIRST_PAUSE_MS = 70_000;

/**
 * Looks whether the office has approved what was reported, since it tells nobody: soon after something has left, and after
 * growing pauses from then on.
 */
export function followApprovals(look: () => void) {
  let cancel = (): void => undefined;
  function wait(pauseMs: number): void {
    cancel();
    cancel = environment.schedule(() => {
      wait(pauseMs * 2);
      look();
    }, pauseMs);
  }
  return { begin: () => wait(FIRST_PAUSE_MS), stop: () => cancel() };
}
