/** Keeps the screen upright. It works in an installed app on some devices; elsewhere the screen goes on turning. */
export function lockPortrait(): void {
  const orientation = globalThis.screen?.orientation as
    | (ScreenOrientation & { lock?(to: 'portrait'): Promise<void> })
    | undefined;
  orientation?.lock?.('portrait').catch(() => undefined);
}

/** Takes away the element "splash" that the page's own markup shows until the first screen stands. */
export function hideSplash(): void {
  document.getElementById('splash')?.remove();
}
