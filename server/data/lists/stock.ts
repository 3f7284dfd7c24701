/*
 * Defines two views of ProductWarehouse, both in the order of the item number. vanStock is fixed
 * to the warehouse of the user, while stockBrowse can be narrowed to a WarehouseID. In stockBrowse
 * a column is named after its target and `from` says where the value is read: Product.SalesPrice
 * arrives as ServiceLine.SalesPrice. Renaming such a column changes where the pick goes.
 */
import { card, decimal, hidden, type ListDefinition, ROW_NUMBER } from '../../lists/ListDefinition';
import { codeGroups } from '../codes';
import { filterGroup } from '../keys';

/** What lies in the technician's van. */
export const vanStock: ListDefinition = {
  id: filterGroup(23),
  mainTable: 'ProductWarehouse',
  rowLink: null,
  isClosed: true,
  // The van is the warehouse named in the user's own record. The comparison is strict, so both
  // sides must hold the key in the same form.
  only: (row, user) => row.main.WarehouseID === user.WarehouseID,
  orderBy: 'Product.ProductNo',
  columns: [
    hidden('ProductWarehouse.ProductWarehouseID'),
    card(0, 'Product.ProductNo', 'Item number'),
    card(1, 'ProductDescription.ProductName', 'Name'),
    card(2, 'ProductWarehouse.StockQuantity', 'Last known stock', decimal),
    card(2, 'Product.BasicUnitCODE', 'Unit', { codes: codeGroups.unit }),
  ],
};

/** The stock that a line picks its item from. The columns are named after where the pick is written. */
export const stockBrowse: ListDefinition = {
  id: filterGroup(24),
  mainTable: 'ProductWarehouse',
  rowLink: null,
  isPaged: true,
  narrowedBy: { WarehouseID: 'ProductWarehouse.WarehouseID' },
  orderBy: 'Product.ProductNo',
  columns: [
    hidden(ROW_NUMBER),
    hidden('ServiceLine.ProductID', { from: 'Product.ProductID' }),
    card(0, 'ServiceLine.ProductNo', 'Item number', { from: 'Product.ProductNo' }),
    card(1, 'ServiceLine.ProductName', 'Name', { from: 'ProductDescription.ProductName' }),
    card(2, 'Warehouse', 'Warehouse', { from: 'Warehouse.Name' }),
    card(2, 'ProductWarehouse.StockQuantity', 'In stock', decimal),
    card(2, 'ServiceLine.QtyBasicUnitCODE', 'Unit', {
      from: 'Product.BasicUnitCODE',
      codes: codeGroups.unit,
    }),
    hidden('ServiceLine.SalesPrice', { from: 'Product.SalesPrice', ...decimal }),
  ],
};
