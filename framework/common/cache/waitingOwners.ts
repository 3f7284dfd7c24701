import { readRows } from './cacheDatabase';
import { IS_UNSENT } from './uploadRows';

/** Lists the owners, signed in or not, who have pending changes that the server does not have yet. */
export async function ownersWithUnsentRecords(): Promise<string[]> {
  const rows = await readRows<{ owner: string }>(
    `SELECT DISTINCT owner FROM entity_upload WHERE ${IS_UNSENT}`,
  );
  return rows.map(({ owner }) => owner);
}
