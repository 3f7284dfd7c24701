// Material, cost and labour lines and meters, in their forms and in their lists.
import { TransactionType } from 'tavrin-common/common/constants';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { line, meter, request } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { type InDetail, inDetail, LISTS } from '../testing/inDetail';

const HOUR_MS = 3_600_000;
/**
 * Reads the line as the device has stored it, not as the form shows it. A key with nothing stored
 * gives undefined, which the tests take as proof that a save wrote nothing.
 */
const storedLine = async (app: InDetail, key: unknown) => (await app.stored(key))?.entityMap.ServiceLine;

/**
 * Types values into rows of a list, given by primary key. The column has to be named as editable
 * and the list loaded with its row link first, because a save goes by both to choose how the rows
 * are saved.
 */
async function typeInRows(app: InDetail, list: number, columnName: string, typed: Record<string, unknown>) {
  const { layout, rowOf } = await app.list(list);
  app.EditableFilterActionCreator.setEditableFilterParams(layout.FilterGroupID, { columnName });
  await app.load({ editableListRowLink: layout.RowLink ?? '' });
  await app.list(list);
  for (const [primaryKey, reportValue] of Object.entries(typed)) {
    const row = rowOf(primaryKey);
    const info = row && app.EditableFilterStore.getLineInfo(layout, row);
    app.EditableFilterActionCreator.onListItemChanged({
      ...info,
      row: row ?? undefined,
      primaryKey,
      editableColumn: columnName,
      reportValue,
      typedText: String(reportValue),
    });
  }
}

test('a new line survives a failed write as it was entered, and a double tap saves it once', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.material);
  app.type('ServiceLine', {
    ProductNo: 'SEAL-12',
    Qty: 1,
    UsedQty: 1,
    LineType: 0,
    LineStatus: 0,
    IssueMethod: 1,
  });
  const { current, changes } = app.record();
  const key = current.ServiceLine?.PrimaryKey;

  // Fails one write, so the same entries can be saved right after. The changes taken beforehand
  // must still be there, and nothing may have been posted.
  app.failNextWrite();
  expect(await app.save()).toBe('stopped');
  expect(app.told).toEqual([expect.stringContaining('no space left')]);
  expect(app.record().changes).toEqual(changes);
  expect(app.posts).toEqual([]);

  // Both saves start before either ends, as on a double tap. Which of them wins is of no interest,
  // so the results are sorted: one 'saved', one 'stopped'.
  expect((await Promise.all([app.save(), app.save()])).sort()).toEqual(['saved', 'stopped']);
  expect(await app.stored(key)).toMatchObject({ childFilterParams: { P0: app.id } });
  expect(app.route().primaryKey).toBe(app.id);
  await app.sync();
  // Posts to other addresses are left out of the count. The line was typed with LineType 0 and
  // stands on the server with 10.
  expect(app.posts.filter(({ address }) => address.startsWith('/ServiceLine/'))).toHaveLength(1);
  expect(app.onServer('ServiceLine').get(String(key))).toMatchObject({ LineType: 10, UsedQty: 1 });
});

test('a new line is compared with the stock that its item has brought', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.material);
  // With 2 in stock, a Qty of 3 is asked about and, as no answer is given, stopped. A Qty of 2 is
  // saved without a further question, so the count stays at 1.
  app.type('ProductWarehouse', { StockQuantity: 2 });
  app.type('ServiceLine', { ProductNo: 'BELT-40', Qty: 3, UsedQty: 1 });
  expect([await app.save(), app.asked.length]).toEqual(['stopped', 1]);
  app.type('ServiceLine', { Qty: 2 });
  expect([await app.save(), app.asked.length]).toEqual(['saved', 1]);
});

test('a price that is emptied is none at the office either', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.material, line(302));
  app.type('ServiceLine', { SalesPrice: null });
  expect(await app.save()).toBe('saved');
  await app.sync();
  expect(app.onServer('ServiceLine').get(line(302))?.SalesPrice).toBeNull();
});

test('an unsent quantity can be corrected to 0, while a line that stays unused is not saved', async () => {
  const app = await inDetail(3);
  app.onServer('ORREXRequestTable').remove(request(2)); // a refused line is saved in any case
  await app.openJob();
  // Opens the line afresh each time. The save says 'saved' even where it writes nothing, so the
  // stored quantity is returned as well.
  const report = async (UsedQty: number) => {
    await app.open(LISTS.material, line(301));
    app.type('ServiceLine', { UsedQty });
    expect(await app.save()).toBe('saved');
    return (await storedLine(app, line(301)))?.UsedQty;
  };
  // The awaits run in order. The first 0 changes nothing and is not stored; 2 is stored; the last
  // 0 takes back the 2 that is not sent yet, so it has to be written.
  expect([await report(0), await report(2), await report(0)]).toEqual([undefined, 2, 0]);
});

