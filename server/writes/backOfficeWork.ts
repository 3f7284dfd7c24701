import { ServiceLineStatus, StatusType } from 'tavrin-common/common/constants/statuses';
import { isClosedStatus } from 'tavrin-common/common/entities/lineQuantities';
import {
  ISSUED_BY_PICK_LIST,
  isAwaited,
  isOrdered,
  PICK_LIST_CONFIRMED,
} from 'tavrin-common/common/validation/awaitedMaterial';
import type { Store } from '../store/Store';
import type { Fields, StoredRecord, Table } from '../store/Table';
import { asBuiltWork } from './asBuiltWork';
import { planInspections } from './planInspections';

type Work = (record: StoredRecord, store: Store, table: Table) => Fields | undefined;

const highest = (records: readonly StoredRecord[], column: string): number =>
  Math.max(0, ...records.map((record) => Number(record[column]) || 0));

const nextOf = (record: StoredRecord, table: Table, column: string): number =>
  highest(table.where({ ServiceAssignmentID: record.ServiceAssignmentID }), column) + 1;

/** The `InternalStatus` of work that somebody has asked for, and of all that the office has planned. */
const [REQUESTED, PLANNED] = [3, 20];
const isRequested = ({ InternalStatus }: StoredRecord): boolean => Number(InternalStatus) === REQUESTED;

/** An operation of an order that has no number yet gets one, and so does the order. */
function numberOperation(record: StoredRecord, store: Store, table: Table): Fields | undefined {
  const orders = store.table('ServiceOrderHead');
  const order = orders.get(record.ServiceOrderHeadID);
  if (order && !order.OrderNumber) {
    const OrderNumber = String(highest(orders.all(), 'OrderNumber') + 1).padStart(10, '0');
    orders.save({ PrimaryKey: order.PrimaryKey, OrderNumber });
  }
  if (record.ServiceAssignmentNumber) return undefined;
  const others = table.where({ ServiceOrderHeadID: record.ServiceOrderHeadID });
  return { ServiceAssignmentNumber: String(highest(others, 'ServiceAssignmentNumber') + 10) };
}

/** Plans work that is given to a colleague for him. Lists know a technician by the number. */
function planForColleague({ Status, CRMUserID }: StoredRecord, store: Store): Fields | undefined {
  const colleague = store.table('CRMUser').get(CRMUserID);
  if (Status !== StatusType.ToBeReasigned || !colleague) return undefined;
  return { Status: StatusType.Assigned, EmployeeNumber: colleague.EmployeeNumber };
}

/** Books goods into the warehouse of a line, or out of it. An item that is new there gets a stock with the line's key. */
function moveStock(line: StoredRecord, quantity: number, store: Store): void {
  const { PrimaryKey, ProductID, WarehouseID } = line;
  const stocks = store.table('ProductWarehouse');
  const ofNumber = stocks.where({ ProductID, WarehouseID, SerialNumber: line.SerialNumber || null });
  // Without its number, a part is any of those that are there. A number is that of a single one.
  const hasRoom = ({ StockQuantity }: StoredRecord): boolean => Number(StockQuantity) + quantity <= 1;
  const [stock] =
    ofNumber.length || line.SerialNumber
      ? ofNumber
      : stocks.where({ ProductID, WarehouseID }).filter(hasRoom);
  const isKeptInStock = Number(store.table('Product').get(ProductID)?.InventoryAccounting) === 1;
  if (!isKeptInStock || !(stock ? quantity : quantity > 0)) return;
  const StockQuantity = Number(stock?.StockQuantity ?? 0) + quantity;
  stocks.save({ PrimaryKey, ProductID, WarehouseID, IssueMethod: 0, ...stock, StockQuantity });
}
/** What each line has reported since the start, below 0 for what it gives back. */
const taken = new WeakMap<Table, Map<string, number>>();
/** What a line has reported beside what is booked of it: a quantity that is booked stands there until the next one. */
const reportedSince = ({ UsedQty, ReportedQty }: Fields): number =>
  Number(UsedQty) === Number(ReportedQty) ? 0 : Number(UsedQty);
/** All that was used of a line, less what went back. */
export const usedInAll = (line: Fields): number => Number(line.ReportedQty ?? 0) + reportedSince(line);
/**
 * Books what a line has used more than before, or less. What it had reported before the start is booked, and so is by now what
 * goes back of a use, or is used after all. Gives what that makes of the line.
 */
