import { logger } from '../../core/log/logger';
import { readRows, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

/** What was typed for one thing, by the part of its screen. */
type Parts = Readonly<Record<string, unknown>>;
/** The thing that entries are for, such as a record, and which of its lists they stand in; without one its form. */
export type EntriesPlace = readonly [id: string | null, list?: string];

const known = new Map<string, Parts>();
let loading: Promise<void> | undefined;

const failed = (error: unknown): void => logger.error(`[typedEntries] ${error}`);

async function load(): Promise<void> {
  const rows = await readRows<CacheRow<'typed_entries'>>('SELECT id, parts FROM typed_entries');
  for (const { id, parts } of rows) if (!known.has(id)) known.set(id, JSON.parse(parts));
}

/**
 * All that was typed and waits for a Save. Each entry lies under the thing that it was typed for, and outlives the app:
 *
 *   typed ─► here ─► saved, given up, or the device passes to another user: gone
 *             └─► the app is ended ─► the same thing opens again, ready for editing
 *
 * Reading takes no time, so that a form has its entries together with its record.
 */
export const typedEntries = {
  /** Whoever shows entries waits for this first. What cannot be read now is asked for again by the next one. */
  load(): Promise<void> {
    loading ??= load().catch((error) => {
      loading = undefined;
      failed(error);
    });
    return loading;
  },

  /** Gives what was typed there; undefined when nothing was, or where there is no thing. */
  read: <E>([id, list = '']: EntriesPlace): E | undefined =>
    id === null ? undefined : (known.get(id)?.[list] as E | undefined),
  /** The lists of the thing into which something was typed. */
  listsOf: (id: string | null): string[] => Object.keys((id !== null && known.get(id)) || {}).filter(Boolean),

  /** Keeps the entries in place of those that were there. */
  write([id, list = '']: EntriesPlace, entries: object): void {
    if (id === null) return;
    const { [list]: before, ...others } = known.get(id) ?? {};
    const isEmpty = !Object.keys(entries).length;
    if (isEmpty && before === undefined) return;
    const parts = isEmpty ? others : { ...others, [list]: entries };
    if (Object.keys(parts).length) {
      known.set(id, parts);
      write('INSERT OR REPLACE INTO typed_entries VALUES(?, ?)', [id, JSON.stringify(parts)]).catch(failed);
    } else typedEntries.forget(id);
  },
  /** Forgets all that was typed for the thing. */
  forget(id: string | null): void {
    if (id !== null && known.delete(id)) write('DELETE FROM typed_entries WHERE id = ?', [id]).catch(failed);
  },
  async forgetAll(): Promise<void> {
    await typedEntries.load(); // it would bring them back
    known.clear();
    await write('DELETE FROM typed_entries');
  },
};
