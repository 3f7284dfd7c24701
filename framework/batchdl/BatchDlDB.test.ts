/*
 * Runs `BatchDlDB` on a device held in memory and checks its download queues, what it keeps of
 * lists and forms, and how it starts afresh. The tests share one database, so its tables are
 * dropped before each of them. A hook given to `start` sees the name of each file operation and
 * throws the error set for it in `faults`; the last test uses this to act out a damaged file. Most
 * checks write through one method and read back through another.
 */
import { DamagedDatabaseError } from 'platform/sql/errors';
import { MemoryDevice } from 'platform/sql/memory';
import { beforeEach, expect, test, vi } from 'vitest';
import { TableIDs } from '../common/constants';
import type { FilterContentResponse, FilterLayoutResponse } from '../common/records/lists';
import { DownloadedSALocalStorage } from '../common/storage/DownloadedSALocalStorage';
import { SelectedAccountsLocalStorage } from '../common/storage/SelectedAccountsLocalStorage';
import { start } from '../common/testing/cache';
import { environment } from '../core/environment';
import { BatchDlDB } from './BatchDlDB';
import { QueueSources, QueueStatus } from './tables/queue';
import { ApiCallTypes } from './tables/ScreenDLQueue';

const { Pending, Processing, Done } = QueueStatus;
const NO_PARENT = '00000000-0000-0000-0000-000000000000';

vi.spyOn(console, 'error').mockReturnValue(undefined); // what is refused here is logged
/** What the next calls of a kind are answered with. */
const faults: Record<string, Error | undefined> = {};
// The fault is read before it is cleared, so a refused `open` throws once and then works. A fault
// of `batch` lasts until the file is set aside, which in turn makes the next `open` fail as busy.
void start(await MemoryDevice.create(), Number.POSITIVE_INFINITY, (op) => {
  const fault = faults[op];
  if (op === 'open') faults.open = undefined;
  if (op === 'setAside') Object.assign(faults, { batch: undefined, open: new Error('busy') });
  if (fault) throw fault;
});
beforeEach(() => BatchDlDB.dropTables());

test('a download is asked for once, also when it is added twice at the same time', async () => {
  const layout = {
    ApiCallType: ApiCallTypes.FilterLayout,
    Source: QueueSources.Online,
    DataToUse: { filterGroupId: 'a' },
  };
  // Neither call waits for the other, so the second has to find the entry of the first although
  // both were asked for in the same turn.
  await Promise.all([layout, layout].map(BatchDlDB.addScreenEntry));
  await BatchDlDB.addScreenEntry({ ...layout, ApiCallType: ApiCallTypes.SubFilterLayout });
  // A count of 0 does not mean none: both waiting entries come back, the layout and the sub-filter
  // layout, which differ in nothing but their call type.
  const [first, ...others] = (await BatchDlDB.getScreenNextPendingRequest(0)) ?? [];
  expect(first).toMatchObject({ ...layout, DataReference: {} });
  expect(others).toHaveLength(1);

  await BatchDlDB.updateScreenRequestStatus(first?.QueueId ?? '', Done);
  // An entry that is done still counts as asked for, so adding it again does not make it pending.
  // The sub-filter layout is still waiting, which is why the queue as a whole is not done.
  await BatchDlDB.addScreenEntry(layout);
  expect(await BatchDlDB.getScreenNextPendingRequest(0)).toEqual(others);
  expect(await BatchDlDB.areAllQueueItemsDone()).toBe(false);
});

test('contents are taken oldest first and found again by list, filter, parent and parameters', async () => {
  // Null stands for a list without any parameters, which is not the same as a parameter whose
  // value is null.
  const entry = (P0: string | null) => ({
    FilterGroupId: 'list',
    FilterId: 'f',
    ParentFilterGroupId: 'parent',
    ParamsFromParent: P0 === null ? null : { P0, P8: 'today' },
    TreeLevel: 3,
  });
  // Added one after another and out of alphabetical order, so that the result can come only from
  // the order of insertion.
  for (const P0 of ['c', 'a', 'b', null]) await BatchDlDB.addContentDLEntry(entry(P0));
  // Here a duplicate is refused with an error, while the screen queue passes over it silently.
  await expect(BatchDlDB.addContentDLEntry(entry('a'))).rejects.toThrow('UNIQUE');
  const two = await BatchDlDB.getContentNextPendingRequest(2);
  expect(two).toMatchObject([entry('c'), entry('a')]);

  // Not awaited: the operations run in the order asked, so the read that follows already sees both
  // as taken. It asks for -1, which sets no limit, and gets the two that are left.
  for (const taken of two ?? []) void BatchDlDB.updateContentRequestStatus(taken, Processing);
  expect(await BatchDlDB.getContentNextPendingRequest(-1)).toMatchObject([entry('b'), entry(null)]);
  // The entry is found although its list is written in capitals and its parameters are null; a
  // plain `=` in SQL would match neither.
  await BatchDlDB.updateContentRequestStatus({ ...entry(null), FilterGroupId: 'LIST' }, Done);
  expect(await BatchDlDB.getAllContentDoneRequests()).toMatchObject([entry(null)]);
  // Three of the list's four entries are not done yet. A list without entries counts as done.
  expect(await BatchDlDB.isParentFilterGroupDone('List')).toBe(false);
  expect(await BatchDlDB.isParentFilterGroupDone('other')).toBe(true);
});

