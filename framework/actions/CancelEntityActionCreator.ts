/*
 * Passes cancellations and reverts of assignments and their elements to the API and announces how
 * they ended. Cancelling has an action for success and one for failure. Reverting and deleting
 * from the cache dispatch nothing on failure, so there the caller must look at the returned
 * outcome.
 */
import { CancelEntityAPI } from '../api/CancelEntityAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { announce } from './announce';

/** The keys of an element's inspection values. */
type Values = readonly string[] | null;

/**
 * Builds the text for a failed call. For example, `failure('cancelling', 'ServiceAssignment',
 * '7')` ends in "cancelling ServiceAssignment with ServiceAssignmentID: 7."
 */
const failure = (doing: string, table: string, id: string): string =>
  `CancelEntityActionCreator - An error has occurred ${doing} ${table} with ${table}ID: ${id}.`;
/**
 * Takes no error, so listeners learn only that the cancellation failed.
 */
const notCancelled = (): void => dispatch('CANCEL_ENTITY_FAILED');
const reverted = (): void => dispatch('REVERT_ENTITY_SUCCESS');

/** Gives up work that the back office has cancelled or replaced, once the technician has confirmed the notice. */
export const CancelEntityActionCreator = {
  cancelServiceAssignment: (assignmentId: string) =>
    announce(
      failure('cancelling', 'ServiceAssignment', assignmentId),
      () => CancelEntityAPI.cancelServiceAssignment(assignmentId),
      () => dispatch('CANCEL_ENTITY_SUCCESS'),
      notCancelled,
    ),
  // `IsInspection` follows from the values alone: null and an empty list give false, one key or
  // more gives true. The action for a whole assignment has no such field.
  cancelServiceAssignmentElement: (elementId: string, valueIds: Values, assignmentId: string) =>
    announce(
      failure('cancelling', 'ServiceAssignmentElement', elementId),
      () => CancelEntityAPI.cancelServiceAssignmentElement(elementId, valueIds, assignmentId),
      () => dispatch('CANCEL_ENTITY_SUCCESS', { IsInspection: Boolean(valueIds?.length) }),
      notCancelled,
    ),

  // Success is announced by the same action as for an element, without an id, so a listener cannot
  // tell from it which of the two was reverted.
  revertNewVersionServiceAssignment: (assignmentId: string) =>
    announce(
      failure('revert new version for', 'ServiceAssignment', assignmentId),
      () => CancelEntityAPI.revertNewVersionServiceAssignment(assignmentId),
      reverted,
    ),
  revertNewVersionServiceAssignmentElement: (elementId: string, valueIds: Values, assignmentId: string) =>
    announce(
      failure('revert new version for', 'ServiceAssignmentElement', elementId),
      () => CancelEntityAPI.revertNewVersionServiceAssignmentElement(elementId, valueIds, assignmentId),
      reverted,
    ),

  /** Deletes the unsent creation of an assignment, an order or a request. */
  removeCachedEntities: (entityId: string) =>
    announce(
      `CancelEntityActionCreator - An error has occurred deleting cache with entityID: ${entityId}.`,
      () => CancelEntityAPI.removeCachedEntities(entityId),
    ),
};
