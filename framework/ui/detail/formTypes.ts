import { type ComponentType, createContext, useContext } from 'react';
import type { FeatureConstants } from '../../common/constants';
import type {
  FilterColumn,
  FilterContentResponse,
  FilterLayoutResponse,
  FilterRow,
} from '../../common/records/lists';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import type { FormatCheck } from '../../common/validation/InputFormatValidation';
import type { BrowseButtonsProps } from '../controls/BrowseButtons';
import type { ChangeOrigin, ColumnUpdate, UserDefinedData } from '../kit/fields/fieldTypes';

/** A record keyed by "Table.Column". */
type ByColumn<T> = Readonly<Partial<Record<string, T>>>;

/** A field's attributes, read once. */
export interface FieldDescriptor {
  /** "Table.Column"; a name without a point is a list or a button. */
  readonly columnName: string;
  readonly columnId: string;
  /** The column's database type in lower case. */
  readonly dbType: string;
  /** The control that the layout names; `controlTypeOf` gives the one that is drawn. */
  readonly fieldType: string;
  readonly label: string;
  readonly maxLength?: number;
  readonly isReadonly: boolean;
  readonly isRequired: boolean;
  readonly isTimeEnabled: boolean;
  /** Present only where the layout switches the steps on. */
  readonly minuteInterval?: number;
  readonly upperCaseOnly?: boolean;
  readonly filterGroupId?: string;
  /** The code group's id in upper case; absent for a field without codes. */
  readonly codeGroupId?: string;
  readonly subtableId1?: string;
  readonly subtableId2?: string;
  readonly userDefinedData: UserDefinedData | null;
}

/** What the form's triggers have made of one field. */
export interface TriggerOverride {
  readonly visible: boolean;
  readonly enable: boolean;
  readonly mandatory: boolean;
  readonly clearValue: boolean;
  /** `setValue`, `value` and `columnToSet` come together, for an order to set a value that is not empty. */
  readonly setValue?: true;
  readonly value?: string;
  readonly columnToSet?: string;
}

/** All that a rule may look at: definition and record, no React, no store. */
export interface FieldFacts {
  readonly field: FieldDescriptor;
  readonly mainTableId: string;
  /** The record with its pending changes. */
  readonly entities: EntityMap;
  /** The kind of an inspection's result. Only a job's list or a transaction gives it. */
  readonly inspectionResultType?: number;
  hasFeature(name: FeatureConstants): boolean;
}
/** The first rule that fits names the control; without one the layout's own type does. */
export interface ControlRule {
  readonly type: string;
  fits(facts: FieldFacts): boolean;
}
/** Control type → what draws it. An unknown type warns once and shows label and value. */
export type FieldRenderers = Readonly<Record<string, ComponentType<FieldProps>>>;

export interface FieldState {
  readonly isVisible: boolean;
  readonly isReadOnly: boolean;
  readonly isDisabled: boolean;
  readonly isRequired: boolean;
}

/** What a renderer gets. All of it keeps its identity while other fields change, so a renderer can be a `memo`. */
export interface FieldProps extends Omit<FieldState, 'isVisible'> {
  readonly field: FieldDescriptor;
  /** The field's value, with the pending change applied. */
  readonly value: unknown;
  readonly initialValue: unknown;
  readonly codes: readonly EntityRecord[];
  /** A trigger has enabled the field's tab. */
  readonly isGroupEnabled: boolean;
  readonly place: FieldPlace;
  /** Present once a trigger has set the field's value. */
  readonly columnToSet?: string;
  /** The start of the record, for a reminder. */
  readonly startDateValue?: unknown;
  /** Present when a Save has found the field empty. */
  readonly errorMessage?: string;
}

/** Where a field stands in its form. */
export interface FieldPlace {
  /** The field's position in its section, which orders the form's errors. */
  readonly index: number;
  readonly dataSectionIndex: number;
  readonly dataGroupIndex: number;
  /** The tab has no other field, so its name is the field's too. */
  readonly isAlone: boolean;
}

/** Where a control that was asked for stands in the form. */
export interface ControlLocation {
  readonly groupIndex: number;
  readonly sectionIndex: number;
  readonly fieldsIndex: number;
  readonly defaultNotebook?: unknown;
}

