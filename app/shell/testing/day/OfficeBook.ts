import { assignment } from 'tavrin-server/data/keys';
import { jonas } from 'tavrin-server/data/people';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { StoredRecord, Table } from 'tavrin-server/store/Table';
import type { Day, Deed } from './Day';
import { BY_THE_WAY } from './office';

/** What the office and the device both write to. */
const SHARED = [
  'ServiceAssignment',
  'ServiceOrderHead',
  'ServiceRepairNotebook',
  'ServiceAssignmentReportedTime',
  'ServiceLine',
  'ServiceAssignmentTime',
  'ServiceAssignmentElementValue',
  'ServiceAssignmentDocument',
] as const satisfies readonly DemoTable[];

const textOf = (value: unknown): string =>
  typeof value === 'number' ? value.toFixed(4) : String(value ?? '');
/** Repair notes are stored in this form. */
export const notesOf = (data: unknown): string =>
  Buffer.from(String(data ?? ''), 'base64').toString('utf16le');
export const notesFrom = (words: string): string => Buffer.from(words, 'utf16le').toString('base64');

/**
 * Notes whose word each column at the office has. What somebody there has written or deleted only gives way to what the
 * technician has entered: a device that puts an older value back, or a deleted record, breaks the day's law.
 */
export class OfficeBook {
  readonly #day: Day;
  /** The values that each column of a record had before the office wrote it. */
  readonly #earlier = new Map<string, Set<string>>();
  readonly #deleted = new Map<string, { readonly record: StoredRecord; readonly at: number }>();
  /** What the technician had reported on a record by the time it was deleted. */
  readonly #deletedWith = new Set<Deed>();
  /** The keys of what the office has approved. */
  readonly #approved = new Set<string>();
  #isOffice = false;

  constructor(day: Day) {
    this.#day = day;
    for (const name of SHARED) this.#watch(day.server.store.table(name));
  }

  /** Lets somebody at the office write. What he replaces or deletes of the technician's deeds is no loss. */
  write(what: string, work: () => void): void {
    const { deeds, note } = this.#day;
    const arrived = deeds.filter((deed) => deed.timesAtOffice());
    this.#isOffice = true;
    work();
    this.#isOffice = false;
    for (const deed of arrived.filter(({ timesAtOffice }) => !timesAtOffice()))
      for (const each of deeds)
        if (each === deed || (each.place && each.place === deed.clears)) each.isKept = false;
    note(`the office: ${what}`);
  }

  /** Lets somebody at the office approve a record with these values. The device may change it no more. */
  approve(table: DemoTable, record: StoredRecord): void {
    const save = () => void this.#day.server.store.table(table).save(record);
    this.write(`${table} ${JSON.stringify(record)} is approved`, save);
    this.#approved.add(record.PrimaryKey);
  }
  hasApproved = (key: string): boolean => this.#approved.has(key);

  hasDeleted = (key: string): boolean => [...this.#deleted.keys()].some((place) => place.endsWith(key));

  /** The records of a table that a device may know: also those that the office has deleted. */
  known = (table: DemoTable): StoredRecord[] => [
    ...this.#day.server.store.table(table).all(),
    ...[...this.#deleted].flatMap(([place, { record }]) => (place.startsWith(`${table} `) ? [record] : [])),
  ];

  /** How often the office has a value in a record. One that it has deleted or approved is no place for a change any more. */
  timesIn = (table: DemoTable, key: string, column: string, value: unknown) => (): number => {
    const record = this.#day.server.store.table(table).get(key);
    if (this.hasApproved(key)) return 1;
    if (!record) return Number(this.hasDeleted(key));
    return Number(
      typeof value === 'number' ? Math.abs(Number(record[column]) - value) < 0.001 : record[column] === value,
    );
  };

  /** Whether the deed was at the office when its record was deleted there. */
  wasDeletedToo = (deed: Deed): boolean => this.#deletedWith.has(deed);

  #watch(table: Table): void {
    const { name } = table.definition;
    const [save, remove] = [table.save.bind(table), table.remove.bind(table)];
    table.save = (changes) => {
      const key = changes.PrimaryKey.toUpperCase();
      const before = table.get(key);
      const after = save(changes);
      if (!before) this.#seeReturn(`${name} ${key}`, after);
      for (const [column, value] of Object.entries(after))
        if (column in changes && textOf(value) !== textOf(before?.[column]))
          this.#seeValue(`${name}.${column}`, after, before?.[column], value);
      return after;
    };
    table.remove = (key) => {
      const record = table.get(key);
      if (record && this.#isOffice) {
        this.#deleted.set(`${name} ${record.PrimaryKey}`, { record, at: this.#day.device.now });
        for (const deed of this.#day.deeds)
          if (deed.row === record.PrimaryKey && deed.timesAtOffice()) this.#deletedWith.add(deed);
      } else if (record?.TechnicianCRMUserID === jonas)
        this.#day.breaks(`The device deletes a colleague's ${name}`);
      else if (this.hasApproved(key)) this.#day.breaks(`The device deletes an approved ${name}: ${key}`);
      if (record) this.#seeJob(name, record);
      remove(key);
    };
  }

  /** The device changes and deletes nothing of a job that the technician has only looked at. */
  #seeJob(name: string, { PrimaryKey, ServiceAssignmentID = PrimaryKey }: StoredRecord): void {
    const { jobs, lookedAt, breaks } = this.#day;
    const job = [...lookedAt].find((each) => assignment(each) === ServiceAssignmentID);
    if (job && !this.#isOffice && !jobs.has(job)) breaks(`The device changes ${name} of job ${job}`);
  }

  /** Whether it is in the words of something that the technician has done. */
  #isEntered(value: unknown): boolean {
    const words = [textOf(value), ...notesOf(value).split('\n')].filter(Boolean);
    return this.#day.deeds.some(({ what, value: given }) =>
      given === undefined ? words.some((each) => what.includes(each)) : words.includes(textOf(given)),
    );
  }

  /** A change that waited here when the office deleted its record comes later than that, and is no fault. */
  #seeReturn(place: string, record: StoredRecord): void {
    const deleted = this.#deleted.get(place);
    if (!deleted) return;
    this.#deleted.delete(place);
    if (this.#isOffice || Number(record.UpdateDATE) < deleted.at) return;
    const isNew = ([column, value]: [string, unknown]) =>
      value && textOf(value) !== textOf(deleted.record[column]) && this.#isEntered(value);
    if (!Object.entries(record).some(isNew))
      this.#day.breaks(`The device brings back what the office has deleted: ${place}`);
  }

  #seeValue(column: string, record: StoredRecord, before: unknown, value: unknown): void {
    if (BY_THE_WAY.test(column)) return;
    this.#seeJob(column, record);
    const place = `${column} of ${record.PrimaryKey}`;
    if (!this.#isOffice && this.hasApproved(record.PrimaryKey))
      this.#day.breaks(`The device changes what is approved: "${textOf(value)}" in ${place}`);
    const earlier = this.#earlier.get(place);
    if (this.#isOffice) {
      this.#earlier.set(place, (earlier ?? new Set()).add(textOf(before)));
      return;
    }
    if (!earlier) return;
    const change = `"${textOf(value)}" in place of the office's "${textOf(before)}" in ${place}`;
    if (earlier.has(textOf(value))) this.#day.breaks(`The device puts back ${change}`);
    else if (!this.#isEntered(value)) this.#day.breaks(`Nobody has entered ${change}`);
    earlier.add(textOf(before));
  }
}
