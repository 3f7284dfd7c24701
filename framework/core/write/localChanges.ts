import type { SqlTx } from 'platform/sql/database';
import type { SqlStep } from 'platform/sql/engine';
import { constants } from '../constants';
import { selectRows } from '../database/rows';
import { environment } from '../environment';
import { laterChanges, type SqlExpression } from '../queue/queueTables';
import type { StoredEvent } from '../queue/storedEvent';
import { readLocks } from '../read/readLocks';
import { cacheKey, forget, keep } from '../read/responseCache';
import type { QmEvent } from '../types';
import { entityRequest } from './entityRequests';

const { eventType } = constants.queue;

/*
 * A change shows in the kept answer of its record before the server knows it. What was kept before goes into the
 * event's `delta`, so that the change can be taken back. Both are done by SQL, in the one message to the database
 * that stores the event.
 */

/** An event's `delta`. */
interface LocalChange {
  key: string;
  /** The answer before the change; null when none was kept. */
  was: unknown;
}

/** The key of the kept answer that shows the change. Requests can ask to leave the kept answers alone. */
export function changedAnswer({ type, ajaxOptions }: QmEvent): string | undefined {
  if (ajaxOptions.zelk?.cache === false) return undefined;
  const request = entityRequest(ajaxOptions);
  if (!request || (type !== eventType.delete && !request.record)) return undefined;
  return cacheKey({ urlResource: `/${request.entity}/Get?${request.entity}ID=${request.id}` });
}

/** What is kept now, as the event's delta; '' when the change will show nowhere. */
export function deltaOf({ type }: QmEvent, key: string, owner: string): SqlExpression {
  const otherwise = type === eventType.create ? JSON.stringify({ key, was: null } satisfies LocalChange) : '';
  return {
    sql: `coalesce((SELECT json_object('key', key, 'was', json(body)) FROM KeptAnswer
      WHERE owner = ? AND key = ? AND json_valid(body)), ?)`,
    values: [owner, key, otherwise],
  };
}

/** The kept record with the fields of the change (?1) in place of its own; its other fields stay. */
const MERGED = `(SELECT json_group_object(name, json(value)) FROM (
  SELECT key AS name, KeptAnswer.body -> fullkey AS value FROM json_each(KeptAnswer.body)
    WHERE key NOT IN (SELECT key FROM json_each(?1))
  UNION ALL SELECT key, ?1 -> fullkey FROM json_each(?1)))`;
const IS_RECORD = "CASE WHEN json_valid(KeptAnswer.body) THEN json_type(KeptAnswer.body) END = 'object'";

export function changeAnswer({ type, ajaxOptions }: QmEvent, key: string, owner: string): SqlStep {
  const record = JSON.stringify(entityRequest(ajaxOptions)?.record);
  switch (type) {
    case eventType.delete:
      return { sql: 'DELETE FROM KeptAnswer WHERE owner = ? AND key = ?', lists: [[owner, key]] };
    case eventType.update:
      return {
        sql: `UPDATE KeptAnswer SET body = ${MERGED} WHERE owner = ?2 AND key = ?3 AND ${IS_RECORD}`,
        lists: [[record, owner, key]],
      };
    case eventType.create:
      return {
        sql: `INSERT INTO KeptAnswer(body, owner, key, timestamp) VALUES(?1, ?2, ?3, ?4)
          ON CONFLICT(owner, key) DO UPDATE SET body = CASE WHEN ${IS_RECORD} THEN ${MERGED} ELSE ?1 END`,
        lists: [[record, owner, key, new Date(environment.now()).toISOString()]],
      };
  }
}

/** Undoes a change in its kept answer: back to what was kept before it, then the later changes again. */
export async function takeBack(removed: StoredEvent, tx: SqlTx): Promise<void> {
  const change = localChangeOf(removed);
  if (!change) return;
  const { owner } = removed;
  const { key, was } = change;
  await (was === null ? forget(key, tx, owner) : keep(key, was, tx, owner));
  for (const later of await laterChanges(removed, key, tx)) {
    const delta = deltaOf(later, key, owner);
    const again = changeAnswer(later, key, owner);
    await tx.run(`UPDATE QueueEvent SET delta = ${delta.sql} WHERE eventId = ?`, [
      ...delta.values,
      Number(later.eventId),
    ]);
    await tx.runMany(again.sql, again.lists ?? []);
  }
}

/** Locks again, at a start, the kept answers that show changes which the server does not know yet. */
export async function lockChangedAnswers(): Promise<void> {
  const rows = await selectRows<{ eventId: number; owner: string; key: string }>(
    "SELECT eventId, owner, delta ->> 'key' AS key FROM QueueEvent WHERE json_valid(delta)",
  );
  for (const { eventId, owner, key } of rows) readLocks.add(String(eventId), key, owner);
}

function localChangeOf({ delta }: Pick<QmEvent, 'delta'>): LocalChange | undefined {
  try {
    return delta ? (JSON.parse(delta) as LocalChange) : undefined;
  } catch {
    return undefined; // a broken record: its answer will be read anew
  }
}
