import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { test } from 'vitest';
import { compare } from '../../../tools/compare';
import type { BaseDataQuerySpec } from '../../common/records/baseData';
import { openCoreDatabase } from '../../core/database/database';
import { setEnvironment } from '../../core/environment';
import { withStoredNames } from '../../core/staticData/selectStatement';
import { BaseDataDbService } from './BaseDataDbService';
import { buildQuery } from './buildQuery';

const EQUIPMENT = 100_000;
const PAGE = 30;

const TABLES = {
  Equipment: {
    columns: ['PrimaryKey', 'SerialNumber', 'ProductID', 'AccountID', 'City'],
    rows: Array.from({ length: EQUIPMENT }, (_, n) => [
      crypto.randomUUID(),
      `SN${(n * 7_919) % EQUIPMENT}`,
      `P${n % 2_000}`,
      `A${n % 5_000}`,
      `City ${n % 300}`,
    ]),
  },
  Product: {
    columns: ['PrimaryKey', 'Name'],
    rows: Array.from({ length: 2_000 }, (_, n) => [`P${n}`, `Hydraulic pump, size ${n % 40}`]),
  },
  Account: {
    columns: ['PrimaryKey', 'Name1'],
    rows: Array.from({ length: 5_000 }, (_, n) => [`A${n}`, `Customer ${n}`]),
  },
};
const SPEC: BaseDataQuerySpec = {
  distinct: true,
  tablesToJoin: ['Equipment', 'Product', 'Account'],
  propertiesToJoinOn: [
    ['Equipment.ProductID', 'PrimaryKey'],
    ['Equipment.AccountID', 'PrimaryKey'],
  ],
  joinTypes: ['LEFT OUTER JOIN', 'LEFT OUTER JOIN'],
  columnSelections: ['Equipment.PrimaryKey', 'Equipment.SerialNumber', 'Product.Name', 'Account.Name1'],
  orderByColumns: ['Equipment.SerialNumber'],
  searchByColumns: ['Account.Name1'],
};

/** Both ways ask the same worker for the same page of the same tables. */
test('a page out of 100,000 rows', async () => {
  const call = startSqlWorker();
  setEnvironment({ openDatabase: (name) => SqlDatabase.open(call, `query-${name}`) });
  const core = await SqlDatabase.open(call, 'query-core');
  await openCoreDatabase();
  for (const [name, { columns, rows }] of Object.entries(TABLES)) {
    await core.batch([
      { sql: `DROP TABLE IF EXISTS NewBasedata_${name}` },
      {
        sql: `CREATE TABLE NewBasedata_${name}(${columns.map((c, n) => (n ? c : `${c} PRIMARY KEY`)).join()})`,
      },
      { sql: `INSERT INTO NewBasedata_${name} VALUES(${columns.map(() => '?').join()})`, lists: rows },
    ]);
  }
  await BaseDataDbService.generateIndices(SPEC);

  const [last] = (await BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(SPEC, { pageSize: PAGE })).slice(
    -1,
  );
  const second = { pageSize: PAGE, endIdentifier: String(last?.SearchColumn) };
  for (const searchString of ['customer 1', 'customer 77']) {
    const paging = { ...second, searchString };
    const { query, values } = buildQuery(SPEC, paging);
    const sql = withStoredNames(query);
    await compare(`two joins over 100,000 rows, page of ${PAGE} for "${searchString}"`, {
      limit: 1.5,
      bare: () => core.exec(sql, values as string[]),
      ours: () => BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(SPEC, paging),
    });
  }
});
