/*
 * Checks what `BaseDataDbService` reads from SQLite tables filled with the few rows of `TABLES`.
 * Each test calls `setUp` first, which starts a device, creates the tables and hands out the
 * modules. The paging tests vary `CONTACTS` and pass the `SearchColumn` of a page's last row back
 * as `endIdentifier`. The index tests call `generateIndices` themselves, since `setUp` creates no
 * index beyond the primary keys.
 */
import { expect, test } from 'vitest';
import type { BaseDataPagingOptions, BaseDataQuerySpec } from '../../common/records/baseData';
import { createDevice } from '../../core/testing/device';

/**
 * C1, C2 and C3 have the same name once letter case is ignored, so a list by name needs the key to
 * order them. Contacts with an even number live in Rome and belong to A0, the odd ones in Oslo and
 * to A1. C9 has no name.
 */
const TABLES: Record<string, readonly Record<string, string | number | null>[]> = {
  Contact: [
    ...['Ann', 'bob', 'Bob', 'Bob', 'Bob (old)', 'Cid', 'dora', "O'Neil", '100%'].map((Name, n) => ({
      PrimaryKey: `C${n}`,
      Name,
      City: n % 2 ? 'Oslo' : 'Rome',
      AccountID: `A${n % 2}`,
    })),
    { PrimaryKey: 'C9', Name: null, City: 'Rome', AccountID: 'A0' },
  ],
  Account: [
    { PrimaryKey: 'A0', Name1: 'Acme', OwnerID: 'U1', ParentID: 'A1' },
    { PrimaryKey: 'A1', Name1: 'Bolt', OwnerID: 'U2', ParentID: null },
  ],
  Position: [-5, 0, 7, 'x'].map((value, n) => ({ PrimaryKey: `P${n}`, Number: value })),
  Dialog: [
    { PrimaryKey: 'D1', MainTableID: 'T', Version: '9' },
    { PrimaryKey: 'D2', MainTableID: 'T', Version: '10' },
  ],
  Code: [{ PrimaryKey: 'H', Codegroupid: 'UNIT' }],
};
const CONTACTS: BaseDataQuerySpec = {
  distinct: true,
  tablesToJoin: ['Contact', 'Account'],
  propertiesToJoinOn: [['AccountID', 'PrimaryKey']],
  joinTypes: ['LEFT OUTER JOIN'],
  columnSelections: ['Contact.PrimaryKey', 'Contact.Name', 'Account.Name1'],
  orderByColumns: ['Contact.Name'],
  searchByColumns: ['Account.Name1'],
};
const CITY_FIRST = { orderByColumns: ['Contact.City', 'Contact.Name'] };
/**
 * Ordered by the name alone, the list leaves out C9. With a second order column it is listed, and
 * ascending its null comes before the names.
 */
const NAME_FIRST = { orderByColumns: ['Contact.Name', 'Contact.City'] };

async function setUp() {
  const device = await createDevice();
  return device.start(async () => {
    const { database } = await import('../../core/database/database');
    const { BaseDataDbService } = await import('./BaseDataDbService');
    const { indexMemory } = await import('./indexMemory');
    for (const [name, rows] of Object.entries(TABLES)) {
      // The first row names the columns for all rows, so every row must have the same keys in the
      // same order. The columns get no type, which lets SQLite keep -5 as a number and 'x' as
      // text.
      const columns = Object.keys(rows[0] ?? {});
      await database().batch([
        { sql: `CREATE TABLE NewBasedata_${name}(${columns.join()}, PRIMARY KEY(PrimaryKey))` },
        {
          sql: `INSERT INTO NewBasedata_${name} VALUES(${columns.map(() => '?').join()})`,
          lists: rows.map((row) => Object.values(row)),
        },
      ]);
    }
    return { database, BaseDataDbService, indexMemory };
  });
}

