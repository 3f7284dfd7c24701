// An outcome is stored in the transaction that ends or stops its event, and stays until the event's records have it.
import type { SqlTx } from 'platform/sql/database';
import type { SqlStep } from 'platform/sql/engine';
import { currentOwner } from '../auth/owner';
import { database } from '../database/database';
import { QUEUE_OF_OUTCOME } from '../database/queueSchema';
import { type CoreRow, rowsOf, selectRows } from '../database/rows';
import { environment } from '../environment';
import { logger } from '../log/logger';
import { nextId } from './eventIds';
import { hooks, type Outcome } from './hooks';

type Row = CoreRow<'QueueOutcome'>;

const PAUSE_WHEN_NOT_SETTLED_MS = 60_000;
const OF_OWNER = 'SELECT * FROM QueueOutcome WHERE owner = ? ORDER BY id';
const OF_QUEUE = `SELECT 1 FROM QueueOutcome WHERE owner = ? AND ${QUEUE_OF_OUTCOME} = ? LIMIT 1`;

/** Finds an event by its id, unless it is posted anew since it was read. */
export const IS_STILL_IT = 'eventId = ? AND inheritedPosts = ?';

/** The statement that stores an outcome, provided that its event is still there: its owner may have given it up. */
export async function outcomeStep({ kind, event, response }: Outcome): Promise<SqlStep> {
  const { data: _, ...ajaxOptions } = event.ajaxOptions; // the body stands in postData
  const stored = JSON.stringify({ ...event, ajaxOptions, delta: '' });
  return {
    sql: `INSERT INTO QueueOutcome SELECT ?, owner, ?, ?, ? FROM QueueEvent WHERE ${IS_STILL_IT}`,
    lists: [
      [
        await nextId(),
        kind,
        stored,
        response ? JSON.stringify(response) : null,
        Number(event.eventId),
        event.inheritedPosts,
      ],
    ],
  };
}

/** The owner's outcomes that their records have not heard yet, oldest first. */
export async function keptOutcomes(owner: string, tx: SqlTx): Promise<Outcome[]> {
  return rowsOf<Row>(await tx.run(OF_OWNER, [owner])).flatMap((row) => outcomeOf(row) ?? []);
}

function outcomeOf({ id, kind, event: text, response }: Row): Outcome | undefined {
  try {
    const event = JSON.parse(text) as Outcome['event'];
    const ajaxOptions = { ...event.ajaxOptions, data: event.postData };
    return { kind, event: { ...event, ajaxOptions }, response: response ? JSON.parse(response) : undefined };
  } catch {
    logger.error(`ZELK | Outcome ${id} cannot be read: its records will be sent again`);
    return undefined;
  }
}

let lastDelivery: Promise<unknown> = Promise.resolve();

/** Hands the signed-in user's outcomes to their records, in order. Rejects when one could not be settled. */
export function deliverOutcomes(): Promise<void> {
  const delivery = lastDelivery.then(deliverAll);
  lastDelivery = delivery.catch(() => undefined);
  return delivery;
}

/**
 * Delivers the outcomes before a queue's next event is posted, and rejects while one of that queue is left. Lost with a
 * damaged file, it would have its change sent again, after that event.
 */
export async function deliverOutcomesOf({ owner, queueId }: Outcome['event']): Promise<void> {
  const isLeft = async (): Promise<boolean> => (await selectRows(OF_QUEUE, [owner, queueId])).length > 0;
  if (!hooks.settleRecords || !(await isLeft())) return;
  await deliverOutcomes().catch(async (error: unknown) => {
    if (await isLeft()) throw error;
  });
}

async function deliverAll(): Promise<void> {
  const { settleRecords } = hooks;
  const owner = currentOwner();
  if (!settleRecords || !owner) return;
  for (const row of await selectRows<Row>(OF_OWNER, [owner])) {
    const outcome = outcomeOf(row);
    if (outcome && currentOwner() === owner) await settleRecords(outcome);
    if (currentOwner() !== owner) return; // the rest waits until its user is back
    await database().exec('DELETE FROM QueueOutcome WHERE id = ?', [row.id]);
  }
}

let cancelRetry: (() => void) | undefined;

/** Delivers the outcomes in the background, and tries again until it has worked. */
export function deliverOutcomesSoon(): void {
  deliverOutcomes().catch((error: unknown) => {
    logger.error(`ZELK | Outcomes are told to their records in a minute: ${String(error)}`);
    cancelRetry?.();
    cancelRetry = environment.schedule(deliverOutcomesSoon, PAUSE_WHEN_NOT_SETTLED_MS);
  });
}
