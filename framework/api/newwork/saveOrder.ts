import { recordsOf } from '../entityLists';
import { keepAndQueue } from './creation';
import type { NewWork } from './NewWork';
import { predefinedLineRecords } from './predefinedLines';
import { structureOperations } from './productStructure';
import {
  assignmentRecord,
  inspectionRecords,
  meterRecords,
  type NewOrder,
  recordUntilSent,
  replacementRecord,
} from './recordsToCache';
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

/** Reads the form's order and its assignment, which name each other. The order's key is also the id of its queue. */
function orderOf({ entities }: NewWork): { order: NewOrder; queueId: string; entered: Operation } {
  const [head] = recordsOf(entities, 'ServiceOrderHead');
  if (!head?.PrimaryKey) throw new Error('Incorrect arguments');
  const link = { ServiceOrderHeadID: head.PrimaryKey };
  const [address] = recordsOf(entities, 'ServiceOrderHeadAddress');
  const { assignment, element } = operationOf(entities);
  return {
    order: { head, address: address?.PrimaryKey ? { ...address, ...link } : undefined },
    queueId: String(head.PrimaryKey),
    entered: { assignment: { ...assignment, ...link }, element },
  };
}

const itemsOfOrder = ({ head, address }: NewOrder) => [
  item('ServiceOrderHead', head),
  ...(address ? [item('ServiceOrderHeadAddress', address)] : []),
];

const replacedBy = ({ replaces }: NewWork) => (replaces ? [replacementRecord(replaces)] : []);

/** Saves a new work order: one assignment, or one for each operation of its service's product structure. */
export async function saveWorkOrder(work: NewWork): Promise<void> {
  const { entityName, entities, filterGroupId, currentEntities } = work;
  const { order, queueId, entered } = orderOf(work);
  const { elementNumber, tasks } = await workCenterOf(entered);
  const main = withFailedItem(allocated(entered, elementNumber), currentEntities);
  const structure = await structureOperations(main, order.head);
  const operations = structure.length ? structure : [main];
  const [valueTemplate] = recordsOf(entities, 'ServiceAssignmentElementValue');
  const inspections = inspectionsOf(operations, valueTemplate, tasks);

  // The server makes the assignments of a product structure with their order. A single one is asked for apart.
  const apart = { queueId: String(main.assignment.PrimaryKey), dependedQueueId: queueId };
  await keepAndQueue(
    {
      entityName,
      list: [...operations.flatMap(itemsOf), ...itemsOfOrder(order), ...inspections.list],
      requests: [{ queueId, path: ['WorkOrder'] }, ...(structure.length ? [] : [apart])],
      firstStatuses: operations.map((one) => firstStatusOf(one, { filterGroupId, parentQueueId: queueId })),
    },
    operations.map((one) => assignmentRecord(one, work, order)),
    [
      ...inspectionRecords(inspections.tasks, queueId),
      ...(await meterRecords(main)),
      ...(await predefinedLineRecords(operations, order.head)),
      ...replacedBy(work),
    ],
  );
}

/** Saves a new work request. The agenda shows it only when it is the technician's own. */
export async function saveWorkRequest(work: NewWork): Promise<void> {
  const { order, queueId, entered } = orderOf(work);
  await keepAndQueue(
    {
      entityName: work.entityName,
      list: [...itemsOf(entered), ...itemsOfOrder(order)],
      requests: [{ queueId, path: ['WorkRequest'] }],
      firstStatuses: [],
    },
    [(isOwn(entered) ? assignmentRecord : recordUntilSent)(entered, work, order)],
    replacedBy(work),
  );
}
