/*
 * Runs LocalCache against a real SQL engine in memory and pins down what its small tables promise
 * to callers. Each test saves a few rows, often the same one twice or in another letter case, and
 * then reads them back through the public methods. Between them they fix which of two saves wins,
 * in what order rows come and what is given for something that was never saved. Saves are awaited
 * one by one, since several expectations rest on their order.
 */
import { SqlDatabase } from 'platform/sql/database';
import { startSqlInMemory } from 'platform/sql/memory';
import { beforeEach, expect, test } from 'vitest';
import { setEnvironment } from '../../core/environment';
import type { FilterLayoutResponse } from '../records/lists';
import { LocalCache } from './LocalCache';

/**
 * The clock moves on by one at each reading, so no two readings give the same time. It is not set
 * back between tests, while the database is opened anew.
 */
let now = 1000;
beforeEach(async () => {
  const call = await startSqlInMemory();
  setEnvironment({ openDatabase: (name) => SqlDatabase.open(call, name), now: () => now++ });
});

test('the latest status change is the one made last, whatever its date', async () => {
  const save = (id: string, element: string, status: number, date: string) =>
    LocalCache.saveServiceAssignmentTime(id, 'a1', element, 'Ann', status, date);
  // This date has no zone and the next two have one, so comparing the texts or the times could
  // give different answers. The expected result depends on neither.
  await save('t1', 'e1', 200, '2026-03-01T10:00:00');
  await save('t2', 'e1', 140, '2026-03-01T10:00:00Z');
  // Dated an hour before t2 but saved after it: 141 is therefore the status expected for e1, not
  // the 140 with the later date.
  await save('t3', 'e1', 141, '2026-03-01T09:00:00Z');
  await save('t4', 'e2', 131, '2026-03-01T09:00:00');
  // The ids and the user are asked for in another letter case than they were saved in, and e3 has
  // no row at all. Two results come back for three pairs, with the ids spelled as they were asked
  // for.
  const pairs = ['e1', 'E2', 'e3'].map((elementId) => ({ assignmentId: 'A1', elementId }));
  expect(await LocalCache.getMaxChangeStatusDatePerId(pairs, 'ANN')).toEqual([
    {
      ServiceAssignmentId: 'A1',
      ServiceAssignmentElementId: 'e1',
      Status: 141,
      ChangeStatusDate: '2026-03-01T09:00:00Z',
    },
    expect.objectContaining({ ServiceAssignmentElementId: 'E2', Status: 131 }),
  ]);
  // T2 is left out because its id is in the last argument, whatever its letter case, and t4
  // because it belongs to e2.
  const records = await LocalCache.getServiceAssignmentTimeAsEntityMap('A1', 'e1', 'ann', 7, ['T2']);
  expect(records.map(({ entityId }) => entityId)).toEqual(['t1', 't3']);
});

test('list rows keep their order and place, page by page, and are searched as they are written', async () => {
  // The layout has two columns while the rows below fill the first alone, which is why the second
  // is expected as null.
  const layout = { FilterGroupID: 'g', ColumnList: [{ ColumnOrder: 1 }, { ColumnOrder: 2 }] };
  const save = (...rows: [key: string, value: unknown][]) =>
    LocalCache.saveFilterContent('G', '', {
      MainTableID: '',
      FilterRow: rows.map(([PrimaryKey, Value]) => ({
        PrimaryKey,
        Row: [{ ColumnOrder: 1, PrimaryKey: null, Value }],
      })),
    });
  await LocalCache.saveFilterLayout(layout as unknown as FilterLayoutResponse);
  await save(['r1', 'Öl'], ['r2', 50]);
  // The second save repeats r1 with a new text and does not mention r2. It adds to the list
  // instead of replacing it: r1 stays first, r2 stays and r3 goes to the end.
  await save(['r1', 'ÖL 50%'], ['r3', `O'Neil`]);
  const rows = await LocalCache.getFilterContent('g');
  expect(rows.map(({ PrimaryKey }) => PrimaryKey)).toEqual(['r1', 'r2', 'r3']);
  // The value 50 comes back as a number, not as text.
  expect(rows.item(1)).toEqual({ PrimaryKey: 'r2', ColumnOrder1: 50, ColumnOrder2: null });
  expect((await LocalCache.getFilterContent('g', { offset: 1, count: 1 })).length).toBe(1);
  const search = async (text: string) =>
    (await LocalCache.searchFilterContent(layout as unknown as FilterLayoutResponse, text)).map(
      (r) => r.PrimaryKey,
    );
  // SQLite's own LIKE ignores letter case for ASCII letters alone, so finding "ÖL 50%" by "öl"
  // needs more than that.
  expect(await search('öl')).toEqual(['r1']);
  // The percent sign has to be taken literally: as a wildcard it would also find r2, whose value
  // 50 contains a 0.
  expect(await search('0%')).toEqual(['r1']);
  // A quote in the text must reach the statement as data, or it would end the SQL string there.
  expect(await search("'")).toEqual(['r3']);
  await LocalCache.clearFilterContent('g');
  expect(await LocalCache.getFilterContent('g')).toHaveLength(0);
});

