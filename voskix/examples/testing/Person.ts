import type { UserEventClickOptions } from 'vitest/browser';
import type { Chance } from '../../testing/seeded';
import { click, type Fact, note, press } from './days';
import { FIELDS, type Place, type } from './fields';

export type Values = Record<string, string>;
const NAMES = ['Ada', 'Ben', 'Cleo', 'Dora', 'Emil', 'Flora'];

/** Somebody who works with a page, and what he believes to stand in its records. */
export class Person {
  readonly records: Values[];
  /** The entry that he is at. A page hears of some only when their field is left. */
  at: { readonly record: Values; readonly kind: string } | undefined;

  constructor(
    private readonly chance: Chance,
    readonly kinds: readonly string[],
  ) {
    this.records = NAMES.map((id, index) => ({
      id,
      team: index % 2 ? 'A' : 'B',
      ...Object.fromEntries(kinds.map((kind) => [kind, chance.oneOf(FIELDS[kind]?.values ?? [])])),
    }));
  }

  /** Enters another value in a field. */
  async enter(record: Values, kind: string, place: Place): Promise<void> {
    const value = this.decide(record, kind, () => true);
    note(`enters "${value}" as ${record.id}'s ${kind}`);
    await (FIELDS[kind]?.enter ?? type)(place, value);
  }
  /** Goes on by keys to a field where he may type at once, and does so without a look at the screen. */
  async typeOn(keys: string, record: Values, kind: string): Promise<void> {
    const value = this.decide(record, kind, Boolean);
    note(`presses ${keys} and types "${value}" as ${record.id}'s ${kind}`);
    await press(`${keys}${value}`);
  }
  /** Leaves his entry by a click. */
  async goOn(words: string, find: () => JQuery, options?: UserEventClickOptions): Promise<void> {
    this.at = undefined;
    note(`clicks ${words}`);
    await click(find, options);
  }
  /** Leaves it by keys. */
  async goOnBy(keys: string): Promise<void> {
    this.at = undefined;
    note(`presses ${keys}`);
    await press(keys);
  }
  private decide(record: Values, kind: string, isMeant: (value: string) => boolean): string {
    const values = FIELDS[kind]?.values ?? [];
    const value = this.chance.oneOf(values.filter((each) => each !== record[kind] && isMeant(each)));
    record[kind] = value;
    this.at = { record, kind };
    return value;
  }

  isAt(record: Values, kind: string): boolean {
    return this.at?.record === record && this.at.kind === kind;
  }
  /** The page's own records beside what he believes. */
  facts(stored: readonly Readonly<Record<string, unknown>>[]): Fact[] {
    return this.records.flatMap((record, index) =>
      this.kinds
        .filter((kind) => !this.isAt(record, kind))
        .map((kind): Fact => [`${record.id}'s ${kind}`, stored[index]?.[kind], record[kind]]),
    );
  }
}
