import { Pauses } from 'tavrin-common/core/queue/Pauses';
import { zelk } from 'tavrin-common/core/zelk';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';

const { authenticatedRequests } = zelk.events;

/**
 * Waits for the first try and, after each failure, tries again: after a growing pause, and at once when the network or a
 * silent server is back. Resolves with the first success, or when the user has signed out.
 */
export async function retryWhenServerIsBack(
  firstTry: Promise<void>,
  tryAgain: () => Promise<void>,
  onFailure: (error: unknown) => void,
  pauses = new Pauses(),
): Promise<void> {
  let isSignedOut = false;
  let isBack = false;
  const onComeback = (): void => {
    isBack = true;
    pauses.end();
  };
  const onSignOut = (): void => {
    isSignedOut = true;
    pauses.end();
  };
  const stop = whenServerIsBack(onComeback);
  zelk.eventEmitter.on(authenticatedRequests.locked, onSignOut);
  try {
    for (let work = firstTry; ; work = tryAgain()) {
      isBack = false; // a comeback during the try counts: the request that then fails may have been sent before it
      const failure = await work.then(
        () => undefined,
        (error: unknown) => ({ error }),
      );
      if (isSignedOut || !failure) return;
      onFailure(failure.error);
      while (!isBack && !isSignedOut) {
        await pauses.wait(pauses.afterFailure());
        if (zelk.isServerUsable()) break;
      }
      if (isSignedOut) return;
    }
  } finally {
    stop();
    zelk.eventEmitter.removeListener(authenticatedRequests.locked, onSignOut);
  }
}
