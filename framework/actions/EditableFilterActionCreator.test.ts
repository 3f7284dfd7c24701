/*
 * Saves typed list rows against the device and server that `atWork` gives: drafts made offline, a
 * write that fails halfway, and a value typed during the save. `editList` opens a child list,
 * `type` puts an entry into the edit store, and `saveEditableFilterItems` writes the entries. The
 * tests then compare the list as it is read again, the entries that are left and the requests that
 * were posted. The list has to be read before a save, because the save takes its layout from
 * `DetailStore`.
 */
import { assignment, filterGroup, line, meter } from 'tavrin-server/data/keys';
import { machines } from 'tavrin-server/data/machines';
import { expect, test, vi } from 'vitest';
import { getValueOfNamedColumn } from '../common/lists/rowValues';
import { atWork } from './testing/atWork';

const JOB = assignment(3);
const READING = 'EquipmentMeter.LastMeterReadingValue';

/** Opens a list of the job for typing into that column. */
async function editList(group: number, columnName: string) {
  const app = await atWork();
  const id = filterGroup(group);
  const params = { P0: JOB, P2: machines.pump };
  app.ParamLocalStorage.addParams(params);
  // `saveEditableFilterItems` takes this summary as its default `assignment` when it is called, so
  // it has to be stored before the first save.
  app.LeftPanelLocalStorage.serviceAssignmentData.set({
    serviceAssignmentID: JOB,
    ServiceAssignment_EquipmentID: machines.pump,
  });
  const edit = app.EditableFilterActionCreator;
  edit.setEditableFilterParams(id, { columnName });
  // Reads the list anew at each call and gives the value and the `CacheStatus` of one row, so it
  // shows what was written and not what is merely typed.
  const shown = async (key: string) => {
    const list = app.resultOf(await app.FilterListActionCreator.fetchChildFilterLayoutAndContent(id, params));
    const row = list?.content?.FilterRow.find(({ PrimaryKey }) => PrimaryKey === key);
    return [getValueOfNamedColumn(list?.layout, row, columnName), row?.CacheStatus];
  };
  // The result is dropped. Without this read a save would end with 'No editable list is shown'.
  await shown('');
  const type = (primaryKey: string, reportValue: unknown) =>
    edit.onListItemChanged({ primaryKey, reportValue, editableColumn: columnName });
  return { ...app, edit, shown, type };
}

test.each([
  ['ServiceLine', 3, 'ServiceLine.UsedQty', line(302), '/ServiceLine/UpdateMultiple'],
  ['ServiceAssignment', 5, READING, meter(1), `/EquipmentMeter/Update/Assignment?ServiceAssignmentID=${JOB}`],
  ['Equipment', 16, READING, meter(1), '/EquipmentMeter/Update'],
] as const)(
  '%s: a row typed offline shows as a draft, and a sync point sends it',
  async (name, group, column, key, address) => {
    const app = await editList(group, column);
    const [table = '', field = ''] = column.split('.');
    // Kept from before the edit, to show below that typing the used quantity of a material line
    // leaves its `Qty` as it was.
    const before = app.server.store.find(table)?.get(key);
    app.device.setConnection('none');
    // The meter row must carry this time, not that of the upload more than a minute later.
    const typedAt = app.device.now;
    app.type(key, 6000);
    await app.device.advance(60_000);
    app.resultOf(await app.edit.saveEditableFilterItems(name, true));
    expect([await app.shown(key), app.EditableFilterStore.getEditedItems()]).toEqual([[6000, 'CACHED'], {}]);

    app.device.setConnection('wifi');
    const { uploadPendingChanges } = await import('../api/uploadPendingChanges');
    await uploadPendingChanges([JOB]);
    await app.device.advance(60_000);
    expect(app.posts.map((post) => post.address)).toEqual([address]);
    expect(app.server.store.find(table)?.get(key)).toMatchObject({
      [field]: 6000,
      ...(table === 'ServiceLine' ? { Qty: before?.Qty } : { LastMeterReadingDATE: typedAt }),
    });

    // As much once more.
    await app.shown(key);
    // The value equals what the server already has; the save must still lead to a second request
    // that carries 6000.
    app.type(key, 6000);
    app.resultOf(await app.edit.saveEditableFilterItems(name, true));
    await uploadPendingChanges([JOB]);
    await app.device.advance(60_000);
    expect(JSON.stringify(app.posts[1]?.body)).toContain('6000');
  },
);

test('a row that cannot be written stays for the next save, and the written one is not sent twice', async () => {
  const app = await editList(5, READING);
  const { MeterAPI } = await import('../api/MeterAPI');
  // Taken before the spy replaces it, so that the first row is really written and only the second
  // one fails.
  const send = MeterAPI.updateAssignmentMeterEntity;
  vi.spyOn(MeterAPI, 'updateAssignmentMeterEntity')
    .mockImplementationOnce(send)
    .mockRejectedValueOnce(new Error('The disk is full'));
  app.type(meter(1), 6000);
  app.type(meter(2), 3);
  expect((await app.edit.saveEditableFilterItems('ServiceAssignment', false)).ok).toBe(false);
  expect(app.heard).not.toContain('UPDATING_ITEMS_DONE');
  // The first meter was written before the failure and has left the store. Had it stayed, the next
  // save would send 6000 again and the posts below would be 6000, 6000, 3.
  expect(Object.keys(app.EditableFilterStore.getEditedItems())).toEqual([meter(2)]);

  await app.device.advance(60_000);
  app.resultOf(await app.edit.saveEditableFilterItems('ServiceAssignment', false));
  await app.device.advance(60_000);
  expect(app.posts.map(({ body }) => Object(body).LastMeterReadingValue)).toEqual([6000, 3]);
});

test('a wrong value that is typed while its row is being written is not saved', async () => {
  const app = await editList(5, READING);
  app.type(meter(1), 6000);
  const saving = app.edit.saveEditableFilterItems('ServiceAssignment', true);
  // The save is not awaited yet. This entry replaces the one being written, so the loop finds the
  // row unwritten again, sees the error list and stops: 6000 is kept as a draft and 12.345 stays
  // in the store.
  app.type(meter(1), 12.345);
  app.EditableFilterStore.upsertLineInErrorList(meter(1));
  expect((await saving).ok).toBe(false);
  expect(app.EditableFilterStore.getEditedItems()[meter(1)]?.reportValue).toBe(12.345);
  expect(await app.shown(meter(1))).toEqual([6000, 'CACHED']);
});
