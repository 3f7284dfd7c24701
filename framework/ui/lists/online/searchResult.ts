import type { EntityRecord } from '../../../common/records/uploads';
import type { ColumnUpdate, UserDefinedData } from '../../kit/fields/fieldTypes';

const listOf = (given: unknown): readonly unknown[] => (Array.isArray(given) ? given : []);

/** A result of a search index has "Table.Column" as "Table_Column". */
const valueIn = (result: EntityRecord, columnName: unknown): unknown =>
  result[String(columnName).trim().replace('.', '_')];

/** The heading of a result's card, then its lines. */
export const resultLines = (result: EntityRecord, { Cols }: UserDefinedData): string[] =>
  listOf(Cols).map((columns) =>
    listOf(columns)
      .map((columnName) => String(valueIn(result, columnName) ?? ''))
      .filter(Boolean)
      .join(' | '),
  );

export const shownValues = (result: EntityRecord, { Cols }: UserDefinedData): unknown[] =>
  listOf(Cols)
    .flatMap(listOf)
    .map((columnName) => valueIn(result, columnName));

/** What a chosen result writes into the form. "SetVal" lists it as "Source.Column=Target.Column". */
export const resultUpdates = (result: EntityRecord, { SetVal }: UserDefinedData): ColumnUpdate[] =>
  [SetVal ?? []].flat().flatMap((entry) => {
    const [source, target] = String(entry).split('=');
    return target ? [{ ColumnName: target.trim(), Value: valueIn(result, source) ?? null }] : [];
  });
