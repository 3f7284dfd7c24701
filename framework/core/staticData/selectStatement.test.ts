/*
 * Checks `select` against a real database: which statements it runs with plain table names, and
 * which it refuses and by what error. The tables are made once and shared, which works because the
 * tests just read. Refusals come from three places: the rewriting of names, the database itself
 * and the check of what a statement reads.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { createDevice } from '../testing/device';

/**
 * Assigned in `beforeAll`, since the module is imported inside the started device; here just its
 * type is taken.
 */
let select: typeof import('./selectStatement').select;

beforeAll(async () => {
  const device = await createDevice();
  const loaded = await device.start(async () => ({
    ...(await import('./selectStatement')),
    ...(await import('../database/database')),
  }));
  select = loaded.select;
  // The data are chosen to mislead a rewriter: Code is both a table and a column, and one value
  // reads `from Unit`. Secret has no prefix and a text key, so a lookup in it can be answered from
  // the key's index alone.
  await loaded
    .database()
    .batch([
      { sql: 'CREATE TABLE NewBasedata_Code(PrimaryKey PRIMARY KEY, Code, UnitID)' },
      { sql: 'CREATE TABLE NewBasedata_Unit(PrimaryKey PRIMARY KEY, Name)' },
      { sql: "INSERT INTO NewBasedata_Code VALUES('A', 'from Unit', 'U'), ('B', 'it''s', NULL)" },
      { sql: "INSERT INTO NewBasedata_Unit VALUES('U', 'piece')" },
      { sql: 'CREATE TABLE Secret(word PRIMARY KEY)' },
    ]);
});

describe('a statement with plain table names', () => {
  it.each([
    ['select * from Unit limit 1', [{ PrimaryKey: 'U', Name: 'piece' }]],
    ["SELECT Code FROM Code WHERE Code.PrimaryKey = 'A'", [{ Code: 'from Unit' }]],
    ["SELECT 'from Unit' AS text FROM Unit -- from Nothing", [{ text: 'from Unit' }]],
    [
      'SELECT DISTINCT Code.PrimaryKey AS Code_PrimaryKey,Unit.Name AS Unit_Name FROM Code LEFT OUTER JOIN Unit ON Code.UnitID=Unit.PrimaryKey ORDER BY Code.PrimaryKey COLLATE NOCASE ASC LIMIT 30',
      [
        { Code_PrimaryKey: 'A', Unit_Name: 'piece' },
        { Code_PrimaryKey: 'B', Unit_Name: null },
      ],
    ],
    [
      'SELECT TEMP.* FROM ( SELECT Code.UnitID AS U1 FROM Code WHERE ( Code.UnitID IS DISTINCT FROM NULL ) ) TEMP JOIN Unit AS Other ON Other.PrimaryKey=TEMP.U1',
      [{ U1: 'U' }],
    ],
    [
      'SELECT c.Code, Unit.Name FROM Code c, "Unit" WHERE c.UnitID = Unit.PrimaryKey AND max(1, 2) IN (SELECT 2 FROM Unit)',
      [{ Code: 'from Unit', Name: 'piece' }],
    ],
    ['SELECT count(*) AS n FROM (Code JOIN Unit ON Code.UnitID = Unit.PrimaryKey), [Code] AS x', [{ n: 2 }]],
  ])('%s', async (statement, rows) => {
    expect(await select(statement)).toEqual(rows);
  });

  // The quote in the value needs no doubling here, unlike in the INSERT above.
  it('has its values bound', async () => {
    expect(await select('SELECT PrimaryKey FROM Code WHERE Code = ?', ["it's"])).toEqual([
      { PrimaryKey: 'B' },
    ]);
  });
});

// These fail in `withStoredNames`, before the database is asked. In the second one the comment
// counts as blank, so the first word is UPDATE; the empty text has no first word.
it.each([
  'DELETE FROM Code',
  " -- SELECT\n UPDATE Settings SET value = ''",
  'SELECT * FROM (DELETE FROM Code)',
  'WITH x AS (SELECT 1) DELETE FROM Settings',
  'PRAGMA user_version = 0',
  '',
])('%j is no SELECT', async (statement) => {
  await expect(select(statement)).rejects.toThrow('Only SELECT queries are permitted');
});

/** The first ones mean a base-data table, which there is not; the others reach a table of the core. */
it.each([
  ['SELECT * FROM Settings', 'no such table'],
  ['SELECT * FROM Unit, Settings', 'no such table'],
  ['SELECT ((SELECT value FROM/**/"Settings"))', 'no such table'],
  ["SELECT * FROM Unit JOIN ('Settings') ON 1", 'no such table'],
  ['SELECT * FROM sqlite_schema', 'no such table'],
  ['SELECT * FROM main.Settings', 'syntax error'],
  ['SELECT * FROM Unit AS "FROM", main.Secret', 'syntax error'],
  ['SELECT 1; DROP TABLE Settings', 'One statement'],
  ["SELECT 'guess' IN Secret FROM Unit", 'Only base-data tables can be read'],
  ['SELECT * FROM Unit WHERE Name IN main.Secret', 'Only base-data tables can be read'],
  ['SELECT 1 IN pragma_user_version', 'Only base-data tables can be read'],
])('%s: %s', async (statement, refusal) => {
  // In `FROM main.Settings` the word `main` is taken for the table and becomes `"NewBasedata_main"
  // AS "main"`, after which `.Settings` is a syntax error. A name after IN is not rewritten, so
  // there the check of what is read has to refuse.
  await expect(select(statement)).rejects.toThrow(refusal);
});

it("an invalid statement fails with the database's error", async () => {
  // Just table names are rewritten, so the message names the column as the caller wrote it.
  await expect(select('SELECT Missing FROM Unit')).rejects.toThrow('no such column: Missing');
});
