import type { FileInformation } from '../../core/types';
import { readRows } from './cacheDatabase';

const FILE = "link_entity_params ->> '$.request.upload.file'";

/** The files that pending records of any user name in their requests. */
export async function getFilesToSend(): Promise<FileInformation[]> {
  const rows = await readRows<{ file: string }>(
    `SELECT ${FILE} AS file FROM entity_upload WHERE json_valid(link_entity_params) AND ${FILE} IS NOT NULL`,
  );
  return rows.map(({ file }) => JSON.parse(file) as FileInformation);
}
