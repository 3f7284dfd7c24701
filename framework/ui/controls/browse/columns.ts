import { convertIfColumnNameIsPrimaryKey } from '../../../common/entities/entityMaps';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';

/** A text without a point behind its first letter is a constant. */
export const isColumnName = (text: string): boolean => text.indexOf('.') > 0;

/** The column whose value a browse field stores. */
export const keyColumnOf = ({ Pk, Tbl }: UserDefinedData): string =>
  Pk ? convertIfColumnNameIsPrimaryKey(String(Pk)) : `${listOf(Tbl)[0]}.PrimaryKey`;

/** The columns that a browse field reads: its key, its description, and the sources of its linked values. */
export function columnsToRead(data: UserDefinedData, more: readonly string[] = []): string[] {
  const sources = listOf(data.SetVal).map((entry) => entry.split('=', 1).join());
  return [...new Set([keyColumnOf(data), ...listOf(data.Col), ...sources.filter(isColumnName), ...more])];
}
