// What a fresh read has brought, in the objects of the last one: a card is drawn again only for another object.

/** Gives the earlier value if the fresh one says the same. */
export const unchanged = <T>(earlier: T | undefined, fresh: T): T =>
  JSON.stringify(earlier) === JSON.stringify(fresh) ? (earlier as T) : fresh;

/** Gives the fresh rows, with the earlier object of each row that says the same. */
export function unchangedRows<T extends { readonly PrimaryKey: string }>(
  earlier: Iterable<T>,
  fresh: readonly T[],
): T[] {
  const known = new Map(Array.from(earlier, (row) => [row.PrimaryKey, row]));
  return fresh.map((row) => unchanged(known.get(row.PrimaryKey), row));
}
