import type { SqlTx } from 'platform/sql/database';
import type { SqlParam, SqlRow, SqlStep } from 'platform/sql/engine';
import { database } from '../database/database';
import { environment } from '../environment';
import type { FileInformation, QmEvent } from '../types';

/** An event and what only the core needs to know of it. */
export interface StoredEvent extends QmEvent {
  owner: string;
  state: 'WAITING' | 'STOPPED' | 'UNREADABLE';
  /** '' until the server has taken it. */
  transactionId: string;
  /** What is wrong with the stored record. */
  fault?: string;
}

/** Text of a statement and the values for its question marks. */
export interface SqlExpression {
  sql: string;
  values: readonly SqlParam[];
}

/** Queues are named after records, whose ids come in either case. */
export const queueName = (queueId: string): string => queueId.toUpperCase();

let highestStored: Promise<number> | undefined;
let lastEventId = 0;

/** Grows from call to call, also when the clock was set back. */
export async function nextEventId(): Promise<string> {
  highestStored ??= select('SELECT max(eventId) AS id FROM QueueEvent').then(([row]) => Number(row?.id));
  const stored = await highestStored.catch((error: unknown) => {
    highestStored = undefined;
    throw error;
  });
  lastEventId = Math.max(environment.now(), stored + 1, lastEventId + 1);
  return String(lastEventId);
}

export function insertEvent(event: QmEvent, owner: string, delta: SqlExpression): SqlStep {
  const { data: _, ...options } = event.ajaxOptions; // the body stands in postData
  const row = {
    eventId: Number(event.eventId),
    owner,
    queueId: event.queueId,
    dependedQueueId: event.dependedQueueId,
    type: event.type,
    url: event.url,
    createDate: event.createDate,
    ajaxOptions: JSON.stringify(options),
    fileInformation: event.fileInformation && JSON.stringify(event.fileInformation),
    postData: event.postData === undefined ? null : JSON.stringify(event.postData),
  };
  const columns = Object.keys(row);
  const sql = `INSERT INTO QueueEvent(${columns}, delta) VALUES(${columns.map(() => '?')}, ${delta.sql})`;
  return { sql, lists: [[...Object.values(row), ...delta.values]] };
}

/** In the order in which they were made. */
export async function readEvents(owner: string, queueId?: string): Promise<StoredEvent[]> {
  const rows =
    queueId === undefined
      ? await select('SELECT * FROM QueueEvent WHERE owner = ? ORDER BY eventId', owner)
      : await select(
          'SELECT * FROM QueueEvent WHERE owner = ? AND queueId = ? ORDER BY eventId',
          owner,
          queueId,
        );
  return rows.map(eventOf);
}

/** Those that changed kept answers. */
export async function laterChanges({ owner, eventId }: StoredEvent, tx: SqlTx): Promise<StoredEvent[]> {
  const sql = "SELECT * FROM QueueEvent WHERE owner = ? AND eventId > ? AND delta <> '' ORDER BY eventId";
  return (await tx.run(sql, [owner, Number(eventId)])).rows.map(eventOf);
}

export async function readEvent(owner: string, eventId: string): Promise<StoredEvent | undefined> {
  const rows = await select(
    'SELECT * FROM QueueEvent WHERE owner = ? AND eventId = ?',
    owner,
    Number(eventId),
  );
  return rows.map(eventOf)[0];
}

/** The one whose turn it is. What cannot be read can never be sent, so nobody waits for it. */
export async function firstEvent(owner: string, queueId: string): Promise<StoredEvent | undefined> {
  const rows = await select(
    "SELECT * FROM QueueEvent WHERE owner = ? AND queueId = ? AND state <> 'UNREADABLE' ORDER BY eventId LIMIT 1",
    owner,
    queueId,
  );
  return rows.map(eventOf)[0];
}

export async function queuesWithEvents(owner: string): Promise<string[]> {
  const rows = await select('SELECT DISTINCT queueId FROM QueueEvent WHERE owner = ?', owner);
  return rows.map(({ queueId }) => String(queueId));
}

