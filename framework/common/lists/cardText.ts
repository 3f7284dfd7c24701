/*
 * Turns a raw list value into the text that a card shows. Dates are handled first, then users,
 * then values with a list of codes; what is left goes by its column's name, then by its field
 * type, and last as a plain number or text. Names, texts, features and regional settings are read
 * from shared state at each call, so a text made before they are loaded falls back to keys, ids or
 * English.
 */
import { CodeGroupIDs, FilterFieldTypes } from '../constants';
import { DateUtils } from '../dates/DateUtils';
import { lengthOfTime } from '../dates/lengthOfTime';
import { appDoes } from '../facts/application';
import { IsFeatureEnabled } from '../facts/features';
import { names, personName } from '../facts/names';
import { regional } from '../facts/regional';
import { getString } from '../facts/texts';
import type { EntityRecord } from '../records/uploads';
import { codeWithName } from '../utils/codeWithName';
import { ParseUtils } from '../utils/ParseUtils';
import { StringUtils } from '../utils/StringUtils';
import { writtenIn, writtenNumber } from '../utils/writtenNumber';

/** Status number as text → name. */
export type StatusList = Readonly<Record<string, string>>;

interface Context {
  /**
   * The value as text, empty for null and undefined, so the functions below need no check for
   * either.
   */
  text: string;
  statusList: StatusList | null | undefined;
  caption: string | null | undefined;
}

/** The length of so many hours; nothing for zero. */
function hours({ text }: Context): string {
  // 1.5 hours give 90 minutes. Less than half a minute rounds to 0 and shows nothing, like zero
  // itself.
  const minutes = Math.round(ParseUtils.parseFloat(text) * 60);
  return minutes ? lengthOfTime(minutes) : '';
}
function assignmentStatus({ text, statusList }: Context): string {
  // A number that the list does not name is shown as it is.
  const name = statusList?.[text];
  return name ? getString(`ServiceAssignStatus_${name}`, name) : text;
}
/** A text of the string table by number; the number itself where there is none. */
const byNumber =
  (key: string) =>
  ({ text }: Context): string =>
    text && getString(`${key}_${text}`, text);

/** A quantity below zero in words. Any other one is written like all numbers. */
const orGivenBack =
  (key: string, english: string) =>
  ({ text }: Context): string | undefined => {
    const quantity = ParseUtils.parseFloat(text);
    // The sign is dropped because the words tell the direction: -2 becomes 'Given back: 2'.
    // Undefined for zero and above passes the value on to its field type.
    return quantity < 0 ? getString(key, english, -quantity) : undefined;
  };

/**
 * Found by the exact column name. An empty text is a final answer and shows nothing, while
 * undefined lets the field type decide; a function that mixes them up would make a hidden zero
 * appear again.
 */
const COLUMNS: Readonly<Record<string, (context: Context) => string | undefined>> = {
  'ServiceAssignmentElement.Status': assignmentStatus,
  'ServiceAssignmentTime.Status': assignmentStatus,
  AssignmentStatus: assignmentStatus,
  'ServiceAssignment.WarrantyIndicator': ({ text }) =>
    ParseUtils.parseInt(text) === 1 ? getString('Under_Warranty', 'Under warranty') : '',
  'ServiceAssignment.NumberOfTransactionErrors': ({ text }) => (text === '0' ? '' : text),
  'MeterIdentifierExtended.MeterUsage': (context) =>
    context.text === '0' ? getString('Actual_Meter', 'Actual meter') : byNumber('MeterUsage')(context),
  'ServiceLine.LineStatus': byNumber('ServiceLineStatus'),
  'Equipment.Status': (context) =>
    appDoes('translatesEquipmentStatus') ? byNumber('EquipmentStatus')(context) : context.text,
  ItemWarranty: byNumber('ItemWarranty'),
  'Warehouse.WarehouseID': ({ text }) => names.warehouses.get(text.toUpperCase()) ?? text,
  // An empty text stays empty, without the caption, but '0' counts as a quantity and gives
  // 'Ordered : 0'.
  Quantity: ({ text, caption }) => text && `${caption ?? ''} : ${writtenNumber(text)}`,
  'ServiceLine.ServiceLineNumber': ({ text }) => text || '0',
  'ServiceLine.Qty': orGivenBack('Label_GoesBack', 'Goes back to the stock: {0}'),
  'ServiceLine.UsedQty': orGivenBack('Label_GivenBack', 'Given back: {0}'),
  'ServiceAssignmentReportedTime.LaborRunTimeHrs': hours,
  'ServiceAssignmentReportedTime.TravelTimeHrs': hours,
};

