import { typedEntries } from '../common/cache/typedEntries';
import { DialogGroupIDs, type InspectionValidationErrorTypes } from '../common/constants';
import { DialogUtils } from '../common/dialogs/DialogUtils';
import { readUserDefinedData } from '../common/dialogs/userDefinedData';
import type { ActionData } from '../common/dispatch/ActionData';
import { splitColumnName } from '../common/entities/entityMaps';
import type { DialogField, DialogGroup } from '../common/records/dialogs';
import type { FilterLayoutResponse, FilterRow } from '../common/records/lists';
import type { EntityMap, EntityRecord, EntriesPlace } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { SettingsStore } from './SettingsStore';
import { type ActionHandlers, type Relayed, Store } from './Store';

const VALUE = 'ServiceAssignmentElementValue';
const REPORTED_VALUE = `${VALUE}.ReportedValue` as const;
const REMARK = `${VALUE}.Remark` as const;

/** The records of one task, by table. */
export type SafetyTask = EntityMap & { readonly [VALUE]: EntityRecord };
/** Tasks by the key of the assignment's element, in the order of the list. */
export type TasksByElement = Readonly<Record<string, readonly SafetyTask[]>>;

interface ColumnFailure {
  readonly ErrorMessage: string | null;
  readonly ErrorType: InspectionValidationErrorTypes;
  readonly Empty: boolean;
}
/** What is wrong with a task: a message, or one for each column where the list has remarks. */
export type TaskFailure =
  | string
  | ({ readonly ServiceAssignmentElementID: string } & Readonly<
      Record<typeof REPORTED_VALUE, ColumnFailure>
    > &
      Readonly<Record<typeof REMARK, ColumnFailure & { readonly Mandatory: boolean }>>);
/** Failures by the key of the task's value record. */
export type TaskFailures = Readonly<Record<string, TaskFailure>>;

export interface EditableColumn {
  readonly columnName: string;
  /** The column that is shown at the right of the editable one. */
  readonly readOnlyColumnName?: string;
  /** The attributes of its field in the form for editing in the list. */
  readonly columnAttributes?: DialogField['@attributes'];
}
interface Edit {
  /** The key of the value record. */
  serviceAssignmentElementValueID: string;
  /** "Table.Column"; without one, the reported value. */
  columnName?: string;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The last three come with lists that have remarks. */
    FETCH_SAFETY_INSPECTION_SUCCESS: readonly [
      active?: TasksByElement,
      cancelled?: TasksByElement,
      newVersion?: TasksByElement,
      rows?: readonly FilterRow[],
      layout?: FilterLayoutResponse,
      columns?: readonly EditableColumn[],
    ];
    FETCH_SAFETY_INSPECTION_FAILED: undefined;
    ON_SAFETY_INSPECTION_ITEM_CHANGED: Edit & { reportValue: unknown };
    ON_SAFETY_CHECK_LIST_VALUE_SELECTED: Edit & { resultValue: EntityRecord };
    ON_SAFETY_CHECK_UPDATE_CHECK_LIST_CANCELLED: undefined;
    ON_SAFETY_CHECK_PASSED: undefined;
    ON_SAFETY_CHECK_FAILED: { failedSafetyInspectionIDs: TaskFailures; errorMessageList: readonly string[] };
    FETCH_SAFETY_NOTEBOOK_LOG_SUCCESS: readonly EntityRecord[];
    FETCH_SAFETY_NOTEBOOK_LOG_FAILED: undefined;
    FETCH_CODE_GROUPS_DONE: Readonly<Record<string, readonly EntityRecord[]>>;
    FETCH_CODE_GROUPS_FAILED: undefined;
  }
}

/** What was entered, by the key of the value record and the column. */
type Entries = Readonly<Record<string, Readonly<Record<string, unknown>>>>;

const empty = () => ({
  place: [null] as EntriesPlace,
  /** Whether all tasks are reported anew: what was reported before does not show. */
  beginsEmpty: false,
  /** Whether a check that begins empty was reported before. */
  isRepeated: false,
  entries: {} as Entries,
  active: {} as TasksByElement,
  cancelled: {} as TasksByElement,
  newVersion: {} as TasksByElement,
  /** The keys of the values that were reported before and are changed or emptied in this check, in upper case. */
  changed: new Set<string>(),
  eventLog: [] as readonly EntityRecord[],
  failures: null as TaskFailures | null,
  rows: null as readonly FilterRow[] | null,
  layout: null as FilterLayoutResponse | null,
  codeGroups: null as Readonly<Record<string, readonly EntityRecord[]>> | null,
  dialogGroups: null as readonly DialogGroup[] | null,
  columns: null as readonly EditableColumn[] | null,
});

