import type { Call, Demo } from '../Demo';
import type { Failure } from '../failures/Failures';
import type { TableRecord } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { StoredRecord, Table } from '../store/Table';
import { REMOVAL } from './requestType';

interface Rules {
  /** Changes only: records of this table must be there already. What comes with them may be new. */
  readonly changes?: Table;
  readonly part?: string;
  /** What else the write does. */
  readonly also?: () => void;
}

/** Given by the back office. A device that has not heard of them yet sends them empty. */
const numbers = ['OrderNumber', 'ServiceAssignmentNumber', 'ServiceLineNumber', 'TimeSuffix'];

const withoutEmptyNumbers = (record: StoredRecord): StoredRecord => ({
  ...Object.fromEntries(Object.entries(record).filter(([name, value]) => value || !numbers.includes(name))),
  PrimaryKey: record.PrimaryKey,
});

/** What each record was last sent as, and what became of it. */
const lastWrites = new WeakMap<Table, Map<string, { body: string; result: StoredRecord | undefined }>>();

/** The same write comes twice when its first answer was lost: the second one must not undo what followed. */
function isRepeated({ table, record }: TableRecord): boolean {
  const last = lastWrites.get(table)?.get(record.PrimaryKey);
  return last?.body === JSON.stringify(record) && last.result === table.get(record.PrimaryKey);
}

function remember({ table, record }: TableRecord): void {
  const writes = lastWrites.get(table) ?? new Map();
  lastWrites.set(table, writes);
  writes.set(record.PrimaryKey, { body: JSON.stringify(record), result: table.get(record.PrimaryKey) });
}

/** What a test wants to hear from the back office. */
const refusalIn = (failure: Failure | undefined): string | undefined =>
  failure?.kind === 'backOfficeFailed' ? failure.text : undefined;

/** Takes a removal. Removing what is gone is no fault. */
export function removing(
  c: Call,
  { transactions, backOffice }: Demo,
  { table, key }: { table: Table; key: string },
): Response {
  const { failure } = c.env;
  return transactions.accept(c, () => {
    const record = table.get(key);
    if (!record) return;
    table.remove(key);
    const change = { table: table.definition.name, before: record, record, part: REMOVAL };
    backOffice.hear({ ...change, by: c.var.user.PrimaryKey }, refusalIn(failure));
  });
}

/** Takes a write: all of its records are stored, or none. The back office hears of what is new in it. */
export function storing(
  c: Call,
  { transactions, backOffice }: Demo,
  records: readonly TableRecord[],
  { changes, part = '', also }: Rules = {},
): Response {
  const { failure } = c.env;
  return transactions.accept(c, () => {
    const missing = records.find(({ table, record }) => table === changes && !table.get(record.PrimaryKey));
    if (missing)
      throw new Refusal(404, `${missing.table.definition.name} ${missing.record.PrimaryKey} does not exist`);
    const fresh = records.filter((entry) => !isRepeated(entry));
    const saved = fresh.map(({ table, record }) => ({
      table: table.definition.name,
      before: table.get(record.PrimaryKey),
      record: table.save(withoutEmptyNumbers(record)),
      part,
      by: c.var.user.PrimaryKey,
    }));
    for (const change of saved) backOffice.hear(change, refusalIn(failure));
    fresh.forEach(remember);
    also?.();
  });
}
