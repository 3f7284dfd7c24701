import { readRows, upper, write } from './cacheDatabase';

export interface Attachment {
  filename: string;
  mimetype: string;
  uri: string;
}

/** A document's downloaded file; a newer version replaces it. */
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
  const [row] = await readRows('SELECT filename, mimetype, uri FROM attachment WHERE id = ?', [
    upper(documentId),
  ]);
  return row ? (row as unknown as Attachment) : null;
}

/** Each id as given with the stored version's id, or null; null alone when none of them is stored. */
export async function mapAttachmentGuvIdPid(
  documentIds: readonly string[],
): Promise<Record<string, string | null> | null> {
  const rows = await readRows('SELECT id, pid FROM attachment WHERE id IN (SELECT value FROM json_each(?))', [
    JSON.stringify(documentIds.map(upper)),
  ]);
  if (!rows.length) return null;
  const pids = new Map(rows.map(({ id, pid }) => [id, String(pid)]));
  return Object.fromEntries(documentIds.map((id) => [id, pids.get(upper(id)) ?? null]));
}
