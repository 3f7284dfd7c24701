// Reads ahead all that a job's form and its status checks ask the server; the core keeps the answers. A check without
// an answer lets the work pass unquestioned, so whatever a check reads belongs here too.
import { TableIDs } from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { DialogTable } from '../../common/records/dialogs';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import type { ReadMode, RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { SettingsStore } from '../../stores/SettingsStore';
import { AsBuiltService } from '../AsBuiltService';
import { DialogService, subTableRequest } from '../DialogService';
import { EquipmentMeterReadingService } from '../EquipmentMeterReadingService';
import { EquipmentServiceHistoryService } from '../EquipmentServiceHistoryService';
import { getAllForOffline, recordRequest } from '../entities/preRead';
import { FilterListService } from '../FilterListService';
import { MiscCostService } from '../MiscCostService';
import { SafetyCheckService } from '../SafetyCheckService';
import { ServiceAssignmentReportedTimeService } from '../ServiceAssignmentReportedTimeService';
import { TransactionService } from '../TransactionService';
import { isByPickList, readPendingLines } from '../transactions/pendingLines';
import { ViewTransactionService } from '../ViewTransactionService';
import { WebAPIExecutor } from '../WebAPIExecutor';
import { requireAll } from './requireAll';

export interface Job {
  readonly assignmentId: string;
  readonly elementId?: string | null;
  readonly equipmentId?: string | null;
}

const mode: ReadMode = 'TAKE_ALONG';

/** Records that jobs refer to, such as their order or machine, by table and key. */
type Referred = Map<string, Promise<EntityRecord | undefined>>;

/**
 * Reads the job's records as its form does; undefined when the server refuses the job itself. A record that an earlier
 * job has referred to is not asked for again.
 */
async function readRecords(
  { assignmentId, elementId }: Job,
  referred: Referred,
): Promise<EntityMap | undefined> {
  const { mainTable, subtables } = await DialogService.getDialogTables(TableIDs.ServiceAssignment);
  const { name: entityName, tableid: mainTableId } = mainTable['@attributes'];
  const read = (request: RequestOptions) =>
    WebAPIExecutor.getRequest<EntityRecord | null>({ ...request, zelk: { ...request.zelk, mode } });
  const [main] = await Promise.allSettled([read(recordRequest(entityName, assignmentId))]);
  requireAll([main]);
  if (main.status !== 'fulfilled' || !main.value) return undefined;

  const records: EntityMap = { [entityName]: main.value };
  const readSubTable = async ({ name, tableid }: DialogTable['@attributes']): Promise<void> => {
    const request = subTableRequest(mainTableId, assignmentId, tableid, elementId);
    const key = main.value?.[`${name}ID`];
    const known = key ? await referred.get(`${name} ${key}`) : undefined;
    if (known) await zelk.cache.keep(request, known);
    const reading = known ? Promise.resolve(known) : read(request);
    if (key && !known)
      referred.set(
        `${name} ${key}`,
        reading.then(
          (record) => (record?.PrimaryKey === key ? record : undefined),
          () => undefined,
        ),
      );
    const record = await reading;
    if (record) records[name] = record;
  };
  requireAll(await Promise.allSettled(subtables.map((table) => readSubTable(table['@attributes']))));
  return records;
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
      internalOrderNumber: String(ServiceOrderHead?.InternalOrderNumber ?? ''),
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
  const referred: Referred = new Map();
  const readHistory = once((id) => EquipmentServiceHistoryService.listByEquipmentID(id, mode));
  const readMachine = once(readStructure);

  return async (job) => {
    const { assignmentId } = job;
    const records = await readRecords(job, referred);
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