function useFromStock(line: StoredRecord, store: Store, table: Table): Fields {
  const ofLines = taken.get(table) ?? new Map<string, number>();
  const [before, used] = [ofLines.get(line.PrimaryKey) ?? 0, reportedSince(line)];
  const isTurned = before * used < 0;
  moveStock(line, (isTurned ? 0 : before) - used, store);
  taken.set(table, ofLines.set(line.PrimaryKey, used));
  return isTurned ? { ReportedQty: Number(line.ReportedQty ?? 0) + before } : {};
}
/** Puts all that a line has used back into the stock. */
function putBack(line: StoredRecord, store: Store, table: Table): undefined {
  const sinceStart = taken.get(table)?.get(line.PrimaryKey) ?? 0;
  moveStock(line, Number(line.ReportedQty ?? 0) + sinceStart, store);
  taken.get(table)?.delete(line.PrimaryKey);
}
const addressesOf = ({ PrimaryKey }: StoredRecord, store: Store): readonly StoredRecord[] =>
  store.table('ServiceLineAddress').where({ ServiceLineID: PrimaryKey });
/** Whether somebody has to bring the part: the technician has said where to. */
const isDelivered = (line: StoredRecord, store: Store): boolean =>
  addressesOf(line, store).some(({ AddressSource }) => Number(AddressSource) > 0);
/** Orders a new part that has to come first. Until it is there, nothing of it can be used. */
const orderPart = (line: StoredRecord, store: Store): Fields =>
  !Number(line.ServiceLineNumber) && !Number(line.UsedQty) && (isOrdered(line) || isDelivered(line, store))
    ? { LineStatus: ServiceLineStatus.ReqNotAlloc, IssueMethod: ISSUED_BY_PICK_LIST }
    : {};
/** What was bought, or sent by another warehouse, has come into the line's own, and is used from there. */
function takeIn(line: StoredRecord, store: Store): Fields {
  const WarehouseID = addressesOf(line, store)[0]?.FromWarehouseID;
  if (WarehouseID) moveStock({ ...line, WarehouseID }, -Number(line.Qty), store);
  moveStock(line, Number(line.Qty), store);
  return { LineStatus: ServiceLineStatus.Definite, IssueMethod: 0 };
}
/** Whether a part that was bought or sent is used before anybody has told that it came. */
const hasComeUntold = (line: StoredRecord): boolean =>
  isOrdered(line) &&
  Number(line.UsedQty) > 0 &&
  (isAwaited(line.LineStatus) || !Number(line.ServiceLineNumber));
/** A part that was ordered here has come, or the warehouse has picked it and sends it. */
function bringOrdered(line: StoredRecord, store: Store): Fields | undefined {
  if (!isAwaited(line.LineStatus)) return undefined;
  if (isOrdered(line)) return takeIn(line, store);
  return isDelivered(line, store)
    ? {
        LineStatus: ServiceLineStatus.ReqPickList,
        PickingStatus: PICK_LIST_CONFIRMED,
        ReportedPickQty: line.Qty,
      }
    : undefined;
}
/** Books what has arrived. */
function receive(line: StoredRecord, store: Store): Fields {
  const arrived = Number(line.ReportQuantity);
  const ReceivedQty = Number(line.ReceivedQty) + arrived;
  moveStock(line, arrived, store);
  return {
    ReceivedQty,
    RemainingQty: Math.max(0, Number(line.Qty) - ReceivedQty),
    ReportQuantity: null,
    InternalStatus: 0,
  };
}
/** A time report goes to approval when the technician asks for that, unless it is still running. */
const isToBeApproved = ({ ForApproval, ActualStartDATE, ActualFinishDATE }: StoredRecord): boolean =>
  Number(ForApproval) === 1 && Boolean(ActualFinishDATE || !ActualStartDATE);
/** What has come whole is no longer expected. */
const confirm = ({ ReceivedQty, Qty }: StoredRecord): Fields | undefined =>
  Number(ReceivedQty) >= Number(Qty) ? { IsArchived: 1 } : undefined;

