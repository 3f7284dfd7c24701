import { LoggerUtils } from '../../../common/device/LoggerUtils';
import {
  columnValue,
  convertIfColumnNameIsPrimaryKey,
  splitColumnName,
} from '../../../common/entities/entityMaps';
import type { EntityMap, EntityRecord } from '../../../common/records/uploads';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';
import { CRMUserStore } from '../../../stores/CRMUserStore';
import type { Changes } from '../../../stores/detail/deltaMap';
import { EditModeDefaultValueStore } from '../../../stores/EditModeDefaultValueStore';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import type { FieldDescriptor } from '../formTypes';

/** The form's record at the moment at which values are given. */
export interface RecordState {
  /** The record with its pending changes. */
  readonly entities: EntityMap;
  readonly changes: Changes;
  readonly isNewEntity: boolean;
  readonly isEditMode: boolean;
}

/** The column of the signed-in user that a field takes its value from, as in "CRMUser.FacilityID". */
function userColumnOf({ userDefinedData }: FieldDescriptor): string | undefined {
  const [table, column] = splitColumnName(String(userDefinedData?.ColumnValue ?? ''));
  return table === 'CRMUser' && column ? column : undefined;
}
/** The language is shown by its name, which is no value for the column. */
const isOnlyShown = (field: FieldDescriptor): boolean => userColumnOf(field)?.toLowerCase() === 'languageid';

/** The name of the signed-in user's language, in a field that shows it. */
export const languageIn = (field: FieldDescriptor): string | undefined =>
  isOnlyShown(field) ? CRMUserStore.getCRMUserLanguage().Name : undefined;

/**
 * What a field takes from the signed-in user where its record holds `present`; null when it takes nothing, or the user has
 * no such value. A colleague's report stays his.
 */
function userValue(field: FieldDescriptor, present: unknown): unknown {
  const column = userColumnOf(field);
  if (!column || isOnlyShown(field) || !StringUtils.isNullOrEmptyOrNULLString(present)) return null;
  const user: EntityRecord = { ...UserLocalStorage.crmUser.get() };
  return (Object.hasOwn(user, column) && user[column]) || null;
}

export interface DefaultValue {
  readonly hasDefault: boolean;
  readonly defaultValue: unknown;
}
const NO_DEFAULT: DefaultValue = { hasDefault: false, defaultValue: null };

const recordOf = (value: unknown): EntityRecord => (typeof value === 'object' ? { ...value } : {});
const textsOf = (value: unknown): string[] => [value ?? []].flat().map(String);

/** The only test is "isnullorempty". A column that is null, or has another test, takes no part. */
function holds(condition: EntityRecord, entities: EntityMap): boolean {
  const [columns, tests] = [textsOf(condition.Column), textsOf(condition.Value)];
  const results = columns.flatMap((column, k) => {
    const value = columnValue(entities, column);
    return value !== null && tests[k]?.toLowerCase() === 'isnullorempty' ? StringUtils.isEmpty(value) : [];
  });
  const operator = columns.length === 1 ? 'OR' : String(condition.Operator).toUpperCase();
  return operator === 'AND' ? !results.includes(false) : operator === 'OR' && results.includes(true);
}

/**
 * Evaluates a rule `{ Condition: { Column, Value, Operator }, ValueSource: { EntitySource } }`, once for each column
 * until `EditModeDefaultValueStore` is emptied.
 */
export function getDefaultValue(columnName: string, rule: unknown, entities: EntityMap): DefaultValue {
  if (EditModeDefaultValueStore.isEvaluatedColumn(columnName)) return NO_DEFAULT;
  if (!rule) {
    LoggerUtils.warn(`[getDefaultValue] ${columnName}: DefaultValue must not be null`);
    return NO_DEFAULT;
  }
  const { Condition, ValueSource } = recordOf(rule);
  if (!ValueSource) return NO_DEFAULT;
  EditModeDefaultValueStore.addEvaluatedColumn(columnName);
  if (Condition && !holds(recordOf(Condition), entities)) return NO_DEFAULT;
  return {
    hasDefault: true,
    defaultValue: columnValue(entities, String(recordOf(ValueSource).EntitySource)),
  };
}

function givenValue(field: FieldDescriptor, { entities, isEditMode }: RecordState): unknown {
  const ofUser = userValue(field, columnValue(entities, field.columnName));
  const rule = field.userDefinedData?.DefaultValue;
  if (ofUser !== null || !isEditMode || rule === undefined) return ofUser;
  return getDefaultValue(field.columnName, rule, entities).defaultValue;
}

/**
 * The values that fields take from the user or from their `DefaultValue` rule when their tab shows, to be written as
 * initial values. A column with a pending change gets none: what the technician has entered stays.
 */
export function givenValues(fields: readonly FieldDescriptor[], record: RecordState): ColumnUpdate[] {
  return fields
    .filter(({ columnName }) => !Object.hasOwn(record.changes, convertIfColumnNameIsPrimaryKey(columnName)))
    .map((field) => ({ ColumnName: field.columnName, Value: givenValue(field, record) }))
    .filter(({ Value }) => Value !== null);
}
