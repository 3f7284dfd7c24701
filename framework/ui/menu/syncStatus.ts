import { appDoes } from '../../common/facts/application';
import { OfflineSyncStatus } from '../../common/utils/OfflineSyncStatus';
import { zelk } from '../../core/zelk';

const { success, ongoing, failed } = OfflineSyncStatus;

/** A confirmation holds for the whole run of the app, whichever menu asked. */
let isConfirmed = false;

async function confirm(): Promise<string> {
  try {
    return (await zelk.staticData.lastUpdate()) ? success : ongoing;
  } catch {
    return failed;
  }
}

/**
 * Shows the status, but a success only when the device has the data: until that is known, it is still syncing.
 * Gives the function that ends it.
 */
export function followSyncStatus(status: string, show: (status: string) => void): () => void {
  let isWanted = true;
  const settle = (known: string): void => {
    if (!isWanted) return;
    isConfirmed = known === success;
    show(known);
  };
  if (appDoes('confirmsSyncStatus') && status === success && !isConfirmed) {
    show(ongoing);
    void confirm().then(settle);
  } else settle(status);
  return () => {
    isWanted = false;
  };
}
