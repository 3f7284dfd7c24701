import type { EntitySyncStatus } from '../common/constants';
import { DialogTriggerMap } from '../common/dialogs/DialogTriggerMap';
import type { ActionData } from '../common/dispatch/ActionData';
import { getCodeGroupIDs } from '../common/lists/rowValues';
import type { EntityMap, EntityRecord, ParamMap } from '../common/records/uploads';
import { type ChildList, ChildLists, type EditableColumns } from './detail/ChildLists';
import { readEntityList } from './detail/entityList';
import { FieldErrors, type FormFieldError } from './detail/FieldErrors';
import { OpenForm } from './detail/OpenForm';
import { type ActionHandlers, errorText } from './handlers';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_ALL_BASEDATA_ENTITY_DONE: { entityData: EntityMap };
    FETCH_ALL_BASEDATA_ENTITY_FAILED: { error: unknown };
    CREATE_ENTITY_FAILED: { error: unknown };
    CREATE_MULTIPLE_ENTITY_FAILED: { error: unknown };
    CREATE_SERVICEASSIGNMENTENTITY_FAILED: { error: unknown };
    CREATE_NEW_TIME_REPORT_ENTITY_FAILED: undefined;
    CREATE_MISC_COST_ENTITY_FAILED: undefined;
    INSPECTION_LIST_DISPLAYED: { filterGroupId: string };
    EQUIPMENT_METER_LIST_DISPLAYED: undefined;
    REGISTER_EDITABLE_LIST: { filterGroupId: string; editableColumn: EditableColumns | null };
    REMOVE_EDITABLE_LIST: { filterGroupId: string };
    ITEM_NOT_EXIST_STILL_PROCEED: undefined;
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
  readonly #lists = new ChildLists();
  readonly #errors = new FieldErrors();
  #errorsByTable = new Map<string, readonly FormFieldError[]>();
  #pairColumns = new Map<string, EntityRecord>();
  #codeGroups: Codes = {};
  #cacheStatus: EntitySyncStatus | null = null;
  #childFilterParameters: ParamMap | null = null;
  #isEditMode = false;
  #isSavingReportTime = false;
  #isAsBuiltDialogOpen = false;

  /** The record goes, the form stays. */
  clearEntities(): void {
    this.setEntities({});
    this.#cacheStatus = null;
    this.#childFilterParameters = null;
    this.#lists.clear();
    this.emit(this.events.CHILD_FILTER_DATA_CLEARED);
  }
  clear(): void {
    this.clearEntities();
    this.clearFieldErrors();
    this.#pairColumns.clear();
    DialogTriggerMap.clearDialogTriggerMap();
    if (this.#isEditMode) this.setIsEditMode(false);
    this.emit(this.events.DETAIL_CLEARED);
  }
  /** Unsaved changes go as well. */
  clearAll(): void {
    this.clearDeltaEntityValueMap();
    this.setDialog(null);
    this.forgetHeaderText();
    this.#codeGroups = {};
    this.#errorsByTable.clear();
    this.clear();
  }

  /** Of the change that is still on this device; null when there is none. */
  getCacheStatus(): EntitySyncStatus | null {
    return this.#cacheStatus;
  }
  /** What the record's child lists are filtered by. */
  getChildFilterParameters(): ParamMap | null {
    return this.#childFilterParameters;
  }
  /** By the id of the code group. */
  getCodeGroups(): Codes {
    return this.#codeGroups;
  }

  isEditMode(): boolean {
    return this.#isEditMode;
  }
  /** Said also when it stays the same: a screen's own copy may differ. */
  setIsEditMode(flag: boolean): void {
    this.#isEditMode = flag;
    this.emit(this.events.IS_EDIT_MODE_CHANGED);
  }
  getIsSavingReportTime(): boolean {
    return this.#isSavingReportTime;
  }
  getIsAsBuiltStructureModalDialogOpen(): boolean {
    return this.#isAsBuiltDialogOpen;
  }

  getFieldErrors(): readonly FormFieldError[] {
    return this.#errors.list;
  }
  addFieldError(error: FormFieldError): void {
    this.#sayErrors(this.#errors.add(error));
  }
  removeFieldError(controlName: string): void {
    this.#sayErrors(this.#errors.remove(controlName));
  }
  clearFieldErrors(): void {
    this.#sayErrors(this.#errors.clear());
  }
  #sayErrors(isChanged: boolean): void {
    if (isChanged) this.emit(this.events.FIELD_ERRORS_CHANGED, { fieldErrors: this.#errors.list });
  }
  /** For the way back from a record within this one. */
  setParentEntityFieldErrors(mainTableName: string, fieldErrors: readonly FormFieldError[]): void {
    this.#errorsByTable.set(mainTableName, fieldErrors);
  }
  getParentEntityFieldErrorsByCurrentTable(): readonly FormFieldError[] {
    return this.#errorsByTable.get(this.getMainTableName() ?? '') ?? [];
  }

  /** What a search field sets in the column that it is paired with. */
  getPairColumn(columnName: string): EntityRecord | undefined {
    return this.#pairColumns.get(columnName);
  }
  setPairColumn(columnName: string, pair: EntityRecord): void {
    this.#pairColumns.set(columnName, { ...this.#pairColumns.get(columnName), ...pair });
  }

  getChildFilterLayoutAndContent(filterGroupId: string): ChildList | undefined {
    return this.#lists.get(filterGroupId);
  }
  getFilterCodeGroupIDs(filterGroupId: string): string[] {
    return getCodeGroupIDs(this.#lists.get(filterGroupId)?.layout);
  }
  getEditableColumn(filterGroupId: string): EditableColumns | null {
    return this.#lists.getEditableColumn(filterGroupId);
  }
  /** The child list that is shown for typing into it. */
  getServiceAssignmentFilterGroupId(): string | null {
    return this.#lists.editableListId;
  }

  emitParseDialogError(groupName: string, fieldName: string): void {
    this.emit(this.events.PARSE_DIALOG_FAILED, groupName, fieldName);
  }
  emitInspectionListRemoved(): void {
    this.emit(this.events.IS_INSPECTION_LIST_DISPLAYED, false);
  }
  emitMaterialListDisplayed(): void {
    this.emit(this.events.IS_MATERIAL_LIST_DISPLAYED, true);
  }
  emitMaterialListRemoved(): void {
    this.emit(this.events.IS_MATERIAL_LIST_DISPLAYED, false);
  }
  emitEquipmentMeterListRemoved(): void {
    this.emit(this.events.IS_EQUIPMENT_METER_LIST_DISPLAYED, false);
  }

  readonly #loaded = (
    entities: EntityMap,
    cacheStatus: EntitySyncStatus | null = null,
    childFilterParameters: ParamMap | null = null,
  ): void => {
    this.#cacheStatus = cacheStatus;
    this.#childFilterParameters = childFilterParameters;
    this.setEntities(entities);
    // The form reads which tabs there are as soon as it hears of the record.
    this.evaluateTriggers('onload', entities);
    this.emit(this.events.ALL_ENTITIES_FETCHED);
  };
  readonly #created = ({ entityName, entityData }: ActionData['CREATE_ENTITY_DONE']): void =>
    this.#loaded(
      Array.isArray(entityData)
        ? readEntityList(entityData, this.getDialog())
        : { [entityName]: entityData as EntityRecord },
    );
  readonly #notLoaded = (failure?: { error: unknown }): void => {
    this.emit(this.events.MAINTABLE_ENTITY_FETCH_FAILED, failure?.error);
  };
  readonly #saved = (): void => {
    this.emit(this.events.ENTITY_UPDATED);
  };
  readonly #notSaved = ({ error }: { error: unknown }): void => {
    this.emit(this.events.ENTITY_UPDATE_FAILED, errorText(error, ''));
  };

  protected override readonly handlers: ActionHandlers = {
    FETCH_DIALOG_DONE: ({ dialog }) => {
      this.setDialog(dialog);
      this.emit(this.events.DIALOG_LOADED);
    },
    FETCH_DIALOG_FAILED: () => {
      this.setDialog(null);
      this.emit(this.events.DIALOG_LOADED);
    },
    FETCH_CODE_CODE_GROUPS_FROM_DB_DONE: ({ codeGroups }) => {
      this.#codeGroups = { ...this.#codeGroups, ...codeGroups };
      this.emit(this.events.FETCH_CODE_CODE_GROUPS_FROM_DB_DONE);
    },
    FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE: ({ codeGroups }) => {
      this.#codeGroups = { ...this.#codeGroups, ...codeGroups };
      this.emit(this.events.FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE);
    },

    FETCH_ALL_ENTITY_DONE: ({ entityData, cacheStatus, childFilterParams }) =>
      this.#loaded(entityData, cacheStatus, childFilterParams),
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
      this.#lists.set(list.filterGroupId, list);
      this.emit(this.events.CHILD_FILTER_LAYOUT_AND_CONTENT_LOADED, list);
      if (!this.#lists.isEditable(list.filterGroupId)) return;
      const isContentEmpty = !list.content?.FilterRow?.length;
      const editFilterRowLink = list.layout?.RowLink ?? null;
      this.emit(this.events.EDITABLE_FILTER_CONTENT_LOADED, { isContentEmpty, editFilterRowLink });
    },
    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_FAILED: (list) => {
      this.#lists.set(list.filterGroupId, list);
      this.emit(this.events.CHILD_FILTER_LAYOUT_AND_CONTENT_ERROR, list);
    },
    REGISTER_EDITABLE_LIST: ({ filterGroupId, editableColumn }) =>
      this.#lists.register(filterGroupId, editableColumn),
    REMOVE_EDITABLE_LIST: ({ filterGroupId }) => {
      this.#lists.remove(filterGroupId);
      this.emit(this.events.IS_EDITABLE_FILTER_REMOVED);
    },
    INSPECTION_LIST_DISPLAYED: ({ filterGroupId }) => {
      this.#lists.editableListId = filterGroupId;
      this.emit(this.events.IS_INSPECTION_LIST_DISPLAYED, true);
    },
    EQUIPMENT_METER_LIST_DISPLAYED: () => {
      this.emit(this.events.IS_EQUIPMENT_METER_LIST_DISPLAYED, true);
    },

    ITEM_NOT_EXIST_STILL_PROCEED: () => {
      this.emit(this.events.ITEM_NOT_EXIST_STILL_PROCEED);
    },
    SET_IS_SAVING_REPORT_TIME: (flag) => {
      this.#isSavingReportTime = flag;
    },
    SET_AND_PROCESS_SAVING_REPORT_TIME: (data) => {
      this.#isSavingReportTime = data.isSavingReportTime;
      this.emit(this.events.SET_AND_PROCESS_SAVING_REPORT_TIME, data);
    },
    ON_AS_BUILT_REMOVE_INSTALL_CANCEL: (flag) => {
      this.#isAsBuiltDialogOpen = flag;
    },
  };
}
export const DetailStore = new Detail();
