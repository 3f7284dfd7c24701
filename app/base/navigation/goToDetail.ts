import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import type { RowToOpen } from 'tavrin-common/common/dispatch/lifecycle';
import { getChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';

import { type DetailRoute, detailPath, readDetailPath } from './detailRoute';
import { RouterAPI } from './RouterAPI';

/**
 * Opens the record of a list, or one that belongs to the record shown. The latter keeps the assignment's panel, and the way
 * back finds the first record as it was.
 */
export function goToDetail(route: DetailRoute, from: 'list' | 'record', row?: RowToOpen): void {
  const path = detailPath(route);
  // The form of a new record is open already, perhaps with entries in it.
  if (from === 'record' && path === RouterAPI.history.location.pathname) return;
  if (from === 'list') {
    DialogLocalStorage.clearAllStorage();
    ParamLocalStorage.clearStorage();
  }
  // Beside a list stands a record without a panel: what is stored belongs to an assignment opened before.
  const hasPanel = from === 'record' && readDetailPath(RouterAPI.history.location.pathname);
  if (!hasPanel) LeftPanelLocalStorage.clearStorage();
  if (row) {
    const today = { P8: new Date(DateUtils.todayToEpochTime()).toISOString() };
    const ofRow = getChildFilterParameters(row.layout, row.row);
    ParamLocalStorage.addParams({ ...today, ...ofRow, ...row.parameters }, from === 'record');
  }
  dispatch('GO_TO_DETAIL', { from, row });
  RouterAPI.transitionTo(path);
}

/**
 * Notes where a step begins that has to read something first. The function that it gives opens the record and says true,
 * unless the technician has gone elsewhere meanwhile.
 */
export function stepToDetail(): (...step: Parameters<typeof goToDetail>) => boolean {
  const { location } = RouterAPI.history;
  return (...step) => {
    if (RouterAPI.history.location !== location) return false;
    goToDetail(...step);
    return true;
  };
}

/** Opens an entry of a machine's service history, which has a screen of its own and no form. */
export const goToHistoryEntry = (primaryKey: string): void =>
  RouterAPI.transitionTo(`/EquipmentServiceHistory/${encodeURIComponent(primaryKey.toUpperCase())}`);