test.each([
  ['ServiceLine', { Remark: 'Wrong size' }],
  ['ServiceLine', { IsComplete: 1 }],
  ['ServiceLineAddress', { Name: 'Gate 2' }],
] as const)('on a line that stays unused a change of %s is saved: %j', async (table, typed) => {
  const app = await inDetail(3);
  await app.open(LISTS.material, line(301));
  app.type(table, typed);
  expect(await app.save()).toBe('saved');
  await app.sync();
  const changed = app.onServer(table).where(typed) as readonly EntityRecord[];
  // A row of ServiceLineAddress names its line in ServiceLineID; a row without that column is
  // taken by its own key.
  expect(changed.map((row) => row.ServiceLineID ?? row.PrimaryKey)).toContain(line(301));
});

test('a return is asked about and stored as a negative quantity; an open picking list refuses the save', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.material, line(304));
  app.type('ServiceLine', { UsedQty: 0.5 });
  app.answers.push(false, true);
  expect([await app.save(), await storedLine(app, line(304))]).toEqual(['stopped', undefined]);
  expect(await app.save()).toBe('saved');
  expect(app.asked[1]).toMatchObject({
    message: expect.stringContaining('back to the stock'),
    yes: 'Confirm',
  });
  expect(await storedLine(app, line(304))).toMatchObject({ UsedQty: -0.5 });

  await app.open(LISTS.material, line(302));
  app.type('ServiceLine', { UsedQty: 2 });
  expect(await app.save()).toBe('stopped');
  expect(app.told).toEqual([expect.stringContaining('That makes 2 used, but the warehouse has picked only')]);
});

test('a quantity below 0 goes back to the stock once that is confirmed', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.material, line(301));
  app.type('ServiceLine', { UsedQty: -1 });
  app.answers.push(true);
  // The question names the amount without its sign, 1 for -1, while the record keeps the sign.
  // Matching the array also checks its length, so there is just one question.
  expect([await app.save(), app.asked]).toMatchObject(['saved', [{ message: 'Send 1 back to the stock?' }]]);
  expect(await storedLine(app, line(301))).toMatchObject({ UsedQty: -1 });
});

test('a used quantity that is repeated before it is booked is no report: the technician hears how to add one more', async () => {
  const app = await inDetail(3);
  app.onServer('ORREXRequestTable').remove(request(2)); // a refused line is saved in any case
  await app.openJob();
  const report = async (typed: EntityRecord) => {
    await app.open(LISTS.material, line(301));
    app.type('ServiceLine', typed);
    return app.save();
  };
  expect(await report({ UsedQty: 1 })).toBe('saved');
  expect([await report({}), app.told]).toEqual(['saved', []]);
  // The revision is taken before 1 is typed again. Finding it unchanged afterwards shows that the
  // stopped save did not write the line a second time.
  const { revision } = (await app.stored(line(301))) ?? {};
  expect(await report({ UsedQty: 1 })).toBe('stopped');
  expect(app.told).toEqual(['Used: 1 is entered already. Used 1 more? Enter 2.']);
  expect(await app.stored(line(301))).toMatchObject({ revision });
  // The quantity is a total and not an addition: one more after 1 is entered as 2, and 2 is what
  // is stored.
  expect([await report({ UsedQty: 2 }), (await storedLine(app, line(301)))?.UsedQty]).toEqual(['saved', 2]);
});

test('a reading that may have a digit too many is asked about once, in its form and in its list', async () => {
  const app = await inDetail(3);
  const column = 'EquipmentMeter.LastMeterReadingValue';
  const stored = async () => (await app.stored(meter(1)))?.entityMap.EquipmentMeter?.LastMeterReadingValue;
  const before = await stored();
  const inForm = async () => {
    await app.open(LISTS.meters, meter(1));
    app.type('EquipmentMeter', { LastMeterReadingValue: 53000 });
  };
  const inList = () => typeInRows(app, LISTS.meters, column, { [meter(1)]: 53000 });
  // List and form both ask about 53000 after a last reading of 5210. The form comes last, so it is
  // still open with its value when the answer is yes below.
  for (const enter of [inList, inForm]) {
    await enter();
    app.answers.push(false);
    expect([await app.save(), await stored()]).toEqual(['stopped', before]);
    expect(app.asked.at(-1)?.message).toContain('The last reading was 5210. Is 53000 right?');
  }
  app.answers.push(true);
  expect([await app.save(), await stored()]).toEqual(['saved', 53000]);
  expect(app.asked).toHaveLength(3);
});

