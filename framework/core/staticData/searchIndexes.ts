import { selectRows } from '../database/rows';
import { createIndexes } from './indexes';
import { IN_USE, quoted } from './names';

/** Reading through a shorter table takes no longer than asking an index. */
const MANY_ROWS = 1_000;

/** The columns ("TABLE.COLUMN") that were provided for since tables were last replaced. */
const provided = new Set<string>();

/** The indexes of replaced tables have gone with them. */
export const forgetSearchIndexes = (): void => provided.clear();

/**
 * Gives a long table an index that finds values of this column in any letter case, as not even the key's own index
 * does. Never rejects: without the index, the table is read through.
 */
export async function provideSearchIndex(tableName: string, column: string): Promise<void> {
  const place = `${tableName}.${column}`.toUpperCase();
  if (provided.has(place)) return;
  provided.add(place);
  try {
    const [last] = await selectRows<{ id: number | null }>(
      `SELECT max(rowid) AS id FROM ${quoted(tableName, IN_USE)}`,
    );
    if ((last?.id ?? 0) > MANY_ROWS)
      await createIndexes(tableName, [
        { name: `${tableName}_${column}_NoCase`, columns: [column], caseInsensitive: true },
      ]);
  } catch {
    // The reading itself tells what is wrong with the table. A failed index is logged.
  }
}
