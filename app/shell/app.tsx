import { hideSplash, lockPortrait } from 'platform/screen';
import { createRoot } from 'react-dom/client';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { regional } from 'tavrin-common/common/facts/regional';
import { keepFieldVisible } from 'tavrin-common/ui/kit/fields/keepFieldVisible';
import { keepFocus } from 'tavrin-common/ui/kit/keepFocus';
import { afterFirstCards } from '../base/state/afterFirstCards';
import { CrashGuard } from './CrashGuard';
import { installApp } from './installation';
import { startUp } from './startUp';
import { logUnhandledErrors } from './unhandledErrors';
import { VoklApplication } from './VoklApplication';

/** How long the splash stands alone: whoever waits longer wants to read for what. */
const SPLASH_MS = 1000;

/** Has the browser read all its locales, which whatever asks them first would wait for. */
function prepareDates(): void {
  new Worker(new URL('./dateFormats.worker.ts', import.meta.url), { type: 'module' });
}

/** `otherWindow` resolves when another one holds the databases. */
export function startApp(otherWindow: Promise<void>): void {
  logUnhandledErrors();
  void startUp.run(otherWindow);
  keepFieldVisible();
  keepFocus();
  if (!ScreenUtils.isTablet()) lockPortrait();

  const container = document.getElementById('react');
  if (!container) throw new Error('The page has no container "react"');
  createRoot(container).render(
    <CrashGuard>
      <VoklApplication />
    </CrashGuard>,
  );
  setTimeout(hideSplash, SPLASH_MS);
  // The clocks of the server's time zone are read by such a format, on the first cards already.
  if (regional.useDeviceTimeZone)
    void afterFirstCards().then(() => globalThis.requestIdleCallback?.(prepareDates));
  else prepareDates();

  if (import.meta.env.PROD) installApp();
}
