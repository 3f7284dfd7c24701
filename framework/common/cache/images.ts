import { readRows, upper, write } from './cacheDatabase';

export interface EntityImage {
  entityImage: string;
  entityImageKey: string | null;
}

export async function getImage(entityName: string, primaryKey: string): Promise<EntityImage | null> {
  const [row] = await readRows(
    'SELECT image AS entityImage, image_id AS entityImageKey FROM entity_image WHERE entity_name = ? AND id = ?',
    [entityName, upper(primaryKey)],
  );
  return row ? (row as unknown as EntityImage) : null;
}
export async function addImage(
  entityName: string,
  primaryKey: string,
  imageData: string,
  imagePrimaryKey?: string,
): Promise<void> {
  await write('INSERT OR REPLACE INTO entity_image VALUES(?, ?, ?, ?)', [
    entityName,
    upper(primaryKey),
    imageData,
    imagePrimaryKey,
  ]);
}