// Each case gives its title, what it changes in `CONTACTS`, the paging options and the expected
// keys in order. For 'bo' and 'ac' each word must be found, but not in the same column: C2 has one
// in its name Bob and the other in its account Acme.
test.each<[string, Partial<BaseDataQuerySpec>, BaseDataPagingOptions, string]>([
  ['by name, whoever shares it', {}, {}, 'C8 C0 C1 C2 C3 C4 C5 C6 C7'],
  ['backwards', { orderByAsc: false }, {}, 'C7 C6 C5 C4 C3 C2 C1 C0 C8'],
  ['by two columns', CITY_FIRST, {}, 'C1 C3 C5 C7 C9 C8 C0 C2 C4 C6'],
  ['by a column that some lack', NAME_FIRST, {}, 'C9 C8 C0 C1 C3 C2 C4 C5 C6 C7'],
  ['backwards by it', { ...NAME_FIRST, orderByAsc: false }, {}, 'C7 C6 C5 C4 C2 C3 C1 C0 C8 C9'],
  ['with a search for one without a name', NAME_FIRST, { searchString: 'rom' }, 'C9 C8 C0 C2 C4 C6'],
  ['with a search in both tables', {}, { searchString: 'bo' }, 'C1 C2 C3 C4 C5 C7'],
  ['with a search for several words', {}, { searchString: ['bo', 'ac'] }, 'C2 C4'],
  ['with an apostrophe', {}, { searchString: "o'n" }, 'C7'],
  ['with a percent sign', {}, { searchString: '%' }, 'C8'],
  [
    'with a filter',
    { multiFilters: { filters: 'Contact.City=? AND Contact.PrimaryKey<>?', values: ['Rome', 'C0'] } },
    { searchString: 'o' },
    'C2 C4 C6',
  ],
])('page by page, each row comes once: %s', async (_, spec, paging, expected) => {
  const { BaseDataDbService } = await setUp();
  const seen: unknown[] = [];
  let endIdentifier: string | null = null;
  // Nine rows in pages of two make five pages, and the empty sixth ends the loop. The second page
  // is C1 and C2, so the third has to go on in the middle of three equal names: a row lost or
  // repeated there would change `seen`.
  for (;;) {
    const page = await BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(
      { ...CONTACTS, ...spec },
      { pageSize: 2, ...paging, endIdentifier },
    );
    if (!page.length) break;
    seen.push(...page.map((row) => row.Contact_PrimaryKey));
    endIdentifier = String(page.at(-1)?.SearchColumn);
  }
  expect(seen.join(' ')).toBe(expected);
});

test.each(['CURRENT_USER', 'CURRENT_USER.PrimaryKey'])(
  'joins the signed-in user as %s, and a table with itself',
  async (user) => {
    const { BaseDataDbService } = await setUp();
    const { UserLocalStorage } = await import('../../common/storage/UserLocalStorage');
    UserLocalStorage.crmUser.set({
      PrimaryKey: 'U1',
      LoginName: '',
      FirstName: '',
      Surname: '',
      LanguageID: '',
      FacilityID: '',
    });
    // No pair of columns ties the contact to the account here, only the owner to the user. U1 owns
    // just A0, hence the single row with Acme.
    const own = await BaseDataDbService.fetchFilterFromDbAsRawQuery({
      tablesToJoin: ['Contact', 'Account'],
      propertiesToJoinOn: [['Account.OwnerID', user]],
      joinTypes: ['JOIN'],
      columnSelections: ['Contact.Name', 'Account.Name1'],
      multiFilters: { filters: 'Contact.PrimaryKey=?', values: ['C0'] },
    });
    expect(own).toEqual([{ Contact_Name: 'Ann', Account_Name1: 'Acme' }]);

    const withParents = await BaseDataDbService.fetchFilterFromDbAsRawQuery({
      tablesToJoin: 'Account',
      columnSelections: ['Account.Name1'],
      orderByColumns: ['Account.Name1'],
      selfJoin: {
        joinType: 'LEFT JOIN',
        tbl: 'Account',
        alias: 'Parent',
        filters: 'Account.ParentID=Parent.PrimaryKey',
        columnsFromJoinStatement: ['Account.ParentID'],
      },
      columnsForSelfJoin: ['Parent.Name1'],
    });
    // Acme's ParentID is A1, which is Bolt. Bolt has no parent, and the left join keeps it with
    // null.
    expect(withParents.map((row) => [row.Account_Name1, row.Parent_Name1])).toEqual([
      ['Acme', 'Bolt'],
      ['Bolt', null],
    ]);
  },
);

