export interface Fields {
  readonly [column: string]: unknown;
}
export interface StoredRecord extends Fields {
  readonly PrimaryKey: string;
}
export interface TableDefinition {
  readonly name: string;
  readonly id: string;
  /** The names of all columns but the primary key. */
  readonly columns: readonly string[];
  /** The values that a new record starts with; all other columns are empty. */
  readonly defaults?: Fields;
  /** Base data are loaded as a whole onto the devices, 'deferred' tables after the first start. */
  readonly baseData?: 'first' | 'deferred';
}

const isGuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** Ids made on a device can arrive in lower case; answers always have them in upper case. */
const withUpperCaseIds = (record: Fields): Fields =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      typeof value === 'string' && isGuid.test(value) ? value.toUpperCase() : value,
    ]),
  );

/** Devices send some numbers as texts, above all the status that was picked from a menu. */
const withNumbers = (changes: Fields, before: Fields): Fields =>
  Object.fromEntries(
    Object.entries(changes).map(([name, value]) => {
      const isNumber = typeof before[name] === 'number' || name.endsWith('Status');
      return [
        name,
        isNumber && typeof value === 'string' && /^-?\d+(\.\d+)?$/.test(value) ? Number(value) : value,
      ];
    }),
  );

/** The records of one kind, found by their key in any letter case. */
export class Table {
  readonly definition: TableDefinition;
  readonly #now: () => number;
  readonly #records = new Map<string, StoredRecord>();
  readonly #changedAt = new Map<string, number>();
  readonly #removedAt = new Map<string, number>();

  constructor(definition: TableDefinition, now: () => number) {
    this.definition = definition;
    this.#now = now;
  }

  get(key: unknown): StoredRecord | undefined {
    return this.#records.get(String(key).toUpperCase());
  }

  all(): readonly StoredRecord[] {
    return [...this.#records.values()];
  }

  /** The records whose columns have these values; ids in any letter case. */
  where(wanted: Fields): readonly StoredRecord[] {
    const columns = Object.entries(withUpperCaseIds(wanted));
    return this.all().filter((record) => columns.every(([name, value]) => record[name] === value));
  }

  /** An empty record with all columns. */
  blank(key: string): StoredRecord {
    const empty = Object.fromEntries(this.definition.columns.map((name) => [name, null]));
    return { ...empty, ...this.definition.defaults, PrimaryKey: key };
  }

  /** Creates the record or changes the columns that are given: the same save twice is one save. */
  save(changes: StoredRecord): StoredRecord {
    const key = changes.PrimaryKey.toUpperCase();
    const known = this.#records.get(key);
    const before = known ?? this.blank(key);
    const saved: Fields = { ...before, ...withNumbers(withUpperCaseIds(changes), before) };
    const isUndated = !known && saved.CreateDATE === null;
    const record = { ...saved, ...(isUndated && { CreateDATE: this.#now() }), PrimaryKey: key };
    this.#records.set(key, record);
    this.#changedAt.set(key, this.#now());
    this.#removedAt.delete(key);
    return record;
  }

  /** Removing what is gone is no fault. */
  remove(key: string): void {
    if (!this.#records.delete(key.toUpperCase())) return;
    this.#changedAt.delete(key.toUpperCase());
    this.#removedAt.set(key.toUpperCase(), this.#now());
  }

  changedSince(time: number): { records: readonly StoredRecord[]; removed: readonly string[] } {
    return {
      records: this.all().filter((record) => (this.#changedAt.get(record.PrimaryKey) ?? 0) >= time),
      removed: [...this.#removedAt].filter(([, removedAt]) => removedAt >= time).map(([key]) => key),
    };
  }
}
