/*
 * Ties the name of each shared action to the data that must go with it, for types only: nothing
 * here exists at run time. Names with the same data are gathered in unions and turned into
 * records, which `ActionData` extends; those with data of their own are spelled out in its body.
 * `Actions` builds on it what `dispatch` accepts, and a listener that tests `type` gets the
 * matching `data`. Being an interface, it can take further members from other modules by
 * declaration merging, which a type alias could not.
 */
import type { EntitySyncStatus } from '../constants/sync';
import type { DialogMeta, FieldError } from '../records/dialogs';
import type { FilterContentResponse, FilterLayoutResponse, LayoutAndContent } from '../records/lists';
import type { CrmUser, UserContext } from '../records/session';
import type {
  CachedTransaction,
  EntityListItem,
  EntityMap,
  EntityRecord,
  EntityUploadRecord,
  ParamMap,
  RecordReading,
} from '../records/uploads';
import type { LifecycleActions } from './lifecycle';

/**
 * Their data is undefined, so `dispatch('SIGNOUT_DONE')` takes no second argument. Once a name
 * gets data that is not optional, the compiler rejects the senders that pass none.
 */
type Bare =
  | 'SIGN_OUT_REQUIRED'
  | 'DOCUMENT_SIGN_IN_REQUIRED'
  | 'DELETION_DROPPED'
  | 'SIGN_IN_LAPSED'
  | 'SIGN_IN_RENEWED'
  | 'SIGNOUT_DONE'
  | 'SYNC_POINT_REACHED'
  | 'SYNC_ONGOING'
  | 'SYNC_POINT_ENDED'
  | 'STATIC_DATA_PARTIAL_RELOAD_STARTED'
  | 'STATIC_DATA_CLEAR_DONE'
  | 'TRIGGER_FETCH_ITEM_WARRANTY'
  | 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_DONE';
/**
 * `result` may be missing, but the object may not: a sender with nothing to tell passes `{}`.
 */
type Saved =
  | 'UPDATE_ENTITY_DONE'
  | 'UPDATE_MULTIPLE_ENTITY_DONE'
  | 'SAVE_MULTIPLE_ENTITY_DONE'
  | 'ENTITY_REMOVED'
  | 'CANCEL_TRANSACTION_DONE';
/**
 * The error is unknown because anything can be thrown; a listener has to narrow it before reading
 * a message. `SIGNIN_FAILED` is not among them, as its error is a text.
 */
type Failed =
  | 'SIGNIN_HAS_ALERT_MESSAGE'
  | 'UPDATE_ENTITY_FAILED'
  | 'UPDATE_MULTIPLE_ENTITY_FAILED'
  | 'SAVE_MULTIPLE_ENTITY_FAILED'
  | 'ENTITY_REMOVE_FAILED'
  | 'CANCEL_TRANSACTION_FAILED'
  | 'FETCH_ALL_ENTITY_FROM_CACHED_FAILED'
  | 'FETCH_ITEM_WARRANTY_FAILED'
  | 'FETCH_DIALOG_FAILED'
  | 'FETCH_DIALOG_FOR_INLINE_EDIT_FAILED'
  | 'CREATE_NEW_ENTITIES_FROM_TRANSACTION_FAILED'
  | 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_FAILED';
/**
 * `entityData` is either one record or a list of items with their table ids, so a listener must
 * tell the two apart before reading columns.
 */
type Template = {
  entityName: string;
  entityData: EntityRecord | readonly EntityListItem[];
  rowLink?: string;
};
/**
 * Serves success and failure alike, so all but the id is optional. The id tells which list the
 * answer belongs to.
 */
type ChildList = {
  filterGroupId: string;
  layout?: FilterLayoutResponse;
  content?: FilterContentResponse | null;
  error?: unknown;
};
type CodeGroups = { codeGroups: Record<string, readonly EntityRecord[]> };
type TableProgress = { info: { TableName: string; DownloadedFiles: number; FilesRemaining: number } };

/** Action type → its data. Here stand the actions that several stores or senders share; a store adds its own beside its handlers. */
export interface ActionData
  extends LifecycleActions,
    Record<Bare, undefined>,
    Record<Saved, { result?: unknown }>,
    Record<Failed, { error: unknown }> {
  APPLICATION_INITIALIZED: { initialized: true; applicationId: 'VOKL' | 'HUX'; formFactor: string };
  SIGNIN_DONE: { user: CrmUser; authToken: string; userContext: UserContext };
  SIGNIN_FAILED: { error: string };
  SIGNIN_TOGGLE_LOADING: boolean;
  USE_MODERN_UI_CHANGED: boolean;
  STATIC_DATA_INITIALIZING: { info: { lastBasedataUpdate: string | null } };
  STATIC_DATA_FILE_STARTED: TableProgress;
  STATIC_DATA_FILE_DONE: TableProgress;
  /** A status is not sent, since the office has changed its job meanwhile. */
  STATUS_HELD_BACK: { assignmentId: string };
  ADD_FIELD_WITH_ERROR: FieldError;
  REMOVE_FIELD_WITH_ERROR: Pick<FieldError, 'columnName'>;
  SET_APPEND_SIGN_OFF_UPON_COMPLETION: {
    appendSignOffUponCompletion: { currentCacheItem: CachedTransaction; cache: EntityUploadRecord } | null;
  };
  FETCH_ALL_ENTITY_DONE: RecordReading & {
    entityData: EntityMap;
    cacheStatus: EntitySyncStatus | null;
    childFilterParams: ParamMap | null;
  };
  /** The job that the agenda shows on top, or whose status is being changed. */
  ASSIGNMENT_CHOSEN: { primaryKey: string };
  CREATE_ENTITY_DONE: Template;
  CREATE_MULTIPLE_ENTITY_DONE: Template;
  CREATE_SERVICEASSIGNMENTENTITY_DONE: Template;
  CREATE_NEW_TIME_REPORT_ENTITY_SUCCESS: EntityMap;
  CREATE_MISC_COST_ENTITY_SUCCESS: EntityMap;
  CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE: { entityData: readonly EntityListItem[] };
  FETCH_ITEM_WARRANTY_DONE: Record<string, 0 | 1 | 2 | 3>;
  FETCH_DIALOG_DONE: { dialog: DialogMeta };
  FETCH_DIALOG_FOR_INLINE_EDIT_DONE: DialogMeta;
  FETCH_CODE_CODE_GROUPS_FROM_DB_DONE: CodeGroups;
  FETCH_CODE_CODE_GROUPS_FROM_DB_FOR_CARD_VIEW_DONE: CodeGroups;
  FETCH_CODE_GROUP_FROM_DB_DONE: { codeGroup: string; data: readonly EntityRecord[] };
  FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_DONE: ChildList;
  FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_FAILED: ChildList;
  /**
   * The data may be null but not left out: `Data` makes the argument optional only where undefined
   * is allowed.
   */
  OPEN_AGENDA_DETAIL: {
    primaryKey: string | null;
    mergedFilter: LayoutAndContent;
    codeIds: readonly EntityRecord[];
  } | null;
}