export interface FormPermissions {
  /** What may be done in the child lists of that record, by filter group id. */
  childFilterPermission?(
    layout: FilterLayoutResponse,
    entity: EntityRecord | undefined,
  ): Readonly<Partial<Record<string, { readonly canCreate: boolean }>>>;
  /** Whether an empty child list invites to add. An "Add" that is going to be refused stays, and says why. */
  invitesTo?(layout: FilterLayoutResponse): boolean;
  /** Given by an application that browses related records itself: the rights by column id, and who is asked for missing ones. */
  readonly relations?: Pick<BrowseButtonsProps, 'permission' | 'callback' | 'overrideValue'>;
}

/** What the screen around a form says of it, handed on to the fields unchanged. */
export interface FormOptions {
  /** The list row from which the record was opened: the first row of the content. */
  readonly leftPanelLayout?: FilterLayoutResponse | null;
  readonly leftPanelContent?: Pick<FilterContentResponse, 'FilterRow'> | null;
  /** The list that the form belongs to. */
  readonly filterGroupId?: string | null;
  /** The server's id of the refused transaction that is being corrected. */
  readonly orrexRequestTableId?: string | null;
  readonly permissions?: FormPermissions;
  readonly overrideDisabled?: ByColumn<boolean>;
  /** The earliest time that each column allows, in epoch ms. */
  readonly minDateValueAllowed?: ByColumn<number | null> | null;
  /** Texts that are shown in place of a column's value. */
  readonly overrideValues?: ByColumn<unknown>;
  /** Results of an online search offer the item's picture. */
  readonly isESDisplayImage?: boolean;
  /** Says how to go on while an online browse cannot read its list. */
  readonly wayWithoutList?: () => string | undefined;
  /** Formats for text fields that have none of their own. */
  readonly overRideUserDefinedObj?: FormatCheck['overRideUserDefinedObj'];
  /** A change of this value makes the text fields check their formats again. */
  readonly codeEventValidationShouldUpdate?: unknown;
  readonly handleFieldFormatError?: FormatCheck['handleFieldFormatError'];
  readonly validateCodeEventDescription?: (eventParameters: unknown, codeGroupName: string) => void;
}

/**
 * What the form gives to all that stands in it. It holds no values of fields and must stay the same object while
 * they are typed: every field is drawn again when it changes.
 */
export interface FormScope extends FormOptions {
  readonly mainTableId: string;
  /** The record's key; null for a new record. */
  readonly primaryKey: string | null;
  readonly rowLink: string | null;
  readonly isNewEntity: boolean;
  readonly isEditMode: boolean;
  readonly isFromGeneric: boolean;
  readonly isFromTransaction: boolean;
  readonly statusList: Readonly<Record<string, string>>;
  readonly controlLocation?: ControlLocation | null;
  /** A change of this number makes the lists in the form read their rows again. */
  readonly reloadKey?: number;
  changeValue(columnName: string, value: unknown, origin?: ChangeOrigin): void;
  /** Writes all, then evaluates the triggers once. */
  changeColumns(updates: readonly ColumnUpdate[], isInitialValue?: boolean): void;
  /** Notes what the choice in a field gives to others: it goes with that choice, unless something else was typed. */
  noteGiven(columnName: string, given: readonly ColumnUpdate[]): void;
  /** Takes the columns of a browsed row; null empties them. */
  pickRow(columns: readonly FilterColumn[], row: FilterRow | null): void;
  onListItemClick(
    layout: FilterLayoutResponse | null,
    row: FilterRow | null,
    source?: string,
    primaryKey?: string,
  ): void;
  onChildListItemClick(mainTableId: string, primaryKey: string): void;
  /** Adds a record to a list of the form. Without it the lists offer no new records. */
  onAddItemClick?(layout: FilterLayoutResponse): void;
  displayErrorMsg(text: string): void;
  /** Notes what is wrong with the form's definition. The same text is told once. */
  reportFault(fault: string): void;
}

export const FormContext = createContext<FormScope | undefined>(undefined);

/** The form around a field. */
export function useForm(): FormScope {
  const form = useContext(FormContext);
  if (!form) throw new Error('A field is drawn outside a form: there is no FormContext around it');
  return form;
}
