import { withTimeout } from 'tavrin-common/api/withTimeout';
import { zelk } from 'tavrin-common/core/zelk';

const PATIENCE_MS = 5000;

/** True when there is data to work with, and the server gives no sign of life. */
export async function isServerSilent(): Promise<boolean> {
  if (!zelk.isOnline() || !(await zelk.staticData.lastUpdate())) return false;
  return !(await withTimeout(zelk.endpointIsReachable(), PATIENCE_MS).catch(() => false));
}
