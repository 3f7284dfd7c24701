/** A set whose every value is its own key. */
export function keySet<const K extends string>(...keys: readonly K[]): { readonly [P in K]: P } {
  return Object.freeze(Object.fromEntries(keys.map((key) => [key, key]))) as { readonly [P in K]: P };
}
