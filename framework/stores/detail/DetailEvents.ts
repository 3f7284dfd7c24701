import type { ActionData } from '../../common/dispatch/ActionData';
import type { Relayed } from '../Store';
import type { FormFieldError } from './FieldErrors';

type Bare =
  | 'DIALOG_LOADED'
  | 'DETAIL_CLEARED'
  | 'ALL_ENTITIES_FETCHED'
  | 'FETCH_CODE_CODE_GROUPS_FROM_DB_DONE'
  | 'FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE'
  | 'FETCH_TABLEDATA_DONE'
  | 'IS_EDIT_MODE_CHANGED'
  | 'SET_SHOW_EDIT_BUTTON'
  | 'ENTITY_UPDATED'
  | 'CHILD_FILTER_DATA_CLEARED'
  | 'IS_EDITABLE_FILTER_REMOVED'
  | 'DISCARD_VALUES_AND_NOT_PROCEED'
  | 'ITEM_NOT_EXIST_STILL_PROCEED';

/** The events of `DetailStore`, with their data. */
export interface DetailEvents extends Record<Bare, undefined>, Relayed<'SET_AND_PROCESS_SAVING_REPORT_TIME'> {
  MAINTABLE_ENTITY_FETCH_FAILED: unknown;
  FIELD_ERRORS_CHANGED: { fieldErrors: readonly FormFieldError[] };
  SET_UNSAVED_CHANGES: boolean;
  /** The text of the error; it may be empty. */
  ENTITY_UPDATE_FAILED: string;
  /** A plain text comes from the other application's rule only. */
  VALIDATE_MANDATORY_FAILED: { dialogClassName: string | null; columnTranslatedName: string } | string;
  /** A save was refused for what these columns hold, beside what others hold that it is also about. */
  FIELDS_REFUSED: { columns?: readonly string[]; alsoAbout?: readonly string[]; text: string };
  PARSE_DIALOG_FAILED: { groupName: string; fieldName: string };
  CHILD_FILTER_LAYOUT_AND_CONTENT_LOADED: ActionData['FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_DONE'];
  CHILD_FILTER_LAYOUT_AND_CONTENT_ERROR: ActionData['FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_FAILED'];
  EDITABLE_FILTER_CONTENT_LOADED: { isContentEmpty: boolean; editFilterRowLink: string | null };
  IS_INSPECTION_LIST_DISPLAYED: boolean;
  IS_MATERIAL_LIST_DISPLAYED: boolean;
  IS_EQUIPMENT_METER_LIST_DISPLAYED: boolean;
}
export type UnheardDetailEvents =
  | 'ENTITY_UPDATE_FAILED'
  | 'FETCH_CODE_CODE_GROUPS_FROM_DB_DONE'
  | 'FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE'
  | 'FETCH_TABLEDATA_DONE'
  | 'FIELD_ERRORS_CHANGED'
  | 'SET_AND_PROCESS_SAVING_REPORT_TIME'
  | 'SET_SHOW_EDIT_BUTTON'
  | 'SET_UNSAVED_CHANGES';