interface Events extends Relayed<'ON_SAFETY_CHECK_PASSED'> {
  ON_SAFETY_CHECK_LIST_VALUE_SELECTED: EntityRecord;
  ON_SAFETY_CHECK_FAILED: readonly string[];
  FETCH_SAFETY_INSPECTION_SUCCESS: undefined;
  FETCH_SAFETY_INSPECTION_FAILED: undefined;
  ON_SAFETY_CHECK_VALUE_CHANGED: undefined;
  ON_SAFETY_CHECK_UPDATE_CHECK_LIST_CANCELLED: undefined;
  FETCH_SAFETY_NOTEBOOK_LOG_SUCCESS: undefined;
  FETCH_SAFETY_NOTEBOOK_LOG_FAILED: undefined;
  FETCH_DIALOG_FOR_INLINE_EDIT_DONE: undefined;
  FETCH_DIALOG_FOR_INLINE_EDIT_FAILED: undefined;
  FETCH_CODE_GROUPS_DONE: undefined;
  FETCH_CODE_GROUPS_FAILED: undefined;
}

type Unheard =
  | 'FETCH_CODE_GROUPS_DONE'
  | 'FETCH_CODE_GROUPS_FAILED'
  | 'FETCH_DIALOG_FOR_INLINE_EDIT_DONE'
  | 'FETCH_DIALOG_FOR_INLINE_EDIT_FAILED'
  | 'FETCH_SAFETY_INSPECTION_FAILED'
  | 'FETCH_SAFETY_INSPECTION_SUCCESS'
  | 'FETCH_SAFETY_NOTEBOOK_LOG_FAILED'
  | 'FETCH_SAFETY_NOTEBOOK_LOG_SUCCESS'
  | 'ON_SAFETY_CHECK_FAILED'
  | 'ON_SAFETY_CHECK_LIST_VALUE_SELECTED';

/** The safety check that a technician fills in before work starts. */
class SafetyCheck extends Store<Events, Unheard> {
  readonly #state = this.hold(empty);