test('a changed remark on a closed line sends nothing back', async () => {
  const app = await inDetail(3);
  // A quantity typed on this line counts as a return, as the test of returns shows. A remark alone
  // must not: no question comes, and both quantities stay as read here.
  const before = app.onServer('ServiceLine').get(line(304));
  await app.open(LISTS.material, line(304));
  app.type('ServiceLine', { Remark: 'From the new can' });
  expect([await app.save(), app.asked]).toEqual(['saved', []]);
  await app.sync();
  expect(app.onServer('ServiceLine').get(line(304))).toMatchObject({
    Remark: 'From the new can',
    UsedQty: before?.UsedQty,
    ReportedQty: before?.ReportedQty,
  });
});

test('an upload names the empty mandatory field, and queues the line once that is filled', async () => {
  const app = await inDetail(3);
  await app.open(LISTS.costs, line(305));
  app.type('ServiceLine', { ProductNo: '', UsedQty: 3 });
  expect(await app.upload()).toBe('stopped');
  expect(app.told).toEqual([expect.stringMatching(/star: Item number/)]);
  app.type('ServiceLine', { ProductNo: 'PARKING' });
  expect(await app.upload()).toBe('saved');
  // Moving the clock on by two minutes lets the queued line go out without a call of sync.
  await app.device.advance(120_000);
  expect(app.onServer('ServiceLine').get(line(305))).toMatchObject({ UsedQty: 3 });
});

test('a labour line with times and a quantity reports the one that was chosen', async () => {
  const app = await inDetail(3, { features: { EnhancedTimeReporting: false } });
  // Enters one hour of work that began the given number of hours ago, together with a quantity of
  // 2. Only one of the two is reported: the answer true keeps the times, false the quantity, and
  // undefined saves neither.
  const report = async (hoursAgo: number, answer: boolean | undefined) => {
    await app.open(LISTS.labour);
    const start = app.device.now - hoursAgo * HOUR_MS;
    app.type('ServiceLine', {
      ProductNo: 'WORK',
      UsedQty: 2,
      ActualStartDATE: start,
      ActualFinishDATE: start + HOUR_MS,
    });
    const key = app.record().current.ServiceLine?.PrimaryKey;
    app.answers.push(answer);
    if ((await app.save()) === 'stopped') app.leaveDetail();
    return storedLine(app, key);
  };
  expect(await report(5, undefined)).toBeUndefined();
  // The quantity was chosen, so the times are emptied. That leaves the same hour free for the next
  // report, which keeps its times and empties the quantity.
  expect(await report(5, false)).toMatchObject({ UsedQty: 2, ActualStartDATE: null, ActualFinishDATE: null });
  expect(await report(5, true)).toMatchObject({ UsedQty: null, ActualStartDATE: expect.any(Number) });
  // From 4.5 to 3.5 hours ago runs half an hour into the line stored above, from 5 to 4 hours ago,
  // so the chosen times are refused.
  expect(await report(4.5, true)).toBeUndefined();
  expect(app.told).toEqual([expect.stringMatching(/overlap/i)]);
});

test('rows are saved before their sync point, and discarded ones never go out', async () => {
  const app = await inDetail(3);
  const { discardEdits, mayDropEditedRows } = await import('./edits');
  await typeInRows(app, LISTS.material, 'ServiceLine.UsedQty', { [line(301)]: 2 });
  app.answers.push(true);
  expect(await mayDropEditedRows()).toBe(true);
  expect(app.asked).toEqual([
    expect.objectContaining({ message: expect.stringContaining('in these lines') }),
  ]);
  discardEdits();
  expect([await app.save(), app.toasts]).toEqual([
    'stopped',
    ['Nothing was entered. Enter a value, or press Cancel.'],
  ]);

  await typeInRows(app, LISTS.material, 'ServiceLine.UsedQty', { [line(302)]: 1 });
  app.failNextWrite();
  // An upload at a sync point may follow only a write that succeeded. The failed one posts nothing
  // and leaves the list in edit mode, so the same row can be saved again.
  expect([await app.save(), app.posts, app.DetailStore.isEditMode()]).toEqual(['stopped', [], true]);
  expect([await app.save(), app.DetailStore.isEditMode()]).toEqual(['saved', false]);
  await app.sync();
  expect(app.posts).toHaveLength(1);
  expect(app.route().primaryKey).toBe(app.id);
  expect([await storedLine(app, line(301)), await storedLine(app, line(302))]).toMatchObject([
    undefined,
    { UsedQty: 1 },
  ]);
});

test('rows of costs that are records of their own are kept, also when they were to be uploaded', async () => {
  const app = await inDetail(3, { features: { UseTkw402MiForMiscCost: true } });
  await typeInRows(app, LISTS.costRecords, 'ServiceMiscCostLine.UsedQty', { [line(351)]: 4 });
  // None of the upload rules fits this column, so the save falls back to the rules for keeping
  // rows and still ends as 'saved'.
  expect(await app.upload()).toBe('saved');
  expect((await app.stored(line(351)))?.entityMap.ServiceMiscCostLine).toMatchObject({ UsedQty: 4 });
});

