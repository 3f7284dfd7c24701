import type { EntitySyncStatus } from '../common/constants';
import { DialogTriggerMap } from '../common/dialogs/DialogTriggerMap';
import type { ActionData } from '../common/dispatch/ActionData';
import { getCodeGroupIDs } from '../common/lists/rowValues';
import type { EntityMap, EntityRecord, ParamMap, RecordReading } from '../common/records/uploads';
import { unchanged } from '../common/utils/unchanged';
import { messageOf } from '../core/messageOf';
import { type ChildList, ChildLists, type EditableColumns } from './detail/ChildLists';
import type { DetailEvents } from './detail/DetailEvents';
import { readEntityList } from './detail/entityList';
import { FieldErrors, type FormFieldError } from './detail/FieldErrors';
import { OpenForm } from './detail/OpenForm';
import type { ActionHandlers } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_ALL_BASEDATA_ENTITY_DONE: { entityData: EntityMap };
    FETCH_ALL_BASEDATA_ENTITY_FAILED: { error: unknown };
    CREATE_ENTITY_FAILED: { error: unknown };
    CREATE_MULTIPLE_ENTITY_FAILED: { error: unknown };
    CREATE_SERVICEASSIGNMENTENTITY_FAILED: { error: unknown };
    CREATE_NEW_TIME_REPORT_ENTITY_FAILED: undefined;
    CREATE_MISC_COST_ENTITY_FAILED: undefined;
    /** Base-data rows from which a browse field of the form takes its items. */
    FETCH_TABLEDATA_DONE: { tableName: string; tableData: readonly EntityRecord[] };
    INSPECTION_LIST_DISPLAYED: { filterGroupId: string };
    EQUIPMENT_METER_LIST_DISPLAYED: undefined;
    REGISTER_EDITABLE_LIST: { filterGroupId: string; editableColumn: EditableColumns | null };
    REMOVE_EDITABLE_LIST: { filterGroupId: string };
    ITEM_NOT_EXIST_STILL_PROCEED: undefined;
    DISCARD_VALUES_AND_NOT_PROCEED: undefined;
    SET_IS_SAVING_REPORT_TIME: boolean;
    SET_AND_PROCESS_SAVING_REPORT_TIME: {
      isSavingReportTime: boolean;
      isWoStatusCorrectFromReportedTime: boolean;
    };
    ON_AS_BUILT_REMOVE_INSTALL_CANCEL: boolean;
  }
}
type Codes = Readonly<Record<string, readonly EntityRecord[]>>;

/**
 * The detail form that is open; there is one at a time.
 *
 *   clearEntities ─► DIALOG_LOADED ─► codes ─► ALL_ENTITIES_FETCHED ─► changes ─► ENTITY_UPDATED ─► clearAll
 */
