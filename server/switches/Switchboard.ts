import type { FeatureConstants } from 'tavrin-common/common/constants/FeatureConstants';
import { usualFeatures } from '../data/features';
import type { SettingName } from '../data/settings';
import type { DemoTable } from '../data/tables';

/** The bits of a security code. */
export const RIGHTS = { read: 1, write: 2, delete: 4, create: 8, assign: 16, share: 32, append: 64 } as const;
export type Right = keyof typeof RIGHTS;
const ALL_RIGHTS = Object.keys(RIGHTS) as readonly Right[];

/** What an administrator has set differently from the usual demo. What is not named stays as it is. */
export interface Switches {
  readonly features?: Readonly<Partial<Record<FeatureConstants, boolean>>>;
  readonly settings?: Readonly<Partial<Record<SettingName, string | number | boolean>>>;
  /** All that the users may do with the records of a table. */
  readonly rights?: Readonly<Partial<Record<DemoTable, readonly Right[]>>>;
}
export type IsOn = (feature: FeatureConstants) => boolean;

/** The features, settings and rights that are in force. */
export class Switchboard {
  readonly #features = new Map<string, boolean>();
  readonly #settings = new Map<string, string | number | boolean>();
  readonly #rights = new Map<string, readonly Right[]>();

  constructor(switches: Switches = {}) {
    this.set(switches);
  }

  set({ features = {}, settings = {}, rights = {} }: Switches): void {
    for (const [name, isOn] of Object.entries(features)) this.#features.set(name, isOn);
    for (const [name, value] of Object.entries(settings)) this.#settings.set(name, value);
    for (const [table, granted] of Object.entries(rights)) this.#rights.set(table, granted);
  }

  readonly isOn: IsOn = (feature) => this.#features.get(feature) ?? usualFeatures.has(feature);

  /** A group of settings, with the switched values in place of the usual ones. */
  settings<Name extends SettingName>(usual: Readonly<Record<Name, string>>): Record<Name, string> {
    const values = Object.entries(usual).map(([name, value]) => [
      name,
      `${this.#settings.get(name) ?? value}`,
    ]);
    return Object.fromEntries(values);
  }

  may(right: Right, table: string): boolean {
    return this.#rights.get(table)?.includes(right) ?? true;
  }

  /** The rights to a table and its records, as clients read them. */
  securityCode(table: string): number {
    return ALL_RIGHTS.filter((right) => this.may(right, table)).reduce(
      (code, right) => code | RIGHTS[right],
      0,
    );
  }
}
