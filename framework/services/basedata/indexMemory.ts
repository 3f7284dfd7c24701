import type { BaseDataQuerySpec, IndexRecord } from '../../common/records/baseData';
import { columnOf, joinedColumnsOf } from './joins';

/** The indexes asked for since the last full load, which drops them with their tables. */
let remembered: readonly IndexRecord[] = [];

export const indexMemory = {
  retrieveIndices: (): readonly IndexRecord[] => remembered,
  addIndex(index: IndexRecord): void {
    remembered = [...remembered, index];
  },
  clearIndicesStorage(): void {
    remembered = [];
  },
};

const indexOn = (tableName: string, column: string, caseInsensitive = false): IndexRecord => ({
  tableName,
  indices: [
    {
      name: `${tableName}_${column}${caseInsensitive ? '_NoCase' : ''}`,
      columns: [column],
      unique: false,
      caseInsensitive,
      reverseOrder: false,
    },
  ],
});

/** The indexes that the search for material needs. */
export const ProductTableIndexes: readonly IndexRecord[] = [
  indexOn('Product', 'ProductNo'),
  indexOn('Product', 'ProductNo', true),
  indexOn('Product', 'NonMaterialType'),
  indexOn('ProductDescription', 'ProductID'),
  indexOn('ProductWarehouse', 'ProductID'),
];

/** The indexes that this query's joins and order need and nobody has asked for yet. They count as asked for. */
export function takeMissingIndexes(spec: BaseDataQuerySpec): readonly IndexRecord[] {
  const joined = joinedColumnsOf(spec)
    .filter(({ column }) => column !== 'PrimaryKey')
    .map(({ table, column }) => indexOn(table, column));
  const leading = columnOf(spec.orderByColumns?.[0] ?? '');
  const wanted = leading.table ? [...joined, indexOn(leading.table, leading.column, true)] : joined;

  const nameOf = ({ indices }: IndexRecord): string | undefined => indices[0]?.name;
  return wanted.filter((index) => {
    if (remembered.some((known) => nameOf(known) === nameOf(index))) return false;
    indexMemory.addIndex(index);
    return true;
  });
}