test('a filter that is added again is pending again; topmost ones are apart', async () => {
  const entry = (TreeLevel: number, ParentFilterGroupId: string) => ({
    TreeLevel,
    FilterGroupId: 'list',
    FilterId: 'f',
    ParentFilterGroupId,
    Source: QueueSources.Online,
  });
  const child = entry(2, 'parent');
  // The level 2 entry is added before that of level 1, yet level 1 is given first. The child
  // shares level 2 with a topmost filter, so the parent alone tells them apart.
  for (const each of [entry(2, NO_PARENT), entry(1, NO_PARENT), child])
    await BatchDlDB.addContentFilterEntry(each);
  expect(await BatchDlDB.getNextPendingParentRequest()).toMatchObject([{ TreeLevel: 1 }, { TreeLevel: 2 }]);
  expect(await BatchDlDB.getNextPendingChildRequest(2)).toMatchObject([child]);
  await BatchDlDB.updateContentFilterRequestStatus(child, Done);
  // When nothing is pending the answer is undefined and not an empty list, so callers have to
  // allow for both.
  expect(await BatchDlDB.getNextPendingChildRequest(2)).toBeUndefined();
  // Unlike a screen entry, a filter that was done goes back to pending when it is added again.
  await BatchDlDB.addContentFilterEntry(child);
  expect(await BatchDlDB.getNextPendingChildRequest(2)).toMatchObject([{ ...child, Status: Pending }]);
});

test('an entity is fetched once however often its page was stored; accounts that were there are noted', async () => {
  const batch = {
    MainTableId: TableIDs.Account.toLowerCase(),
    MainTableName: 'Account',
    SubTableIdList: ['s1'],
    SubTableNameList: ['Contact'],
    PrimaryKeyList: [{ Main: 'a1' }, { Main: 'a1', Sub: 'e1' }, { Main: 'a2' }],
  };
  // Has to be set before the entries are added, as they are compared with it then. Of a2 and a3
  // just a2 is in the batch, so it alone is noted as existing.
  DownloadedSALocalStorage.set(['a2', 'a3']);
  await BatchDlDB.addEntityDLQueueEntries(batch);
  // The same page stored twice leaves three entries, not six. A key without `Sub` is kept with an
  // empty text, and a1 with e1 is an entry apart from a1 alone.
  await BatchDlDB.addEntityDLQueueEntries(batch);
  const entries = (await BatchDlDB.getNextPendingEntityDLRequest(0)) ?? [];
  expect(entries.map((entry) => [entry.MainPrimaryKey, entry.SubPrimaryKey])).toEqual([
    ['a1', ''],
    ['a1', 'e1'],
    ['a2', ''],
  ]);
  expect(SelectedAccountsLocalStorage.existingAccounts.get()).toEqual(['a2']);
  // Skips the first entry, so that one is left to show that the lists of sub-tables come back as
  // lists.
  for (const entry of entries.slice(1)) await BatchDlDB.updateEntityDLRequestStatus(entry, Done);
  expect(await BatchDlDB.getNextPendingEntityDLRequest(5)).toMatchObject([
    { MainPrimaryKey: 'a1', SubPrimaryKey: '', SubTableIdList: ['s1'], SubTableNameList: ['Contact'] },
  ]);
});

test('a single record needs neither sub-tables nor a second key, and waits once', async () => {
  const entry = { MainTableId: 't', MainTableName: 'Contact', MainPrimaryKey: 'c1' };
  await BatchDlDB.addEntityQueueEntry(entry);
  await BatchDlDB.addEntityQueueEntry(entry);
  expect(await BatchDlDB.getNextPendingEntityDLRequest(0)).toMatchObject([
    { ...entry, SubTableIdList: [], SubTableNameList: [], SubPrimaryKey: '' },
  ]);
});