class Detail extends OpenForm {
  readonly #state = this.hold(() => ({
    lists: new ChildLists(),
    errors: new FieldErrors(),
    errorsByTable: new Map<string, readonly FormFieldError[]>(),
    pairColumns: new Map<string, EntityRecord>(),
    codeGroups: {} as Codes,
    browseItems: {} as Codes,
    cacheStatus: null as EntitySyncStatus | null,
    childFilterParameters: null as ParamMap | null,
    isEditMode: false,
    /** The record is to be edited as soon as the server has answered. */
    isEditWanted: false,
    isSavingReportTime: false,
    isAsBuiltDialogOpen: false,
  }));

  /** The record goes, the form stays. */
  clearEntities(): void {
    this.setEntities({});
    this.setPurpose();
    this.#state.set({ cacheStatus: null, childFilterParameters: null });
    this.#state.lists.clear();
    this.emit('CHILD_FILTER_DATA_CLEARED');
  }
  /** The record goes, and what was typed with its edit. Before that goes on, it stays with the record. */
  clear(): void {
    if (this.#state.isEditMode) this.clearDeltaEntityValueMap();
    this.#close();
  }
  #close(): void {
    this.clearEntities();
    this.clearFieldErrors();
    this.#state.pairColumns.clear();
    DialogTriggerMap.clearDialogTriggerMap();
    if (this.#state.isEditMode) this.setIsEditMode(false);
    this.emit('DETAIL_CLEARED');
  }
  /** The form goes too. */
  clearAll(): void {
    this.clearDeltaEntityValueMap();
    this.#closeForm();
  }
  /** Whoever leaves an edit has given it up. A record that was left before its edit went on keeps what was typed. */
  #leaveForm(): void {
    if (this.#state.isEditMode) this.clearAll();
    else this.#closeForm();
  }
  /** What was typed stays with its record, which then opens in edit mode again. */
  #closeForm(): void {
    this.setDialog(null);
    this.forgetHeaderText();
    this.#state.reset('codeGroups', 'browseItems', 'errorsByTable');
    this.#close();
  }

  /** The status of the change that is still on this device; null when there is none. */
  getCacheStatus(): EntitySyncStatus | null {
    return this.#state.cacheStatus;
  }
  /** What the record's child lists are filtered by. */
  getChildFilterParameters(): ParamMap | null {
    return this.#state.childFilterParameters;
  }
  /** The form's codes, by the id of their group. */
  getCodeGroups(): Codes {
    return this.#state.codeGroups;
  }

  isEditMode(): boolean {
    return this.#state.isEditMode;
  }
  /** Said also when it stays the same: a screen's own copy may differ. An edit waits until the record is there for good. */
  setIsEditMode(flag: boolean): void {
    const mustWait = flag && Boolean(this.getReading().isPreliminary);
    this.#state.set({ isEditMode: flag && !mustWait, isEditWanted: mustWait });
    this.emit('IS_EDIT_MODE_CHANGED');
  }
  getIsSavingReportTime(): boolean {
    return this.#state.isSavingReportTime;
  }
  getIsAsBuiltStructureModalDialogOpen(): boolean {
    return this.#state.isAsBuiltDialogOpen;
  }

  getFieldErrors(): readonly FormFieldError[] {
    return this.#state.errors.list;
  }
  addFieldError(error: FormFieldError): void {
    this.#sayErrors(this.#state.errors.add(error));
  }
  removeFieldError(controlName: string): void {
    this.#sayErrors(this.#state.errors.remove(controlName));
  }
  /** Has the form mark the fields of these columns, until one that the refusal is about is changed. */
  refuseFields(refused: DetailEvents['FIELDS_REFUSED']): void {
    this.emit('FIELDS_REFUSED', refused);
  }
  /** Says which field has found an error of its own, and what; undefined when none has. */
  getFieldErrorText(): string | undefined {
    const [error] = this.getFieldErrors();
    if (!error) return undefined;
    return error.label ? `${error.label}: ${error.errorMessage}` : error.errorMessage;
  }
  /** Has the form show the first field that has found an error of its own, and says which; undefined when none has. */
  refuseFieldError(): string | undefined {
    const [error] = this.getFieldErrors();
    if (error) this.refuseFields({ columns: [error.controlName], text: error.errorMessage });
    return this.getFieldErrorText();
  }
  clearFieldErrors(): void {
    this.#sayErrors(this.#state.errors.clear());
  }
  #sayErrors(isChanged: boolean): void {
    if (isChanged) this.emit('FIELD_ERRORS_CHANGED', { fieldErrors: this.#state.errors.list });
  }
  /** Keeps a record's field errors for the way back from a record within this one. */
  setParentEntityFieldErrors(mainTableName: string, fieldErrors: readonly FormFieldError[]): void {
    this.#state.errorsByTable.set(mainTableName, fieldErrors);
    this.changed();
  }
  getParentEntityFieldErrorsByCurrentTable(): readonly FormFieldError[] {
    return this.#state.errorsByTable.get(this.getMainTableName() ?? '') ?? [];
  }

  /** What a search field sets in the column that it is paired with. */
  getPairColumn(columnName: string): EntityRecord | undefined {
    return this.#state.pairColumns.get(columnName);
  }
  setPairColumn(columnName: string, pair: EntityRecord): void {
    this.#state.pairColumns.set(columnName, { ...this.#state.pairColumns.get(columnName), ...pair });
    this.changed();
  }

  getChildFilterLayoutAndContent(filterGroupId: string): ChildList | undefined {
    return this.#state.lists.get(filterGroupId);
  }
  getEditableColumn(filterGroupId: string): EditableColumns | null {
    return this.#state.lists.getEditableColumn(filterGroupId);
  }
  /** The child list that is shown for typing into it. */
  getServiceAssignmentFilterGroupId(): string | null {
    return this.#state.lists.editableListId;
  }

  emitParseDialogError(groupName: string, fieldName: string): void {
    this.emit('PARSE_DIALOG_FAILED', { groupName, fieldName });
  }
  emitInspectionListRemoved(): void {
    this.emit('IS_INSPECTION_LIST_DISPLAYED', false);
  }
  emitMaterialListDisplayed(): void {
    this.emit('IS_MATERIAL_LIST_DISPLAYED', true);
  }
  emitMaterialListRemoved(): void {
    this.emit('IS_MATERIAL_LIST_DISPLAYED', false);
  }
  emitEquipmentMeterListRemoved(): void {
    this.emit('IS_EQUIPMENT_METER_LIST_DISPLAYED', false);
  }

  readonly #loaded = (
    entities: EntityMap,
    cacheStatus: EntitySyncStatus | null = null,
    childFilterParameters: ParamMap | null = null,
    reading: RecordReading = {},
  ): void => {
    this.#state.set({ cacheStatus, childFilterParameters });
    this.setEntities(entities, reading);
    // The form reads which tabs there are as soon as it hears of the record.
    this.evaluateTriggers('onload', entities);
    const { isEditWanted } = this.#state;
    this.emit('ALL_ENTITIES_FETCHED');
    if (isEditWanted && !reading.isPreliminary && !this.#state.isEditMode) this.setIsEditMode(true);
  };
  readonly #created = ({ entityName, entityData }: ActionData['CREATE_ENTITY_DONE']): void =>
    this.#loaded(
      Array.isArray(entityData)
        ? readEntityList(entityData, this.getDialog())
        : { [entityName]: entityData as EntityRecord },
    );
  readonly #notLoaded = (failure?: { error: unknown }): void => {
    this.emit('MAINTABLE_ENTITY_FETCH_FAILED', failure?.error);
  };
  readonly #saved = (): void => {
    this.emit('ENTITY_UPDATED');
  };
  readonly #notSaved = ({ error }: { error: unknown }): void => {
    this.emit('ENTITY_UPDATE_FAILED', messageOf(error));
  };

  protected override readonly handlers: ActionHandlers = {
    USER_CHANGED: () => DialogTriggerMap.clearDialogTriggerMap(),
    PREFETCH_STARTED: () => this.#closeForm(),
    SCREEN_LEFT: () => this.#leaveForm(),
    DETAIL_LEFT: () => this.#leaveForm(),
    // A record that opens within another may start from that one's values.
    GO_TO_DETAIL: ({ from }) => {
      if (from === 'list') this.#closeForm();
    },

    FETCH_DIALOG_DONE: ({ dialog }) => {
      this.setDialog(dialog);
      this.emit('DIALOG_LOADED');
    },
    FETCH_DIALOG_FAILED: () => {
      this.setDialog(null);
      this.emit('DIALOG_LOADED');
    },
    FETCH_CODE_CODE_GROUPS_FROM_DB_DONE: ({ codeGroups }) => {
      this.#state.set({ codeGroups: { ...this.#state.codeGroups, ...codeGroups } });
      this.emit('FETCH_CODE_CODE_GROUPS_FROM_DB_DONE');
    },
    FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE: ({ codeGroups }) => {
      const known = this.#state.codeGroups;
      this.#state.set({ codeGroups: unchanged(known, { ...known, ...codeGroups }) });
      this.emit('FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE');
    },

    FETCH_TABLEDATA_DONE: ({ tableName, tableData }) => {
      this.#state.set({ browseItems: { ...this.#state.browseItems, [tableName]: tableData } });
      this.emit('FETCH_TABLEDATA_DONE');
    },

    FETCH_ALL_ENTITY_DONE: ({ entityData, cacheStatus, childFilterParams, ...reading }) =>
      this.#loaded(entityData, cacheStatus, childFilterParams, reading),
    FETCH_ALL_BASEDATA_ENTITY_DONE: ({ entityData }) => this.#loaded(entityData),
    CREATE_ENTITY_DONE: this.#created,
    CREATE_MULTIPLE_ENTITY_DONE: this.#created,
    CREATE_SERVICEASSIGNMENTENTITY_DONE: this.#created,
    CREATE_NEW_TIME_REPORT_ENTITY_SUCCESS: (entities) => this.#loaded(entities),
    CREATE_MISC_COST_ENTITY_SUCCESS: (entities) => this.#loaded(entities),
    FETCH_ALL_ENTITY_FROM_CACHED_FAILED: this.#notLoaded,
    FETCH_ALL_BASEDATA_ENTITY_FAILED: this.#notLoaded,
    CREATE_ENTITY_FAILED: this.#notLoaded,
    CREATE_MULTIPLE_ENTITY_FAILED: this.#notLoaded,
    CREATE_SERVICEASSIGNMENTENTITY_FAILED: this.#notLoaded,
    CREATE_NEW_TIME_REPORT_ENTITY_FAILED: this.#notLoaded,
    CREATE_MISC_COST_ENTITY_FAILED: this.#notLoaded,

    UPDATE_ENTITY_DONE: this.#saved,
    UPDATE_MULTIPLE_ENTITY_DONE: this.#saved,
    SAVE_MULTIPLE_ENTITY_DONE: this.#saved,
    UPDATE_ENTITY_FAILED: this.#notSaved,
    UPDATE_MULTIPLE_ENTITY_FAILED: this.#notSaved,
    SAVE_MULTIPLE_ENTITY_FAILED: this.#notSaved,

    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_DONE: (list) => {
      this.#state.lists.set(list.filterGroupId, list);
      this.emit('CHILD_FILTER_LAYOUT_AND_CONTENT_LOADED', list);
      if (!this.#state.lists.isEditable(list.filterGroupId)) return;
      const isContentEmpty = !list.content?.FilterRow?.length;
      const editFilterRowLink = list.layout?.RowLink ?? null;
      this.emit('EDITABLE_FILTER_CONTENT_LOADED', { isContentEmpty, editFilterRowLink });
    },
    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_FAILED: (list) => {
      if (!this.#state.lists.get(list.filterGroupId)) this.#state.lists.set(list.filterGroupId, list);
      this.emit('CHILD_FILTER_LAYOUT_AND_CONTENT_ERROR', list);
    },
    REGISTER_EDITABLE_LIST: ({ filterGroupId, editableColumn }) =>
      this.#state.lists.register(filterGroupId, editableColumn),
    REMOVE_EDITABLE_LIST: ({ filterGroupId }) => {
      this.#state.lists.remove(filterGroupId);
      this.emit('IS_EDITABLE_FILTER_REMOVED');
    },
    INSPECTION_LIST_DISPLAYED: ({ filterGroupId }) => {
      this.#state.lists.editableListId = filterGroupId;
      this.emit('IS_INSPECTION_LIST_DISPLAYED', true);
    },
    EQUIPMENT_METER_LIST_DISPLAYED: () => {
      this.emit('IS_EQUIPMENT_METER_LIST_DISPLAYED', true);
    },

    ITEM_NOT_EXIST_STILL_PROCEED: () => {
      this.emit('ITEM_NOT_EXIST_STILL_PROCEED');
    },
    DISCARD_VALUES_AND_NOT_PROCEED: () => this.emit('DISCARD_VALUES_AND_NOT_PROCEED'),
    SET_IS_SAVING_REPORT_TIME: (flag) => {
      this.#state.set({ isSavingReportTime: flag });
    },
    SET_AND_PROCESS_SAVING_REPORT_TIME: (data) => {
      this.#state.set({ isSavingReportTime: data.isSavingReportTime });
      this.emit('SET_AND_PROCESS_SAVING_REPORT_TIME', data);
    },
    ON_AS_BUILT_REMOVE_INSTALL_CANCEL: (flag) => {
      this.#state.set({ isAsBuiltDialogOpen: flag });
    },
  };

  // This app uses nothing of what follows.

  /** What the record's child lists are filtered by, as JSON text. */
  getChildFilterParams(): string | null {
    const { childFilterParameters } = this.#state;
    return childFilterParameters && JSON.stringify(childFilterParameters);
  }
  /** The items of the form's browse fields, by the name of their table. */
  getBrowseItems(): Codes {
    return this.#state.browseItems;
  }
  getFilterCodeGroupIDs(filterGroupId: string): string[] {
    return getCodeGroupIDs(this.#state.lists.get(filterGroupId)?.layout);
  }
}
export const DetailStore = new Detail();
