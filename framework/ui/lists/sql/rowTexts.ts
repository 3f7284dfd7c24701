import { DateUtils } from '../../../common/dates/DateUtils';
import type { EntityRecord } from '../../../common/records/uploads';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';

const namesOf = (given: unknown): string[] => [given ?? []].flat(2).map(String);
const linesOf = ({ itemsCol }: UserDefinedData): readonly unknown[] =>
  Array.isArray(itemsCol) ? itemsCol : [];

/** The columns that the definition puts on a card. */
export const cardColumns = (definition: UserDefinedData): string[] => [
  ...namesOf(definition.headerCol),
  ...namesOf(linesOf(definition)),
];

/** The formats of `utcDateTimeToLocalDateTime`. */
const DATE_FORMATS = { short: { day: 5, time: 6 }, long: { day: 2, time: 1 } } as const;
export type DateLength = keyof typeof DATE_FORMATS;

/** The heading of a row of an SQL list, then its lines, as the field's definition places the columns. */
export function rowTexts(row: EntityRecord, definition: UserDefinedData, dates: DateLength): string[] {
  function shown(column: string): string {
    const value = row[column];
    if (!column.endsWith('DATE') || (typeof value !== 'string' && typeof value !== 'number'))
      return String(value ?? '');
    const format = DATE_FORMATS[dates][namesOf(definition.dateOnly).includes(column) ? 'day' : 'time'];
    return String(DateUtils.utcDateTimeToLocalDateTime(value, format) || '');
  }
  const joined = (columns: unknown): string =>
    namesOf(columns)
      .filter((column) => row[column])
      .map(shown)
      .join(' | ');
  const lines = linesOf(definition).map((entry) =>
    Array.isArray(entry) ? joined(entry) : shown(String(entry)),
  );
  return [joined(definition.headerCol), ...lines];
}
