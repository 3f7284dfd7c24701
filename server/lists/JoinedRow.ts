import type { Store } from '../store/Store';
import type { StoredRecord } from '../store/Table';

/** For each table, the neighbouring table through which a row finds its record. */
const via: Readonly<Record<string, string>> = {
  Account: 'ServiceOrderHead',
  AccountAddress: 'Account',
  CRMUser: 'ServiceAssignmentElement',
  Contact: 'ServiceOrderHead',
  DistributionOrderHead: 'DistributionOrderLine',
  Equipment: 'ServiceAssignment',
  EquipmentLocation: 'Equipment',
  EquipmentMeterDescription: 'EquipmentMeter',
  Facility: 'ServiceOrderHead',
  MeterIdentifierExtended: 'EquipmentMeter',
  ModelSite: 'ModelSitePosition',
  ModelSitePosition: 'Equipment',
  Product: 'Equipment',
  ProductDescription: 'Product',
  ProductGroup: 'Product',
  Service: 'ServiceAssignment',
  ServiceAssignment: 'ServiceAssignmentElement',
  ServiceLineAddress: 'ServiceLine',
  ServiceOrderHead: 'ServiceAssignment',
  ServiceOrderHeadAddress: 'ServiceOrderHead',
  ServiceRepairNotebook: 'ServiceAssignment',
  Warehouse: 'ServiceLine',
};

type Find = (row: JoinedRow, store: Store) => StoredRecord | undefined;

const signature =
  (category: number): Find =>
  (row, store) =>
    store
      .table('ServiceAssignmentDocument')
      .where({ ServiceAssignmentID: row.value('ServiceAssignment.PrimaryKey') })
      .find(({ Category }) => Number(Category) === category);

const failedFirst = (a: StoredRecord, b: StoredRecord): number =>
  Number(b.RequestStatus === 4) - Number(a.RequestStatus === 4) ||
  Number(b.CreateDATE) - Number(a.CreateDATE);

/** The request that people should know of: one that failed, else the last one. */
const requestOf: Find = (row, store) => {
  const key = row.main.PrimaryKey;
  const column = row.mainTable === 'ServiceAssignment' ? 'ServiceAssignmentID' : 'Key';
  return [...store.table('ORREXRequestTable').where({ [column]: key })].sort(failedFirst)[0];
};

/** Finds the joined record of the tables for which a key alone does not decide. */
const special: Readonly<Record<string, Find>> = {
  /** The row's own record, whichever kind of order line it is. */
  OrderLine: (row) => row.main,
  ORREXRequestTable: requestOf,
  ORREXResponseTable: requestOf,
  ServiceAssignmentDocument: signature(1),
  sad: signature(2),
  /** The element of the work itself; inspections are elements of their own. */
  ServiceAssignmentElement: (row, store) =>
    store
      .table('ServiceAssignmentElement')
      .where({ ServiceAssignmentID: row.value('ServiceAssignment.PrimaryKey') })
      .find(({ ElementType }) => Number(ElementType) !== 5),
  /** What an order is about. */
  FirstOperation: (row, store) =>
    store.table('ServiceAssignment').where({ ServiceOrderHeadID: row.main.PrimaryKey })[0],
  /** An item has a stock in each warehouse. A line is about its own. */
  ProductWarehouse: (row, store) =>
    store
      .table('ProductWarehouse')
      .where({ ProductID: row.value('Product.PrimaryKey') })
      .find(({ WarehouseID }) => !row.main.WarehouseID || WarehouseID === row.main.WarehouseID),
  /** The last status change says since when the element has its status. */
  ServiceAssignmentTime: (row, store) =>
    store
      .table('ServiceAssignmentTime')
      .where({ ServiceAssignmentElementID: row.value('ServiceAssignmentElement.PrimaryKey') })
      .at(-1),
  ServiceCheckListResult: (row, store) =>
    store
      .table('ServiceCheckListResult')
      .where({ ResultIdentity: row.value('ServiceAssignmentElementValue.ResultIdentity') })[0],
  ServiceCheckList: (row, store) =>
    store
      .table('ServiceCheckList')
      .where({ InspectionIdentity: row.value('ServiceAssignmentElement.InspectionIdentity') })[0],
};

/** Columns that are worked out, since no record holds them. */
const derived: Readonly<Record<string, (row: JoinedRow, store: Store) => unknown>> = {
  'OrderLine.TableID': ({ mainTable }, store) => store.table(mainTable).definition.id,
  'ServiceAssignment.NumberOfTransactionErrors': (row, store) =>
    store
      .table('ORREXRequestTable')
      .where({ ServiceAssignmentID: row.value('ServiceAssignment.PrimaryKey'), RequestStatus: 4 }).length,
};

/** A record together with those of other tables that belong to it. */
export class JoinedRow {
  readonly mainTable: string;
  readonly main: StoredRecord;
  readonly #store: Store;
  readonly #found = new Map<string, StoredRecord | undefined>();

  constructor(store: Store, mainTable: string, main: StoredRecord) {
    this.#store = store;
    this.mainTable = mainTable;
    this.main = main;
    this.#found.set(mainTable, main);
  }

  record(table: string): StoredRecord | undefined {
    if (!this.#found.has(table)) {
      this.#found.set(table, undefined); // ends a search that leads back here
      this.#found.set(table, this.#find(table));
    }
    return this.#found.get(table);
  }

  /** The value of "Table.Column". The key is also called "Table.TableID". */
  value(name: string): unknown {
    const derive = derived[name];
    if (derive) return derive(this, this.#store);
    const [table = '', column = ''] = name.split('.');
    const record = this.record(table);
    return (column === `${table}ID` ? record?.PrimaryKey : record?.[column]) ?? null;
  }

  /** The rows of another table whose records belong to this one. */
  rowsIn(table: string): readonly JoinedRow[] {
    return this.#store
      .table(table)
      .where({ [`${this.mainTable}ID`]: this.main.PrimaryKey })
      .map((record) => new JoinedRow(this.#store, table, record));
  }

  #find(table: string): StoredRecord | undefined {
    const named = this.main[`${table}ID`];
    if (named) return this.#store.table(table).get(named);
    const find = special[table];
    if (find) return find(this, this.#store);
    const from = via[table] ?? this.mainTable;
    const neighbour = this.record(from);
    if (!neighbour) return undefined;
    const parent = neighbour[`${table}ID`];
    if (parent !== undefined) return this.#store.table(table).get(parent);
    return this.#store.table(table).where({ [`${from}ID`]: neighbour.PrimaryKey })[0];
  }
}
