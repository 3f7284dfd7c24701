import { EditableFilterStore } from 'tavrin-common/stores/EditableFilterStore';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { placeOf } from '../base/navigation/showInJob';
import { JobPlaceStore } from '../base/state/JobPlaceStore';
import { MaterialContainer } from '../material/MaterialContainer';
import type { DetailModel } from './DetailModel';
import { isShown, leaveDetail } from './records/leaveDetail';
import { uploadIfDue } from './save/syncPoints';

function jobOf({ state }: DetailModel): string {
  return String(state.assignment?.summary.serviceAssignmentID ?? '');
}

/** The search has no form of its own to forget: the usual way back would forget the assignment's, with its tab. */
const leave = (): void => leaveDetail(RouterAPI.backToPreviousPath);

/** Leads back to the job's material. What is at hand can be reported as used there at once. */
function endOrder(model: DetailModel, atHand: readonly string[]): void {
  uploadIfDue(false, jobOf(model)); // no status of completed work is to come that would send its new lines
  if (!isShown(model.route)) return;
  if (atHand.length) JobPlaceStore.keep(placeOf({ id: jobOf(model) }, 'material'));
  leave();
  if (atHand.length) EditableFilterStore.proposeOnly(atHand);
}

/** The material search in place of a new line's form. It is left once the cart has been written. */
export const AddMaterial = ({ model }: { model: DetailModel }) => (
  <MaterialContainer
    serviceAssignmentId={jobOf(model)}
    filterGroupId={model.route.filterGroupId ?? ''}
    onSaved={(atHand) => endOrder(model, atHand)}
    onLeave={leave}
  />
);
