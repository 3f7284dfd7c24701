import { ServiceLineStatus } from 'tavrin-common/common/constants/statuses';
import type { Call, Demo } from '../Demo';
import englishTexts from '../data/texts.json';
import type { Failure } from '../failures/Failures';
import { parameter, type TableRecord } from '../http/input';
import { Refusal } from '../http/Refusal';
import type { StoredRecord, Table } from '../store/Table';
import type { Right } from '../switches/Switchboard';
import { type BackOffice, requestStatus } from './BackOffice';
import { REMOVAL, requestType } from './requestType';

interface Rules {
  /** The table whose records must exist already. Records of other tables that come with them may be new. */
  readonly changes?: Table;
  readonly part?: string;
  /** Further work that belongs to the same write. */
  readonly also?: () => void;
}

/** The columns that the back office numbers. A device that has not heard of them yet sends them empty. */
const numbers = ['OrderNumber', 'ServiceAssignmentNumber', 'ServiceLineNumber', 'TimeSuffix'];

const withoutEmptyNumbers = (record: StoredRecord): StoredRecord => ({
  ...Object.fromEntries(Object.entries(record).filter(([name, value]) => value || !numbers.includes(name))),
  PrimaryKey: record.PrimaryKey,
});

/** The body of each record's last write, and the record as it was stored. */
const lastWrites = new WeakMap<Table, Map<string, { body: string; result: StoredRecord | undefined }>>();

/**
 * The same write comes twice when its first answer was lost: the second one must not undo what followed. One whose request
 * was cancelled since is a new one.
 */
function isRepeated({ table, record }: TableRecord, backOffice: BackOffice): boolean {
  const last = lastWrites.get(table)?.get(record.PrimaryKey);
  if (last?.body !== JSON.stringify(record) || last.result !== table.get(record.PrimaryKey)) return false;
  return backOffice.lastOf(record)?.RequestStatus !== requestStatus.cancelled;
}

function remember({ table, record }: TableRecord): void {
  const writes = lastWrites.get(table) ?? new Map();
  lastWrites.set(table, writes);
  writes.set(record.PrimaryKey, { body: JSON.stringify(record), result: table.get(record.PrimaryKey) });
}

/** The refusal that a test has ordered from the back office. */
const refusalIn = (failure: Failure | undefined): string | undefined =>
  failure?.kind === 'backOfficeFailed' ? failure.text : undefined;

/** A write without its right fails in its transaction: a 403 as its answer would end the sign-in. */
function demand({ switchboard }: Demo, right: Right, { definition }: Table): void {
  if (!switchboard.may(right, definition.name))
    throw new Refusal(403, `You may not ${right} records of ${definition.name}`);
}

/** Takes a record away. What is gone is no fault, and what was refused is not asked twice when its answer was lost. */
function remove(c: Call, demo: Demo, table: Table, key: string): void {
  const { backOffice } = demo;
  demand(demo, 'delete', table);
  const record = table.get(key);
  if (!record || backOffice.keeps(record)) return;
  const by = c.var.user.PrimaryKey;
  const change = { table: table.definition.name, before: record, record, part: REMOVAL, by };
  if (requestType(change) === undefined) table.remove(key);
  else backOffice.hear(change, refusalIn(c.env.failure));
}
/** Takes a removal. */
export const removing = (c: Call, demo: Demo, { table, key }: { table: Table; key: string }): Response =>
  demo.transactions.accept(c, () => remove(c, demo, table, key));
/** A cost that came with its order is saved as deleted. */
const isRemoval = ({ table, record }: TableRecord): boolean =>
  table.definition.name === 'ServiceLine' && Number(record.LineStatus) === ServiceLineStatus.Deleted;

/** Refuses what belongs to a job that is neither known nor comes with it. */
function demandJobs({ store }: Demo, records: readonly TableRecord[]): void {
  const jobs = store.table('ServiceAssignment');
  const comes = (key: string) =>
    records.some(
      ({ table, record }) => table === jobs && record.PrimaryKey.toUpperCase() === key.toUpperCase(),
    );
  for (const { table, record } of records) {
    const key = record.ServiceAssignmentID;
    if (typeof key === 'string' && key && !jobs.get(key) && !comes(key))
      throw new Refusal(404, `${table.definition.name} belongs to the unknown ServiceAssignment ${key}`);
  }
}

/** Takes a write: all of its records are stored, or none. The back office hears of what is new in it. */
export function storing(
  c: Call,
  demo: Demo,
  records: readonly TableRecord[],
  { changes, part = '', also }: Rules = {},
): Response {
  const { transactions, backOffice } = demo;
  const { failure } = c.env;
  return transactions.accept(c, () => {
    const missing = records.find(({ table, record }) => table === changes && !table.get(record.PrimaryKey));
    if (missing) throw new Refusal(404, englishTexts.MessageBox_RecordDeleted);
    demandJobs(demo, records);
    for (const { table, record } of records.filter(isRemoval)) remove(c, demo, table, record.PrimaryKey);
    const fresh = records.filter((entry) => !isRemoval(entry) && !isRepeated(entry, backOffice));
    // The rights to the record that the write is about hold for those that come with it.
    const main = changes ? fresh.find(({ table }) => table === changes) : fresh[0];
    if (main) demand(demo, main.table.get(main.record.PrimaryKey) ? 'write' : 'create', main.table);
    const saved = fresh.map(({ table, record }) => ({
      table: table.definition.name,
      before: table.get(record.PrimaryKey),
      record: table.save(withoutEmptyNumbers(record)),
      part,
      by: c.var.user.PrimaryKey,
      assignmentId: parameter(c, 'ServiceAssignmentID'),
    }));
    for (const change of saved) backOffice.hear(change, refusalIn(failure));
    fresh.forEach(remember);
    also?.();
  });
}
