import type { GenericBaseDataType } from 'tavrin-common/common/constants';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { reloadTables } from '../../base/basedata/reloadTables';
import { sayOffline } from '../../base/dialogs/say';

/** Brings the tables of a list up to date. */
export async function refreshFilter(type: GenericBaseDataType | undefined): Promise<void> {
  if (!type || BaseDataStore.isDownloadingTable()) return;
  if (zelk.isOnline()) await reloadTables(type, BaseDataStore.getRelatedEntityTableIDs(type));
  else await sayOffline();
}
