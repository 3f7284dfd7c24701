// The van's stock after one's own use.
import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import { TableIDs } from 'tavrin-common/common/constants';
import { application } from 'tavrin-common/common/facts/application';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';
import { storedNumber } from 'tavrin-common/common/storage/LocalStore';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { environment } from 'tavrin-common/core/environment';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataService } from 'tavrin-common/services/basedata/BaseDataService';
import { recordsIn } from 'tavrin-common/services/queuelistener/outcomeTables';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';

/** When this device has last reported something that the stock may lack; 0 where it has all. */
const reportedAt = storedNumber('KEY_BOOKED_SINCE_STOCK', 0);
/** How long the office takes at most to book a reported part. A stock that is loaded later has it. */
const BOOKED_AFTER_MS = 15 * 60_000;
/** Loads run one after another: several of these would keep whoever presses "Refresh" waiting. */
const alone = oneAtATime<void>(undefined);

/** Notes what this device reports of parts, also in place of what was refused: that changes the van's stock. */
export function followBookings(): void {
  zelk.eventEmitter.on('QM_SYNC_WITH_SUCCESS', ({ queueEvent }: QmSyncEventPayload) => {
    if (queueEvent.url.includes('/ServiceLine') || recordsIn(queueEvent, TableIDs.ServiceLine).length)
      reportedAt.set(environment.now());
  });
}

/**
 * Loads the stock anew where this device has changed it. Nobody waits for that or hears of a failure: the old numbers stay
 * until the new ones have come.
 */
export const refreshStock = (): Promise<void> =>
  alone(async () => {
    const start = environment.now();
    if (!reportedAt.get() || !zelk.isServerUsable() || BaseDataStore.isDownloadingTable()) return;
    const tables = [TableIDs.ProductWarehouse];
    try {
      await (BaseDataLoadingLocalStorage.retrieveDeltaUpdateSettingStorage()
        ? BaseDataService.reloadDeltaUpdateByTableIds(application.id, tables)
        : BaseDataService.reloadPartialAwaited(tables));
    } catch {
      return; // the service has logged why, and the next look tries again
    }
    if (start > reportedAt.get() + BOOKED_AFTER_MS) reportedAt.clear();
    // An item that is open shows its new number. A load of other tables tells of its own end.
    if (!BaseDataStore.isDownloadingTable()) BaseDataActionCreator.fetchDeferredBaseDataDone();
  });
