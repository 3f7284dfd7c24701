import type { SqlTx } from 'platform/sql/database';
import { currentOwner } from '../auth/owner';
import { database } from '../database/database';
import { type CoreRow, rowsOf } from '../database/rows';
import { environment } from '../environment';
import { logger } from '../log/logger';
import { resourceWithQuery } from '../net/resource';
import type { RequestOptions } from '../types';
import { readLocks } from './readLocks';

export interface KeptAnswer {
  body: unknown;
  timestamp: string;
}

const RECORD_KEYS = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/gi;

/**
 * The request's path and query, without what must not tell one answer from another: the values that the request omits, and
 * the case of record keys. This device makes them in lower case, and the server gives them back in upper case.
 */
export function cacheKey(options: RequestOptions): string {
  const { omitUrlParameterValues = [] } = options.zelk ?? {};
  return omitUrlParameterValues
    .reduce(withoutValue, resourceWithQuery(options))
    .replace(RECORD_KEYS, (key) => key.toUpperCase());
}

function withoutValue(key: string, name: string): string {
  const [path = '', ...query] = key.split('?');
  const parameters = query.join('?').split('&');
  const at = parameters.findIndex((parameter) => parameter.startsWith(`${name}=`));
  return at < 0 ? key : `${path}?${parameters.with(at, `${name}=`).join('&')}`;
}

/** Reads a kept answer of the signed-in user. Like `keep` and `forget`, it joins a transaction when one is given. */
export async function readKept(
  key: string,
  tx?: SqlTx,
  owner = currentOwner(),
): Promise<KeptAnswer | undefined> {
  const sql = 'SELECT body, timestamp FROM KeptAnswer WHERE owner = ? AND key = ?';
  const result = await (tx ? tx.run(sql, [owner, key]) : database().exec(sql, [owner, key]));
  const [row] = rowsOf<CoreRow<'KeptAnswer', 'body' | 'timestamp'>>(result);
  try {
    return row && { body: JSON.parse(row.body), timestamp: row.timestamp };
  } catch {
    logger.warn(`ZELK | The kept answer of ${key.split('?')[0]} is damaged`);
    return undefined; // the next read replaces it
  }
}

export async function keep(key: string, body: unknown, tx?: SqlTx, owner = currentOwner()): Promise<void> {
  const sql = 'INSERT OR REPLACE INTO KeptAnswer(owner, key, timestamp, body) VALUES(?, ?, ?, ?)';
  const row = [owner, key, new Date(environment.now()).toISOString(), JSON.stringify(body ?? null)];
  await (tx ? tx.run(sql, row) : database().exec(sql, row));
}

/** Keeps the server's answer under the time of its question, unless the kept one was asked for later and so knows more. */
export async function keepUnlessNewer(
  key: string,
  body: unknown,
  askedAt: string,
  owner: string,
): Promise<void> {
  // A time in the future comes from a clock that was set back, and says nothing.
  const sql = `INSERT INTO KeptAnswer(owner, key, timestamp, body) VALUES(?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET timestamp = excluded.timestamp, body = excluded.body
    WHERE timestamp <= excluded.timestamp OR timestamp > ?`;
  const now = new Date(environment.now()).toISOString();
  await database().exec(sql, [owner, key, askedAt, JSON.stringify(body ?? null), now]);
}

export async function forget(key: string, tx?: SqlTx, owner = currentOwner()): Promise<void> {
  const sql = 'DELETE FROM KeptAnswer WHERE owner = ? AND key = ?';
  await (tx ? tx.run(sql, [owner, key]) : database().exec(sql, [owner, key]));
}

export const cache = {
  /** Keeps what another answer, asked for at that time, has said to be the answer to this read. */
  async keep(options: RequestOptions, body: unknown, askedAt: string): Promise<void> {
    const key = cacheKey(options);
    if (!readLocks.has(key)) await keepUnlessNewer(key, body, askedAt, currentOwner());
  },
  /** Deletes the kept answers of all users, and all read locks. The answers can be read again. */
  async clear(): Promise<void> {
    readLocks.clear();
    await database().exec('DELETE FROM KeptAnswer');
  },
};
