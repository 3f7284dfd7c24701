import { selectRows } from '../database/rows';
import { environment } from '../environment';
import { unsentChanges } from './unsentChanges';

const HIGHEST =
  'SELECT max(id) AS id FROM (SELECT max(eventId) AS id FROM QueueEvent UNION SELECT max(id) FROM QueueOutcome)';

let highestStored: Promise<number> | undefined;
let lastId = 0;

async function readHighestStored(): Promise<number> {
  const [row] = await selectRows<{ id: number | null }>(HIGHEST);
  return Math.max(row?.id ?? 0, await unsentChanges.highestIdAside());
}

/** Gives the id for a new event or outcome. It grows from call to call, also when the clock was set back. */
export async function nextId(): Promise<number> {
  highestStored ??= readHighestStored();
  const stored = await highestStored.catch((error: unknown) => {
    highestStored = undefined;
    throw error;
  });
  lastId = Math.max(environment.now(), stored + 1, lastId + 1);
  return lastId;
}