  getSafetyCheckList(): TasksByElement {
    return this.#state.active;
  }
  getCancelledSafetyCheckList(): TasksByElement {
    return this.#state.cancelled;
  }
  getNewVersionSafetyCheckList(): TasksByElement {
    return this.#state.newVersion;
  }
  isRepeated(): boolean {
    return this.#state.isRepeated;
  }
  /** What the last check found wrong; null when none has failed. */
  getFailedSafetyInspectionIDs(): TaskFailures | null {
    return this.#state.failures;
  }
  getFilterRow(): readonly FilterRow[] | null {
    return this.#state.rows;
  }
  getSafetyCheckLayout(): FilterLayoutResponse | null {
    return this.#state.layout;
  }
  getSafetyCheckFilterCodeGroups(): Readonly<Record<string, readonly EntityRecord[]>> | null {
    return this.#state.codeGroups;
  }
  getDialogGroup(): readonly DialogGroup[] | null {
    return this.#state.dialogGroups;
  }
  /** Gives the editable columns with their attributes from the form, once that is there. */
  getEditableColumns(): readonly EditableColumn[] | null {
    const { columns, dialogGroups } = this.#state;
    const attributesOf = (name: string) =>
      DialogUtils.getColumnAttributesFromDialogFilterGroup(dialogGroups, name);
    return (
      columns?.map((column) => ({ ...column, columnAttributes: attributesOf(column.columnName) })) ?? null
    );
  }
  /** Begins the check of an assignment, with what was entered before the app was ended. */
  open(assignmentId: string, beginsEmpty: boolean): void {
    this.clear();
    const place: EntriesPlace = [`SAFETY CHECK ${assignmentId.toUpperCase()}`];
    this.#state.set({ place, beginsEmpty, entries: typedEntries.read<Entries>(place) ?? {} });
  }
  /** The check no longer shows. What was entered stays with its assignment. */
  clear(): void {
    this.#state.reset();
  }
  hasEntries(): boolean {
    return Object.keys(this.#state.entries).length > 0;
  }
  dropEntries(): void {
    this.#setEntries({});
  }
  #setEntries(entries: Entries): void {
    this.#state.set({ entries });
    typedEntries.write(this.#state.place, entries);
  }
  get #taskColumns(): readonly string[] {
    return this.#state.columns?.map(({ columnName }) => columnName) ?? [REPORTED_VALUE];
  }
  /**
   * Gives the columns of the task that this check reports, as "Table.Column": those into which something was entered, or all
   * of a task that is reported anew.
   */
  getReportedColumns(valueKey: string): readonly string[] {
    if (this.#state.beginsEmpty) return this.#taskColumns;
    return Object.entries(this.#state.entries).flatMap(([key, entered]) =>
      StringUtils.equalsIgnoreCase(key, valueKey) ? Object.keys(entered) : [],
    );
  }
  /** Whether the task had a value that the technician has taken out or not reported anew, if it has none now. */
  isEmptied(valueKey: string): boolean {
    return this.#state.changed.has(valueKey.toUpperCase());
  }

  /** `isStillWrong`: what the last check said of the value goes on to hold. */
  updateReportedValue(
    value: unknown,
    valueKey: string,
    column: string = REPORTED_VALUE,
    isStillWrong = false,
  ): void {
    this.#enter(value, valueKey, column);
    const { entries } = this.#state;
    this.#setEntries({ ...entries, [valueKey]: { ...entries[valueKey], [column]: value } });
    if (!isStillWrong) this.removeFailedSafetyInspectionID(valueKey, column);
    this.emit('ON_SAFETY_CHECK_VALUE_CHANGED');
  }
  #enter(value: unknown, valueKey: string, column: string): void {
    const tasks = Object.values(this.#state.active).flat();
    const record = tasks.find((task) => task[VALUE].PrimaryKey === valueKey)?.[VALUE];
    if (!record) return;
    if (column === REPORTED_VALUE && !StringUtils.isEmpty(record.ReportedValue))
      this.#state.changed.add(valueKey.toUpperCase());
    record[splitColumnName(column)[1]] = value;
  }
  /** Where the list has remarks, the other column of the task keeps its message. */
  removeFailedSafetyInspectionID(valueKey: string, column: string = REPORTED_VALUE): void {
    const failures = Object.entries(this.#state.failures ?? {}).flatMap(([key, failure]) => {
      if (key.toUpperCase() !== valueKey.toUpperCase()) return [[key, failure]];
      if (typeof failure === 'string') return [];
      if (column !== REPORTED_VALUE && column !== REMARK) return [[key, failure]];
      return [[key, { ...failure, [column]: { ...failure[column], ErrorMessage: null } }]];
    });
    this.#state.set({ failures: Object.fromEntries(failures) });
  }

