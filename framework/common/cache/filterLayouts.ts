/*
 * Keeps layout answers as JSON text under the upper-cased id of their list, and clears them for
 * all lists at once.
 */
import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

/** The server's answer for a list's layout, as it came. */
export async function getFilterLayoutWebResponse(filterGroupId: string): Promise<unknown> {
  const [row] = await readRows<CacheRow<'filter_layout_web_response', 'answer'>>(
    'SELECT answer FROM filter_layout_web_response WHERE filter_group_id = ? AND json_valid(answer)',
    [upper(filterGroupId)],
  );
  return row && JSON.parse(row.answer);
}
export async function saveFilterLayoutWebResponse(filterGroupId: string, answer: unknown): Promise<void> {
  // `JSON.stringify(undefined)` gives no text, so a missing answer is stored as "null". It reads
  // back as null, while a list without a row gives undefined.
  await write('INSERT OR REPLACE INTO filter_layout_web_response VALUES(?, ?)', [
    upper(filterGroupId),
    JSON.stringify(answer ?? null),
  ]);
}
export async function clearFilterLayoutWebResponseCache(): Promise<void> {
  await write('DELETE FROM filter_layout_web_response');
}
