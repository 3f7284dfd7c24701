import type { AsBuiltTransactionCodes, EntitySyncStatus } from '../../common/constants';
import type { FormOptions, FormScope } from './formTypes';

/** The record that a form shows. Another one starts the form anew. */
export interface DetailRecord {
  /** The id of the record's table. Without it nothing is loaded. */
  readonly mainTableId?: string | null;
  /** The record's key. None, "null" or "undefined" means a new record. */
  readonly primaryKey?: string | null;
  /**
   * What the form is filled in for, where that is not its record: a new one, say. Entries that were not saved come back in
   * the next form with the same purpose.
   */
  readonly purpose?: string | null;
  /** The element of an assignment. */
  readonly subTablePrimaryKey?: string | null;
  readonly rowLink?: string | null;
  /** The record is read from the base data, and none is created. */
  readonly isFromGeneric?: boolean;
  /** The base data's copy of the record is shown until the server's has come. */
  readonly showsBaseDataFirst?: boolean;
  /** The record is that of a transaction which waits or was refused. */
  readonly isFromTransaction?: boolean;
  readonly orrexRequestTableId?: string | null;
  readonly transactionType?: string | number | null;
  /** The form asks for the details of a new material line. It stands in a dialog, whose buttons end it. */
  readonly isFromAddMaterial?: boolean;
  readonly lineType?: string | number;
  readonly asBuiltTransactionCode?: AsBuiltTransactionCodes;
}

/** What the screen says of the bar with Save and Cancel. */
export interface SaveOptions {
  readonly handleCancelButtonClick?: () => void;
  /**
   * Saves, in place of the actions SAVE_AS_CACHE and SAVE_AND_SUBMIT, and says whether it has. Save rests meanwhile,
   * and an upload that was asked for waits for the answer.
   */
  readonly onSave?: (action: 'saveAsCache' | 'saveAndSubmit') => Promise<boolean>;
  /** The bar has the check box "Save as draft". */
  readonly isSaveAsCacheShown?: boolean;
  readonly cacheStatus?: EntitySyncStatus | null;
  readonly isTimeLogSummaryScreen?: boolean;
}

/** What a screen's header needs to know of the tab that shows. */
export interface ActiveTabInfo {
  readonly isActiveTabFieldsAllReadOnly: boolean;
  readonly hasNotebookField: boolean;
  /** The customer's order number can be changed there. */
  readonly hasOrderNumberField?: boolean;
  /** It is the tab of the wanted fields. */
  readonly isWanted?: boolean;
}

/** Names a field of the notes: its type, its table, and the chapter that is to have the focus. */
export interface ControlToFind {
  readonly fieldType: string;
  readonly controlName: string;
  readonly defaultNotebook?: unknown;
}

type HandedThrough = Partial<
  Pick<
    FormScope,
    'statusList' | 'onListItemClick' | 'onChildListItemClick' | 'onAddItemClick' | 'displayErrorMsg'
  >
>;

export interface DetailProps extends DetailRecord, SaveOptions, FormOptions, HandedThrough {
  /** The screen's own edit mode, which locks the tabs. Fields and bar follow that of `DetailStore`. */
  readonly isEditMode?: boolean;
  readonly isSaveToCacheNotAllowed?: boolean;
  /** Why the office has refused the record's last change; it stands above the fields. */
  readonly refusal?: string;
  /** Why the record takes no entries now, and who goes on with it; it stands there too. */
  readonly lock?: string;
  /** The screen shows that it loads: the form does not show it as well, and cannot be saved yet. */
  readonly isContainerLoading?: boolean;
  /** A change of this number reads the record and its lists again; what was entered stays. */
  readonly reloadKey?: number;
  readonly findControl?: ControlToFind;
  /** Columns and ids of lists. The form goes to the first tab that has one of them, and again when it is given others. */
  readonly wantedFields?: readonly string[];
  /** Is called after each arrival of the record and each change of the tab. */
  readonly onGroupChanged?: (info: ActiveTabInfo) => void;
  readonly hasQuickEntryCallback?: (hasQuickEntry: boolean) => void;
  readonly onValueChangeListener?: (isSetToNone: boolean, columnName: string, value: unknown) => void;
}