  /** Gives the groups of the form, without that of the inspection tasks. */
  filterDialogGroup({ dialog }: ActionData['FETCH_DIALOG_FOR_INLINE_EDIT_DONE']): readonly DialogGroup[] {
    return dialog.groups.group.filter(
      (group) => group['@attributes'].id.toUpperCase() !== DialogGroupIDs.INSPECTION_TASKS,
    );
  }
  /** Which columns the list lets edit: the extra rules of the form's field that shows it. */
  processEditableColumns(field: { readonly FieldAttributes: unknown }): readonly EditableColumn[] | null {
    const { type, userdefineddata } = (field.FieldAttributes ?? {}) as Partial<Record<string, string>>;
    const { type: kind, Col, ReadOnlyRightColumn } = readUserDefinedData(userdefineddata) ?? {};
    if (type !== 'EditableFilterControl' || kind !== '@EditFilterList') return null;
    const readOnly = [ReadOnlyRightColumn].flat();
    return [Col ?? []].flat().map((name, index) => ({
      columnName: String(name),
      readOnlyColumnName: String(readOnly[index] ?? '').trim() || undefined,
    }));
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_SAFETY_INSPECTION_SUCCESS: ([active, cancelled, newVersion, rows, layout, columns]) => {
      this.#state.set({
        active: active ?? {},
        cancelled: cancelled ?? {},
        newVersion: newVersion ?? {},
        rows: rows ?? null,
        layout: layout ?? null,
        columns: columns ?? null,
      });
      if (this.#state.beginsEmpty) {
        const tasks = Object.values(this.#state.active).flat();
        this.#state.set({
          isRepeated: tasks.some((task) => !StringUtils.isEmpty(task[VALUE].ReportedValue)),
        });
        for (const task of tasks)
          for (const column of this.#taskColumns) this.#enter('', String(task[VALUE].PrimaryKey), column);
      }
      for (const [valueKey, values] of Object.entries(this.#state.entries))
        for (const [column, value] of Object.entries(values)) this.#enter(value, valueKey, column);
      this.emit('FETCH_SAFETY_INSPECTION_SUCCESS');
    },
    FETCH_SAFETY_INSPECTION_FAILED: () => {
      this.#state.set({ active: {} });
      this.emit('FETCH_SAFETY_INSPECTION_FAILED');
    },

    ON_SAFETY_INSPECTION_ITEM_CHANGED: ({ reportValue, serviceAssignmentElementValueID, columnName }) =>
      this.updateReportedValue(reportValue, serviceAssignmentElementValueID, columnName),
    ON_SAFETY_CHECK_LIST_VALUE_SELECTED: ({ resultValue, serviceAssignmentElementValueID, columnName }) => {
      this.updateReportedValue(resultValue.ExpectedValue, serviceAssignmentElementValueID, columnName);
      this.emit('ON_SAFETY_CHECK_LIST_VALUE_SELECTED', resultValue);
    },
    ON_SAFETY_CHECK_UPDATE_CHECK_LIST_CANCELLED: () => {
      this.clear();
      this.emit('ON_SAFETY_CHECK_UPDATE_CHECK_LIST_CANCELLED');
    },
    ON_SAFETY_CHECK_PASSED: () => {
      this.dropEntries();
      this.emit('ON_SAFETY_CHECK_PASSED');
    },
    ON_SAFETY_CHECK_FAILED: ({ failedSafetyInspectionIDs, errorMessageList }) => {
      this.#state.set({ failures: failedSafetyInspectionIDs });
      this.removeEditableColumnValues(failedSafetyInspectionIDs);
      this.emit('ON_SAFETY_CHECK_FAILED', errorMessageList);
    },

    FETCH_SAFETY_NOTEBOOK_LOG_SUCCESS: (eventLog) => {
      this.#state.set({ eventLog });
      this.emit('FETCH_SAFETY_NOTEBOOK_LOG_SUCCESS');
    },
    FETCH_SAFETY_NOTEBOOK_LOG_FAILED: () => {
      this.#state.set({ eventLog: [] });
      this.emit('FETCH_SAFETY_NOTEBOOK_LOG_FAILED');
    },

    FETCH_DIALOG_FOR_INLINE_EDIT_DONE: (answer) => {
      this.#state.set({ dialogGroups: this.filterDialogGroup(answer) });
      this.emit('FETCH_DIALOG_FOR_INLINE_EDIT_DONE');
    },
    FETCH_DIALOG_FOR_INLINE_EDIT_FAILED: () => {
      this.#state.set({ dialogGroups: null });
      this.emit('FETCH_DIALOG_FOR_INLINE_EDIT_FAILED');
    },
    FETCH_CODE_GROUPS_DONE: (codeGroups) => {
      this.#state.set({ codeGroups });
      this.emit('FETCH_CODE_GROUPS_DONE');
    },
    FETCH_CODE_GROUPS_FAILED: () => {
      this.#state.set({ codeGroups: null });
      this.emit('FETCH_CODE_GROUPS_FAILED');
    },
  };

  /** A remark explains one value: after a value that failed, the technician writes another. */
  removeEditableColumnValues(failures: TaskFailures): void {
    if (!SettingsStore.getReportSafetyInspectionTaskFailed()) return;
    for (const [key, failure] of Object.entries(failures)) {
      if (typeof failure === 'string') continue;
      if (['MISMATCH', 'OUTOFRANGE'].includes(failure[REPORTED_VALUE].ErrorType))
        this.updateReportedValue('', key, REMARK, true);
    }
  }

  // This app uses nothing of what follows.
  getSafetyEventLog(): readonly EntityRecord[] {
    return this.#state.eventLog;
  }
}
export const SafetyCheckStore = new SafetyCheck();
