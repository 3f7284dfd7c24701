import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { RouterAPI } from '../base/navigation/RouterAPI';

/** Logs each file that an installation refuses, because it is not the one that was built. */
export function logRefusedFiles(): void {
  navigator.serviceWorker?.addEventListener('message', ({ data }: MessageEvent<{ refusedFile?: string }>) => {
    if (data?.refusedFile)
      LoggerUtils.error(
        `[newVersion] The app is not installed: ${data.refusedFile} did not come as it was built`,
      );
  });
}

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
