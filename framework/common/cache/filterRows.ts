// Rows of the server-defined lists, flat: `PrimaryKey` and a field "ColumnOrder" + number for each column.

import { rowsOf } from '../../core/database/rows';
import type { FilterContentResponse, FilterLayoutResponse } from '../records/lists';
import { inTransaction, readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export interface FlatRow {
  readonly PrimaryKey: string;
  readonly [columnOrder: `ColumnOrder${number}`]: unknown;
}
export type FlatRows = readonly FlatRow[] & { item(position: number): FlatRow | undefined };

type StoredRow = CacheRow<'filter_row', 'primary_key' | 'cells'>;

/** Forgets the rows and the layout. */
export async function clearFilterContent(filterGroupId: string): Promise<void> {
  await write('DELETE FROM filter_row_layout WHERE filter_group_id = ?', [upper(filterGroupId)]);
  await deleteFilterContent(filterGroupId);
}
/** Forgets the rows and keeps the layout. */
export async function deleteFilterContent(filterGroupId: string): Promise<void> {
  await write('DELETE FROM filter_row WHERE filter_group_id = ?', [upper(filterGroupId)]);
}

/** Stores a list's layout: every row that is saved afterwards has a field for each of the layout's columns. */
export async function saveFilterLayout(layout: FilterLayoutResponse): Promise<void> {
  const fields = layout.ColumnList.map(({ ColumnOrder }) => `ColumnOrder${ColumnOrder}`);
  await write('INSERT OR REPLACE INTO filter_row_layout VALUES(?, ?)', [
    upper(layout.FilterGroupID),
    JSON.stringify(Object.fromEntries(fields.map((field) => [field, null]))),
  ]);
}

/** Adds rows behind those there are; one that is there already is replaced in its place. */
export async function saveFilterContent(
  filterGroupId: string,
  filterId: string,
  content: FilterContentResponse,
): Promise<void> {
  const group = upper(filterGroupId);
  await inTransaction(async (tx) => {
    const keys = JSON.stringify(content.FilterRow.map(({ PrimaryKey }) => PrimaryKey));
    const [layout, count, known] = await Promise.all([
      tx.run('SELECT fields FROM filter_row_layout WHERE filter_group_id = ?', [group]),
      tx.run('SELECT max(position) + 1 AS count FROM filter_row WHERE filter_group_id = ?', [group]),
      tx.run(
        `SELECT primary_key, position FROM filter_row
          WHERE filter_group_id = ? AND primary_key IN (SELECT value FROM json_each(?))`,
        [group, keys],
      ),
    ]);
    const fields = JSON.parse(
      rowsOf<CacheRow<'filter_row_layout', 'fields'>>(layout)[0]?.fields ?? '{}',
    ) as object;
    const positions = new Map(
      rowsOf<CacheRow<'filter_row', 'primary_key' | 'position'>>(known).map((row) => [
        row.primary_key,
        row.position,
      ]),
    );
    let next = rowsOf<{ count: number | null }>(count)[0]?.count ?? 0;
    void tx.runMany(
      'INSERT OR REPLACE INTO filter_row VALUES(?, ?, ?, ?, ?, ?)',
      content.FilterRow.map(({ PrimaryKey, Row }) => {
        const position = positions.get(PrimaryKey) ?? next++;
        positions.set(PrimaryKey, position);
        const cells = Row.map(({ ColumnOrder, Value }) => [`ColumnOrder${ColumnOrder}`, Value ?? null]);
        return [
          group,
          PrimaryKey,
          position,
          upper(filterId),
          JSON.stringify({ ...fields, ...Object.fromEntries(cells) }),
          Row.map(({ Value }) => Value ?? '')
            .join('\n')
            .toLowerCase(),
        ];
      }),
    );
  });
}

/** The list's rows in the order stored: all, or as many as asked from that position on. */
export async function getFilterContent(
  filterGroupId: string,
  page: { offset: number; count: number } = { offset: 0, count: -1 },
): Promise<FlatRows> {
  // Positions have no gaps: rows are only ever removed all together.
  const rows = await readRows<StoredRow>(
    `SELECT primary_key, cells FROM filter_row
      WHERE filter_group_id = ? AND position >= ? ORDER BY position LIMIT ?`,
    [upper(filterGroupId), page.offset, page.count],
  );
  return flat(rows);
}

/** The rows with the text in one of their values, without regard to case. */
export async function searchFilterContent(layout: FilterLayoutResponse, text: string): Promise<FlatRows> {
  const rows = await readRows<StoredRow>(
    `SELECT primary_key, cells FROM filter_row
      WHERE filter_group_id = ? AND instr(search_text, ?) > 0 ORDER BY position`,
    [upper(layout.FilterGroupID), text.toLowerCase()],
  );
  return flat(rows);
}

const flat = (rows: readonly StoredRow[]): FlatRows =>
  flatRows(rows.map((row): FlatRow => ({ ...JSON.parse(row.cells), PrimaryKey: row.primary_key })));
export const flatRows = (list: FlatRow[]): FlatRows =>
  Object.assign(list, { item: (position: number) => list[position] });
