/*
 * Stores and reads the image of a record, found by its entity name and id. The id is upper-cased
 * on both ways, but the entity name must be written alike each time.
 */
import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export interface EntityImage {
  entityImage: string;
  entityImageKey: string | null;
}

export async function getImage(entityName: string, primaryKey: string): Promise<EntityImage | null> {
  const [row] = await readRows<CacheRow<'entity_image', 'image' | 'image_id'>>(
    'SELECT image, image_id FROM entity_image WHERE entity_name = ? AND id = ?',
    [entityName, upper(primaryKey)],
  );
  return row ? { entityImage: row.image, entityImageKey: row.image_id } : null;
}
export async function addImage(
  entityName: string,
  primaryKey: string,
  imageData: string,
  imagePrimaryKey?: string,
): Promise<void> {
  // The values go in by position, in the order of the table's columns.
  await write('INSERT OR REPLACE INTO entity_image VALUES(?, ?, ?, ?)', [
    entityName,
    upper(primaryKey),
    imageData,
    imagePrimaryKey,
  ]);
}
