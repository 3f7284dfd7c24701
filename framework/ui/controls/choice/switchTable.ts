import { splitColumnName } from '../../../common/entities/entityMaps';
import type { EntityMap, EntityRecord } from '../../../common/records/uploads';
import { ParamLocalStorage } from '../../../common/storage/ParamLocalStorage';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { BrowseEntry, ColumnUpdate, UserDefinedData } from '../../kit/fields/fieldTypes';
import { clearing, emptyKeyLike, listOf } from '../recordValues';

/** A column of the table, and the value of the open record that it has to hold. */
export interface RowFilter {
  readonly column: string;
  readonly value: unknown;
}
/** The table that the compared column has selected. */
export interface SwitchTable {
  readonly name: string;
  readonly filter?: RowFilter;
  readonly comparator?: RowFilter;
  /** Where each column of `SetVal` comes from; undefined where the two lists don't match. */
  readonly sources?: readonly string[];
}

/** Columns of tables that the form does not hold, which the way to it has left behind. */
const STAND_INS: Readonly<Record<string, () => unknown>> = {
  'ServiceAssignment.ServiceAssignmentID': () => ParamLocalStorage.getAllParams().P0,
  'ServiceOrderHead.AccountID': () => ParamLocalStorage.getAllParams().P1,
  'ServiceAssignment.EquipmentID': () => ParamLocalStorage.getAllParams().P2,
  'Equipment.OriginIdentity': () => ParamLocalStorage.getAllParams().P4,
  'ServiceAssignmentElement.CRMUserID': () => UserLocalStorage.getCrmUserId(),
};

function referredValue(record: EntityMap, reference: string): unknown {
  const [table, column] = splitColumnName(reference);
  return record[table] ? record[table][column] : STAND_INS[reference]?.();
}

/** The value of the record that selects the table. */
export const comparedValue = (data: UserDefinedData, record: EntityMap): unknown =>
  referredValue(record, String(data.Cmp));

/** Reads the entry of `Switch` for the compared value: `[table, "Column=Entity.Column && Other=…", "=,!=,Source"]`. */
export function switchTableOf(data: UserDefinedData, record: EntityMap): SwitchTable | undefined {
  const compared = String(comparedValue(data, record));
  const [name, expression = '', sourceList] = listOf(Object(data.Switch)[compared]);
  if (!name) return undefined;
  const [filter, comparator] = expression.split('&&').map((part) => {
    const [column = '', reference = ''] = part.trim().split('=');
    const value = referredValue(record, reference);
    return StringUtils.isNullOrEmptyOrNULLString(value) ? undefined : { column, value };
  });
  const sources = sourceList?.split(',').map((source) => source.trim());
  return {
    name,
    filter,
    comparator,
    sources: sources?.length === listOf(data.SetVal).length ? sources : undefined,
  };
}

export const keyColumnOf = (data: UserDefinedData): string => String(data.Pk ?? 'PrimaryKey');

const ADDRESS_LINES = ['Address1', 'Address2', 'Address3', 'Address4'];
const joined = (row: EntityRecord, columns: readonly string[]): string =>
  columns
    .map((column) => row[column] ?? '')
    .join(' ')
    .trim();

export function entryOfRow(data: UserDefinedData, row: EntityRecord): BrowseEntry {
  const parts = listOf(data.Col)
    .filter((column) => column !== 'PrimaryKey')
    .map((column) => joined(row, column === 'Address' && row.Address1 ? ADDRESS_LINES : [column]));
  const key = row[keyColumnOf(data)] ?? row.PrimaryKey;
  return {
    value: typeof key === 'number' ? key : String(key),
    description: parts.filter(Boolean).join(' - '),
    item: row,
  };
}

/** The entries by their descriptions, behind the empty one. */
export function entriesOfRows(data: UserDefinedData, rows: readonly EntityRecord[]): BrowseEntry[] {
  const entries = rows.map((row) => entryOfRow(data, row));
  const empty = { value: emptyKeyLike(entries[0]?.value), description: '', item: null };
  const inOrder = entries.toSorted(
    (a, b) => Number(a.description > b.description) - Number(a.description < b.description),
  );
  return rows.length ? [empty, ...inOrder] : [];
}

/** What a row sets in the record; without a row, the same columns are emptied. */
export function switchUpdates(
  data: UserDefinedData,
  sources: readonly string[],
  row: EntityRecord | null,
  record: EntityMap,
): ColumnUpdate[] {
  return listOf(data.SetVal).flatMap((column, place) => {
    const source = sources[place] === '=' ? column : (sources[place] ?? '');
    const ColumnName = `${data.SetTbl}.${column}`;
    if (source === '!=') return [];
    if (!row) return clearing(record, ColumnName);
    return {
      ColumnName,
      Value: source.includes('|') ? joined(row, source.split('|')) : (row[source] ?? null),
    };
  });
}
