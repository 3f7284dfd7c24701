import { keySet } from '../../common/constants';
import { Store } from '../Store';

/** What the screens around the form leave there for each other. It outlives the form: the next screen reads it. */
export abstract class FormNotes extends Store {
  readonly events = keySet(
    'DIALOG_LOADED',
    'DETAIL_CLEARED',
    'ALL_ENTITIES_FETCHED',
    'MAINTABLE_ENTITY_FETCH_FAILED',
    'FETCH_CODE_CODE_GROUPS_FROM_DB_DONE',
    'FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE',
    'FIELD_ERRORS_CHANGED',
    'IS_EDIT_MODE_CHANGED',
    'SET_UNSAVED_CHANGES',
    'SET_SHOW_EDIT_BUTTON',
    'ENTITY_UPDATED',
    'ENTITY_UPDATE_FAILED',
    'VALIDATE_MANDATORY_FAILED',
    'PARSE_DIALOG_FAILED',
    'CHILD_FILTER_DATA_CLEARED',
    'CHILD_FILTER_LAYOUT_AND_CONTENT_LOADED',
    'CHILD_FILTER_LAYOUT_AND_CONTENT_ERROR',
    'EDITABLE_FILTER_CONTENT_LOADED',
    'IS_EDITABLE_FILTER_REMOVED',
    'IS_INSPECTION_LIST_DISPLAYED',
    'IS_MATERIAL_LIST_DISPLAYED',
    'IS_EQUIPMENT_METER_LIST_DISPLAYED',
    'ITEM_NOT_EXIST_STILL_PROCEED',
    'SET_AND_PROCESS_SAVING_REPORT_TIME',
  );
  #showEditButton = false;
  #responseMessage = '';
  #isOrderHeadUpdated = false;
  /** After which of them the list behind the form has to be read again. */
  readonly #changes = { saved: false, deleted: false, cancelled: false };

  setUnsavedChangesValue(flag: boolean): void {
    this.emit(this.events.SET_UNSAVED_CHANGES, flag);
  }

  getShowEditButton(): boolean {
    return this.#showEditButton;
  }
  setShowEditButton(flag: boolean): void {
    this.#showEditButton = flag;
    this.emit(this.events.SET_SHOW_EDIT_BUTTON);
  }

  getOnSavedChanges(): boolean {
    return this.#changes.saved;
  }
  setOnSavedChanges(flag: boolean): void {
    this.#changes.saved = flag;
  }
  getOnDeleteChanges(): boolean {
    return this.#changes.deleted;
  }
  setOnDeleteChanges(flag: boolean): void {
    this.#changes.deleted = flag;
  }
  getOnCancelChanges(): boolean {
    return this.#changes.cancelled;
  }
  setOnCancelChanges(flag: boolean): void {
    this.#changes.cancelled = flag;
  }

  /** Why the server refused the transaction that is open for correction. */
  getResponseMessage(): string {
    return this.#responseMessage;
  }
  setResponseMessage(text: string | null | undefined): void {
    this.#responseMessage = text ?? '';
  }

  getOrderHeadUpdated(): boolean {
    return this.#isOrderHeadUpdated;
  }
  setOrderHeadUpdated(flag: boolean): void {
    this.#isOrderHeadUpdated = flag;
  }
}
