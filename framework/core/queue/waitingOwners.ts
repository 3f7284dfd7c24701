import { type CoreRow, selectRows } from '../database/rows';

/** Lists the owners, signed in or not, who have changes in a queue. */
export async function ownersWithQueuedChanges(): Promise<string[]> {
  const rows = await selectRows<CoreRow<'QueueEvent', 'owner'>>('SELECT DISTINCT owner FROM QueueEvent');
  return rows.map(({ owner }) => owner);
}
