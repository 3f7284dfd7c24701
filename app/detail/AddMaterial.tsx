import { RouterAPI } from '../base/navigation/RouterAPI';
import { MaterialContainer } from '../material/MaterialContainer';
import type { DetailModel } from './DetailModel';
import { isShown, leaveDetail } from './records/leaveDetail';

/** The search has no form of its own to forget: the usual way back would forget the assignment's, with its tab. */
function leave({ route }: DetailModel): void {
  if (isShown(route)) leaveDetail(RouterAPI.backToPreviousPath);
}

/** The material search in place of a new line's form. It is left once the cart has been written. */
export const AddMaterial = ({ model }: { model: DetailModel }) => (
  <MaterialContainer
    serviceAssignmentId={String(model.state.assignment?.summary.serviceAssignmentID ?? '')}
    filterGroupId={model.route.filterGroupId ?? ''}
    onLeave={() => leave(model)}
  />
);
