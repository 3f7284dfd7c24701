import { RouterAPI } from '../base/navigation/RouterAPI';
import { MaterialContainer } from '../material/MaterialContainer';
import type { DetailModel } from './DetailModel';
import { isShown, leaveDetail } from './records/leaveDetail';
import { uploadIfDue } from './save/syncPoints';

function jobOf({ state }: DetailModel): string {
  return String(state.assignment?.summary.serviceAssignmentID ?? '');
}

/** The search has no form of its own to forget: the usual way back would forget the assignment's, with its tab. */
function leave(model: DetailModel): void {
  uploadIfDue(false, jobOf(model)); // no status of completed work is to come that would send its new lines
  if (isShown(model.route)) leaveDetail(RouterAPI.backToPreviousPath);
}

/** The material search in place of a new line's form. It is left once the cart has been written. */
export const AddMaterial = ({ model }: { model: DetailModel }) => (
  <MaterialContainer
    serviceAssignmentId={jobOf(model)}
    filterGroupId={model.route.filterGroupId ?? ''}
    onLeave={() => leave(model)}
  />
);
