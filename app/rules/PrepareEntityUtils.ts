import { prepareServiceLineEntities } from 'tavrin-common/api/lines/sendLine';
import { TableIDs } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityListItem, EntityMap } from 'tavrin-common/common/records/uploads';
import { extractEntity } from './RecordCheck';

type Table = keyof typeof TableIDs;

const OF_ASSIGNMENT = [
  'ServiceAssignment',
  'ServiceAssignmentElement',
  'ServiceAssignmentElementValue',
] as const;

/** A table without a record is listed with an empty one. */
const always = (entities: EntityMap, ...tables: readonly Table[]): EntityListItem[] =>
  tables.map((table) => ({ TableID: TableIDs[table], Value: extractEntity(entities, table) }));
const ifPresent = (entities: EntityMap, ...tables: readonly Table[]): EntityListItem[] =>
  always(entities, ...tables.filter((table) => entities[table]));

/** Ties the other service of an added operation to its assignment. The service decides on the work centre. */
function linkOperationService(current: EntityMap, loaded: EntityMap): void {
  const assignment = extractEntity(current, 'ServiceAssignment');
  const element = extractEntity(current, 'ServiceAssignmentElement');
  const { ServiceCenterID } = extractEntity(loaded, 'ServiceAssignment');
  if (assignment.ServiceCenterID !== ServiceCenterID) {
    assignment.ServiceCenterID = ServiceCenterID;
    element.CRMUserID = extractEntity(loaded, 'ServiceAssignmentElement').CRMUserID;
  }
  Object.assign(extractEntity(current, 'OperationService'), {
    ServiceAssignmentID: assignment.PrimaryKey,
    UpdateDATE: assignment.UpdateDATE,
    TransactionDATE: assignment.UpdateDATE,
    TechnicianCRMUserID: element.CRMUserID,
  });
}

/** The records of a form in the order in which a save sends them. The lists hold the records themselves, not copies. */
export const PrepareEntityUtils = {
  /** Lists a new work order or work request. */
  prepareWorkOrderEntities: (current: EntityMap): EntityListItem[] =>
    always(
      current,
      'ServiceAssignment',
      'ServiceAssignmentElement',
      'ServiceOrderHead',
      'ServiceOrderHeadAddress',
      'ServiceAssignmentElementValue',
    ),

  /** Lists an assignment that is added from within another. One with a service of its own changes `current` too. */
  prepareWorkOrderOperationEntities(current: EntityMap, loaded: EntityMap): EntityListItem[] {
    const list = [...always(current, ...OF_ASSIGNMENT), ...ifPresent(current, 'ServiceRepairNotebook')];
    if (
      !IsFeatureEnabled('OperationCreationInVoklUsingDifferentService') ||
      !current.OperationService?.ServiceID
    )
      return list;
    linkOperationService(current, loaded);
    return [...always(current, 'OperationService'), ...list];
  },

  /** Lists any other assignment that is new, or is corrected from its transaction. */
  prepareServiceAssignmentEntities: (current: EntityMap): EntityListItem[] => [
    ...always(current, ...OF_ASSIGNMENT),
    ...ifPresent(current, 'ServiceRepairNotebook', 'ServiceOrderHead'),
  ],

  // This app uses nothing of what follows.
  prepareServiceLineEntities,
};
