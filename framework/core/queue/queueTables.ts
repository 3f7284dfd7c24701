import type { SqlTx } from 'platform/sql/database';
import type { SqlParam, SqlStep } from 'platform/sql/engine';
import { database } from '../database/database';
import { type CoreRow, rowsOf, selectRows } from '../database/rows';
import type { FileInformation, QmEvent } from '../types';
import { eventOf, type StoredEvent } from './storedEvent';

type Row = CoreRow<'QueueEvent'>;

/** Text of a statement and the values for its question marks. */
export interface SqlExpression {
  sql: string;
  values: readonly SqlParam[];
}
export type NewEvent = QmEvent & Pick<StoredEvent, 'owner' | 'inheritedPosts'>;

/** The name under which a queue is stored. Queues are named after records, whose ids come in either case. */
export const queueName = (queueId: string): string => queueId.toUpperCase();

export function insertEvent(event: NewEvent, delta: SqlExpression): SqlStep {
  const { data: _, ...options } = event.ajaxOptions; // the body stands in postData
  const row = {
    eventId: Number(event.eventId),
    owner: event.owner,
    queueId: event.queueId,
    dependedQueueId: event.dependedQueueId,
    inheritedPosts: event.inheritedPosts,
    type: event.type,
    url: event.url,
    createDate: event.createDate,
    carries: event.carries.length ? JSON.stringify(event.carries) : null,
    ajaxOptions: JSON.stringify(options),
    fileInformation: event.fileInformation && JSON.stringify(event.fileInformation),
    postData: event.postData === undefined ? null : JSON.stringify(event.postData),
  } satisfies Partial<Row>;
  const columns = Object.keys(row);
  const sql = `INSERT INTO QueueEvent(${columns}, delta) VALUES(${columns.map(() => '?')}, ${delta.sql})`;
  return { sql, lists: [[...Object.values(row), ...delta.values]] };
}

/** The owner's events that fulfil the condition, in the order in which they are sent. */
export async function selectEvents(
  owner: string,
  { sql, values }: SqlExpression,
  tx?: SqlTx,
): Promise<StoredEvent[]> {
  const query = `SELECT * FROM QueueEvent WHERE owner = ? AND (${sql}) ORDER BY eventId`;
  const params = [owner, ...values];
  return rowsOf<Row>(await (tx ? tx.run(query, params) : database().exec(query, params))).map(eventOf);
}

/** The events of one queue, or of all the owner's. */
export const readEvents = (owner: string, queueId?: string, tx?: SqlTx): Promise<StoredEvent[]> =>
  selectEvents(
    owner,
    queueId === undefined ? { sql: 'true', values: [] } : { sql: 'queueId = ?', values: [queueId] },
    tx,
  );

/** The events made after this one that have changed the kept answer of that key. */
export const laterChanges = (
  { owner, eventId }: StoredEvent,
  key: string,
  tx: SqlTx,
): Promise<StoredEvent[]> =>
  selectEvents(
    owner,
    {
      sql: "eventId > ? AND iif(json_valid(delta), delta ->> 'key', '') = ?",
      values: [Number(eventId), key],
    },
    tx,
  );

export async function readEvent(
  owner: string,
  eventId: string,
  tx?: SqlTx,
): Promise<StoredEvent | undefined> {
  return (await selectEvents(owner, { sql: 'eventId = ?', values: [Number(eventId)] }, tx))[0];
}

/** An unreadable event can never be sent, so nobody waits for it. */
const FIRST =
  "FROM QueueEvent WHERE owner = ? AND queueId = ? AND state <> 'UNREADABLE' ORDER BY eventId LIMIT 1";

/** The event whose turn it is in its queue. */
export async function firstEvent(owner: string, queueId: string): Promise<StoredEvent | undefined> {
  return (await selectRows<Row>(`SELECT * ${FIRST}`, [owner, queueId])).map(eventOf)[0];
}

/** Whether the queue's first event has stopped, and the server has not taken it since. */
export async function isHeldUp(owner: string, queueId: string): Promise<boolean> {
  const [first] = await selectRows<Pick<Row, 'stoppedBy'>>(`SELECT stoppedBy ${FIRST}`, [owner, queueId]);
  return Boolean(first?.stoppedBy);
}

export const queuesWithEvents = (owner: string): Promise<string[]> =>
  queueIds('SELECT DISTINCT queueId FROM QueueEvent WHERE owner = ?', [owner]);

/** Ids of this user's queues that are not stopped. SQLite takes the state from the row that has the minimum. */
export const queuesToSend = (owner: string): Promise<string[]> =>
  queueIds(
    `SELECT queueId FROM (SELECT queueId, state, min(eventId) AS first FROM QueueEvent
      WHERE owner = ? AND state <> 'UNREADABLE' GROUP BY queueId) WHERE state = 'WAITING' ORDER BY first`,
    [owner],
  );

export const queuesThatWaitFor = (owner: string, queueId: string): Promise<string[]> =>
  queueIds(
    "SELECT DISTINCT queueId FROM QueueEvent WHERE owner = ? AND dependedQueueId = ? AND dependedQueueId <> ''",
    [owner, queueId],
  );

async function queueIds(sql: string, params: readonly SqlParam[]): Promise<string[]> {
  return (await selectRows<Pick<Row, 'queueId'>>(sql, params)).map(({ queueId }) => queueId);
}

/** The files that changes of any user wait to send. */
export async function waitingFiles(): Promise<FileInformation[]> {
  const rows = await selectRows<{ file: string }>(
    'SELECT fileInformation AS file FROM QueueEvent WHERE fileInformation IS NOT NULL',
  );
  return rows.map(({ file }) => JSON.parse(file) as FileInformation);
}

/** Lets the stopped events of one queue, or of all the owner's, be sent again. */
export async function resume(owner: string, queueId?: string): Promise<void> {
  const sql = "UPDATE QueueEvent SET state = 'WAITING' WHERE state = 'STOPPED' AND owner = ?";
  if (queueId === undefined) await database().exec(sql, [owner]);
  else await database().exec(`${sql} AND queueId = ?`, [owner, queueId]);
}
