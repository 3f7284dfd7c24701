// What a save of a form changes at the office.
import type { DemoServer } from 'tavrin-server/server';
import type { StoredRecord } from 'tavrin-server/store/Table';

export interface Change {
  readonly table: string;
  readonly key: string;
  /** "Table.Column" */
  readonly column: string;
  readonly value: unknown;
}
export type Records = ReadonlyMap<string, ReadonlyMap<string, StoredRecord>>;

/** Requests, the readings that lie behind a meter's last one, and the stock, which the office keeps by what is reported. */
const UNWATCHED = /^ORREX|^MeterReading$|^ProductWarehouse$/;
/** What the office writes itself, and what every save says of itself. */
export const BY_THE_WAY =
  /\.(\w*Status|UpdateDATE|SecurityCode|ServiceReportSequenceNumber|MainService|TimeReportMode|ServiceLineNumber|ReceivedQty|RemainingQty|ReportQuantity)$/;

export const recordsOf = ({ store }: DemoServer): Records =>
  new Map(
    store
      .tables()
      .filter(({ definition }) => !UNWATCHED.test(definition.name))
      .map((table) => [table.definition.name, new Map(table.all().map((row) => [row.PrimaryKey, row]))]),
  );

export function changesSince(before: Records, server: DemoServer): Change[] {
  const values = [...recordsOf(server)].flatMap(([table, rows]) =>
    [...rows].flatMap(([key, row]) =>
      Object.entries(row).map(([name, value]) => {
        const old = before.get(table)?.get(key)?.[name];
        return { table, key, column: `${table}.${name}`, value, isNew: (old ?? null) !== (value ?? null) };
      }),
    ),
  );
  return values.filter(({ isNew }) => isNew);
}