/** Those that have not stopped. */
export async function queuesToSend(owner: string): Promise<string[]> {
  // SQLite takes the state from the row that has the minimum.
  const rows = await select(
    "SELECT queueId, state, min(eventId) FROM QueueEvent WHERE owner = ? AND state <> 'UNREADABLE' GROUP BY queueId",
    owner,
  );
  return rows.filter(({ state }) => state === 'WAITING').map(({ queueId }) => String(queueId));
}

export async function queuesThatWaitFor(owner: string, queueId: string): Promise<string[]> {
  const rows = await select(
    "SELECT DISTINCT queueId FROM QueueEvent WHERE owner = ? AND dependedQueueId = ? AND dependedQueueId <> ''",
    owner,
    queueId,
  );
  return rows.map((row) => String(row.queueId));
}

/** The files that changes of any user wait to send. */
export async function waitingFiles(): Promise<FileInformation[]> {
  const rows = await select('SELECT fileInformation FROM QueueEvent WHERE fileInformation IS NOT NULL');
  return rows.map(({ fileInformation }) => JSON.parse(String(fileInformation)) as FileInformation);
}

/** Each gives whether the event was still there: its owner may have deleted it meanwhile. */
export const mark = {
  taken: (eventId: string, transactionId: string): Promise<boolean> =>
    change('UPDATE QueueEvent SET transactionId = ? WHERE eventId = ?', transactionId, Number(eventId)),
  /** Sent anew when it is resent: the server takes a repeated save as the same one. */
  stopped: (eventId: string): Promise<boolean> =>
    change(
      "UPDATE QueueEvent SET state = 'STOPPED', transactionId = NULL WHERE eventId = ?",
      Number(eventId),
    ),
  unreadable: (eventId: string): Promise<boolean> =>
    change("UPDATE QueueEvent SET state = 'UNREADABLE' WHERE eventId = ?", Number(eventId)),
  sent: (eventId: string): Promise<boolean> =>
    change('DELETE FROM QueueEvent WHERE eventId = ?', Number(eventId)),
};

/** Without a queue: all of the owner's. */
export async function resume(owner: string, queueId?: string): Promise<void> {
  const sql = "UPDATE QueueEvent SET state = 'WAITING' WHERE state = 'STOPPED' AND owner = ?";
  if (queueId === undefined) await change(sql, owner);
  else await change(`${sql} AND queueId = ?`, owner, queueId);
}

async function select(sql: string, ...params: (string | number)[]): Promise<SqlRow[]> {
  return (await database().exec(sql, params)).rows;
}

async function change(sql: string, ...params: (string | number)[]): Promise<boolean> {
  return (await database().exec(sql, params)).changes > 0;
}

/** A broken text stays as it is, so that its owner still sees what can be seen; `fault` names it. */
function eventOf(row: SqlRow): StoredEvent {
  const eventId = String(row.eventId);
  const queueId = String(row.queueId);
  const url = String(row.url);
  let fault: string | undefined;
  const parse = (column: string): unknown => {
    const text = row[column];
    if (typeof text !== 'string') return undefined;
    try {
      return JSON.parse(text);
    } catch {
      fault ??= `Change ${eventId} (${url}) in queue ${queueId} cannot be sent: its stored ${column} is broken`;
      return text;
    }
  };
  const postData = parse('postData');
  const options = parse('ajaxOptions');
  const fileInformation = parse('fileInformation') ?? null;
  return {
    eventId,
    queueId,
    dependedQueueId: String(row.dependedQueueId),
    type: row.type as QmEvent['type'],
    url,
    createDate: String(row.createDate),
    delta: String(row.delta),
    postData,
    ajaxOptions: {
      urlResource: url,
      ...(typeof options === 'object' && options),
      ...(postData === undefined ? {} : { data: postData }),
    },
    fileInformation: fileInformation as FileInformation | null,
    owner: String(row.owner),
    state: row.state as StoredEvent['state'],
    transactionId: String(row.transactionId ?? ''),
    fault,
  };
}
