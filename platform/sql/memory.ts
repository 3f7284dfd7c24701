import type { SqlCall } from './database';
import { SqlEngine } from './engine';

/** The same engine in memory, for Node. */
export async function startSqlInMemory(): Promise<SqlCall> {
  const engine = await SqlEngine.create(false);
  return async (op, name, ...a) => (engine[op] as (...args: unknown[]) => unknown).call(engine, name, ...a);
}
