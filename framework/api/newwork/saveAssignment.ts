import { OperationStatus, StatusType } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import { recordsOf } from '../entityLists';
import { type Creation, keepAndQueue } from './creation';
import type { NewWork } from './NewWork';
import { assignmentRecord, inspectionRecords, meterRecords, recordUntilSent } from './recordsToCache';
import {
  allocated,
  firstStatusOf,
  inspectionsOf,
  isOwn,
  item,
  itemsOf,
  type Operation,
  operationOf,
  withFailedItem,
} from './recordsToSend';
import { workCenterOf } from './workCenter';

/** The server makes the operations of another service itself. The assignment only carries the wish, and is cancelled. */
const cancelled = ({ assignment, element }: Operation): Operation => ({
  assignment: { ...assignment, Status: OperationStatus.Cancelled },
  element: { ...element, Status: StatusType.Cancelled },
});

/** Saves an operation that is added to an order. The agenda shows it only when the technician is to do it. */
export async function saveAssignment(work: NewWork): Promise<void> {
  const { entityName, entities, filterGroupId, currentEntities } = work;
  const { assignment, element } = operationOf(entities);
  const entered = { assignment: { ...assignment, InternalStatus: 0 }, element };
  const { elementNumber, tasks } = await workCenterOf(entered);
  const operation = allocated(entered, elementNumber);
  const inspections = inspectionsOf(
    [operation],
    recordsOf(entities, 'ServiceAssignmentElementValue')[0],
    tasks,
  );

  const [service] = recordsOf(entities, 'OperationService');
  const sendsService = service && IsFeatureEnabled('OperationCreationInVoklUsingDifferentService');
  const queueId = String(assignment.PrimaryKey);
  const creation: Creation = {
    entityName,
    list: [
      ...itemsOf(service ? cancelled(operation) : operation),
      ...(sendsService ? [item('OperationService', service)] : []),
      ...inspections.list,
    ],
    // The order may be new too, and is created in the queue of its own name.
    requests: [{ queueId, dependedQueueId: String(assignment.ServiceOrderHeadID ?? '') }],
    firstStatuses: [],
  };
  if (service || !isOwn(operation))
    return keepAndQueue(creation, [recordUntilSent(service ? cancelled(operation) : operation, work)]);
  await keepAndQueue(
    { ...creation, firstStatuses: [firstStatusOf(operation, { filterGroupId })] },
    [assignmentRecord(withFailedItem(operation, currentEntities), work)],
    [...inspectionRecords(inspections.tasks, queueId), ...(await meterRecords(operation))],
  );
}
