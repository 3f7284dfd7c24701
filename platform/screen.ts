/** Keeps the screen upright. It works in an installed app on some devices; elsewhere the screen goes on turning. */
export function lockPortrait(): void {
  const orientation = globalThis.screen?.orientation as
    | (ScreenOrientation & { lock?(to: 'portrait'): Promise<void> })
    | undefined;
  orientation?.lock?.('portrait').catch(() => undefined);
}

/** Whether the page's own markup still covers the app, with its element "splash". */
export const isSplashShown = (): boolean => document.getElementById('splash') !== null;

/** Takes the splash away. */
export function hideSplash(): void {
  const splash = document.getElementById('splash');
  if (!splash) return;
  splash.remove();
  document.dispatchEvent(new Event('splashEnd'));
}
/** Calls the listener when the splash is taken away. Gives the function that ends it. */
export function followSplash(listener: () => void): () => void {
  document.addEventListener('splashEnd', listener);
  return () => document.removeEventListener('splashEnd', listener);
}
