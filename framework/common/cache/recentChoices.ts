import { environment } from '../../core/environment';
import { readRows, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

/** How many of its favourites a control shows above its list. */
const SHOWN = 5;

/** Remembers that the entry was chosen; `filterText` is what a paged menu had been asked for. */
export async function insertCodeGroupItem(
  value: string,
  controlName: string,
  entryText: string,
  filterText = '',
): Promise<void> {
  await write(
    `INSERT INTO recent_choice VALUES(?, ?, ?, ?, 1, ?) ON CONFLICT DO UPDATE SET entry = excluded.entry,
      filter_text = excluded.filter_text, times = times + 1, chosen_at = excluded.chosen_at`,
    [controlName, value, entryText, filterText, environment.now()],
  );
}

/** A control's favourites: those chosen most often first, and among equals the latest. */
export async function selectTopCodeGroupSelection(
  controlName: string,
  filterText?: string,
): Promise<{ RawData: string }[]> {
  const rows = await readRows<CacheRow<'recent_choice', 'entry'>>(
    `SELECT entry FROM recent_choice WHERE control_name = ?1 AND (?2 IS NULL OR filter_text = ?2)
      ORDER BY times DESC, chosen_at DESC LIMIT ${SHOWN}`,
    [controlName, filterText || null],
  );
  return rows.map((row) => ({ RawData: row.entry }));
}

/** Forgets that these values were chosen, in whatever control. */
export async function deleteCodeGroup(values: readonly string[]): Promise<void> {
  await write('DELETE FROM recent_choice WHERE value IN (SELECT value FROM json_each(?))', [
    JSON.stringify(values),
  ]);
}
