/*
 * Keeps each calendar activity as JSON text under its primary key; a later one with the same key
 * replaces it.
 */
import type { EntityRecord } from '../records/uploads';
import { writeAll } from './cacheDatabase';

export async function insertReplaceCalendarContent(activities: readonly EntityRecord[]): Promise<void> {
  await writeAll(
    'INSERT OR REPLACE INTO calendar VALUES(?, ?)',
    activities.map((activity) => [String(activity.PrimaryKey), JSON.stringify(activity)]),
  );
}
