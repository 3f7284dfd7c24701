/*
 * Clears what one screen has stored and records which list the next one shows. leaveScreen belongs
 * before enterScreen: it reads the stored screen id to find whose search to clear, and enterScreen
 * overwrites that id.
 */
import { MenuItemTypes, ScreenTypes } from 'tavrin-common/common/constants';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { CurrentScreenLocalStorage } from 'tavrin-common/common/storage/CurrentScreenLocalStorage';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { FilterSearchLocalStorage } from 'tavrin-common/common/storage/FilterSearchLocalStorage';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { AssignmentSelectionStore } from 'tavrin-common/stores/AssignmentSelectionStore';
import type { SelectedStartMenu } from 'tavrin-common/stores/NavigationStore';
import { UXSettingsStore } from 'tavrin-common/stores/UXSettingsStore';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';

/** The next screen starts without anything of this one. */
export function leaveScreen(): void {
  const keepsSearch = !UXSettingsStore.useModernUi; // the classic look keeps what was searched for
  // Listeners get the same flag that decides below about the stored search, so both follow one
  // rule.
  dispatch('SCREEN_LEFT', { keepsSearch });
  FilterSelectedItemLocalStorage.clearAll();
  DialogLocalStorage.clearAllStorage();
  ParamLocalStorage.clearStorage();
  CalendarActionCreator.initializeCalendarDisplay(); // as the agenda's list begins at today, too
  const left = CurrentScreenLocalStorage.getCurrentScreenId();
  // Without a stored id there is no search to clear. The classic look skips this too.
  if (left && !keepsSearch) FilterSearchLocalStorage.clear(left);
}

/** Others ask which list is shown. */
export function enterScreen({ type, filterGroupId }: SelectedStartMenu): void {
  const { setCurrentScreen, setCurrentScreenId } = CurrentScreenLocalStorage;
  // Only a calendar list also hands its group to the assignment selection. For a type that is
  // neither of the two, the stored screen and id stay as they were.
  if (type === MenuItemTypes.calendarfilter) {
    AssignmentSelectionStore.setAssignmentFilterGroupId(filterGroupId);
    setCurrentScreen(ScreenTypes.CALENDAR_FILTER_TABLET_SCREEN);
    setCurrentScreenId(filterGroupId);
  } else if (type === MenuItemTypes.filter) {
    setCurrentScreen(ScreenTypes.GENERIC_FILTER_TABLET_SCREEN);
    setCurrentScreenId(filterGroupId);
  }
}