test('cards that were downloaded stay there offline, with their account or with none', async () => {
  const card = (PrimaryKey: string) => ({
    PrimaryKey,
    FilterGroupID: 'g',
    FilterID: 'f',
    CardHeading: PrimaryKey,
    CardDetail: '',
    CardDetailExtraline: '',
    RawContent: { 'Contact.Name': PrimaryKey },
  });
  const shown = async (isOnline: boolean, account?: string) =>
    (await LocalCache.getCachedFilterContents('G', 'F', account, isOnline)).map((c) => c.PrimaryKey);
  // The page is given as text and the account as the word "null"; both must lead to the same list
  // as the number 1 and undefined in the next save.
  await LocalCache.saveFilterContents([card('c1')], 'g', '1', 'null', false);
  // c1 is saved again with the other flag and must still be shown offline, while c2, saved with
  // this flag alone, is shown online only.
  await LocalCache.saveFilterContents([card('c1'), card('c2')], 'g', 1, undefined, true);
  await LocalCache.saveFilterItem([card('c3')], { filterGroupID: 'g', accountID: 'acc' }, true);
  expect(await shown(true)).toEqual(['c1', 'c2']);
  expect(await shown(false)).toEqual(['c1']);
  // c3 belongs to an account, so it is missing from the lists above, which were asked for without
  // one. The lookup by id below finds it without naming the account.
  expect(await shown(true, 'ACC')).toEqual(['c3']);
  expect(await LocalCache.getFilterItem('C3', { filterGroupID: 'g' })).toEqual([
    { rawContent: { 'Contact.Name': 'c3' } },
  ]);
});

test('recent choices: most often first, then the latest', async () => {
  // Saved one after the other, so that c is later than b. Both were chosen once, and this order
  // alone puts c before b; a leads with two choices.
  for (const value of ['a', 'b', 'a', 'c'])
    await LocalCache.insertCodeGroupItem(value, 'Status', `"${value}"`);
  const top = async () =>
    (await LocalCache.selectTopCodeGroupSelection('Status')).map(({ RawData }) => RawData);
  expect(await top()).toEqual(['"a"', '"c"', '"b"']);
  // One call removes the value with both of its uses.
  await LocalCache.deleteCodeGroup(['a']);
  expect(await top()).toEqual(['"c"', '"b"']);
});

test('small tables: what was stored last counts, in any letter case', async () => {
  await LocalCache.saveTimeReport('a1', 'l1', 1, 9, 3);
  await LocalCache.saveTimeReport('A1', 'l2', 1, 5, 3);
  // Same assignment and line as the first save but for the letter case, so it replaces that row:
  // two reports remain, and l1 now starts at 2.
  await LocalCache.saveTimeReport('A1', 'L1', 2, 8, 3);
  expect(await LocalCache.getTimeReport('a1')).toMatchObject([{ ServiceLineId: 'L2' }, { StartDate: 2 }]);
  await LocalCache.removeTimeReport('a1', 'l1');
  expect(await LocalCache.getTimeReport('a1')).toHaveLength(1);

  await expect(LocalCache.insertReplaceItemWarrantyContent([])).rejects.toThrow('Content must not be empty');
  await LocalCache.insertReplaceItemWarrantyContent([
    { ServiceLineID: 'l1', ServiceAssignmentID: 'a1', WarrantyFlag: 2 },
  ]);
  // The result maps line ids in capitals to their flags, however they were saved.
  expect(await LocalCache.retrieveItemWarrantyByServiceAssignment('A1')).toEqual({ L1: 2 });

  // Null stands for "none of these is known". As soon as one is found, the answer is a map in
  // which the others are null, under the ids as they were asked for.
  expect(await LocalCache.mapAttachmentGuvIdPid(['d1'])).toBeNull();
  await LocalCache.storeAttachment('D1', 'v1', 'plan.pdf', 'application/pdf', 'file:///1');
  expect(await LocalCache.mapAttachmentGuvIdPid(['d1', 'd2'])).toEqual({ d1: 'v1', d2: null });

  const reading = { serviceAssignmentId: 'a1', equipmentMeterId: 'm1', meterEventDate: 5 };
  await LocalCache.storeEquipmentMeterReading({ ...reading, readingValue: 1 });
  // Assignment, meter and date are the same as before, so the second value takes the place of the
  // first.
  await LocalCache.storeEquipmentMeterReading({ ...reading, readingValue: 2 });
  expect(await LocalCache.getReportedAssignmentMeterReading('A1')).toMatchObject([{ ReadingValue: 2 }]);
});
