import { MenuItemTypes, ScreenTypes } from 'tavrin-common/common/constants';
import { CurrentScreenLocalStorage } from 'tavrin-common/common/storage/CurrentScreenLocalStorage';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { FilterSearchLocalStorage } from 'tavrin-common/common/storage/FilterSearchLocalStorage';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { AssignmentSelectionStore } from 'tavrin-common/stores/AssignmentSelectionStore';
import { BaseDataStore } from 'tavrin-common/stores/BaseDataStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import type { SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import { UXSettingsStore } from 'tavrin-common/stores/UXSettingsStore';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';

/** The next screen starts without anything of this one. */
export function leaveScreen(): void {
  CalendarFilterStore.clearTemporaryDataInStore();
  FilterListStore.clearAll();
  DetailStore.clearAll();
  FilterSelectedItemLocalStorage.clearAll();
  DialogLocalStorage.clearAllStorage();
  ParamLocalStorage.clearStorage();
  BaseDataStore.clearSelectedData();
  if (!UXSettingsStore.useModernUi) return; // the classic look keeps what was searched for
  const left = CurrentScreenLocalStorage.getCurrentScreenId();
  if (left) FilterSearchLocalStorage.clear(left);
  BaseDataStore.clearSearchSetting();
}

/** Others ask which list is shown. */
export function enterScreen({ type, filterGroupId }: SelectedStartMenu): void {
  const { setCurrentScreen, setCurrentScreenId } = CurrentScreenLocalStorage;
  if (type === MenuItemTypes.calendarfilter) {
    AssignmentSelectionStore.setAssignmentFilterGroupId(filterGroupId);
    setCurrentScreen(ScreenTypes.CALENDAR_FILTER_TABLET_SCREEN);
    setCurrentScreenId(filterGroupId);
  } else if (type === MenuItemTypes.filter) {
    setCurrentScreen(ScreenTypes.GENERIC_FILTER_TABLET_SCREEN);
    setCurrentScreenId(filterGroupId);
  }
}