/**
 * What a type does with a value that its column has not settled. For yes or no, anything but 1 or
 * 'true' in any case is a no, an empty value too.
 */
const FIELD_TYPES: Readonly<Record<number, (text: string, columnName: string) => string>> = {
  [FilterFieldTypes.yesNo]: (text) =>
    /^(1|true)$/i.test(text) ? getString('Label_Yes', 'Yes') : getString('Label_No', 'No'),
  [FilterFieldTypes.decimal]: (text, columnName) => writtenIn(columnName, ParseUtils.parseFloat(text)),
};

function date(value: unknown, hasTime: boolean): string {
  // The feature or a locale other than the device's leads to formats 5 and 6; otherwise 2 and 1
  // are used, the second of each pair with a time.
  const isShort = IsFeatureEnabled('LocalizationSettings') || !regional.useDeviceLocale;
  const format = hasTime ? (isShort ? 6 : 1) : isShort ? 5 : 2;
  // The number 0 stands for no date here and would otherwise be formatted as one.
  return StringUtils.isNullOrEmptyOrNULLString(value) || value === 0
    ? ''
    : String(DateUtils.utcDateTimeToLocalDateTime(value as string | number, format));
}

function userName(text: string): string {
  const user = names.users.get(text.toUpperCase());
  if (user) return personName(user);
  // An unknown user's GUID would tell a reader nothing and is hidden; any other text stays.
  return StringUtils.isGUID(text) ? '' : text;
}

function description(text: string, codes: readonly EntityRecord[]): string {
  // With an empty list nothing is shown, whereas a list that merely lacks the value shows the
  // value itself.
  if (!codes.length) return '';
  const code = codes.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(String(PrimaryKey), text));
  if (!code) return text;
  const full = codeWithName(code.GlobalCodeId, code.Description);
  return ParseUtils.parseInt(code.Inactive) === 1 ? `(${full})` : full;
}

/** How a list shows a value. An empty text: nothing to show. */
export function cardViewTextConversion(
  columnName: string,
  fieldType: number,
  value: unknown,
  statusList?: StatusList | null,
  codes?: readonly EntityRecord[] | null,
  caption?: string | null,
  codeGroupId?: string | null,
): string {
  // Dates go before the conversion to text, since `date` needs the raw value to tell a number from
  // a text. The named column counts as a date whatever its field type.
  if (fieldType === FilterFieldTypes.date || columnName === 'ServiceAssignmentElementValue.ReportingDATE')
    return date(value, false);
  if (fieldType === FilterFieldTypes.dateTime) return date(value, true);
  const text = String(value ?? '');
  // This has to stand before the codes: a user column may come with a list of codes, which would
  // not hold the user.
  if (StringUtils.equalsIgnoreCase(codeGroupId, CodeGroupIDs.KEY_CODEGROUP_CRMUSER)) return userName(text);
  if (codes) return description(text, codes);
  const shown =
    COLUMNS[columnName]?.({ text, statusList, caption }) ?? FIELD_TYPES[fieldType]?.(text, columnName);
  // Only null and undefined fall through, so an empty text from above is kept. A number of another
  // type is still written by the rules for its column.
  return shown ?? (typeof value === 'number' ? writtenIn(columnName, value) : text);
}
