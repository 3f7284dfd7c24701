import { EntityAPI, UnreadTablesError } from 'tavrin-common/api/EntityAPI';
import { ReferenceOrderCategory, TableIDs } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { TableName } from 'tavrin-common/common/records/tables';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { DialogService } from 'tavrin-common/services/DialogService';
import type { TransactionsOfOperation } from 'tavrin-common/services/ViewTransactionService';
import { ServiceCategory } from '../../base/AppConstants';
import type { StatusChangeRequest } from '../StatusChange';

/**
 * Reads the records that the assignment's form shows. Rejects when neither the server nor this device has them, or one that
 * is needed.
 */
export async function getServiceAssignmentRecord(
  { assignmentID, assignmentElementID }: Pick<StatusChangeRequest, 'assignmentID' | 'assignmentElementID'>,
  needed: readonly TableName[],
): Promise<EntityMap> {
  const { mainTable, subtables } = await DialogService.getDialogTables(TableIDs.ServiceAssignment);
  const record = [mainTable, subtables, assignmentID, assignmentElementID] as const;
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

/** The numbers under which the server's log lists the assignment. Throws for a record without them. */
export function operationOf({ ServiceOrderHead, ServiceAssignment }: EntityMap): TransactionsOfOperation {
  if (!ServiceOrderHead || !ServiceAssignment) throw new UnreadTablesError(['ServiceOrderHead']);
  return {
    orderNumber: String(ServiceOrderHead.OrderNumber ?? ''),
    operationNumber: String(ServiceAssignment.ServiceAssignmentNumber ?? ''),
    internalOrderNumber: String(ServiceOrderHead.InternalOrderNumber ?? ''),
  };
}
