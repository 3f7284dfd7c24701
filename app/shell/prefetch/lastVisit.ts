/*
 * Announces the start of a prefetch, then empties the stored forms, filter choices, searches and
 * left panel, and sets up the calendar display anew. What `keptDay.open` needs is left alone, so
 * the kept day can be opened right afterwards.
 */
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { DialogDefinitionLocalStorage } from 'tavrin-common/common/storage/DialogDefinitionLocalStorage';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { FilterSearchLocalStorage } from 'tavrin-common/common/storage/FilterSearchLocalStorage';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { CalendarActionCreator } from '../../base/state/CalendarActionCreator';

/** Forgets the lists, searches and open forms of whoever was here before. */
export function forgetLastVisit(): void {
  dispatch('PREFETCH_STARTED');
  DialogDefinitionLocalStorage.clear();
  FilterSelectedItemLocalStorage.clearAll();
  DialogLocalStorage.clearAllStorage();
  FilterSearchLocalStorage.clearStorage();
  // Takes the job that was open with it, such as `serviceAssignmentData` with the id A1.
  LeftPanelLocalStorage.clearStorage();
  CalendarActionCreator.initializeCalendarDisplay();
}
