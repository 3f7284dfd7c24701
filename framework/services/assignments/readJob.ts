// Reads ahead all that a job's form and its status checks ask the server; the core keeps the answers. A check without
// an answer lets the work pass unquestioned, so whatever a check reads belongs here too.
import { TableIDs } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { TransactionListPage } from '../../common/records/transactions';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import type { ReadMode, RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { SettingsStore } from '../../stores/SettingsStore';
import { AsBuiltService } from '../AsBuiltService';
import { DialogService } from '../DialogService';
import { EquipmentMeterReadingService } from '../EquipmentMeterReadingService';
import { EquipmentServiceHistoryService } from '../EquipmentServiceHistoryService';
import { getAllForOffline, readForLater } from '../entities/preRead';
import { FilterListService } from '../FilterListService';
import { MiscCostService } from '../MiscCostService';
import { SafetyCheckService } from '../SafetyCheckService';
import { ServiceAssignmentReportedTimeService } from '../ServiceAssignmentReportedTimeService';
import { TransactionService } from '../TransactionService';
import { isReportedByTechnician, readPendingLines } from '../transactions/pendingLines';
import { operationLogRequest } from '../ViewTransactionService';
import { requireAll } from './requireAll';

export interface Job {
  readonly assignmentId: string;
  readonly elementId?: string | null;
  readonly equipmentId?: string | null;
}

const mode: ReadMode = 'TAKE_ALONG';

/** Reads the job's records as its form does; undefined when the server refuses the job itself. */
async function readRecords({ assignmentId, elementId }: Job): Promise<EntityMap | undefined> {
  const { mainTable, subtables } = await DialogService.getDialogTables(TableIDs.ServiceAssignment);
  const { name: entityName, tableid: mainTableId } = mainTable['@attributes'];
  const tables = subtables.map((table) => table['@attributes']);
  const subTableIds = tables.map(({ tableid }) => tableid);
  const job = { mainTableId, entityName, primaryKey: assignmentId, subTableIds, elementId };
  const reads = await getAllForOffline(job);
  const [main, ...records] = reads.map((read) =>
    read.status === 'fulfilled' ? (read.value.body as EntityRecord | null) : undefined,
  );
  requireAll(main ? reads : reads.slice(0, 1));
  if (!main) return undefined;
  return {
    ...Object.fromEntries(tables.map(({ name }, index) => [name, records[index] ?? undefined])),
    [entityName]: main,
  };
}

/** Reads the lines that are still to be reported. Those that wait for the technician can also be opened. */
async function readLines(assignmentId: string): Promise<void> {
  const { mainTable, subtables } = await DialogService.getDialogTables(TableIDs.ServiceLine);
  const { name: entityName, tableid: mainTableId } = mainTable['@attributes'];
  const subTableIds = subtables.map((table) => table['@attributes'].tableid);
  const lines = await readPendingLines(assignmentId, mode);
  const reads = lines.map((line) =>
    getAllForOffline({
      mainTableId,
      entityName,
      primaryKey: String(line.ServiceLineID).toUpperCase(),
      subTableIds: isReportedByTechnician(line) ? subTableIds : [],
    }),
  );
  requireAll((await Promise.all(reads)).flat());
}

async function readSafetyTasks(assignmentId: string): Promise<void> {
  await SafetyCheckService.fetchSafetyInspectionTasks(assignmentId, mode);
  const withRemarks = ServiceAssignmentLocalStorage.safetyInspectionGroup.get()?.FilterGroupID;
  if (withRemarks) await FilterListService.getContentAsShown(withRemarks, { P0: assignmentId }, { mode });
}

const wantsHistory = (): boolean =>
  !IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData') ||
  SettingsStore.getEnableServiceHistoryRetrieval();

/** Makes a read that is sent once for each id; no id, no read. */
function once<T>(read: (id: string) => Promise<T>): (id: unknown) => Promise<T> | undefined {
  const known = new Map<string, Promise<T>>();
  return (id) => {
    if (!id) return undefined;
    const answer = known.get(String(id)) ?? read(String(id));
    known.set(String(id), answer);
    return answer;
  };
}

/**
 * Makes the function that reads the requests of a job that the back office may have refused. From an order's second job
 * on, the order's whole log serves, if each of its rows says to which job it belongs.
 */
function requestsReader(): (records: EntityMap) => Promise<void> {
  const orders = new Set<string>();
  const readLog = (request: RequestOptions) => readForLater<TransactionListPage | null>(request);
  const readOrder = once(async (orderNumber) => {
    const request = operationLogRequest({ orderNumber, operationNumber: '' });
    const log = request && (await readLog(request).catch(() => undefined));
    const rows = log?.body?.TransactionList ?? [];
    const isWhole = log?.body?.NoOfRecords === rows.length && rows.every((row) => row.ServiceAssignmentID);
    return isWhole ? { rows, timestamp: log.timestamp } : undefined;
  });

  return async ({ ServiceOrderHead, ServiceAssignment }) => {
    const orderNumber = String(ServiceOrderHead?.OrderNumber ?? '');
    const request = operationLogRequest({
      orderNumber,
      operationNumber: String(ServiceAssignment?.ServiceAssignmentNumber ?? ''),
      internalOrderNumber: String(ServiceOrderHead?.InternalOrderNumber ?? ''),
    });
    if (!request) return;
    const isShared = orders.size === orders.add(orderNumber).size;
    const ofOrder = isShared ? await readOrder(orderNumber) : undefined;
    if (!ofOrder) return void (await readLog(request));
    const TransactionList = ofOrder.rows.filter((row) =>
      StringUtils.equalsIgnoreCase(row.ServiceAssignmentID, String(ServiceAssignment?.PrimaryKey)),
    );
    const page: TransactionListPage = { NoOfRecords: TransactionList.length, TransactionList };
    await zelk.cache.keep(request, page, ofOrder.timestamp);
  };
}

/**
 * Makes the function that reads one job. It gives whether the server has that job, and rejects when something is still
 * missing. What several jobs share is read once.
 */
export function jobReader(): (job: Job) => Promise<boolean> {
  const readHistory = once((id) => EquipmentServiceHistoryService.listByEquipmentID(id, mode));
  const readMachine = once((machineId) => AsBuiltService.getAsBuiltData(machineId, mode));
  const readRequests = requestsReader();

  return async (job) => {
    const { assignmentId } = job;
    const records = await readRecords(job);
    if (!records) return false;
    const isOn = IsFeatureEnabled;
    const reads = [
      readSafetyTasks(assignmentId),
      readLines(assignmentId),
      readRequests(records),
      TransactionService.fetchUnreportedCheckLists(assignmentId, mode),
      EquipmentMeterReadingService.getReportedAssignmentMeterReading(assignmentId, mode),
      ServiceAssignmentReportedTimeService.getServiceAssignmentReportedTimeEntries(assignmentId, mode),
      isOn('UseTkw402MiForMiscCost') && MiscCostService.getPendingCostLines(assignmentId, mode),
      isOn('AsBuiltRemoveAndInstall') && readMachine(records.ServiceAssignment?.MainEquipmentID),
      wantsHistory() && readHistory(job.equipmentId),
    ];
    requireAll(await Promise.allSettled(reads));
    return true;
  };
}