/** What the back office does at once with a change that it accepts. */
const atOnce: Readonly<Record<string, Work>> = {
  ServiceAssignment: (work, store, table) => {
    if (isRequested(work)) planInspections(work, store);
    return numberOperation(work, store, table);
  },
  ServiceAssignmentElement: planForColleague,
  ServiceLine: (line, store, table) => {
    const arrival = hasComeUntold(line) && takeIn(line, store);
    const booked = useFromStock(line, store, table);
    const isReturnGivenUp = isClosedStatus(line.LineStatus) && Number(line.UsedQty) === 0;
    return {
      ...booked,
      ...(isReturnGivenUp && { UsedQty: line.ReportedQty }),
      ServiceLineNumber: Number(line.ServiceLineNumber) || nextOf(line, table, 'ServiceLineNumber'),
      LineStatus: Math.max(Number(line.LineStatus), 20),
      ...orderPart(line, store),
      ...arrival,
      MiscCostStatus: Math.max(Number(line.MiscCostStatus), 10),
    };
  },
  ServiceMiscCostLine: (cost, _, table) => ({
    ServiceLineNumber: Number(cost.ServiceLineNumber) || nextOf(cost, table, 'ServiceLineNumber'),
    MiscCostStatus: Math.max(Number(cost.MiscCostStatus), 10),
  }),
  ServiceAssignmentReportedTime: (report, _, table) => ({
    TimeSuffix: report.TimeSuffix || nextOf(report, table, 'TimeSuffix'),
    // Only time by start and finish has a start, and that says of which day it is.
    ...(Boolean(report.ActualStartDATE) && { TransactionDATE: report.ActualStartDATE }),
    Status: Math.max(Number(report.Status), isToBeApproved(report) ? 20 : 10),
    // A report that is handed in once more is judged anew.
    ...(isToBeApproved(report) && { RejectionReasonCODE: null, RejectionReasonText: null }),
  }),
  AsBuiltRemoveInstall: asBuiltWork.begin,
  // A part is read as it comes or goes: that reading is final.
  AsBuiltStructureMeters: ({ LastMeterReadingValue }) => ({ MeterValueSinceNew: LastMeterReadingValue }),
  PurchaseOrderLine: receive,
  DistributionOrderLine: receive,
  PackageLine: (line, store) =>
    receive({ ...line, ReportQuantity: Number(line.Qty) - Number(line.ReceivedQty) }, store),
};

/** What somebody in the back office does with an accepted change a minute later. */
const later: Readonly<Record<string, Work>> = {
  ServiceAssignment: (work) => (isRequested(work) ? { InternalStatus: PLANNED } : undefined),
  // Work leaves the agenda only once none of its cost lines is open.
  ServiceLine: (line, store) =>
    line.MiscCostStatus === 20 ? { MiscCostStatus: 30, LineStatus: 90 } : bringOrdered(line, store),
  ServiceMiscCostLine: ({ MiscCostStatus }) => (MiscCostStatus === 20 ? { MiscCostStatus: 30 } : undefined),
  ServiceAssignmentReportedTime: ({ Status }) => (Status === 20 ? { Status: 90 } : undefined),
  PurchaseOrderLine: confirm,
  DistributionOrderLine: confirm,
  PackageLine: confirm,
  AsBuiltRemoveInstall: asBuiltWork.finish,
};

/** What is put right before a record goes that somebody has deleted. */
const removed: Readonly<Record<string, Work>> = { ServiceLine: putBack };

/** The marks that a refused change leaves on other records. */
const refused: Readonly<Record<string, Work>> = { AsBuiltRemoveInstall: asBuiltWork.refuse };

/** Goods whose receipt is given up have not been received, and their line waits for nobody. */
const forgetReceipt = (): Fields => ({ ReportQuantity: null, InternalStatus: 0 });
/** What is taken back of a refused change when its request is cancelled. */
const cancelled: Readonly<Record<string, Work>> = {
  AsBuiltRemoveInstall: asBuiltWork.giveUp,
  PurchaseOrderLine: forgetReceipt,
  DistributionOrderLine: forgetReceipt,
};

function run(works: Readonly<Record<string, Work>>, store: Store, table: Table, record: StoredRecord): void {
  const changes = works[table.definition.name]?.(record, store, table);
  if (changes) table.save({ ...changes, PrimaryKey: record.PrimaryKey });
}

export const takeOver = (store: Store, table: Table, record: StoredRecord): void =>
  run(atOnce, store, table, record);

export function remove(store: Store, table: Table, record: StoredRecord): void {
  run(removed, store, table, record);
  table.remove(record.PrimaryKey);
}

export const refuse = (store: Store, table: Table, record: StoredRecord): void =>
  run(refused, store, table, record);

export const takeBack = (store: Store, table: Table, record: StoredRecord): void =>
  run(cancelled, store, table, record);

export function approve(store: Store, table: Table, key: string): void {
  const record = table.get(key);
  if (record) run(later, store, table, record);
}
