// What the screen reads beside its form's record: the list row, and what the device knows of the assignment.
import { announce } from 'tavrin-common/actions/announce';
import { DetailDataActionCreator } from 'tavrin-common/actions/DetailDataActionCreator';
import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { knownRefusals, refusalsOfJob } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TableIDs, TransactionType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { storeChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { isRefused } from 'tavrin-common/common/lists/transactionStatus';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParamLocalStorage } from 'tavrin-common/common/storage/ParamLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { environment } from 'tavrin-common/core/environment';
import { askedAtOf } from 'tavrin-common/core/read/answerOrigin';
import { CancelEntityStore } from 'tavrin-common/stores/CancelEntityStore';
import { DetailDataStore } from 'tavrin-common/stores/DetailDataStore';
import { SafetyCheckStore } from 'tavrin-common/stores/SafetyCheckStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { readTableNames } from '../base/basedata/tableDescriptions';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { type AssignmentSummary, readAssignmentSummary } from '../base/state/assignmentSummary';
import { readEarliestStart } from '../rules/time/minimumDates';
import { LeftPanelActionCreator } from './assignment/LeftPanelActionCreator';
import { isShown } from './records/leaveDetail';
import { readReportsForEdits } from './records/reportsOfAgenda';

/** What a technician reports on outside a job. */
const MACHINE_TABLES: readonly string[] = [TableIDs.Equipment, TableIDs.EquipmentMeter];
const CARD_TABLES = [TableIDs.ServiceAssignment, TableIDs.Account, TableIDs.Contact, TableIDs.Equipment];

export interface Surroundings {
  /** The names of the tables, by their ids. */
  readonly tableNames: Readonly<Record<string, string>>;
  /** The row from which the record was opened. A new record has that of the record to which it is added. */
  readonly list?: LayoutAndContent;
  readonly codes?: readonly EntityRecord[];
  readonly summary?: AssignmentSummary;
  readonly earliestStart?: Record<string, number>;
  readonly lastChangeStatusDate?: number;
  readonly hasUnreportedSafetyCheck: boolean;
  /** What the office has refused of the job and nobody has mended, by the names of the requests. */
  readonly refused: readonly string[];
}

/** Keeps the surroundings of one record up to date. What cannot be read again stays as it was. */
export class SurroundingsLoader {
  known: Surroundings = {
    tableNames: {},
    summary: readAssignmentSummary(),
    hasUnreportedSafetyCheck: false,
    refused: [],
  };
  readonly #route: DetailRoute;
  readonly #onChange: () => void;
  /** The last reading of the job's part of the server's log. */
  #log?: { readonly askedAt: number; readonly isRead: Promise<unknown> };

