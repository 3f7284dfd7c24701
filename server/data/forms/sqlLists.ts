/*
 * Defines lists that clients fill with a query of their own. The numbers in braces stand for the
 * entries of `params` by position, so in the stock list '{2}' is the user's warehouse; reordering
 * `params` means renumbering the query. The columns named for header and items must be among those
 * selected, by their alias where they have one. The stock list sorts Place downwards because 'In
 * your van' then comes before 'Elsewhere'.
 */
import { sqlList } from '../../forms/fields';
import { DemoTableIDs } from '../tables';

/**
 * 'Began' and Ends are selected as words to stand before the two dates. The end date is compared
 * as text, which works as long as it is stored in the same year-first format that strftime writes.
 * Without an end date the comparison is not true, so the row says 'Valid until'.
 */
export const warranties = sqlList('Warranties', 'Warranties', {
  sql: `SELECT ServiceWarranty.PrimaryKey, ServiceWarranty.Description, ServiceWarrantyType.Description AS Kind,
      'Began' AS Began, ServiceWarranty.ValidFromDATE, ServiceWarranty.ValidToDATE,
      CASE WHEN ServiceWarranty.ValidToDATE < strftime('%Y-%m-%dT%H:%M:%S', 'now')
        THEN 'Ran out' ELSE 'Valid until' END AS Ends
    FROM ServiceWarranty
    JOIN ServiceWarrantyType ON ServiceWarrantyType.PrimaryKey = ServiceWarranty.ServiceWarrantyTypeID
    WHERE ServiceWarranty.EquipmentID = '{0}' ORDER BY ServiceWarranty.ValidToDATE DESC`,
  params: ['ParentPrimaryKey'],
  headerCol: 'Description',
  itemsCol: ['Kind', ['Began', 'ValidFromDATE'], ['Ends', 'ValidToDATE']],
  dateOnly: ['ValidFromDATE', 'ValidToDATE'],
});

/** The other machines of the same model; a tap opens one. */
export const sameModel = sqlList('SameModel', 'Same model', {
  sql: `SELECT Equipment.PrimaryKey, Equipment.SerialNumber, Equipment.ModelDescription, Account.Name1
    FROM Equipment
    JOIN EquipmentAccount ON EquipmentAccount.EquipmentID = Equipment.PrimaryKey
    JOIN Account ON Account.PrimaryKey = EquipmentAccount.AccountID
    WHERE Equipment.PrimaryKey <> '{0}'
      AND Equipment.ProductID = (SELECT ProductID FROM Equipment WHERE PrimaryKey = '{0}')
    ORDER BY Equipment.SerialNumber`,
  params: ['ParentPrimaryKey'],
  headerCol: 'SerialNumber',
  itemsCol: ['ModelDescription', 'Name1'],
  mainTableId: DemoTableIDs.Equipment,
});

/** The warehouses of the technician's facility in which an item lies. */
export const stockPlaces = sqlList(
  'StockPlaces',
  'In stock. "Refresh" in the menu above brings it up to date',
  {
    sql: `SELECT ProductWarehouse.PrimaryKey, Warehouse.Name,
      CASE Warehouse.PrimaryKey WHEN '{2}' THEN 'In your van' ELSE 'Elsewhere' END AS Place,
      printf('Quantity %g', ProductWarehouse.StockQuantity) AS Quantity
    FROM ProductWarehouse JOIN Warehouse ON Warehouse.PrimaryKey = ProductWarehouse.WarehouseID
    WHERE ProductWarehouse.ProductID = '{0}' AND Warehouse.FacilityID = '{1}'
    ORDER BY Place DESC, Warehouse.Name`,
    params: ['ParentPrimaryKey', 'CurrentUser.FacilityID', 'CurrentUser.WarehouseID'],
    headerCol: ['Place', 'Name'],
    itemsCol: ['Quantity'],
  },
);
