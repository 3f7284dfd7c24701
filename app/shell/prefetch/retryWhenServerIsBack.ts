import { zelk } from 'tavrin-common/core/zelk';

const { network, authenticatedRequests } = zelk.events;
const COMEBACKS = [network.online, network.answersAgain];

/**
 * Waits for the first try and, after each failure, tries again when the network or a silent server is back. Resolves
 * with the first success, or when the user has signed out.
 */
export async function retryWhenServerIsBack(
  firstTry: Promise<void>,
  tryAgain: () => Promise<void>,
  onFailure: (error: unknown) => void,
): Promise<void> {
  let isSignedOut = false;
  let wake = (): void => undefined;
  const onComeback = (): void => wake();
  const onSignOut = (): void => {
    isSignedOut = true;
    wake();
  };
  for (const event of COMEBACKS) zelk.eventEmitter.on(event, onComeback);
  zelk.eventEmitter.on(authenticatedRequests.locked, onSignOut);
  for (let work = firstTry; ; work = tryAgain()) {
    // A comeback during the try counts too: the request that then fails may have been sent before it.
    const comeback = new Promise<void>((resolve) => {
      wake = resolve;
    });
    try {
      await work;
      break;
    } catch (error) {
      if (!isSignedOut) onFailure(error);
    }
    await comeback;
    if (isSignedOut) break;
  }
  for (const event of COMEBACKS) zelk.eventEmitter.removeListener(event, onComeback);
  zelk.eventEmitter.removeListener(authenticatedRequests.locked, onSignOut);
}
