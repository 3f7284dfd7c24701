// The whole app as a page shows it, but for its device. This file is bundled, and loaded anew for each page.
import { createRoot } from 'react-dom/client';
import { CrashGuard } from '../../CrashGuard';
import { startUp } from '../../startUp';
import { VoklApplication } from '../../VoklApplication';

export { SqlDatabase } from 'platform/sql/database';
export { sqlError } from 'platform/sql/errors';
export { setEnvironment } from 'tavrin-common/core/environment';

export function openApp(container: HTMLElement): void {
  void startUp.run(new Promise(() => undefined));
  createRoot(container).render(
    <CrashGuard>
      <VoklApplication />
    </CrashGuard>,
  );
}
