import { openDatabase, setAside } from 'platform/databases';
import { connectionType, freeSpace, onConnectionChange } from 'platform/network';
import { secrets } from 'platform/secrets';
import { startPlatform } from 'platform/start';
import { setEnvironment } from '../../core/environment';

/** Everything else waits for this: only then can the core open its databases and read its credentials. */
export async function startBrowserEnvironment(): Promise<void> {
  await startPlatform();
  setEnvironment({
    openDatabase,
    setDatabaseAside: setAside,
    connectionType,
    onConnectionChange,
    freeSpace,
    secrets,
  });
}
