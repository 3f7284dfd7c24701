import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export interface Attachment {
  filename: string;
  mimetype: string;
  uri: string;
}

/** Stores where a document's downloaded file is; a newer version replaces it. */
export async function storeAttachment(
  documentId: string,
  versionId: string,
  filename: string,
  mimetype: string,
  uri: string,
): Promise<void> {
  await write('INSERT OR REPLACE INTO attachment VALUES(?, ?, ?, ?, ?)', [
    upper(documentId),
    versionId,
    filename,
    mimetype,
    uri,
  ]);
}

export async function getAttachment(documentId: string): Promise<Attachment | null> {
  const [row] = await readRows<CacheRow<'attachment', keyof Attachment>>(
    'SELECT filename, mimetype, uri FROM attachment WHERE id = ?',
    [upper(documentId)],
  );
  return row ?? null;
}

/** Maps each id, as given, to the stored version's id or null; gives null alone when none of them is stored. */
export async function mapAttachmentGuvIdPid(
  documentIds: readonly string[],
): Promise<Record<string, string | null> | null> {
  const rows = await readRows<CacheRow<'attachment', 'id' | 'pid'>>(
    'SELECT id, pid FROM attachment WHERE id IN (SELECT value FROM json_each(?))',
    [JSON.stringify(documentIds.map(upper))],
  );
  if (!rows.length) return null;
  const pids = new Map(rows.map(({ id, pid }) => [id, pid]));
  return Object.fromEntries(documentIds.map((id) => [id, pids.get(upper(id)) ?? null]));
}
