import { BaseDataActionCreator } from 'tavrin-common/actions/BaseDataActionCreator';
import type { GenericBaseDataType } from 'tavrin-common/common/constants';
import { BaseDataLoadingLocalStorage } from 'tavrin-common/common/storage/BaseDataLoadingLocalStorage';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { sayOffline } from '../../base/dialogs/say';

/** Loads the tables of a list anew, or only what has changed in them. The list shows how that stands. */
export async function refreshFilter(type: GenericBaseDataType | undefined): Promise<void> {
  if (!type || BaseDataStore.isDownloadingTable()) return;
  const tableIds = BaseDataStore.getRelatedEntityTableIDs(type);
  if (!zelk.isOnline()) await sayOffline();
  else if (BaseDataLoadingLocalStorage.retrieveDeltaUpdateSettingStorage())
    await BaseDataActionCreator.reloadDeltaUpdateByTableIds(type, tableIds);
  else await BaseDataActionCreator.reloadTableData(type, tableIds);
}
