import type { SqlTx } from 'platform/sql/database';
import { currentOwner } from '../auth/owner';
import { database } from '../database/database';
import { environment } from '../environment';
import { logger } from '../log/logger';
import { resourceWithQuery } from '../net/resource';
import type { RequestOptions } from '../types';
import { readLocks } from './readLocks';

export interface KeptAnswer {
  body: unknown;
  timestamp: string;
}

/** The request's path and query, without the values that must not tell one answer from another. */
export function cacheKey(options: RequestOptions): string {
  const key = resourceWithQuery(options);
  return (options.zelk?.omitUrlParameterValues ?? []).reduce(withoutValue, key);
}

function withoutValue(key: string, name: string): string {
  const [path = '', ...query] = key.split('?');
  const parameters = query.join('?').split('&');
  const at = parameters.findIndex((parameter) => parameter.startsWith(`${name}=`));
  return at < 0 ? key : `${path}?${parameters.with(at, `${name}=`).join('&')}`;
}

/** All below are about the answers of the signed-in user, and join a transaction when one is given. */
export async function readKept(
  key: string,
  tx?: SqlTx,
  owner = currentOwner(),
): Promise<KeptAnswer | undefined> {
  const sql = 'SELECT body, timestamp FROM KeptAnswer WHERE owner = ? AND key = ?';
  const { rows } = await (tx ? tx.run(sql, [owner, key]) : database().exec(sql, [owner, key]));
  const row = rows[0];
  try {
    return row && { body: JSON.parse(String(row.body)), timestamp: String(row.timestamp) };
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

export async function forget(key: string, tx?: SqlTx, owner = currentOwner()): Promise<void> {
  const sql = 'DELETE FROM KeptAnswer WHERE owner = ? AND key = ?';
  await (tx ? tx.run(sql, [owner, key]) : database().exec(sql, [owner, key]));
}

export const cache = {
  /** Everyone's answers and all read locks. They can be read again. */
  async clear(): Promise<void> {
    readLocks.clear();
    await database().exec('DELETE FROM KeptAnswer');
  },
};
