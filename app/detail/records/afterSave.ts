/*
 * Decides what the screen does once a save has ended: nothing, dropping the edits in place,
 * reading the record again, or closing it through leaveDetail. afterSave makes the choice and
 * hands an assignment to one of two helpers, one for new work and one for an existing job. The
 * existing job takes the longest way: the stored copy is merged into the form, then the edits are
 * discarded, then its row is fetched again. The route is compared with the screen before the form
 * is touched, because saving and reading the cache both take time.
 */
import { DetailDataActionCreator } from 'tavrin-common/actions/DetailDataActionCreator';
import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { isCreationMode } from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploading } from '../../base/kit/sayUploading';
import { RouterAPI } from '../../base/navigation/RouterAPI';
import { type OpenRecord, showsEditableList } from '../OpenRecord';
import { followUpload } from '../pending/uploadOutcome';
import { discardEdits } from '../save/edits';
import type { SaveEnd } from '../save/Save';
import { isShown, leaveDetail } from './leaveDetail';

/** New work that was made from the agenda is the job that this shows first. */
function leaveNewWork({ route, summary, current }: OpenRecord): void {
  // A further operation made from within a job only gets a notice with the order number; its key
  // is not remembered as a selected row.
  if (route.rowLink === RowLinks.createAssignmentFromDetail) {
    const orderNumber = summary?.ServiceOrderHead_OrderNumber ?? '';
    ToastActionCreator.displayToast(text('MessageBox_AssignmentHasBeenCreated', undefined, orderNumber));
  } else
    FilterSelectedItemLocalStorage.primaryKey(route.filterGroupId ?? '').set(
      String(current.ServiceAssignment?.PrimaryKey),
    );
  leaveDetail();
}

function tellOfOrderNumber({ route }: OpenRecord): void {
  if (!DetailStore.getOrderHeadUpdated()) return;
  // Cleared before the upload is followed, so the next save does not announce the same order
  // again.
  DetailStore.setOrderHeadUpdated(false);
  sayUploading();
  followUpload(route.primaryKey ?? '');
}

/** Ends the edit with the record as it is stored, so that the form waits for no server, and reads its row again. */
async function stayOnAssignment(record: OpenRecord): Promise<void> {
  const { route, table, current, cacheStatus } = record;
  tellOfOrderNumber(record);
  // A failed read counts as nothing stored: the merge then gets undefined and the status falls
  // back to the one the record had.
  const stored = await LocalCache.getEntityUpload(String(current[table]?.PrimaryKey)).catch(() => null);
  // The technician may have left during the read, and the store would then be filled with a record
  // that is no longer open.
  if (!isShown(route)) return;
  EntityActionCreator.fetchAllEntityDone(
    mergeEntityMaps(current, stored?.entityMap),
    stored?.status ?? cacheStatus,
    DetailStore.getChildFilterParameters(),
    DetailStore.getReading(),
  );
  // Comes after the stored record is handed over, so the form has its new values by the time the
  // edits go.
  discardEdits();
  const { primaryKey = '', filterGroupId } = route;
  if (filterGroupId)
    await DetailDataActionCreator.updateFilter(
      primaryKey,
      filterGroupId,
      ParamLocalStorage.getAllPrevParams(),
      true,
    );
}

/** Does what follows a save that has ended so: an assignment and its lists stay on the screen, any other record is left. */
export async function afterSave(record: OpenRecord, end: SaveEnd): Promise<void> {
  const { route, view } = record;
  if (end === 'stopped' || !isShown(route)) return;
  if (end === 'leave') return leaveDetail();
  // Stands before the look at the table, so these views stay open whatever table the route names.
  if (showsEditableList(record) || view.list === 'inspection') return discardEdits();
  if (route.mainTableId === TableIDs.ServiceAssignment)
    return isCreationMode(route.rowLink) ? leaveNewWork(record) : stayOnAssignment(record);
  // Only a P0 that is strictly null counts as material without a parent; an undefined one takes
  // the usual way back.
  const isLooseMaterial =
    route.rowLink === RowLinks.material && ParamLocalStorage.getAllPrevParams().P0 === null;
  leaveDetail(isLooseMaterial ? RouterAPI.backToPreviousPath : undefined);
}
