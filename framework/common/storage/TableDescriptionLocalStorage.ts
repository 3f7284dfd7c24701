import { storedJson } from './LocalStore';

export interface TableDescription {
  readonly PrimaryKey: string;
  readonly [column: string]: unknown;
}

const descriptions = storedJson<readonly TableDescription[]>('KEY_TABLE_DESCRIPTION', []);
const keyOf = (record: TableDescription): string => record.PrimaryKey.toUpperCase();
const byKey = (): Map<string, TableDescription> =>
  new Map(descriptions.get().map((record) => [keyOf(record), record]));

export const TableDescriptionLocalStorage = {
  /** Gives the descriptions in the order asked; tables that are not stored are left out. */
  retrieveTableDescriptions(tableIds: readonly string[]): TableDescription[] {
    const stored = byKey();
    return tableIds.flatMap((id) => stored.get(id.toUpperCase()) ?? []);
  },
  /** What is stored already stays as it is. */
  saveTableDescriptionsStorage(records: readonly TableDescription[]): void {
    const all = byKey();
    for (const record of records) {
      if (record.PrimaryKey && !all.has(keyOf(record))) all.set(keyOf(record), record);
    }
    descriptions.set([...all.values()]);
  },
  clearTableDescriptionStorage: descriptions.clear,
};
