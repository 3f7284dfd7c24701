/*
 * Sums up the chosen card of an assignment in two short texts, a planned start and a line of
 * identifying values. Both are read from the visible fields of the list's first row, so a column
 * that the layout hides adds nothing. The table of the card decides which columns count, and a
 * table without an entry leaves the second text empty.
 */
import { TableIDs } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { displayLocale } from 'tavrin-common/common/dates/displayLocale';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import { type Codes, fieldText, isOfTable, joined, visibleFields } from './panelFields';

/** The columns of the second line, by the table of the chosen card. */
const SECOND_LINES: Readonly<Partial<Record<string, readonly string[]>>> = {
  [TableIDs.ServiceAssignment]: ['Account.Name1'],
  [TableIDs.Account]: ['Account.AccountNumber', 'Account.Name1'],
  [TableIDs.Contact]: ['Contact.ContactIdentifier'],
  [TableIDs.Equipment]: ['Product.ProductNo', 'ServiceAssignment.EquipmentSerialNumber'],
};

function dayAndTime(utcText: unknown): string {
  if (!utcText) return '';
  const instant = DateUtils.addZToUTCDateTime(String(utcText));
  const day = DateUtils.utcDateTimeToLocalDateTime(instant, 4, displayLocale().datePatterns.full);
  return `${day} ${DateUtils.utcDateTimeToLocalDateTime(instant, 3)}`;
}

/** Sums up an assignment's chosen card in two lines. Any other record has its first field alone. */
export function subHeaderLines(
  list: LayoutAndContent,
  cardTableId: string,
  codes?: Codes,
): [first: string, second: string] {
  const fields = visibleFields(list, ['Transaction_Errors', 'ServiceAssignmentElement.Status']);
  if (!isOfTable(list, TableIDs.ServiceAssignment)) return [fields[0] ? fieldText(fields[0], codes) : '', ''];
  const value = (column: string): unknown => fields.find(({ ColumnName }) => ColumnName === column)?.Value;
  // The start is false for any other card, and `dayAndTime` turns that into an empty text, just as
  // it does a missing date.
  const start =
    cardTableId === TableIDs.ServiceAssignment && value('ServiceAssignment.AssignmentPlannedStartDATE');
  return [dayAndTime(start), joined(SECOND_LINES[cardTableId]?.map(value) ?? [])];
}
