/*
 * Turns a map from table names to everyday words into rows of DBdescriptionTable, each keyed by
 * the ID that DemoTableIDs holds for the table.
 */
import { rows, type Tables } from './rows';
import { type DemoTable, DemoTableIDs } from './tables';

/**
 * Partial lets a table go without a name; it then simply gets no row. The key type rejects names
 * that are not demo tables, which is what makes the cast below hold, since Object.entries returns
 * plain strings.
 */
const names: Partial<Record<DemoTable, string>> = {
  Account: 'Customer',
  AsBuiltRemoveInstall: 'Change of a part',
  AsBuiltStructureMeters: 'Meter of a part',
  Contact: 'Contact',
  Equipment: 'Equipment',
  DistributionOrderLine: 'Delivery from the warehouse',
  EquipmentMeter: 'Meter',
  Opportunity: 'Sales lead',
  PackageLine: 'Package',
  Product: 'Item',
  PurchaseOrderLine: 'Purchased item',
  ServiceAssignment: 'Job',
  ServiceAssignmentElement: 'Element',
  ServiceAssignmentElementValue: 'Inspection task',
  ServiceAssignmentReportedTime: 'Time report',
  ServiceAssignmentTime: 'Status time',
  ServiceLine: 'Part or cost',
  ServiceMiscCostLine: 'Cost',
  ServiceOrderHead: 'Work order',
  ServiceRepairNotebook: 'Repair notes',
};

/** What people call the records of a table: titles of forms, words in messages. */
export const descriptions: Tables = {
  DBdescriptionTable: rows(
    'PrimaryKey SimpleName',
    ...Object.entries(names).map(([table, name]) => [DemoTableIDs[table as DemoTable], name]),
  ),
};
