// Reads ahead what the listed assignments need without a network; the core keeps the answers. Only what has come from
// the server is noted as done, so the next load tries the rest again.
import { announce } from 'tavrin-common/actions/announce';
import { EquipmentServiceHistoryAPI } from 'tavrin-common/api/EquipmentServiceHistoryAPI';
import { preReadSafetyTasks } from 'tavrin-common/batchdl/records/preReadSafetyTasks';
import { TableIDs } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { DialogDefinition } from 'tavrin-common/common/records/dialogs';
import { storedIdList, storedText } from 'tavrin-common/common/storage/LocalStore';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { promiseDelay } from 'tavrin-common/common/utils/PromiseUtils';
import { zelk } from 'tavrin-common/core/zelk';
import { DialogService } from 'tavrin-common/services/DialogService';
import { EquipmentMeterReadingService } from 'tavrin-common/services/EquipmentMeterReadingService';
import { getAllForOffline } from 'tavrin-common/services/entities/preRead';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { startOfToday } from 'tavrin-common/services/filterlists/contentRequest';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import type { AgendaRow } from '../../base/state/AgendaList';
import { type AgendaLoad, keysOf, type RowKeys, textIn } from './AgendaLoad';
import { keepChildLayouts } from './childLayouts';

/** The cards are drawn first. */
const HEAD_START_MS = 100;
const mode = 'WAIT_FOR_NETWORK';
const { assignmentIds: knownIds } = ServiceAssignmentLocalStorage;
const dueBrowseLists = storedIdList('KEY_DUE_BROWSE_LIST_IDS_STORAGE');

const isLimitedBySettings = (): boolean =>
  IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData');
const mayRead = ({ crmUserId }: AgendaLoad): boolean =>
  ZelkUtils.isServerUsable() && crmUserId === (UserLocalStorage.getCrmUserId() ?? '');
/** The server has nothing yet of an assignment that was made on this device. */
const serverRows = ({ rows }: AgendaLoad): AgendaRow[] => rows.filter((row) => !row.HasNoFilterContent);

async function readRecords(load: AgendaLoad, { maintables, subtables }: DialogDefinition): Promise<void> {
  const { name: entityName, tableid: mainTableId } = maintables.table['@attributes'];
  const subTableIds = subtables.table.map((table) => table['@attributes'].tableid);
  await inGroups(serverRows(load), async (row) => {
    const { PrimaryKey: primaryKey } = row;
    const isRead = storedText(`entityData_${primaryKey}`);
    if (isRead.get() || !mayRead(load)) return;
    const elementId = textIn(load, row, 'elementId');
    const reads = await getAllForOffline({ mainTableId, entityName, primaryKey, subTableIds, elementId });
    if (reads.every(({ status }) => status === 'fulfilled')) isRead.set('true');
  });
}

/** Reads what the status checks ask about, and the earlier work on the equipment. */
async function readOpenItems(load: AgendaLoad, assignments: readonly RowKeys[]): Promise<void> {
  const wantsHistory = !isLimitedBySettings() || SettingsStore.getEnableServiceHistoryRetrieval();
  const histories = new Map<string, Promise<unknown>>();
  await inGroups(assignments, async ({ assignmentId, equipmentId }) => {
    if (!mayRead(load)) return;
    if (wantsHistory && equipmentId && !histories.has(equipmentId))
      histories.set(
        equipmentId,
        EquipmentServiceHistoryAPI.getEquipmentServiceHistoryForOffline(equipmentId),
      );
    const answers = await Promise.all([
      EquipmentMeterReadingService.getReportedAssignmentMeterReading(assignmentId),
      TransactionService.prefetchUnreportedPendingLines(assignmentId, mode),
      TransactionService.fetchUnreportedCheckLists(assignmentId, mode),
      histories.get(equipmentId),
    ]);
    if (answers.every((answer) => zelk.originOf(answer) !== 'KEPT')) knownIds.add(assignmentId);
  });
}

/** Reads each assignment's safety tasks once, and once more when their list with remarks has become known since. */
async function readSafetyTasks(load: AgendaLoad): Promise<void> {
  const source = ServiceAssignmentLocalStorage.safetyInspectionGroup.get()?.FilterGroupID ?? 'true';
  await inGroups(serverRows(load), async ({ PrimaryKey }) => {
    const readFrom = storedText(`safetyTasks_${PrimaryKey}`);
    if (readFrom.get() === source || !mayRead(load)) return;
    if (await preReadSafetyTasks(PrimaryKey)) readFrom.set(source);
  });
}

/** Reads the lists from which the form's browse fields choose: all for new work, else those that have failed. */
async function readBrowseLists(dialog: DialogDefinition, hasNewWork: boolean): Promise<void> {
  const lists = DialogUtils.getListIds(dialog, ['FilterBrowseControl']);
  if (hasNewWork) dueBrowseLists.set(lists);
  for (const filterGroupId of lists.filter(dueBrowseLists.has))
    await announce(`prepareOffline - browse list ${filterGroupId}`, async () => {
      const [, { SubFilterList }] = await FilterListService.getFilterLayoutAndMetaData(filterGroupId);
      const filterId = SubFilterList?.[0]?.FilterID;
      await FilterListService.getFilterContent({ filterGroupId, filterId, mode }, { P8: startOfToday() });
      dueBrowseLists.remove(filterGroupId);
    });
}

function newAssignments(load: AgendaLoad): RowKeys[] {
  const seen = new Set(knownIds.get().map((id) => id.toUpperCase()));
  const keys = serverRows(load).flatMap((row) => keysOf(load, row) ?? []);
  return keys.filter(({ assignmentId }) => seen.size < seen.add(assignmentId.toUpperCase()).size);
}

async function readForm(): Promise<DialogDefinition | undefined> {
  const form = await announce('prepareOffline - Fetch Dialog error:', async () => {
    const { dialog } = await DialogService.getParsedDialogMeta(TableIDs.ServiceAssignment);
    await keepChildLayouts(dialog);
    return dialog;
  });
  return form.ok ? form.result : undefined;
}

async function prepare(load: AgendaLoad): Promise<void> {
  const dialog = await readForm();
  if (isLimitedBySettings() && SettingsStore.getStopFetchingDataAfterFilterResult()) return;
  await promiseDelay(HEAD_START_MS);
  if (!mayRead(load)) return;
  const assignments = newAssignments(load);
  await Promise.all([
    readSafetyTasks(load),
    readOpenItems(load, assignments),
    dialog && readRecords(load, dialog),
    dialog && readBrowseLists(dialog, assignments.length > 0),
  ]);
}

let newest: AgendaLoad | undefined;
let lastRun: Promise<unknown> = Promise.resolve();

/** Prepares one load at a time; of those that wait meanwhile only the newest counts. Never rejects. */
export async function prepareOffline(load: AgendaLoad): Promise<void> {
  newest = load;
  lastRun = lastRun.then(async () => {
    if (load === newest) await announce('prepareOffline', () => prepare(load));
  });
  await lastRun;
}