test.each([
  [true, {}],
  [false, {}],
  [true, NAME_FIRST],
  [false, NAME_FIRST],
])('every page of a wide list walks the index (ascending: %s, %o)', async (orderByAsc, order) => {
  const { database, BaseDataDbService } = await setUp();
  const { buildQuery } = await import('./buildQuery');
  const { withStoredNames } = await import('../../core/staticData/selectStatement');
  const wide = {
    ...CONTACTS,
    ...order,
    orderByAsc,
    columnSelections: Array<string>(25).fill('Account.Name1'),
  };
  await BaseDataDbService.generateIndices(wide);
  // A real row supplies the identifier for a later page, while null stands for the first page.
  // Ascending by `NAME_FIRST` that row is C9, so a start after a missing name is covered too.
  const [first] = await BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(wide, { pageSize: 1 });
  for (const endIdentifier of [null, String(first?.SearchColumn)]) {
    const { query, values } = buildQuery(wide, { pageSize: 30, endIdentifier });
    const plan = await database().exec(`EXPLAIN QUERY PLAN ${withStoredNames(query)}`, values.map(String));
    // An underscore is a word character, so the pattern finds steps that call the table by its
    // plain name, not those that merely contain `NewBasedata_Contact`.
    const steps = plan.rows.map(({ detail }) => String(detail)).filter((step) => /\bContact\b/.test(step));
    for (const step of steps) expect(step).toContain('INDEX NewBasedata_Contact_Name_NoCase');
    // Without this, a plan in which no step matched would pass the loop unnoticed.
    expect(steps).not.toEqual([]);
  }
});

test('a list that is ordered by numbers leaves out none of them', async () => {
  const { BaseDataDbService } = await setUp();
  const columns = ['Position.Number'];
  const spec = { tablesToJoin: 'Position', columnSelections: columns, orderByColumns: columns };
  const page = await BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(spec, { pageSize: 30 });
  // Zero and negative numbers must not be dropped as a missing name is. SQLite sorts numbers
  // before text, so 'x' comes last.
  expect(page.map((row) => row.Position_Number)).toEqual([-5, 0, 7, 'x']);
});

test('a join without its pair of columns is left out, and a description without tables is no query', async () => {
  const { BaseDataDbService } = await setUp();
  const read = BaseDataDbService.fetchFilterFromDbAsRawQuery;
  const spec = {
    tablesToJoin: ['Account', 'Contact'],
    joinTypes: ['JOIN'],
    propertiesToJoinOn: [['PrimaryKey']],
  };
  expect(await read(spec)).toEqual(TABLES.Account);
  await expect(read({ tablesToJoin: [] })).rejects.toThrow('no query');
});

test('the indexes of a query are made once for each load', async () => {
  const { database, BaseDataDbService, indexMemory } = await setUp();
  // The escaped underscore is meant literally, so only indexes named after the table and a column
  // are found, not the one SQLite makes for the primary key.
  const names = async () =>
    (
      await database().exec(
        "SELECT name FROM sqlite_schema WHERE name LIKE 'NewBasedata_Con%\\_%' ESCAPE '\\' AND type = 'index'",
      )
    ).rows;
  await BaseDataDbService.generateIndices(CONTACTS);
  const made = [{ name: 'NewBasedata_Contact_AccountID' }, { name: 'NewBasedata_Contact_Name_NoCase' }];
  expect(await names()).toEqual(made);
  // The index is dropped without `indexMemory` knowing. The next call still takes it as made and
  // creates nothing, until the memory is cleared.
  await database().exec('DROP INDEX NewBasedata_Contact_AccountID');
  await BaseDataDbService.generateIndices(CONTACTS);
  expect(await names()).toEqual(made.slice(1));
  indexMemory.clearIndicesStorage();
  await BaseDataDbService.generateIndices(CONTACTS);
  expect(await names()).toHaveLength(2);
});

test('codes are found under the id that was asked for, whatever its letter case', async () => {
  const { BaseDataDbService } = await setUp();
  // The stored group is 'UNIT', yet the result is keyed 'unit' as asked. A group without codes
  // gets an empty list.
  expect(await BaseDataDbService.fetchCodeGroupsFromDb(['unit', 'other'])).toEqual({
    unit: TABLES.Code,
    other: [],
  });
});

test('the newest form counts, by number', async () => {
  const { BaseDataDbService } = await setUp();
  // As text '9' would come after '10', so the versions have to be compared as numbers.
  expect(await BaseDataDbService.fetchDialogFromDb('t')).toMatchObject({ PrimaryKey: 'D2' });
  await expect(BaseDataDbService.fetchDialogFromDb('x')).rejects.toThrow('no dialog was found');
});
