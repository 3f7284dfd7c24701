/*
 * Compares `staticData.reload()` with the least work that gives the same rows: parsing each text
 * and inserting its rows in one batch. Both sides use one SQL worker but separate databases. The
 * server is a stub that answers from texts made beforehand, so making them is not part of either
 * side.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { test } from 'vitest';
import { compare } from '../../../tools/compare';
import { registerAuthorization } from '../auth/authorization';
import { openCoreDatabase } from '../database/database';
import { setEnvironment } from '../environment';
import { settings } from '../settings';
import { noSecrets } from '../testing/noSecrets';
import type { TableData, TableEntry } from './protocol';
import { staticData } from './staticData';

const COLUMNS = [
  'PrimaryKey',
  'ProductNo',
  'Description',
  'FacilityID',
  'Price',
  'Inactive',
  'ChangeDATE',
  'Note',
];

/**
 * Values vary by row: row 4 gets `P-4`, the price 5, Inactive 0 and no note, while row 3 has a
 * note because 3 % 3 is 0.
 */
function tableText(TableName: string, rows: number): string {
  const Rows = Array.from({ length: rows }, (_, row) => [
    crypto.randomUUID().toUpperCase(),
    `P-${row}`,
    `Hydraulic pump, size ${row % 40}`,
    `6F9619FF-8B86-D011-B42D-00C04FC96${row % 900}`,
    row * 1.25,
    row % 2,
    '2026-01-05T08:00:00',
    row % 3 ? null : 'Handle with care',
  ]);
  return JSON.stringify({ TableName, Columns: COLUMNS, Rows });
}

/** Both ways begin with the same JSON texts in the page and end with the rows in a file of the same worker. */
test('loading 100,000 rows in 20 tables', async () => {
  const texts = new Map(Array.from({ length: 20 }, (_, n) => [`Table${n}`, tableText(`Table${n}`, 5_000)]));
  // Id and name are equal, so the stub finds a text by its TableID; a request without a known one
  // gets this list.
  const list: readonly TableEntry[] = [...texts.keys()].map((name) => ({ TableID: name, TableName: name }));
  const call = startSqlWorker();
  setEnvironment({
    secrets: noSecrets,
    openDatabase: (name) => SqlDatabase.open(call, `load-${name}`),
    fetch: async ({ url }) =>
      new Response(texts.get(new URL(url).searchParams.get('TableID') ?? '') ?? JSON.stringify(list)),
  });
  await openCoreDatabase();
  await settings.load({ endpointUrl: 'https://server.test' });
  registerAuthorization(async (options) => options);
  const bare = await SqlDatabase.open(call, 'load-bare');

  await compare('loading 100,000 base-data rows in 20 tables', {
    limit: 2,
    rounds: 9,
    // Runs again in each round, hence the DROP before the CREATE.
    async bare() {
      for (const [name, text] of texts) {
        const { Rows } = JSON.parse(text) as TableData;
        await bare.batch([
          { sql: `DROP TABLE IF EXISTS ${name}` },
          { sql: `CREATE TABLE ${name}(${COLUMNS.join()})` },
          { sql: `INSERT INTO ${name} VALUES(?, ?, ?, ?, ?, ?, ?, ?)`, lists: Rows },
        ]);
      }
    },
    // `reload` drops waiting tables first, so each round asks for all 20 again.
    ours: () => staticData.reload(),
  });
});
