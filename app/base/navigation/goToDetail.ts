import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { getChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import type { ParamMap } from 'tavrin-common/common/records/uploads';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { Dispatcher } from '../dispatch/Dispatcher';
import { type DetailRoute, detailPath, readDetailPath } from './detailRoute';
import { RouterAPI } from './RouterAPI';

/** What the lists of the opened record are filtered by: the values of its row, then `parameters`. */
export interface RowToOpen {
  layout?: FilterLayoutResponse;
  row?: FilterRow;
  parameters?: ParamMap;
}
type Origin = 'list' | 'record';

declare module 'tavrin-common/common/dispatch/ActionData' {
  interface ActionData {
    /** A record opens: stores forget what they hold of another one. From a record, only what its own row brought. */
    GO_TO_DETAIL: { from: Origin; row?: RowToOpen };
  }
}

/**
 * Opens the record of a list, or one that belongs to the record shown. The latter keeps the assignment's panel, and the way
 * back finds the first record as it was.
 */
export function goToDetail(route: DetailRoute, from: Origin, row?: RowToOpen): void {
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
  Dispatcher.dispatch('GO_TO_DETAIL', { from, row });
  RouterAPI.transitionTo(detailPath(route));
}
