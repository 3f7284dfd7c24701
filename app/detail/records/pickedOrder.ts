import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { ServiceAssignmentDefaultValues } from 'tavrin-common/api/ServiceAssignmentDefaultValues';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { listen } from 'tavrin-common/ui/kit/follow';

/** The form holds the order that was proposed, and another one was picked, or none. */
function isOtherPicked(): boolean {
  const { ServiceOrderHeadID: proposed } = DetailStore.getEntity('ServiceAssignment') ?? {};
  const { 'ServiceAssignment.ServiceOrderHeadID': picked } = DetailStore.getDeltaEntityData();
  return Boolean(proposed) && picked !== undefined && picked !== proposed;
}

function takeOrder(): void {
  if (!isOtherPicked()) return;
  DetailStore.clearGivenValues();
  EntityActionCreator.fetchAllEntityDone(
    ServiceAssignmentDefaultValues.withoutOrder(DetailStore.getEntities()),
    DetailStore.getCacheStatus(),
    DetailStore.getChildFilterParameters(),
    DetailStore.getReading(),
  );
}

/**
 * The form of a further operation begins with the order of the last job. Once another order is picked or the field is
 * cleared, all that came with the proposal goes, such as its address and machine; what was picked or typed stays.
 */
export function followPickedOrder(): () => void {
  // A pick writes several columns. The record changes once they are all there.
  const follow = (): void => void (isOtherPicked() && queueMicrotask(takeOrder));
  return listen(DetailStore, { CHANGE_EVENT: follow, ALL_ENTITIES_FETCHED: follow });
}
