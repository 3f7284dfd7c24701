/*
 * Looks up table names in local storage first, reads only the missing descriptions from the
 * database service, saves them, and then builds the answer from storage alone.
 */
import {
  type TableDescription,
  TableDescriptionLocalStorage,
} from 'tavrin-common/common/storage/TableDescriptionLocalStorage';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';

const keyOf = ({ PrimaryKey }: TableDescription): string => PrimaryKey.toUpperCase();

/** The tables' names in the user's words, under the ids that were asked for. Tables without one are left out. */
export async function readTableNames(tableIds: readonly string[]): Promise<Record<string, string>> {
  const kept = new Set(TableDescriptionLocalStorage.retrieveTableDescriptions(tableIds).map(keyOf));
  // Compared in upper case, so an id kept in another spelling is not read again.
  const missing = tableIds.filter((id) => !kept.has(id.toUpperCase()));
  if (missing.length) {
    const read = await BaseDataDbService.fetchTableDescriptions(missing);
    TableDescriptionLocalStorage.saveTableDescriptionsStorage(read);
  }
  // Keys keep the caller's spelling: asking for 'a' gives 'a', even if 'A' is stored.
  return Object.fromEntries(
    tableIds.flatMap((id) => {
      const [description] = TableDescriptionLocalStorage.retrieveTableDescriptions([id]);
      return description?.SimpleName ? [[id, String(description.SimpleName)]] : [];
    }),
  );
}