test('a deleted reading no longer counts as read', async () => {
  const app = await inDetail(3);
  const { deleteRecord } = await import('../pending/deleteRecord');
  const read = () => app.LocalCache.getReportedAssignmentMeterReading(app.id);
  await app.open(LISTS.meters, meter(1));
  app.type('EquipmentMeter', { LastMeterReadingValue: 5300, LastMeterReadingDATE: app.device.now });
  await app.save();
  expect(await read()).toHaveLength(1);
  await app.load();
  await app.open(LISTS.meters, meter(1));
  app.answers.push(true);
  expect(await app.during(deleteRecord(app.record()))).toBe(true);
  // The meter itself is still shown.
  expect([await read(), await app.stored(meter(1))]).toMatchObject([[], { status: 'NO_ENTITY_STATUS' }]);
});

test('a refused reading that is deleted in the transaction manager no longer counts as read', async () => {
  const app = await inDetail(3);
  const { deleteTransaction } = await import('tavrin-common/api/transactions/corrections');
  const read = () => app.LocalCache.getReportedAssignmentMeterReading(app.id);
  await app.open(LISTS.meters, meter(1));
  app.type('EquipmentMeter', { LastMeterReadingValue: 5300, LastMeterReadingDATE: app.device.now });
  await app.save();
  await app.sync();
  expect(await read()).toHaveLength(1);
  await deleteTransaction(request(2), meter(1), TransactionType.UpdateAssignmentMeter.Value, app.id);
  // Unlike the deletion from the form, which leaves the meter stored with NO_ENTITY_STATUS, this
  // one removes the stored record along with the reading.
  expect([await read(), await app.stored(meter(1))]).toEqual([[], null]);
});

test('a meter counts as read only once its reading is written', async () => {
  const app = await inDetail(3);
  const read = async () =>
    (await app.LocalCache.getReportedAssignmentMeterReading(app.id)).map(({ ReadingValue }) =>
      Number(ReadingValue),
    );
  await app.open(LISTS.meters, meter(1));
  app.type('EquipmentMeter', { LastMeterReadingValue: 10, LastMeterReadingDATE: app.device.now });
  // A reading of 10, far below the last one of 5210, is stopped, and the meter does not count as
  // read.
  expect([await app.save(), await read()]).toEqual(['stopped', []]);
  app.type('EquipmentMeter', { LastMeterReadingValue: 5300 });
  expect([await app.save(), await read()]).toEqual(['saved', [5300]]);

  await typeInRows(app, LISTS.meters, 'EquipmentMeter.LastMeterReadingValue', { [meter(2)]: 2.6 });
  app.failNextWrite();
  // The failed write of 2.6 leaves only the 5300 of the other meter; the reading is added once the
  // second save has written it.
  expect([await app.save(), await read()]).toEqual(['stopped', [5300]]);
  expect([await app.save(), await read()]).toEqual(['saved', [5300, 2.6]]);
  await app.sync();
  expect(app.posts.map(({ address }) => address)).toEqual(
    Array(2).fill(`/EquipmentMeter/Update/Assignment?ServiceAssignmentID=${app.id}`),
  );
});

test('what the office has changed in a line that was sent stays, also when the line is edited offline', async () => {
  const app = await inDetail(3);
  const key = line(301);
  const lines = app.onServer('ServiceLine');
  // The cells of a row are found by the order of their column, so that of ServiceLine.UsedQty is
  // looked up in the layout first.
  const usedInList = async () => {
    const { layout, rowOf } = await app.list(LISTS.material);
    const used = layout.ColumnList.find(({ ColumnName }) => ColumnName === 'ServiceLine.UsedQty');
    return rowOf(key)?.Row.find(({ ColumnOrder }) => ColumnOrder === used?.ColumnOrder)?.Value;
  };
  await app.open(LISTS.material, key);
  app.type('ServiceLine', { UsedQty: 2 });
  expect(await app.save()).toBe('saved');
  await app.sync();
  // The office lowers the 2 that was sent to 1. Reading the list while still online brings that 1
  // to the device, which the offline steps rely on.
  lines.save({ PrimaryKey: key, UsedQty: 1 });
  expect(await usedInList()).toBe(1);

  app.device.setConnection('none');
  expect(await usedInList()).toBe(1);
  await app.open(LISTS.material, key);
  expect(app.record().loaded.ServiceLine?.UsedQty).toBe(1);
  app.type('ServiceLine', { Remark: 'Fitted' });
  expect(await app.save()).toBe('saved');
  app.device.setConnection('wifi');
  await app.sync();
  // Only the remark was typed offline. Sending the device's earlier 2 with it would undo the
  // change of the office.
  expect(lines.get(key)).toMatchObject({ UsedQty: 1, Remark: 'Fitted' });
});
