import type { EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { steersWork } from '../../services/assignments/takenAway';

/** An assignment that the office has cancelled or replaced, or one of its elements. */
export interface OldWork {
  readonly elementId?: string | undefined;
  /** The keys of an inspection's values. */
  readonly valueIds?: readonly string[] | null | undefined;
  readonly hasNewVersion: boolean;
}

/** Whether a change is about the element. The assignment's own record only shows it. */
function isOfElement({ entityId, entityName, entityMap }: EntityUploadRecord, elementId: string): boolean {
  if (entityName === 'ServiceAssignment' && StringUtils.isGUID(entityId)) return false;
  const id =
    entityMap[entityName]?.ServiceAssignmentElementID ?? entityMap.ServiceAssignmentElement?.PrimaryKey;
  return StringUtils.equalsIgnoreCase(String(id), elementId);
}

/** Whether an unsent change of the assignment is lost with the old work. What was reported on that stays. */
export function isLostWith(
  change: EntityUploadRecord,
  { elementId, valueIds, hasNewVersion }: OldWork,
): boolean {
  if (!elementId) return steersWork(change);
  if (!hasNewVersion) return steersWork(change) && isOfElement(change, elementId);
  // An inspection names its values. Any other new element takes the place of those through which the job was had before.
  return isOfElement(change, elementId) || (!valueIds && steersWork(change));
}
