// The van's stock after one's own use.
import { GenericBaseDataType, TableIDs } from 'tavrin-common/common/constants';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { reloadTables } from './reloadTables';

/** Is there while something was booked since the stock was loaded. */
const bookedSince = storedText('KEY_BOOKED_SINCE_STOCK');

/** Notes what this device books: that changes the van's stock. */
export function followBookings(): void {
  zelk.eventEmitter.on('QM_SYNC_WITH_SUCCESS', ({ queueEvent }: QmSyncEventPayload) => {
    if (queueEvent.url.includes('/ServiceLine')) bookedSince.set('true');
  });
}

/** Loads the stock anew where this device has changed it. The old numbers stay until the new ones have come. */
export async function refreshStock(): Promise<void> {
  if (!bookedSince.get() || !zelk.isServerUsable() || BaseDataStore.isDownloadingTable()) return;
  bookedSince.clear();
  const outcome = await reloadTables(GenericBaseDataType.VAN_INVENTORY, [TableIDs.ProductWarehouse]);
  if (!outcome.ok) bookedSince.set('true');
}
