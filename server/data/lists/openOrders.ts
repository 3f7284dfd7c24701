import { isOrderClosed, OperationStatus } from 'tavrin-common/common/constants/statuses';
import { card, hidden, type ListDefinition, ROW_NUMBER } from '../../lists/ListDefinition';
import { filterGroup } from '../keys';
import { isHis } from './agenda';

/**
 * The orders to which the technician can add an operation: he has one of them that the office has not taken back. The
 * columns are named after where the pick is written.
 */
export const openOrders: ListDefinition = {
  id: filterGroup(25),
  mainTable: 'ServiceOrderHead',
  rowLink: null,
  isPaged: true,
  only: (row, user) =>
    Boolean(row.main.OrderNumber) &&
    !isOrderClosed(row.main.Status) &&
    row
      .rowsIn('ServiceAssignment')
      .some((job) => isHis(job, user) && job.main.Status !== OperationStatus.CancelledNotification),
  orderBy: 'ServiceOrderHead.OrderNumber',
  columns: [
    hidden(ROW_NUMBER),
    hidden('ServiceAssignment.ServiceOrderHeadID', { from: 'ServiceOrderHead.PrimaryKey' }),
    card(0, 'ServiceOrderHead.OrderNumber', 'Work order'),
    card(1, 'Customer', 'Customer', { from: 'Account.Name1' }),
    card(2, 'FirstOperation', 'First operation', { from: 'FirstOperation.Description' }),
    hidden('ServiceOrderHead.AccountID'),
    hidden('ServiceOrderHead.AgreementHeaderID'),
    hidden('ServiceOrderHead.ReferenceOrderCategory'),
  ],
};
