import type { SqlTx } from 'platform/sql/database';
import { logger } from '../../core/log/logger';
import type { EntriesPlace, TypedEntries } from '../records/uploads';
import { LocalStore, storedJson } from '../storage/LocalStore';
import { readRows, write, writeAll } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

type Entries = TypedEntries['entries'];

/** The entries of each thing, by the list in which they were typed. */
const known = new Map<string, Readonly<Record<string, Entries>>>();
let loading: Promise<void> | undefined;

const REMOVE = 'DELETE FROM typed_entry WHERE id = ? AND list = ? AND name = ?';
const failed = (error: unknown): void => logger.error(`[typedEntries] ${error}`);

/** Earlier versions of the app kept what was typed into forms in local storage, a text of entries for each thing. */
const OLD_KEY = 'KEY_FORM_ENTRIES_';

/**
 * Takes over what was typed before the app's update, once: a browser that is killed soon afterwards has it in local storage
 * again, and by then it may be saved. A row of its own says that it was taken.
 */
async function takeOldEntries(): Promise<void> {
  const keys = LocalStore.keys(OLD_KEY);
  if (!keys.length) return;
  const taken = await readRows('SELECT id FROM typed_entry WHERE id = ?', [OLD_KEY]);
  const rows = keys.flatMap((key) =>
    Object.entries(storedJson<Entries>(key, {}).get()).map(([name, entry]) => [
      key.slice(OLD_KEY.length),
      '',
      name,
      JSON.stringify(entry),
    ]),
  );
  const keep = 'INSERT OR IGNORE INTO typed_entry VALUES(?, ?, ?, ?)';
  if (!taken.length) await writeAll(keep, [...rows, [OLD_KEY, '', '', 'true']]);
  LocalStore.removeAll(OLD_KEY);
}

async function load(): Promise<void> {
  await takeOldEntries();
  const rows = await readRows<CacheRow<'typed_entry'>>('SELECT * FROM typed_entry ORDER BY rowid');
  const typedMeanwhile = new Set(known.keys());
  for (const { id, list, name, entry } of rows) {
    if (typedMeanwhile.has(id)) continue;
    const lists = known.get(id);
    known.set(id, { ...lists, [list]: { ...lists?.[list], [name]: JSON.parse(entry) } });
  }
}

/**
 * All that was typed and waits for a Save. Each entry lies under the thing that it was typed for, and outlives the app:
 *
 *   typed ─► here ─► saved with its record, given up, or the device passes to another user: gone
 *             └─► the app is ended ─► the same thing opens again, ready for editing
 *
 * Reading takes no time, so that a form has its entries together with its record. A key press writes what it has changed:
 * an entry may be a photo.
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

  /** Gives what was typed there by its names; undefined when nothing was, or where there is no thing. */
  read: <E extends Entries>([id, list = '']: EntriesPlace): E | undefined =>
    id === null ? undefined : (known.get(id)?.[list] as E | undefined),
  /** The lists of the thing into which something was typed. */
  listsOf: (id: string | null): string[] => Object.keys((id !== null && known.get(id)) || {}).filter(Boolean),

  /** Keeps these entries in place of those that were there. */
  write([id, list = '']: EntriesPlace, entries: Entries): void {
    if (id === null) return;
    const { [list]: before = {}, ...others } = known.get(id) ?? {};
    const changed = Object.entries(entries).filter(([name, entry]) => before[name] !== entry);
    const gone = Object.keys(before).filter((name) => !Object.hasOwn(entries, name));
    known.set(id, Object.keys(entries).length ? { ...others, [list]: entries } : others);

    const rows = changed.map(([name, entry]) => [id, list, name, JSON.stringify(entry)]);
    const keep =
      'INSERT INTO typed_entry VALUES(?, ?, ?, ?) ON CONFLICT DO UPDATE SET entry = excluded.entry';
    writeAll(keep, rows).catch(failed);
    const keys = gone.map((name) => [id, list, name]);
    writeAll(REMOVE, keys).catch(failed);
  },

  /**
   * Takes out what a change saves, within the transaction that writes its record: an app that is ended has one of them and
   * never both. What was typed there since stays.
   */
  takeOut(tx: SqlTx, { place: [id, list = ''], entries }: TypedEntries): void {
    const there = (id !== null && known.get(id)?.[list]) || {};
    const names = Object.keys(there).filter((name) => there[name] === entries[name]);
    if (names.length)
      void tx.runMany(
        REMOVE,
        names.map((name) => [id, list, name]),
      );
  },
  /** That transaction has ended well. */
  areSaved({ place: [id, list = ''], entries }: TypedEntries): void {
    const { [list]: there = {}, ...others } = (id !== null && known.get(id)) || {};
    if (id === null) return;
    const left = Object.entries(there).filter(([name, entry]) => entry !== entries[name]);
    known.set(id, left.length ? { ...others, [list]: Object.fromEntries(left) } : others);
  },

  /** The things for which something was typed that belong to a record: the record itself, and new ones of it. */
  async idsOf(key: string): Promise<string[]> {
    await typedEntries.load();
    return [...known].flatMap(([id, lists]) =>
      id.includes(key.toUpperCase()) && Object.keys(lists).length ? id : [],
    );
  },
  /** Forgets what was typed for the thing and into its lists, and what is kept beside that under longer ids. */
  forget(thing: string): void {
    for (const [id, lists] of known)
      if (id.startsWith(thing)) for (const list of Object.keys(lists)) typedEntries.write([id, list], {});
  },
  /** Forgets what was typed for a record that is gone. */
  async forgetRecord(key: string): Promise<void> {
    for (const id of await typedEntries.idsOf(key)) typedEntries.forget(id);
  },
  async forgetAll(): Promise<void> {
    await typedEntries.load(); // it would bring them back
    known.clear();
    await write('DELETE FROM typed_entry WHERE id <> ?', [OLD_KEY]);
  },
};
