import type { FilterRow } from '../records/lists';

/** Leaves out rows without a key, and cells that are none: one of them must not cost the whole list. */
export const keyedRows = (rows: readonly (FilterRow | null)[]): FilterRow[] =>
  rows.flatMap((row) =>
    typeof row?.PrimaryKey === 'string' && row.PrimaryKey
      ? { ...row, Row: Array.isArray(row.Row) ? row.Row.filter(Boolean) : [] }
      : [],
  );
