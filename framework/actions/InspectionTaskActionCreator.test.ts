/*
 * Types values for one inspection task of a job and saves them, then compares three places: the
 * edits left in the store, the changes that wait on the device, and the server's record. `setUp`
 * ties the actions to that one task and its list, so a test only picks a value and the way to save
 * it. A save that succeeds has to empty the edits, and one that fails has to leave them.
 */
import { element, elementValue, filterGroup } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { VALUE } from '../api/safety/tasks';
import { onJob } from '../api/testing/onJob';

const PRESSURE = elementValue(301);

async function setUp() {
  const work = await onJob(3);
  const { InspectionTaskActionCreator: Tasks } = await import('./InspectionTaskActionCreator');
  const { InspectionTaskStore } = await import('../stores/InspectionTaskStore');
  const { FilterListService } = await import('../services/FilterListService');
  const { Layout, Content } = await FilterListService.getFilterLayoutAndContent(filterGroup(6), {
    P0: work.id,
  });
  const place = {
    primaryKey: PRESSURE,
    serviceAssignmentElementID: element(103),
    resultIdentity: 'BAR',
    sequenceNumber: 10,
  };
  return {
    ...work,
    enter: (reportValue: string, error?: string) =>
      Tasks.onInspectionItemChanged({ ...place, reportValue, error }),
    // Handing the list over keeps the save from looking up the one being edited in `DetailStore`.
    save: async (isKeptOnly: boolean) =>
      (await Tasks.saveInspectionItems(isKeptOnly, { layout: Layout, content: Content })).ok,
    edits: () => InspectionTaskStore.getChangedInspectionItems(),
  };
}

test('an edited value waits in its list for a sync point, or is sent at once', async () => {
  const { enter, save, edits, waiting, letArrive, onServer, actions } = await setUp();
  enter('4.5');
  expect([await save(true), edits(), actions.at(-1)]).toEqual([true, {}, 'UPDATING_INSPECTION_ITEMS_DONE']);
  expect(await waiting()).toMatchObject([
    {
      entityId: PRESSURE,
      filterGroupId: filterGroup(6),
      entityMap: { ServiceCheckListTask: { Description: 'Pressure at the inlet' } },
    },
  ]);
  // The 4.5 is still waiting here. Once 5 is sent, nothing may be left that could arrive later and
  // bring the old value back.
  enter('5');
  await save(false);
  await letArrive();
  expect(onServer('ServiceAssignmentElementValue', PRESSURE)).toMatchObject({
    ReportedValue: '5',
    ReportingReponsible: '1007',
  });
  expect(await waiting()).toEqual([]);
});

test('a value that is typed while another is being written is saved with it', async () => {
  const { enter, save, edits, waiting, LocalCache } = await setUp();
  const write = LocalCache.upsertEntityAndMergeEntityMap;
  // Typing 5 inside the first write puts the edit between the start of the save and its end.
  // Success clears every edit in the store, so a 5 that was not written by then would be lost.
  vi.spyOn(LocalCache, 'upsertEntityAndMergeEntityMap').mockImplementationOnce((change) => {
    enter('5');
    return write(change);
  });
  enter('4.5');
  expect([await save(true), edits()]).toEqual([true, {}]);
  expect(await waiting()).toMatchObject([{ entityMap: { [VALUE]: { ReportedValue: '5' } } }]);
});

test('edits stay when one is invalid or cannot be written', async () => {
  const { enter, save, edits, waiting, actions, LocalCache } = await setUp();
  enter('4.55', 'Too many decimals');
  expect([await save(true), actions.at(-1)]).toEqual([false, 'HAS_INVALID_VALUE']);
  // The valid value takes the place of the invalid one and its error, so this save gets past the
  // check and fails at the write instead.
  enter('4.5');
  vi.spyOn(LocalCache, 'upsertEntityAndMergeEntityMap').mockRejectedValueOnce(new Error('The disk is full'));
  expect([await save(true), edits(), await waiting()]).toEqual([false, { [PRESSURE]: '4.5' }, []]);
});
