/** A set whose every value is its own key. */
export function keySet<const K extends string>(...keys: readonly K[]): { readonly [P in K]: P } {
  return Object.freeze(Object.fromEntries(keys.map((key) => [key, key]))) as { readonly [P in K]: P };
}

/** The type of a set's values; it has the name of the set. */
export type ValueOf<Set> = Set[keyof Set];
