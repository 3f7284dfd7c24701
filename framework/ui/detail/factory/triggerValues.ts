import { FeatureConstants } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import { appDoes } from '../../../common/facts/application';
import { IsFeatureEnabled } from '../../../common/facts/features';
import type { DialogTriggeredMap } from '../../../common/records/dialogs';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { isNumeric, ParseUtils } from '../../../common/utils/ParseUtils';
import { CRMUserStore } from '../../../stores/CRMUserStore';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import { triggerOverride } from '../form/fieldTriggers';
import { fieldValue } from '../form/fieldValue';
import type { FieldDescriptor, TriggerOverride } from '../formTypes';
import type { RecordState } from './givenValues';

interface DataType {
  readonly cleared: unknown;
  /** Reads a trigger's text; NaN when that is no value of the type. */
  readonly read?: (text: string) => number;
}
const readDate = (text: string): number =>
  isNumeric(text) ? Number(text) : DateUtils.utcDateTimeToEpochTime(text);
const DATA_TYPES = new Map<string, DataType>([
  ['int', { cleared: 0, read: ParseUtils.parseInt }],
  ['bigint', { cleared: 0, read: ParseUtils.parseInt }],
  ['double', { cleared: 0, read: ParseUtils.parseFloat }],
  ['float', { cleared: 0, read: ParseUtils.parseFloat }],
  ['datetime', { cleared: null, read: readDate }],
  ['char', { cleared: '' }],
  ['binary', { cleared: '' }],
]);

/** Columns that a trigger sets, while a record is edited, also over the value that they have. */
const ALWAYS_SET: readonly string[] = [
  'ServiceAssignmentReportedTime.ForApproval',
  'ServiceAssignmentReportedTime.InjuryFreeFlag',
  'ServiceAssignment.ServiceErrorSymptomCODE',
  'ServiceAssignment.ServiceErrorCauseCODE',
  'ServiceAssignment.ServiceActionCODE',
];

/** The repair notes with a default text follow the triggers only while they are edited. */
const hasDefaultText = ({ columnName }: FieldDescriptor): boolean =>
  columnName === 'ServiceRepairNotebook.TextData' &&
  IsFeatureEnabled(FeatureConstants.DefaultServiceErrorReportText);

function takesSetOrder(field: FieldDescriptor, record: RecordState): boolean {
  const { value } = fieldValue(field, record.entities, record.changes);
  const isEmpty = value === null || (field.fieldType === 'CheckBox' && Number(value) === 0);
  const isAlwaysSet = record.isEditMode && (ALWAYS_SET.includes(field.columnName) || hasDefaultText(field));
  return isEmpty || isAlwaysSet || record.isNewEntity || appDoes('overwritesByTriggers');
}

function withPlaceholder(value: string, columnName: string): unknown {
  if (columnName !== 'Account.Responsible' || value !== '[CRMUser.UserAlias]') return value;
  return CRMUserStore.getCRMUser(UserLocalStorage.getCrmUserId() ?? '')?.UserAlias;
}

/**
 * Gives the value that a trigger orders; undefined when the trigger leaves the value alone, as does one whose own
 * value cannot be read.
 */
function orderedValue(field: FieldDescriptor, trigger: TriggerOverride, record: RecordState): unknown {
  const type = DATA_TYPES.get(field.dbType);
  const takesClearOrder = trigger.clearValue && (record.isEditMode || !hasDefaultText(field));
  // A column that is cleared first is empty, and so takes the value.
  if (trigger.value && (takesClearOrder || takesSetOrder(field, record))) {
    const value = type?.read?.(trigger.value) ?? withPlaceholder(trigger.value, field.columnName);
    return Number.isNaN(value) ? undefined : value;
  }
  return takesClearOrder ? (type?.cleared ?? null) : undefined;
}

/** The values that the latest evaluation of the triggers orders for these fields, each in its column's type. */
export function triggerValues(
  fields: readonly FieldDescriptor[],
  map: DialogTriggeredMap | null,
  record: RecordState,
): ColumnUpdate[] {
  return fields.flatMap((field) => {
    const trigger = triggerOverride(map, field.columnName);
    const value = trigger && orderedValue(field, trigger, record);
    return value === undefined ? [] : { ColumnName: field.columnName, Value: value };
  });
}
