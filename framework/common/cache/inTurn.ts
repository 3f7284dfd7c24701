import { upper } from './cacheDatabase';

/** Id of a record → the end of the last entrance that was taken for it. */
const turns = new Map<string, Promise<unknown>>();

/**
 * Runs an entrance when those that were taken before for the same records have ended. Entrances work on two files, so
 * no transaction keeps them apart.
 */
export function inTurn<T>(entityIds: readonly string[], entrance: () => Promise<T>): Promise<T> {
  const ids = entityIds.map(upper);
  const result = Promise.all(ids.map((id) => turns.get(id))).then(entrance);
  const end = Promise.allSettled([result]).then(() => {
    for (const id of ids) if (turns.get(id) === end) turns.delete(id);
  });
  for (const id of ids) turns.set(id, end);
  return result;
}

/** Resolves when the entrances that are under way now have ended. */
export async function afterAllTurns(): Promise<void> {
  await Promise.all(turns.values());
}