  constructor(route: DetailRoute, onChange: () => void) {
    this.#route = route;
    this.#onChange = onChange;
    this.known = { ...this.known, ...this.#ownRow() };
  }

  start(): () => void {
    const checkSafety = (): void => void this.#checkSafety();
    const checkSafetyAnew = (): void => {
      this.#learn({ hasUnreportedSafetyCheck: false });
      checkSafety();
    };
    const stops = [
      listen(DetailDataStore, { CHANGE_EVENT: () => void this.#showRow() }),
      listen(CancelEntityStore, { CANCEL_ENTITY_SUCCESS: checkSafety, CANCEL_ENTITY_FAILED: checkSafety }),
      listen(SafetyCheckStore, {
        ON_SAFETY_CHECK_PASSED: checkSafetyAnew,
        ON_SAFETY_CHECK_UPDATE_CHECK_LIST_CANCELLED: checkSafetyAnew,
      }),
      readReportsForEdits(),
    ];
    void this.#readTableNames();
    // A save asks what was refused, also without a network.
    const isOfMachine = MACHINE_TABLES.includes(this.#route.mainTableId) && !readAssignmentSummary();
    if (isOfMachine || this.#route.isFromTransaction) void refusalsOfJob(undefined);
    void this.#showRow().then(() => this.readRow('device'));
    if (this.#isAssignment && SettingsStore.getSelectedInspectionSkillCodes()?.length) checkSafety();
    if (
      this.#route.mainTableId === TableIDs.ServiceAssignmentReportedTime &&
      ParamLocalStorage.getParentKey()
    )
      void ServiceAssignmentReportedTimeActionCreator.fetchServiceAssignmentReportedTimeEntries(
        ParamLocalStorage.getParentKey(),
      );
    return () => {
      for (const stop of stops) stop();
    };
  }

  /** Reads the record's row again. Without a new one, the old one is shown with what the device has learnt since. */
  async readRow(from: 'device' | 'server'): Promise<void> {
    const { primaryKey, filterGroupId } = this.#route;
    // A transaction is opened without a row, and has no list to ask for one.
    if (!isShown(this.#route) || DetailDataStore.getData().isTempData) return;
    const params = ParamLocalStorage.getAllPrevParams();
    const outcome =
      primaryKey && filterGroupId
        ? await DetailDataActionCreator.updateFilter(primaryKey, filterGroupId, params, from === 'device')
        : undefined;
    if (!outcome?.ok) await this.#showRow();
  }

  get #isAssignment(): boolean {
    return this.#route.mainTableId === TableIDs.ServiceAssignment;
  }
  #learn(facts: Partial<Surroundings>): void {
    this.known = { ...this.known, ...facts };
    this.#onChange();
  }

  /** The row of the next record lies on the stack a moment before its screen shows. */
  #ownRow(): Partial<Surroundings> {
    const { primaryKey, mergedFilter: list, codeIds } = DetailDataStore.getData();
    const own = this.#route.primaryKey;
    if (own && primaryKey && !StringUtils.equalsIgnoreCase(own, primaryKey)) return {};
    if (!list.Layout || !list.Content?.FilterRow.length || list === this.known.list) return {};
    return { list, codes: codeIds };
  }

  async #showRow(): Promise<void> {
    if (!isShown(this.#route)) return;
    this.#learn(this.#ownRow());
    const { list, codes = [] } = this.known;
    // The job may have been given another machine since it was opened, and its lists are about that.
    if (this.#isAssignment) storeChildFilterParameters(list?.Layout, list?.Content?.FilterRow[0], false);
    if (list)
      await LeftPanelActionCreator.fetchChildFilterLayoutAndContentWithEntityIdDone(
        list.Layout.FilterGroupID,
        list,
        codes,
      );
    const summary = readAssignmentSummary();
    this.#learn({ summary });
    if (!summary) return;
    void this.#readRefusals(summary); // asks the server, for which nothing else may wait
    await Promise.all([this.#readLastStatusChange(summary), this.#readEarliestStart(summary)]);
  }

  /**
   * The server's log is asked only where the job's row tells of a refusal, and not again for a row that is older. Its copy on
   * the device also serves a save, which asks what was refused without a network too.
   */
  async #readRefusals(summary: AssignmentSummary): Promise<void> {
    if (!this.#isAssignment) return;
    const toldAt = askedAtOf(this.known.list?.Content?.FilterRow[0]);
    if (isRefused(summary) && (!this.#log || toldAt > this.#log.askedAt))
      this.#log = { askedAt: environment.now(), isRead: refusalsOfJob(summary) };
    await this.#log?.isRead;
    const refusals = await knownRefusals(summary);
    const types = new Set(refusals.map(({ type }) => type));
    const kinds = Object.values(TransactionType).filter(({ Value }) => types.has(Value));
    if (summary === this.known.summary) this.#learn({ refused: kinds.map(({ Name }) => Name) });
  }

  async #readEarliestStart(summary: AssignmentSummary): Promise<void> {
    if (!this.#isAssignment)
      this.#learn({
        earliestStart: await readEarliestStart({
          assignmentId: String(summary.serviceAssignmentID),
          elementId: String(summary.serviceAssignmentElementId),
          plannedStart: summary.plannedStartDate,
        }),
      });
  }

  async #readTableNames(): Promise<void> {
    const tableIds = this.#isAssignment ? CARD_TABLES : [this.#route.mainTableId];
    const names = await announce('SurroundingsLoader - table names', () => readTableNames(tableIds));
    if (names.ok) this.#learn({ tableNames: names.result });
  }

  async #readLastStatusChange({ serviceAssignmentID, serviceAssignmentElementId }: AssignmentSummary) {
    const userId = UserLocalStorage.getCrmUserId();
    if (!serviceAssignmentID || !userId) return;
    const pair = { assignmentId: String(serviceAssignmentID), elementId: String(serviceAssignmentElementId) };
    const changes = await announce('SurroundingsLoader - status time', () =>
      LocalCache.getMaxChangeStatusDatePerId([pair], userId),
    );
    const latest = changes.ok && changes.result[0]?.ChangeStatusDate;
    if (latest) this.#learn({ lastChangeStatusDate: DateUtils.utcDateTimeToEpochTime(latest) ?? undefined });
  }

  async #checkSafety(): Promise<void> {
    const assignmentId = ParamLocalStorage.getParentKey();
    if (!assignmentId) return;
    const tasks = await announce('SurroundingsLoader - safety tasks', () =>
      SafetyCheckActionCreator.fetchUnreportedSafetyInspectionTasks(assignmentId),
    );
    if (tasks.ok) this.#learn({ hasUnreportedSafetyCheck: tasks.result.length > 0 });
  }
}
