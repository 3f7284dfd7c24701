// Reads ahead all that a job's form and its status checks ask the server; the core keeps the answers. A check without
// an answer lets the work pass unquestioned, so whatever a check reads belongs here too.
import { TableIDs } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import type { ReadMode } from '../../core/types';
import { SettingsStore } from '../../stores/SettingsStore';
import { AsBuiltService } from '../AsBuiltService';
import { DialogService } from '../DialogService';
import { EquipmentMeterReadingService } from '../EquipmentMeterReadingService';
import { EquipmentServiceHistoryService } from '../EquipmentServiceHistoryService';
import { getAllForOffline } from '../entities/preRead';
import { FilterListService } from '../FilterListService';
import { MiscCostService } from '../MiscCostService';
import { SafetyCheckService } from '../SafetyCheckService';
import { ServiceAssignmentReportedTimeService } from '../ServiceAssignmentReportedTimeService';
import { TransactionService } from '../TransactionService';
import { isByPickList, readPendingLines } from '../transactions/pendingLines';
import { ViewTransactionService } from '../ViewTransactionService';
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
  const { name, tableid: mainTableId } = mainTable['@attributes'];
  const subTables = subtables.map((table) => table['@attributes']);
  const reads = await getAllForOffline({
    mainTableId,
    entityName: name,
    primaryKey: assignmentId,
    subTableIds: subTables.map(({ tableid }) => tableid),
    elementId,
  });
  requireAll(reads);
  if (reads[0]?.status !== 'fulfilled') return undefined;
  const names = [name, ...subTables.map((table) => table.name)];
  return Object.fromEntries(
    reads.flatMap((read, at) =>
      read.status === 'fulfilled' && read.value.body ? [[names[at], read.value.body as EntityRecord]] : [],
    ),
  );
}

/** Reads the lines that are still to be reported. Those that the technician picks can also be opened. */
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
      subTableIds: isByPickList(line) ? subTableIds : [],
    }),
  );
  requireAll((await Promise.all(reads)).flat());
}

async function readSafetyTasks(assignmentId: string): Promise<void> {
  await SafetyCheckService.fetchSafetyInspectionTasks(assignmentId, mode);
  const withRemarks = ServiceAssignmentLocalStorage.safetyInspectionGroup.get()?.FilterGroupID;
  if (withRemarks) await FilterListService.getContentAsShown(withRemarks, { P0: assignmentId }, { mode });
}

/** Reads the requests of the job that the back office may have refused. */
const readRequests = ({ ServiceOrderHead, ServiceAssignment }: EntityMap): Promise<unknown> =>
  ViewTransactionService.getTransactionsOfOperation(
    {
      orderNumber: String(ServiceOrderHead?.OrderNumber ?? ''),
      operationNumber: String(ServiceAssignment?.ServiceAssignmentNumber ?? ''),
    },
    mode,
  );

/** Reads what the checks ask about the machine of which the job's equipment is a part. */
const readStructure = (machineId: string): Promise<unknown> =>
  Promise.all([
    AsBuiltService.getHasPendingTransactions(machineId, mode),
    AsBuiltService.getAsBuiltData(machineId, mode),
  ]);

const wantsHistory = (): boolean =>
  !IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData') ||
  SettingsStore.getEnableServiceHistoryRetrieval();

/** Makes a read that is sent once for each id; no id, no read. */
function once(read: (id: string) => Promise<unknown>): (id: unknown) => Promise<unknown> | undefined {
  const known = new Map<string, Promise<unknown>>();
  return (id) => {
    if (!id) return undefined;
    const answer = known.get(String(id)) ?? read(String(id));
    known.set(String(id), answer);
    return answer;
  };
}

/**
 * Makes the function that reads one job. It gives whether the server has that job, and rejects when something is still
 * missing. What several jobs share is read once.
 */
export function jobReader(): (job: Job) => Promise<boolean> {
  const readHistory = once((id) => EquipmentServiceHistoryService.listByEquipmentID(id, mode));
  const readMachine = once(readStructure);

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