test('metadata of lists and forms', async () => {
  // JSON keeps the number 1 and the text "1" apart in the group's name, so each gets a mapping of
  // its own. The cast lets the text through, which the type does not allow.
  const metadata = (UsePaging: unknown, ...filters: string[]) => ({
    FilterGroupID: `paging ${JSON.stringify(UsePaging)}`,
    MainTableID: 't',
    UsePaging: UsePaging as 0 | 1,
    SubFilterList: filters.map((FilterID) => ({ FilterID, Description: '' })),
  });
  for (const paging of [0, 1, '1']) await BatchDlDB.addFilterMetadataMapping(metadata(paging, 'f1', 'f2'));
  await expect(BatchDlDB.addFilterMetadataMapping(metadata(1, 'f3'))).rejects.toThrow('UNIQUE');
  // The refused call has left no trace: f3 is missing. The filters come back in the reverse of the
  // order in which they were given.
  expect(await BatchDlDB.getSubFilterLayoutMapping('PAGING 1')).toEqual(['f2', 'f1']);
  const lists = ['paging 0', 'paging 1', 'paging "1"', 'unknown'];
  expect(await Promise.all(lists.map(BatchDlDB.isFilterLayoutHasPaging))).toEqual([false, true, true, false]);

  await BatchDlDB.addRowActionLinkMapping('g', 3, 'Equipment');
  expect(await BatchDlDB.getRowActionLinkMapping('G')).toEqual({ rowAction: 3, rowLink: 'Equipment' });
  // An unknown group gives -1 and an empty link instead of undefined.
  expect(await BatchDlDB.getRowActionLinkMapping('h')).toEqual({ rowAction: -1, rowLink: '' });

  const main = { TableId: 'm', TableName: 'Main' };
  const sub = { TableId: 's', TableName: 'Sub' };
  await BatchDlDB.addDialogTables(main, []);
  expect(await BatchDlDB.getDialogTableMappings('M')).toEqual({ Main: main, Sub: [] });
  // Adding the same main table again is allowed and brings in the sub-table that the first call
  // did not have.
  await BatchDlDB.addDialogTables(main, [sub]);
  expect(await BatchDlDB.getDialogTableMappings('m')).toEqual({ Main: main, Sub: [sub] });

  // The sub-table comes first, so the main table has to be found by its flag and not by its place.
  const tables = [sub, main].map((table) => ({ ...table, IsMainTable: table === main }));
  await BatchDlDB.addEntity('g', tables);
  expect(await BatchDlDB.getFilterMainTable('G')).toMatchObject(main);
  expect(await BatchDlDB.getFilterSubTableIds('G')).toEqual(['s']);

  // Of the types 1, 2 and 5, type 2 alone counts as one for browsing.
  const kinds = [1, 2, 5].map((Type) => ({ FilterGroupId: `kind ${Type}`, Type }));
  await BatchDlDB.addFilterTypeMapping('g', kinds);
  const isBrowse = kinds.map(({ FilterGroupId }) => BatchDlDB.isFilterForBrowse('g', FilterGroupId));
  expect(await Promise.all(isBrowse)).toEqual([false, true, false]);
});

const ELEMENT = 'ServiceAssignmentElement.ServiceAssignmentElementID';
/**
 * Column 7 has no cell in the rows that `content` makes, which shows what becomes of a parameter
 * without a value.
 */
const layout = {
  FilterGroupID: 'g',
  MainTableID: TableIDs.ServiceAssignment.toLowerCase(),
  ColumnList: [
    { ColumnOrder: 1, ColumnName: 'Account.Name', ChildFilterParameter: null },
    { ColumnOrder: 2, ColumnName: ELEMENT, ChildFilterParameter: 'P0' },
    { ColumnOrder: 7, ColumnName: 'Account.ID', ChildFilterParameter: 'P1' },
  ],
} as unknown as FilterLayoutResponse;
/**
 * A cell's value is its key followed by its column: row a has a1 and a2.
 */
const content = (...keys: string[]): FilterContentResponse => ({
  MainTableID: '',
  FilterRow: keys.map((PrimaryKey) => ({
    PrimaryKey,
    Row: [1, 2].map((ColumnOrder) => ({ ColumnOrder, PrimaryKey, Value: `${PrimaryKey}${ColumnOrder}` })),
  })),
});

