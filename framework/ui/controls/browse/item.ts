import { DateUtils } from '../../../common/dates/DateUtils';
import type { EntityRecord } from '../../../common/records/uploads';
import type { BrowseEntry, UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';
import { keyColumnOf } from './columns';

type Item = NonNullable<BrowseEntry['item']>;

const LONG_DATE_AND_TIME = 1;
/** The column of an item by which the page behind it is asked for. */
export const PAGING_KEY = 'NoTable.SearchColumn';

/** Fields that show a person: first name and surname. */
const PERSON_FIELDS: readonly string[] = [
  'serviceassignmentelement.crmuserid',
  'serviceassignmentelementvalue.reportingreponsible',
  'serviceorderhead.contactid',
  'opportunity.contactid',
  'serviceline.crmuserid',
  'serviceassignmentreportedtime.techniciancrmuserid',
  'serviceline.techniciancrmuserid',
  'servicemisccostline.techniciancrmuserid',
];

/** What stands between the parts of a description. */
export const getConcatString = (controlName: string): string =>
  PERSON_FIELDS.includes(controlName.toLowerCase()) ? ' ' : ' - ';

/** Turns a row of the result, whose columns are named "Table_Column", into one keyed by "Table.Column". */
export const generateItem = (row: EntityRecord, columns: readonly string[]): Item => ({
  ...Object.fromEntries(columns.map((column) => [column, row[column.replace('.', '_')] ?? null])),
  [PAGING_KEY]: row.SearchColumn,
});

function partOf(item: Item, column: string): string {
  const value = item[column];
  if (typeof value !== 'string' && typeof value !== 'number') return '';
  return String(
    column.endsWith('DATE') ? DateUtils.utcDateTimeToLocalDateTime(value, LONG_DATE_AND_TIME) || '' : value,
  );
}

/** A row that lacks a required column has no description. */
export function generateDescription(item: Item, data: UserDefinedData, separator: string): string {
  const columns = listOf(data.Col).filter((column) => !column.endsWith('.PrimaryKey'));
  const isMissing = (column: string): boolean =>
    columns.includes(column) && !column.endsWith('DATE') && !partOf(item, column);
  if (listOf(data.RequiredCol).some(isMissing)) return '';
  return columns
    .map((column) => partOf(item, column))
    .filter(Boolean)
    .join(separator);
}

export function generatePrimaryKey(item: Item, data: UserDefinedData): BrowseEntry['value'] {
  const key = item[keyColumnOf(data)];
  return typeof key === 'string' || typeof key === 'number' ? key : null;
}
