/*
 * Defines one list over three tables, whose columns are all read through the common name
 * OrderLine, apart from the product name and the request columns. OrderNumber, LineNumber and Qty
 * are the third, fifth and sixth column that clients sort by, so new columns belong behind Qty.
 */
import { RowLinks } from 'tavrin-common/common/constants/screens';
import { allHidden, card, decimal, hidden, type ListDefinition } from '../../lists/ListDefinition';
import { packedLine } from '../goods';
import { filterGroup } from '../keys';
import { requests } from './ofAssignment';

/**
 * Goods to be received, of three tables: each row says which. Clients sort such a list by its third, fifth and sixth
 * column.
 */
export const receiving: ListDefinition = {
  id: filterGroup(17),
  mainTable: 'PurchaseOrderLine',
  moreTables: ['DistributionOrderLine', 'PackageLine'],
  rowLink: RowLinks.orderLines,
  isPaged: true,
  parts: [
    {
      id: filterGroup(117),
      name: 'Expected',
      // A line without IsArchived counts as expected. packedLine is held back here, and appears in
      // the other part once it is archived.
      only: (row) => !row.main.IsArchived && row.main.PrimaryKey !== packedLine,
    },
    { id: filterGroup(217), name: 'Received earlier', only: (row) => Boolean(row.main.IsArchived) },
  ],
  orderBy: 'OrderLine.OrderNumber',
  columns: [
    hidden('MainTableID', { from: 'OrderLine.TableID' }),
    card(1, 'OrderLine.ProductNo', 'Item number'),
    card(0, 'OrderLine.OrderNumber', 'Order'),
    card(1, 'ProductDescription.ProductName', 'Name'),
    card(0, 'OrderLine.LineNumber', 'Line'),
    card(2, 'OrderLine.Qty', 'Ordered', decimal),
    card(2, 'OrderLine.ReceivedQty', 'Received', decimal),
    ...allHidden('OrderLine', 'InternalStatus TransactionDATE'),
    ...requests,
  ],
};
