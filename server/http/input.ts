import type { Context } from 'hono';
import type { Store } from '../store/Store';
import type { Fields, StoredRecord, Table } from '../store/Table';
import { Refusal } from './Refusal';

/** Clients write "no value" as a missing parameter, an empty one or the text "null". */
export function parameter(c: Context, name: string): string | undefined {
  const value = c.req.query(name);
  return value && value !== 'null' && value !== 'undefined' ? value : undefined;
}

export function requiredParameter(c: Context, name: string): string {
  const value = parameter(c, name);
  if (!value) throw new Refusal(400, `The parameter ${name} is missing`);
  return value;
}

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const isRecord = (value: unknown): value is StoredRecord =>
  isFields(value) && typeof value.PrimaryKey === 'string' && value.PrimaryKey !== '';

export async function bodyOf(c: Context): Promise<unknown> {
  try {
    return await c.req.json();
  } catch {
    throw new Refusal(400, 'The body is no JSON');
  }
}

/** Reads the one record that is the body of a write. `PrimaryKey` is given where the address holds the key. */
export async function recordOf(c: Context, PrimaryKey?: string): Promise<StoredRecord> {
  const sent = await bodyOf(c);
  const body = PrimaryKey && isFields(sent) ? { ...sent, PrimaryKey } : sent;
  if (!isRecord(body)) throw new Refusal(400, 'The body is no record with a PrimaryKey');
  return body;
}

export interface TableRecord {
  readonly table: Table;
  readonly record: StoredRecord;
}

/** Reads a list of records, each of which names its table. */
export function recordsIn(list: unknown, store: Store): readonly TableRecord[] {
  if (!Array.isArray(list)) throw new Refusal(400, 'The body is no list of records');
  return list.map((entry: unknown) => {
    const { TableID, Value } = isFields(entry) ? entry : {};
    const table = typeof TableID === 'string' ? store.find(TableID) : undefined;
    if (!table) throw new Refusal(400, `There is no table ${String(TableID)}`);
    if (!isRecord(Value)) throw new Refusal(400, `A record of ${table.definition.name} has no PrimaryKey`);
    return { table, record: Value };
  });
}

export const recordListOf = async (c: Context, store: Store): Promise<readonly TableRecord[]> =>
  recordsIn(await bodyOf(c), store);
