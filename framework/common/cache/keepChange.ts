import { currentOwner } from '../../core/auth/owner';
import { environment } from '../../core/environment';
import type { EntityUpload, EntityUploadRecord } from '../records/uploads';
import { inTransaction, upper } from './cacheDatabase';
import { mergeUpload, STORE_UPLOAD, toRow, toUpload } from './uploadRows';

/** The change is made from the stored record, within the transaction that writes it. */
export async function keepChange(
  owner: string,
  entityId: string,
  change: (stored: EntityUploadRecord | undefined) => EntityUpload,
): Promise<EntityUploadRecord> {
  const key = [owner, upper(entityId)];
  return inTransaction(async (tx) => {
    const { rows } = await tx.run('SELECT * FROM entity_upload WHERE owner = ? AND entity_id = ?', key);
    const [row] = rows;
    const stored = row && toUpload(row);
    const record = mergeUpload(change(stored), stored, environment.now());
    const values = toRow(owner, record);
    if (row) {
      // Each column named here costs the indexes that it is in a write.
      const changed = Object.entries(values).filter(([name, value]) => value !== row[name]);
      const set = changed.map(([name]) => `${name} = ?`).join(', ');
      const params = [...changed.map(([, value]) => value), ...key];
      void tx.run(`UPDATE entity_upload SET ${set} WHERE owner = ? AND entity_id = ?`, params);
    } else void tx.run(STORE_UPLOAD, Object.values(values));
    return record;
  });
}

/** Whose change it will be. One that belongs to nobody would never be read, let alone sent. */
export function ownerOf({ entityId }: EntityUpload): string {
  const owner = currentOwner();
  if (!entityId) throw new Error('A change without an id cannot be kept');
  if (!owner) throw new Error(`The change of ${entityId} cannot be kept: nobody is signed in`);
  return owner;
}
