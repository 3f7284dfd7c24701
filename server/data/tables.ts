/*
 * Puts together the definition of each table that the store is built from: its id, its columns,
 * the values a new record starts with, and when devices load it. The names and columns come from
 * the shared `tableColumns`, and the rest is looked up by table name. A new table therefore begins
 * there and needs an id here if the shared ids have none.
 */
import { TableIDs } from 'tavrin-common/common/constants/ids';
import {
  type BaseDataTable,
  baseDataColumns,
  type RecordOf,
  type TableName,
  tableColumns,
} from 'tavrin-common/common/records/tables';
import type { TableDefinition } from '../store/Table';

/** Tables that clients know by name only: their ids are these servers' own. */
const ownIds = {
  AddressSource: '7AB1E000-0000-4000-8000-000000000090',
  AsBuiltStructure: '7AB1E000-0000-4000-8000-000000000030',
  Attribute: '7AB1E000-0000-4000-8000-000000000031',
  Branding: '7AB1E000-0000-4000-8000-000000000063',
  CRMUser: '7AB1E000-0000-4000-8000-000000000032',
  Code: '7AB1E000-0000-4000-8000-000000000033',
  DBdescriptionTable: '7AB1E000-0000-4000-8000-000000000034',
  Dialog: '7AB1E000-0000-4000-8000-000000000035',
  DeallocatedWork: '7AB1E000-0000-4000-8000-000000000060',
  DistributionOrderHead: '7AB1E000-0000-4000-8000-000000000065',
  Division: '7AB1E000-0000-4000-8000-000000000036',
  Document: '7AB1E000-0000-4000-8000-000000000037',
  EquipmentMeterDescription: '7AB1E000-0000-4000-8000-000000000038',
  EquipmentStatus: '7AB1E000-0000-4000-8000-000000000091',
  Facility: '7AB1E000-0000-4000-8000-000000000039',
  FileGeneric: '7AB1E000-0000-4000-8000-000000000040',
  MeterReading: '7AB1E000-0000-4000-8000-000000000062',
  MeterIdentifierExtended: '7AB1E000-0000-4000-8000-000000000041',
  ModelSite: '7AB1E000-0000-4000-8000-000000000042',
  ModelSitePosition: '7AB1E000-0000-4000-8000-000000000043',
  Note: '7AB1E000-0000-4000-8000-000000000044',
  ORREXRequestTable: '7AB1E000-0000-4000-8000-000000000059',
  PrintJob: '7AB1E000-0000-4000-8000-000000000064',
  ProductMeter: '7AB1E000-0000-4000-8000-000000000045',
  ProductStructureMaterial: '7AB1E000-0000-4000-8000-000000000046',
  ProductStructureOperation: '7AB1E000-0000-4000-8000-000000000047',
  PurchaseOrderHead: '7AB1E000-0000-4000-8000-000000000066',
  SafetyCheckLog: '7AB1E000-0000-4000-8000-000000000061',
  Service: '7AB1E000-0000-4000-8000-000000000048',
  ServiceAssignmentDocument: '7AB1E000-0000-4000-8000-000000000049',
  ServiceCenterOpElement: '7AB1E000-0000-4000-8000-000000000050',
  ServiceCheckList: '7AB1E000-0000-4000-8000-000000000051',
  ServiceCheckListResult: '7AB1E000-0000-4000-8000-000000000052',
  ServiceCheckListResultValue: '7AB1E000-0000-4000-8000-000000000053',
  ServiceCheckListTask: '7AB1E000-0000-4000-8000-000000000054',
  ServiceFacility: '7AB1E000-0000-4000-8000-000000000055',
  ServiceMaterial: '7AB1E000-0000-4000-8000-000000000056',
  ServiceMaterialOperation: '7AB1E000-0000-4000-8000-000000000057',
  StringTable: '7AB1E000-0000-4000-8000-000000000058',
} as const;

/**
 * The table ids of both sources in one object. Where both name a table, the id from `ownIds` wins,
 * as it is spread last.
 */
export const DemoTableIDs = { ...TableIDs, ...ownIds };
/**
 * Wider than the tables defined below: it covers whatever name has an id, whether or not
 * `tableColumns` lists it.
 */
export type DemoTable = keyof typeof DemoTableIDs;

/** The values that a new record starts with; all other columns are empty. */
const defaults: { readonly [Table in TableName]?: RecordOf<Table> } = {
  ServiceOrderHead: { Status: 20, WarrantyCheck: 8, ShutdownFlag: 0, ReferenceOrderCategory: 7 },
  ServiceOrderHeadAddress: { AddressType: 7 },
  ServiceAssignment: { Status: 60, WarrantyIndicator: 0, NewVersion: 0 },
  ServiceAssignmentElement: { ElementNumber: 1, ElementType: 1, Status: 140, NewVersion: 0 },
  ServiceAssignmentReportedTime: {
    TimeReportLineType: 31,
    Status: 0,
    InjuryFreeFlag: 0,
    ForApproval: 0,
    TimeReportMode: 0,
  },
  ServiceLine: { ServiceLineNumber: 0, LineStatus: 0, MiscCostStatus: 0, ReportedQty: 0, IsComplete: 0 },
  ServiceLineAddress: { AddressSource: 0, AddressType: 0 },
  ServiceMiscCostLine: { ServiceLineNumber: 0, MiscCostStatus: 0 },
  Opportunity: { City: '', CallBack: 0 },
  AsBuiltStructure: { PlaceHolder: 0, Enabled: true, HasPending: false, HasFailed: false, Completed: false },
  Code: {
    Inactive: 0,
    FlagField: 0,
  },
  CRMUser: { Inactive: 0 },
};

/** Devices load these base data after the first start. */
const deferred: readonly string[] = [
  'Product',
  'ProductDescription',
  'ProductGroup',
  'ProductWarehouse',
] satisfies readonly BaseDataTable[];

/**
 * Decides when devices load a table, from two lists: `baseDataColumns` says whether it is base
 * data at all, `deferred` whether it can wait.
 */
function baseDataOf(name: TableName): TableDefinition['baseData'] {
  // Tables outside the base data, such as those that only hold work in progress, have no loading
  // stage.
  if (!(name in baseDataColumns)) return undefined;
  // `Product` gives "deferred"; base data that are not in the list give "first". The list is typed
  // as plain strings so that `includes` takes a name of any table, while `satisfies` still checks
  // its spelling.
  return deferred.includes(name) ? 'deferred' : 'first';
}

/**
 * `Object.keys` returns plain strings, hence the cast. The columns are one text parted by spaces
 * or line breaks: " A B\n C " becomes A, B and C. Without `trim` a leading space would add a
 * column with an empty name. Tables without an entry in `defaults` get undefined there, and their
 * new records start empty.
 */
export const tables: readonly TableDefinition[] = (Object.keys(tableColumns) as TableName[]).map((name) => ({
  name,
  id: DemoTableIDs[name],
  columns: tableColumns[name].trim().split(/\s+/),
  defaults: defaults[name],
  baseData: baseDataOf(name),
}));
