import type { SqlTx } from 'platform/sql/database';
import { takeBack } from '../write/localChanges';
import { outcomeStep } from './outcomes';
import type { StoredEvent } from './storedEvent';

/**
 * Deletes events that were not sent, and undoes what they changed in kept answers. Their records hear of it by the
 * outcome GIVEN_UP, unless `isTold` says that they need not.
 */
export async function takeOut(
  events: readonly StoredEvent[],
  tx: SqlTx,
  isTold: (event: StoredEvent) => boolean = () => true,
): Promise<void> {
  // The latest first: undoing a change rewrites the deltas of those after it.
  for (const event of events.toReversed()) {
    if (isTold(event)) {
      const { sql, lists = [] } = await outcomeStep({ kind: 'GIVEN_UP', event });
      await tx.runMany(sql, lists);
    }
    await takeBack(event, tx);
    await tx.run('DELETE FROM QueueEvent WHERE eventId = ?', [Number(event.eventId)]);
  }
}
