/*
 * Defines the lists for costs, labour and travel that are used with switched features. Costs come
 * from a table of their own and need no filter beyond the assignment in P0. Labour and travel are
 * both lines of ServiceLine, so timeLines builds the two lists from one pattern and tells them
 * apart by line type.
 */
import { RowLinks } from 'tavrin-common/common/constants/screens';
import { allHidden, card, decimal, hidden, type ListDefinition } from '../../lists/ListDefinition';
import { codeGroups } from '../codes';
import { filterGroup } from '../keys';
import { requests } from './ofAssignment';

/**
 * Each call needs an id and a line type of its own: 3 gives labour, 4 gives travel. A change to
 * the columns here alters both lists.
 */
const timeLines = (id: string, rowLink: string, lineType: number): ListDefinition => ({
  id,
  mainTable: 'ServiceLine',
  rowLink,
  by: { 'ServiceLine.ServiceAssignmentID': 'P0' },
  // Converted first, so that a type stored as '3' still equals 3; a missing type matches neither
  // list.
  only: (row) => Number(row.main.LineType) === lineType,
  columns: [
    hidden('ServiceLine.ServiceLineID'),
    card(0, 'ServiceLine.ProductName', 'Name'),
    card(1, 'ServiceLine.UsedQty', 'Hours', decimal),
    card(2, 'ServiceLine.ActualStartDATE', 'Start'),
    card(2, 'ServiceLine.ActualFinishDATE', 'Finish'),
    card(3, 'ServiceLine.ServiceLineNumber', 'Line'),
    card(3, 'ServiceLine.LineStatus', 'Status'),
    ...allHidden('ServiceLine', 'LineType ProductID ProductNo ServiceAssignmentID'),
    ...requests,
  ],
});

/** The lists that take the place of an assignment's time reports and costs when features are switched. */
export const listsOfFeatures = {
  costRecords: {
    id: filterGroup(18),
    mainTable: 'ServiceMiscCostLine',
    rowLink: RowLinks.expense,
    by: { 'ServiceMiscCostLine.ServiceAssignmentID': 'P0' },
    columns: [
      hidden('ServiceMiscCostLine.ServiceMiscCostLineID'),
      card(0, 'ServiceMiscCostLine.ProductNo', 'Item number'),
      card(1, 'ProductDescription.ProductName', 'Name'),
      card(2, 'ServiceMiscCostLine.UsedQty', 'Quantity', decimal),
      card(2, 'ServiceMiscCostLine.SalesPrice', 'Price per unit in EUR', decimal),
      card(3, 'ServiceMiscCostLine.MiscCostStatus', 'Status', { codes: codeGroups.costStatus }),
      ...allHidden('ServiceMiscCostLine', 'CostPrice PriceOrigin Remark ProductID ServiceAssignmentID'),
      ...allHidden('Product', 'NumberOfQuantityDecimals NumberOfPriceDecimals'),
      ...requests,
    ],
  },
  labour: timeLines(filterGroup(19), RowLinks.labor, 3),
  travel: timeLines(filterGroup(20), RowLinks.travel, 4),
} satisfies Readonly<Record<string, ListDefinition>>;
