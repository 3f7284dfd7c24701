import type { StoredRecord } from '../store/Table';

export type Tables = Readonly<Record<string, readonly StoredRecord[]>>;

/** Records written as a table: the names of the columns, then one list of values for each record. */
export function rows(columns: string, ...values: readonly (readonly unknown[])[]): readonly StoredRecord[] {
  const names = columns.split(' ');
  return values.map((list) => {
    if (list.length !== names.length) throw new Error(`${list.join()} does not fit ${columns}`);
    const record = Object.fromEntries(names.map((name, index) => [name, list[index]]));
    return { ...record, PrimaryKey: String(record.PrimaryKey) };
  });
}

/** A moment of the demo, counted from the day on which the server starts: `at(1, '08:00')` is tomorrow morning. */
export type At = (day: number, time?: string) => number;

export const countedFrom =
  (now: number): At =>
  (day, time = '00:00') => {
    const start = new Date(now);
    const [hours, minutes] = time.split(':').map(Number);
    return new Date(start.getFullYear(), start.getMonth(), start.getDate() + day, hours, minutes).getTime();
  };

/** The moment so many minutes before the server's start: unlike a time of day, it has always passed. */
export type Ago = (minutes: number) => number;
