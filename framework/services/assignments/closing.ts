import type { EntityUpload } from '../../common/records/uploads';

/** The record of the order to complete an assignment. `change` is the status change that it follows. */
export function closingOf(assignmentId: string, change: Partial<EntityUpload>): EntityUpload {
  const { entityMap, filterGroupId, parentQueueId } = change;
  return {
    entityId: `${assignmentId}_CLOSE`,
    queueId: assignmentId,
    parentQueueId,
    status: 'CACHED',
    entityName: 'ServiceAssignment_Close',
    entityMap: {
      ...entityMap,
      ServiceAssignment: { ...entityMap?.ServiceAssignment, PrimaryKey: assignmentId },
    },
    filterGroupId,
    childFilterParams: { P0: assignmentId },
  };
}
