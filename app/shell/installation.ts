import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';

/**
 * Keeps the app on the device, so that it starts offline. A new version is installed beside the running one. The browser
 * lets it take over, and deletes the old files, when no window has the old one open any more: no page loses its files.
 */
export function installApp(): void {
  const { serviceWorker } = navigator;
  if (!serviceWorker) return; // the page has not come over HTTPS
  serviceWorker.addEventListener('message', ({ data }: MessageEvent<{ refusedFile?: string }>) => {
    if (data?.refusedFile)
      LoggerUtils.error(
        `[installation] The app is not installed: ${data.refusedFile} did not come as it was built`,
      );
  });
  serviceWorker
    .register('/sw.js')
    .catch((error: unknown) => LoggerUtils.warn(`[installation] The app is not installed: ${error}`));
}
