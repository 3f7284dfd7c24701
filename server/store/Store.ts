import { type StoredRecord, Table, type TableDefinition } from './Table';

export type Seed = (now: number) => Readonly<Record<string, readonly StoredRecord[]>>;

/** All data of the demo servers, in memory. */
export class Store {
  readonly #now: () => number;
  readonly #tables = new Map<string, Table>();
  readonly #definitions: readonly TableDefinition[];
  readonly #seed: Seed;

  constructor(
    definitions: readonly TableDefinition[],
    seed: Seed = () => ({}),
    now: () => number = Date.now,
  ) {
    this.#now = now;
    this.#definitions = definitions;
    this.#seed = seed;
    this.reset();
  }

  /** Restores the data of the first moment, dated from now. */
  reset(): void {
    this.#tables.clear();
    for (const definition of this.#definitions) this.addTable(definition);
    for (const [name, records] of Object.entries(this.#seed(this.#now())))
      for (const record of records) this.table(name).save(record);
  }

  addTable(definition: TableDefinition): Table {
    const table = new Table(definition, this.#now);
    this.#tables.set(definition.name, table);
    return table;
  }

  tables(): readonly Table[] {
    return [...this.#tables.values()];
  }

  /** Finds a table by its name or id. */
  find(nameOrId: string): Table | undefined {
    const id = nameOrId.toUpperCase();
    return this.#tables.get(nameOrId) ?? this.tables().find((table) => table.definition.id === id);
  }

  /** The table of that name; throws when there is none. */
  table(name: string): Table {
    const table = this.#tables.get(name);
    if (!table) throw new Error(`The store has no table ${name}`);
    return table;
  }
}
