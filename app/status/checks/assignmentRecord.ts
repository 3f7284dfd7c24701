import { EntityAPI, UnreadTablesError } from 'tavrin-common/api/EntityAPI';
import { ReferenceOrderCategory, TableIDs } from 'tavrin-common/common/constants';
import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { DialogService } from 'tavrin-common/services/DialogService';
import type { TransactionsOfOperation } from 'tavrin-common/services/ViewTransactionService';
import { ServiceCategory } from '../../base/AppConstants';
import type { StatusChangeRequest } from '../StatusChange';
import type { Asked } from './CheckRun';

/** The tables beside the assignment's own by which a status is judged. The technician waits for each that is read. */
const JUDGED = ['Service', 'ServiceAssignmentElement', 'ServiceOrderHead', 'ServiceRepairNotebook'];

/**
 * Reads the records by which the assignment is judged. Rejects when neither the server nor this device has them, or one that
 * is needed.
 */
export async function getServiceAssignmentRecord(
  { assignmentID, assignmentElementID }: Pick<StatusChangeRequest, 'assignmentID' | 'assignmentElementID'>,
  needed: readonly TableName[],
): Promise<EntityMap> {
  const { mainTable, subtables } = await DialogService.getDialogTables(TableIDs.ServiceAssignment);
  const judged = subtables.filter((table) => JUDGED.includes(table['@attributes'].name));
  const record = [mainTable, judged, assignmentID, assignmentElementID] as const;
  return (await EntityAPI.fetchToJudge(needed, ...record)).Entity;
}

/** Whether the work is a request on a position or an equipment of a plant site. */
export function isSiteRequest({ Service }: EntityMap): boolean {
  const category = ParseUtils.parseInt(Service?.ServiceCategory);
  return category === ServiceCategory.Position || category === ServiceCategory.Equipment;
}

/** Whether the work belongs to another kind of order than a service order. Only those have costs to approve. */
export const isOfNormalOrder = ({ ServiceOrderHead: order }: EntityMap): boolean =>
  IsFeatureEnabled('HandlingNormalOrders') &&
  order !== undefined &&
  ParseUtils.parseInt(order.ReferenceOrderCategory) !== ReferenceOrderCategory.ServiceOrder;

/**
 * The numbers under which the server's log lists the assignment: those of its card, or else of its record. Rejects for a
 * record without them.
 */
export async function operationOf({ request, record }: Asked): Promise<TransactionsOfOperation> {
  const { workOrderNumber: orderNumber = '', operationNumber = '' } = request;
  if (isNumbered(orderNumber) && isNumbered(operationNumber)) return { orderNumber, operationNumber };
  const { ServiceOrderHead, ServiceAssignment } = await record;
  if (!ServiceOrderHead || !ServiceAssignment) throw new UnreadTablesError(['ServiceOrderHead']);
  return {
    orderNumber: String(ServiceOrderHead.OrderNumber ?? ''),
    operationNumber: String(ServiceAssignment.ServiceAssignmentNumber ?? ''),
    internalOrderNumber: String(ServiceOrderHead.InternalOrderNumber ?? ''),
  };
}
