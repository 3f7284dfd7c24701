import type { SqlTx } from 'platform/sql/database';
import { currentOwner } from '../../core/auth/owner';
import { rowsOf } from '../../core/database/rows';
import { environment } from '../../core/environment';
import { eventEmitter } from '../../core/eventEmitter';
import { LoggerUtils } from '../device/LoggerUtils';
import type { EntityUpload, EntityUploadRecord } from '../records/uploads';
import { inTransaction, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';
import { notingReading } from './meterReadings';
import type { NextRevision } from './recordLife';
import { typedEntries } from './typedEntries';
import { toRow, toUpload, type UploadRow } from './uploadRows';

/** Makes a record's next state from the stored one: null deletes the record, undefined leaves it alone. */
type Step<Item> = (
  item: Item,
  stored: EntityUploadRecord | undefined,
  next: NextRevision,
) => EntityUploadRecord | null | undefined;

const KEY = 'owner = ? AND entity_id = ?';

/** The event of the core's emitter by which pending records tell that they were changed. */
export const PENDING_RECORDS_CHANGED = 'PENDING_RECORDS_CHANGED';

/** The change stands by now, so a listener that fails must not have it reported as failed. */
function tellOfChange(): void {
  try {
    eventEmitter.emit(PENDING_RECORDS_CHANGED);
  } catch (error) {
    LoggerUtils.logZelkError('[changeRecords] A listener failed:', error);
  }
}

/** Runs a statement that changes pending records whatever they hold, and gives their number. */
export async function writeRecords(...statement: Parameters<typeof write>): Promise<number> {
  const count = await write(...statement);
  if (count) tellOfChange();
  return count;
}

/**
 * Takes one step of their lives with some records, all or none. Each is read within the transaction that writes it, and
 * the given statements belong to it too, as do the notes of the readings and the end of what was typed. Gives the records that the step has
 * made, in order.
 */
export async function changeRecords<
  Item extends Pick<EntityUpload, 'entityId' | 'typed' | 'entityMap' | 'revision'>,
>(
  owner: string,
  items: readonly Item[],
  step: Step<Item>,
  statements: readonly Parameters<SqlTx['run']>[] = [],
): Promise<EntityUploadRecord[]> {
  if (!items.length) return [];
  const typed = items.flatMap((item) => item.typed ?? []);
  const changed = await inTransaction(async (tx) => {
    const [found, counter] = await Promise.all([
      tx.run(
        'SELECT * FROM entity_upload WHERE owner = ? AND entity_id IN (SELECT value FROM json_each(?))',
        [owner, JSON.stringify(items.map(({ entityId }) => upper(entityId)))],
      ),
      tx.run('SELECT value FROM revision_counter'),
    ]);
    const records = new Map(rowsOf<UploadRow>(found).map((row) => [row.entity_id, toUpload(row)]));
    const now = environment.now();
    const counted = rowsOf<CacheRow<'revision_counter'>>(counter)[0]?.value ?? 0;
    let revision = counted;
    // The clock lifts the counter of a file that was built anew over the revisions which events still carry.
    const next: NextRevision = () => {
      revision = Math.max(revision + 1, now);
      return revision;
    };

    const made = items.flatMap((item) => {
      const id = upper(item.entityId);
      const stored = records.get(id);
      const record = step(item, stored, next);
      if (record === null && records.delete(id))
        void tx.run(`DELETE FROM entity_upload WHERE ${KEY}`, [owner, id]);
      if (!record) return [];
      const written = writeRecord(tx, owner, { ...record, entityId: id }, stored, now);
      records.set(id, written);
      const reading = notingReading(item, written);
      if (reading) void tx.run(...reading);
      return written;
    });
    if (revision > counted) void tx.run('UPDATE revision_counter SET value = ?', [revision]);
    for (const statement of statements) void tx.run(...statement);
    for (const one of typed) typedEntries.takeOut(tx, one);
    return made;
  });
  for (const one of typed) typedEntries.areSaved(one);
  tellOfChange();
  return changed;
}

/** Writes the columns that differ, with a later date, and gives the record as it is stored. */
function writeRecord(
  tx: SqlTx,
  owner: string,
  record: EntityUploadRecord,
  stored: EntityUploadRecord | undefined,
  now: number,
): EntityUploadRecord {
  const row = toRow(owner, { ...record, updateDate: Math.max(now, (stored?.updateDate ?? 0) + 1) });
  if (!stored) {
    const names = Object.keys(row);
    void tx.run(`INSERT INTO entity_upload(${names}) VALUES(${names.map(() => '?')})`, Object.values(row));
    return toUpload(row);
  }
  // Each column named here costs the indexes that it is in a write.
  const before = new Map(Object.entries(toRow(owner, stored)));
  const changed = Object.entries(row).filter(([name, value]) => value !== before.get(name));
  if (changed.every(([name]) => name === 'update_date')) return stored;
  const set = changed.map(([name]) => `${name} = ?`);
  void tx.run(`UPDATE entity_upload SET ${set} WHERE ${KEY}`, [
    ...changed.map(([, value]) => value),
    owner,
    row.entity_id,
  ]);
  return toUpload(row);
}

/** Gives the user whose changes these will be. One that belongs to nobody would never be read, let alone sent. */
export function ownerOf(changes: readonly EntityUpload[]): string {
  const owner = currentOwner();
  for (const { entityId } of changes) {
    if (!entityId) throw new Error('A change without an id cannot be kept');
    if (!owner) throw new Error(`The change of ${entityId} cannot be kept: nobody is signed in`);
  }
  return owner;
}
