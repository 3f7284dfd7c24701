/*
 * Measures the paged base data query in a browser's SQL worker, on 100,000 rows joined to two
 * smaller tables. The setup opens the databases, fills the tables and has the indexes built, and
 * the tests rely on all of it. One test sets the first page against the second; the other sets the
 * built query against hand-written SQL, once both have returned the same rows.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { beforeAll, expect, test } from 'vitest';
import { compare } from '../../../tools/compare';
import type { BaseDataPagingOptions, BaseDataQuerySpec } from '../../common/records/baseData';
import { openCoreDatabase } from '../../core/database/database';
import { setEnvironment } from '../../core/environment';
import { BaseDataDbService } from './BaseDataDbService';

const EQUIPMENT = 100_000;
const PAGE = 30;
const REPEATS = 10;

/**
 * The factor 7,919 shares no divisor with 100,000, so each serial number occurs once, in scattered
 * order: row 1 gets SN7919 and row 13 gets SN2947. The remainders used for products and accounts
 * stay within the sizes of those tables, so each reference finds its row.
 */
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
/**
 * A plain "PrimaryKey" on the right belongs to the table joined at that place: Product for the
 * first pair, Account for the second.
 */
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

/** The page as one would write it by hand for these tables, whose serial numbers are unique. */
const byHand = (condition = ''): string => `
  SELECT e.PrimaryKey AS Equipment_PrimaryKey, e.SerialNumber, p.Name, a.Name1
    FROM NewBasedata_Equipment e
    LEFT JOIN NewBasedata_Product p ON p.PrimaryKey = e.ProductID
    LEFT JOIN NewBasedata_Account a ON a.PrimaryKey = e.AccountID
    WHERE e.SerialNumber > ? COLLATE NOCASE ${condition}
    ORDER BY e.SerialNumber COLLATE NOCASE LIMIT ${PAGE}`;

const readPage = (paging: BaseDataPagingOptions = {}) =>
  BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(SPEC, { pageSize: PAGE, ...paging });
/** Repeats a read, since one alone is shorter than the browser's clock can tell. */
const repeated = (read: () => Promise<unknown>) => async (): Promise<void> => {
  // The reads run one after another, so the time measured is the sum of ten reads and not that of
  // ten overlapping ones.
  for (let count = 0; count < REPEATS; count++) await read();
};

let core: SqlDatabase;

beforeAll(async () => {
  const call = startSqlWorker();
  // The prefix makes the name "core" open "query-core", the same name under which the tables are
  // filled below. It has to be set before `openCoreDatabase` runs.
  setEnvironment({ openDatabase: (name) => SqlDatabase.open(call, `query-${name}`) });
  core = await SqlDatabase.open(call, 'query-core');
  await openCoreDatabase();
  for (const [name, { columns, rows }] of Object.entries(TABLES)) {
    // Dropping the table first lets the setup run again on a database that already holds it. The
    // first column of each table becomes its primary key.
    await core.batch([
      { sql: `DROP TABLE IF EXISTS NewBasedata_${name}` },
      {
        sql: `CREATE TABLE NewBasedata_${name}(${columns.map((c, n) => (n ? c : `${c} PRIMARY KEY`)).join()})`,
      },
      { sql: `INSERT INTO NewBasedata_${name} VALUES(${columns.map(() => '?').join()})`, lists: rows },
    ]);
  }
  await BaseDataDbService.generateIndices(SPEC);
}, 120_000);

test('the first page costs no more than the second', async () => {
  // The key of the last row on the first page marks where the second page begins.
  const endIdentifier = String((await readPage()).at(-1)?.SearchColumn);
  await compare(`two joins over 100,000 rows, first page of ${PAGE}, ${REPEATS} times`, {
    limit: 1.5,
    beside: 'the second page',
    bare: repeated(() => readPage({ endIdentifier })),
    ours: repeated(() => readPage()),
  });
});

/** Both ways get the same rows from the same worker. Ours also builds each row's key and orders rows of equal name. */
test.each(['', 'customer 1', 'customer 77'])(
  'the first page for "%s" beside hand-written SQL',
  async (text) => {
    // An empty text adds neither the condition nor a second value. Otherwise `?2` appears twice
    // but is bound once.
    const sql = byHand(text && 'AND (e.SerialNumber LIKE ?2 OR a.Name1 LIKE ?2)');
    const bare = async () => (await core.exec(sql, text ? ['', `%${text}%`] : [''])).rows;
    const ours = () => readPage({ searchString: text });
    // Only the primary keys are compared, since the built query also selects "SearchColumn". Their
    // order counts too.
    const keysOf = (rows: readonly Record<string, unknown>[]) => rows.map((row) => row.Equipment_PrimaryKey);
    expect(keysOf(await ours())).toEqual(keysOf(await bare()));
    await compare(`two joins over 100,000 rows, first page of ${PAGE} for "${text}", ${REPEATS} times`, {
      limit: 2,
      bare: repeated(bare),
      ours: repeated(ours),
    });
  },
);
