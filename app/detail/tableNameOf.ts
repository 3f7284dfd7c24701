import { readTableNames } from '../base/basedata/tableDescriptions';

/** Gives a table's name for a message; '' when it has none, or that cannot be read. */
export const tableNameOf = (tableId: string): Promise<string> =>
  readTableNames([tableId]).then(
    (names) => names[tableId] ?? '',
    () => '',
  );
