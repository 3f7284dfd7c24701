// The rows of the core's database as the engine gives them. This is the one place where they get their types.
import type { SqlParam, SqlResult } from 'platform/sql/engine';
import type { LogLevel } from '../log/logger';
import type { OutcomeKind, QmEvent } from '../types';
import { database } from './database';

interface CoreRows {
  Settings: { key: string; value: string };
  KeptAnswer: { owner: string; key: string; timestamp: string; body: string };
  AuditLog: { id: number; time: number; level: LogLevel; text: string };
  basedataFetched: { lastBasedataUpdate: string };
  basedataTable: {
    prefix: string;
    tableName: string;
    tableId: string;
    timestamp: string;
    owner: string | null;
  };
  QueueEvent: {
    eventId: number;
    owner: string;
    queueId: string;
    dependedQueueId: string;
    state: 'WAITING' | 'STOPPED' | 'UNREADABLE';
    stoppedBy: '' | 'REFUSED' | 'TIMED_OUT';
    transactionId: string | null;
    openPosts: number;
    inheritedPosts: number;
    type: QmEvent['type'];
    url: string;
    createDate: string;
    carries: string | null;
    ajaxOptions: string;
    fileInformation: string | null;
    postData: string | null;
    delta: string;
  };
  QueueOutcome: { id: number; owner: string; kind: OutcomeKind; event: string; response: string | null };
}

/** A row of a table, or the columns of it that a query asks for. */
export type CoreRow<
  Table extends keyof CoreRows,
  Column extends keyof CoreRows[Table] = keyof CoreRows[Table],
> = Readonly<Pick<CoreRows[Table], Column>>;

/** Types the rows of a statement's result: as rows of a table, or as what the statement computes. */
export const rowsOf = <Row>({ rows }: Pick<SqlResult, 'rows'>): Row[] => rows as Row[];

export async function selectRows<Row>(sql: string, params: readonly SqlParam[] = []): Promise<Row[]> {
  return rowsOf<Row>(await database().exec(sql, params));
}
