import { RouterAPI } from '../base/navigation/RouterAPI';

const isAtSignIn = (path: string): boolean => path === '/signin';

/**
 * The page has to load again for it. On the sign-in screen nothing is open that could be lost, unless somebody is
 * just typing a password. Otherwise the next start of the app brings it.
 */
export function takeNewVersion(update: () => Promise<void>): void {
  const isUntouched = !navigator.userActivation?.hasBeenActive;
  if (isUntouched && isAtSignIn(RouterAPI.history.location.pathname)) {
    void update();
    return;
  }
  const stop = RouterAPI.history.listen(({ location }) => {
    if (!isAtSignIn(location.pathname)) return;
    stop();
    void update();
  });
}
