import { other } from '../data/keys';
import type { DemoServer } from '../server';

/** Gives an item a name in another language than the technician's, ahead of his own. */
export function nameAbroad(store: DemoServer['store'], ProductID: unknown, ProductName: string): void {
  const names = store.table('ProductDescription');
  const own = names.all().filter((name) => name.ProductID === ProductID);
  for (const { PrimaryKey } of own) names.remove(PrimaryKey);
  for (const name of [{ PrimaryKey: other(99), ProductID, ProductName, LanguageID: other(98) }, ...own])
    names.save(name);
}
