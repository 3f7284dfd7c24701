import { DetailActionCreator } from 'tavrin-common/actions/DetailActionCreator';
import { DetailDataActionCreator } from 'tavrin-common/actions/DetailDataActionCreator';
import { TableIDs } from 'tavrin-common/common/constants';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { TabLevelLocalStorage } from 'tavrin-common/common/storage/TabLevelLocalStorage';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { type DetailRoute, readDetailPath } from '../../base/navigation/detailRoute';
import { RouterAPI } from '../../base/navigation/RouterAPI';
import { dropWaitingChange } from '../../status/waitingChange';

const shownRoute = (): DetailRoute | undefined => readDetailPath(RouterAPI.history.location.pathname);

/** Whether the screen still shows this record. Work that ends after it was left must not close the next one. */
export function isShown({ mainTableId, primaryKey }: DetailRoute): boolean {
  const shown = shownRoute();
  return shown?.mainTableId === mainTableId.toUpperCase() && shown.primaryKey === primaryKey;
}

/** Closes the open record with its unsaved entries, and goes back to where it was opened. It asks nothing. */
export function leaveDetail(goBack = RouterAPI.goBackFromDetail): void {
  const route = shownRoute();
  if (!route) return;
  const hasForm = DetailStore.getMainTableAttributes()?.tableid.toUpperCase() === route.mainTableId;
  // Tabs come with the record. One that was gone back to has had them, and may be left before it is there again.
  const hasTabLevel = TabLevelLocalStorage.takeBackClick() || (hasForm && DetailStore.getMainTableEntity());
  if (route.mainTableId === TableIDs.AsBuiltRemoveInstall && !route.primaryKey)
    DetailActionCreator.onAsBuiltRemoveInstallCancel(true);
  // No job is open any more, and what is opened next is none of its records.
  if (route.mainTableId === TableIDs.ServiceAssignment && route.primaryKey)
    LeftPanelLocalStorage.serviceAssignmentData.clear();
  dropWaitingChange();
  dispatch('DETAIL_LEFT');
  goBack();
  if (hasTabLevel && shownRoute()) TabLevelLocalStorage.goBack();
  // A new record came without a row: the last one is its parent's.
  if (route.primaryKey) DetailDataActionCreator.closeDetail();
}
