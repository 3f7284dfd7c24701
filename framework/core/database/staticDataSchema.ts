/**
 * What stands beside the base data's own tables. `basedataTable` has a row for each of those: `prefix` tells
 * whether it is in use or waits until its load is complete, `owner` whose load may go on with it, `timestamp`
 * from when on its changes are unknown, '' for one that is older than the last load of all others.
 */
export const STATIC_DATA_SCHEMA: readonly string[] = [
  'CREATE TABLE basedataFetched(id INTEGER PRIMARY KEY CHECK(id = 1), lastBasedataUpdate TEXT NOT NULL)',
  `CREATE TABLE basedataTable(
    prefix TEXT NOT NULL,
    tableName TEXT NOT NULL COLLATE NOCASE,
    tableId TEXT NOT NULL COLLATE NOCASE,
    timestamp TEXT NOT NULL,
    owner TEXT,
    PRIMARY KEY(prefix, tableName)
  ) WITHOUT ROWID`,
];
