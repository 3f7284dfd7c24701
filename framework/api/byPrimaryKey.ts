import type { EntityRecord } from '../common/records/uploads';

export const byPrimaryKey = (rows: readonly EntityRecord[]): Record<string, EntityRecord> =>
  Object.fromEntries(rows.map((row) => [String(row.PrimaryKey), row]));
