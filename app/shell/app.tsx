import { hideSplash, lockPortrait } from 'platform/screen';
import { createRoot } from 'react-dom/client';
import { displayLocale } from 'tavrin-common/common/dates/displayLocale';
import { toWallTime } from 'tavrin-common/common/dates/displayZone';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { keepFieldVisible } from 'tavrin-common/ui/kit/fields/keepFieldVisible';
import { keepFocus } from 'tavrin-common/ui/kit/keepFocus';
import { CrashGuard } from './CrashGuard';
import { installApp } from './installation';
import { hasKeptDay } from './prefetch/hasKeptDay';
import { startUp } from './startUp';
import { logUnhandledErrors } from './unhandledErrors';
import { VoklApplication } from './VoklApplication';

/** How long the splash stands alone: whoever waits longer wants to read for what. */
const SPLASH_MS = 1000;

/** Has the device load its date formats and time zones. That takes it long, and the page idles while the databases open. */
function prepareDates(): void {
  displayLocale();
  toWallTime(Date.now());
}

/** `otherWindow` resolves when another one holds the databases. */
export function startApp(otherWindow: Promise<void>): void {
  logUnhandledErrors();
  void startUp.run(otherWindow);
  if (hasKeptDay()) setTimeout(prepareDates);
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

  if (import.meta.env.PROD) installApp();
}
