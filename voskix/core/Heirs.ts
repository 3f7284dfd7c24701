// Which of the records that have come stands for one from before. Pages and sources send their records as new objects.
import { equals } from './objects';

type Fields = Readonly<Record<string, unknown>>;
interface Manner<T> {
  /** The fields that together name a record. Without them its `id` does, where no two records share one. */
  keys?: readonly string[];
  /** The fields that a control writes into its records. Those that begin with "_" are known to be such. */
  marks?: readonly string[];
  /** What a record held when it was sent, where it has been edited since. */
  held?(record: T): T;
}

const isGiven = (value: unknown): boolean => (value ?? '') !== '';

/** Whether a field tells all records apart that have it. */
function isTelling(records: readonly Fields[], field: string): boolean {
  const values = records.map((record) => record[field]).filter(isGiven);
  return values.length > 0 && new Set(values).size === values.length;
}

/** Works a value out when it is first asked for. */
function once<T>(compute: () => T): () => T {
  let known: { value: T } | undefined;
  return () => {
    known ??= { value: compute() };
    return known.value;
  };
}

/**
 * Finds the heir of an old record among new ones: the same object, else the one with its keys, or for a record without keys
 * the one with its content. A record that has none of these may have been changed: its heir then stands in its place.
 */
export class Heirs<T extends object> {
  private readonly found = new Map<T, T | undefined>();
  private readonly taken = new Set<T>();

  constructor(
    private readonly old: readonly T[],
    private readonly fresh: readonly T[],
    private readonly manner: Manner<T> = {},
  ) {}

  of(record: T): T | undefined {
    return this.unchanged(record) ?? this.changed(record);
  }

  /** Whether the records that have stayed as they were stand where they stood. */
  readonly haveKeptPlaces = once((): boolean => {
    const places = new Map(this.fresh.map((record, index) => [record, index]));
    const kept = this.old.flatMap((record, index) => {
      const heir = this.unchanged(record);
      return heir ? places.get(heir) === index : [];
    });
    return kept.length > 0 && kept.every(Boolean);
  });

  /** The new records that are heirs, with the places of the old ones. */
  readonly inherited = once(() => new Map(this.old.map((record, index) => [this.of(record), index])));

  private readonly present = once(() => new Set(this.fresh));
  private readonly places = once(() => new Map(this.old.map((record, index) => [record, index])));
  private readonly tells = (field: string): boolean =>
    [this.old, this.fresh].every((records) => isTelling(records as readonly Fields[], field));
  private readonly keys = once(() =>
    this.manner.keys?.length ? this.manner.keys : ['id'].filter(this.tells),
  );
  private readonly byKey = once(
    () => new Map(this.fresh.toReversed().map((record) => [this.keyOf(record), record])),
  );
  /** The fields that make up the content of the new records. */
  private readonly fields = once(() => {
    const marks = new Set(this.manner.marks);
    const names = new Set(this.fresh.flatMap(Object.keys));
    return [...names].filter((name) => !name.startsWith('_') && !marks.has(name));
  });
  /** The first field that tells all records apart. It is taken for their name, as long as nothing speaks against that. */
  private readonly nameField = once(() => this.fields().find(this.tells));
  private readonly byText = once(() => {
    const groups = new Map<string, T[]>();
    for (const record of this.fresh) {
      const text = this.textOf(record);
      const group = groups.get(text);
      if (group) group.push(record);
      else groups.set(text, [record]);
    }
    return groups;
  });

  private keyOf(record: T): string | undefined {
    const values = this.keys().map((field) => (record as Fields)[field]);
    return values.some(isGiven) ? JSON.stringify(values.map(String)) : undefined;
  }
  /** A text that records with the same content share. Few others do, so that each is compared with few. */
  private textOf(record: T): string {
    const values = this.fields().map((field) => (record as Fields)[field]);
    return values.filter((value) => typeof value !== 'object').join();
  }
  private isAlike(one: T, other: T): boolean {
    return this.fields().every((field) => equals((one as Fields)[field], (other as Fields)[field]));
  }
  /** Whether a new record stands for none of the old ones yet. */
  private isFree(record: T): boolean {
    return !this.taken.has(record) && !this.places().has(record);
  }
  private inPlaceOf(record: T): T | undefined {
    const there = this.fresh[this.places().get(record) ?? -1];
    return there && this.isFree(there) ? there : undefined;
  }

  private held(record: T): T {
    return this.manner.held?.(record) ?? record;
  }
  private unchanged(record: T): T | undefined {
    if (this.present().has(record)) return record;
    const held = this.held(record);
    const key = this.keyOf(held);
    if (key !== undefined) return this.byKey().get(key);
    if (this.found.has(record)) return this.found.get(record);
    // Of several records with the same content, the one in its place is meant.
    const there = this.inPlaceOf(record);
    const heir =
      there && this.isAlike(there, held)
        ? there
        : this.byText()
            .get(this.textOf(held))
            ?.find((each) => this.isFree(each) && this.isAlike(each, held));
    this.found.set(record, heir);
    if (heir) this.taken.add(heir);
    return heir;
  }

  private changed(record: T): T | undefined {
    const [held, name] = [this.held(record), this.nameField()];
    if (name === undefined || this.keyOf(held) !== undefined || !this.haveKeptPlaces()) return undefined;
    const there = this.inPlaceOf(record);
    return there && equals((there as Fields)[name], (held as Fields)[name]) ? there : undefined;
  }
}
