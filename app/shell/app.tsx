import { registerSW } from 'virtual:pwa-register';
import { hideSplash, lockPortrait } from 'platform/screen';
import { createRoot } from 'react-dom/client';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { keepFieldVisible } from 'tavrin-common/ui/kit/fields/keepFieldVisible';
import { CrashGuard } from './CrashGuard';
import { loadFirstScreens } from './HomeRoute';
import { takeNewVersion } from './newVersion';
import { keptDay } from './prefetch/keptDay';
import { startUp } from './startUp';
import { logUnhandledErrors } from './unhandledErrors';
import { VoklApplication } from './VoklApplication';

/** How long the splash stands alone: whoever waits longer wants to read for what. */
const SPLASH_MS = 1000;

/** `otherWindow` resolves when another one holds the databases. */
export function startApp(otherWindow: Promise<void>): void {
  logUnhandledErrors();
  void startUp.run(otherWindow);
  if (keptDay.exists()) void loadFirstScreens(); // while the databases open
  keepFieldVisible();
  if (!ScreenUtils.isTablet()) lockPortrait();

  const container = document.getElementById('react');
  if (!container) throw new Error('The page has no container "react"');
  createRoot(container).render(
    <CrashGuard>
      <VoklApplication />
    </CrashGuard>,
  );
  setTimeout(hideSplash, SPLASH_MS);

  if (import.meta.env.PROD) {
    const update = registerSW({ immediate: true, onNeedRefresh: () => takeNewVersion(() => update(true)) });
  }
}
