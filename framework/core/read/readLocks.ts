import { currentOwner } from '../auth/owner';

/** Event → the kept answer that holds its change, which the server does not know yet. */
const locks = new Map<string, { owner: string; key: string }>();

/**
 * While a lock lasts, reads give the kept answer and leave it alone. Whoever changes kept answers locks them
 * first, so that an answer on its way cannot replace the change; the locks of stored events are set again at start.
 */
export const readLocks = {
  add(eventId: string, key: string, owner = currentOwner()): void {
    locks.set(eventId, { owner, key });
  },
  release(eventId: string): void {
    locks.delete(eventId);
  },
  clear(): void {
    locks.clear();
  },
  has(key: string, owner = currentOwner()): boolean {
    return [...locks.values()].some((lock) => lock.key === key && lock.owner === owner);
  },
};
