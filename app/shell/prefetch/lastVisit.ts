import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { FilterSearchLocalStorage } from 'tavrin-common/common/storage/FilterSearchLocalStorage';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ReportingSettingsLocalStorage } from 'tavrin-common/common/storage/ReportingSettingsLocalStorage';
import { AsBuiltRemoveInstallStore } from 'tavrin-common/stores/AsBuiltRemoveInstallStore';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';

/** Lists, searches and open forms of whoever was here before. */
export function forgetLastVisit(): void {
  for (const store of [
    BaseDataStore,
    NavigationStore,
    FilterListStore,
    DetailStore,
    AsBuiltRemoveInstallStore,
  ])
    store.clearAll();
  CalendarFilterStore.clearTemporaryDataInStore(true);
  FilterSelectedItemLocalStorage.clearAll();
  DialogLocalStorage.clearAllStorage();
  FilterSearchLocalStorage.clearStorage();
  ReportingSettingsLocalStorage.settings.clear();
}