test('of a list its rows keep what child lists and assignments need', async () => {
  const save = (filter: string, P0: string | null, ...keys: string[]) =>
    BatchDlDB.saveFilterContent('G', filter, P0 === null ? null : { P0 }, content(...keys));
  // Content cannot be saved before its layout, which tells which columns are worth keeping.
  await expect(save('f', 'x', 'a')).rejects.toThrow('layout');
  await BatchDlDB.saveFilterLayout(layout);
  await save('f', 'x', 'a', 'b');
  // Row b is there already for the same filter and parameters, so it is not kept twice. The next
  // two calls differ in parameters or filter and do add rows.
  await save('f', 'x', 'b');
  await save('f', 'y', 'a');
  await save('other', 'x', 'a');
  const keys = async (rows: ReturnType<typeof BatchDlDB.getFilterContents>) =>
    (await rows)?.map(({ RowPrimaryKey, ParamsUsed }) => RowPrimaryKey + ParamsUsed?.P0);
  // Column 2 fills P0 with a2, and P1 is null for want of a cell in column 7. Column 1 has no
  // parameter and leaves nothing behind.
  expect(await BatchDlDB.getFilterContents('g', 'F', 1)).toEqual([
    {
      FilterGroupId: 'G',
      FilterId: 'f',
      ParamsUsed: { P0: 'x' },
      RowPrimaryKey: 'a',
      ChildFilterParameters: { P0: 'a2', P1: null },
      SpecialColumns: { [ELEMENT]: 'a2' },
    },
  ]);
  expect(await keys(BatchDlDB.getFilterContents('g', 'f', -1))).toEqual(['ax', 'bx', 'ay']);
  // Row a with x is listed twice, once for each filter that holds it; the next call leaves the
  // filter out of account and gives it once.
  expect(await keys(BatchDlDB.getAllDistinctRowPrimaryKeys('g'))).toEqual(['ax', 'bx', 'ay', 'ax']);
  expect(await keys(BatchDlDB.getAllDistinctParamsUsed('g'))).toEqual(['ax', 'bx', 'ay']);

  await BatchDlDB.clearFilterContentsDBs();
  expect(await BatchDlDB.getFilterContents('g', 'f', 0)).toBeUndefined();
  await save('f', null, 'a'); // the layout is still known
});

test('a new download begins with nothing but the chosen assignments', async () => {
  await BatchDlDB.addServiceAssignmentToDL([{ RowPrimaryKey: 'a', AccountId: 'x', EquipmentId: '' }]);
  await BatchDlDB.saveFilterLayout(layout);
  const params = { TreeLevel: 1, FilterGroupId: 'g', Entries: [{ RowPrimaryKey: 'a', ParamsToPass: {} }] };
  await BatchDlDB.addParamsMappingEntries(params);
  expect(await BatchDlDB.getParamsToPassList(1, 'G')).toEqual([{}]);

  // `clearBatchDLDB` never rejects, so the error has to come from the save: the layout is gone,
  // whereas `clearContents`-style clearing in the test before kept it.
  const late = BatchDlDB.clearBatchDLDB().then(() =>
    BatchDlDB.saveFilterContent('g', 'f', null, content('a')),
  );
  await expect(late).rejects.toThrow('layout');
  expect(await BatchDlDB.getParamsToPassList(1, 'g')).toBeUndefined();
  // The chosen assignment outlives the clearing. Its empty EquipmentId does not count as
  // equipment, and it takes `clearAssignToDlListDB` to remove it.
  expect(await BatchDlDB.isServiceAssignmentOnDlList('A')).toBe(true);
  expect(await BatchDlDB.hasAccountIdToDlList()).toBe(true);
  expect(await BatchDlDB.hasEquipmentIdToDlList()).toBe(false);
  await BatchDlDB.clearAssignToDlListDB();
  expect(await BatchDlDB.getServiceAssignmentToDlList()).toBeUndefined();
});

test('a damaged file, or one that does not open at once, does not stand in the way of the next download', async () => {
  await BatchDlDB.addRowActionLinkMapping('g', 3, 'Equipment');
  faults.batch = new DamagedDatabaseError('malformed', 11);
  await BatchDlDB.clearBatchDLDB();
  await BatchDlDB.open(); // refused once more
  await BatchDlDB.addRowActionLinkMapping('h', 4, 'Account');
  expect(await BatchDlDB.getRowActionLinkMapping('h')).toMatchObject({ rowAction: 4 });
  // What the damaged file held is lost: the link of g is unknown again, while that of h went into
  // the new file.
  expect(await BatchDlDB.getRowActionLinkMapping('g')).toMatchObject({ rowAction: -1 });
  // SQLite takes this setting over simply only while a file has no tables, so it must have been
  // made before the new file's tables were.
  const file = await environment.openDatabase('batchdl');
  expect((await file.exec('PRAGMA auto_vacuum')).rows).toEqual([{ auto_vacuum: 2 }]); // incremental
});
