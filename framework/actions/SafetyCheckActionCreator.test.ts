/*
 * Drives the safety check of one assignment from loading its tasks to the values and the log entry
 * on a test server. Values are changed in SafetyCheckStore through the actions, and save and clear
 * then hand over the store's whole list, so a load has to come first. What was queued reaches the
 * server's tables once the queue has run, through letArrive or by advancing the clock. Several
 * tests run in two modes, because tasks with remarks are loaded by a different action than tasks
 * without.
 */
import { element, elementValue, filterGroup } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { onJob, type Switches } from '../api/testing/onJob';
import { base64 } from '../core/codec/base64';

const VALUE = 'ServiceAssignmentElementValue';
/**
 * The two tasks that the tests answer: a voltage of at most 5, so that 0.2 passes and 9 fails, and
 * a question that passes with 'Yes'.
 */
const [VOLTAGE, SECURED] = [elementValue(201), elementValue(202)];
const MODES = [
  ['without remarks', false],
  ['with remarks', true],
] as const;

async function setUp(withRemarks: boolean, settings: Switches['settings'] = {}) {
  const work = await onJob(2, { features: { AllowRemarksAgainstSafetyCheckTasks: withRemarks }, settings });
  const { SafetyCheckActionCreator: Check } = await import('./SafetyCheckActionCreator');
  const { SafetyCheckStore } = await import('../stores/SafetyCheckStore');
  const { ServiceAssignmentLocalStorage: lists } = await import(
    '../common/storage/ServiceAssignmentLocalStorage'
  );
  const { FilterListService } = await import('../services/FilterListService');
  // The editable columns are named as entity and field joined by a dot: here the reported value
  // and its remark.
  const userdefineddata = `VOKL@EditFilterList=${JSON.stringify({ Col: [`${VALUE}.ReportedValue`, `${VALUE}.Remark`] })}`;
  const FieldAttributes = { type: 'EditableFilterControl', userdefineddata };
  lists.safetyInspectionGroup.set({ DialogGroupID: '', FilterGroupID: filterGroup(7), FieldAttributes });
  lists.inspectionTaskLayout.set(await FilterListService.getFilterLayout(filterGroup(6)));

  const tasks = () => SafetyCheckStore.getSafetyCheckList();
  /** Loads the check and gives its values. */
  async function load(clearsValues = false) {
    await (withRemarks ? Check.fetchSafetyInspectionTasksFromFilter : Check.fetchSafetyInspectionTasks)(
      work.id,
      clearsValues,
    );
    // Flattens the groups into one list, so ['0.2', 'Yes'] is the voltage followed by the secured
    // area.
    return Object.values(tasks()).flatMap((group) => group.map((task) => task[VALUE].ReportedValue));
  }
  // Enters the voltage as a typed value and the other as a choice from a list, whose ExpectedValue
  // becomes the reported value. The tasks are read from the store after both changes, since the
  // save gets its values from that list.
  function save(voltage: string, secured: string) {
    Check.onInspectionItemChanged({ serviceAssignmentElementValueID: VOLTAGE, reportValue: voltage });
    Check.onInspectionCheckListValueSelected({
      serviceAssignmentElementValueID: SECURED,
      resultValue: { ExpectedValue: secured },
    });
    return Check.saveInspectionTasks(work.id, tasks());
  }
  return {
    ...work,
    Check,
    SafetyCheckStore,
    load,
    save,
    clear: () => Check.clearReportedValue(work.id, tasks()),
    // Gives the server's values in the same order as load, so that the two can be compared
    // directly.
    arrived: () => [VOLTAGE, SECURED].map((key) => work.onServer(VALUE, key)?.ReportedValue),
    log: () => work.server.store.table('SafetyCheckLog').where({ ServiceAssignmentID: work.id }),
  };
}

test.each([
  [
    'without remarks',
    false,
    'Safety check\n10: Voltage at the isolator (5 V at most) = 0.2\n20: Area secured? = Yes',
  ],
  ['with remarks', true, 'Safety check\n0.2|\nYes|'],
])(
  '%s, a check is refused, corrected offline, shown again, sent and logged',
  async (_, withRemarks, text) => {
    const { load, save, device, letArrive, arrived, log, onServer, SafetyCheckStore, Check, id, statusOf } =
      await setUp(withRemarks);
    expect(await load()).toEqual(['', '']);
    device.setConnection('none');
    // 9 is above the limit of 5, which refuses the check as a whole. Only the voltage is listed as
    // failed, yet the valid 'Yes' is not queued either and has no status.
    expect(await save('9', 'Yes')).toMatchObject({ status: 'failed' });
    expect(Object.keys(SafetyCheckStore.getFailedSafetyInspectionIDs() ?? {})).toEqual([VOLTAGE]);
    expect(await statusOf(SECURED)).toBeUndefined();

    // The technician's change now bears an earlier time than the server's rows. A load that simply
    // preferred the later time would show the old empty values again.
    device.setClockBack(6 * 3_600_000); // before the server's last change of the tasks
    expect(await save('0.2', 'Yes')).toEqual({ status: 'success' });
    // Loading with clearsValues empties what is shown and nothing more: the saved values still
    // arrive at the server below.
    expect([await load(), await load(true)]).toEqual([
      ['0.2', 'Yes'],
      ['', ''],
    ]);

    device.setConnection('wifi');
    await letArrive();
    expect(arrived()).toEqual(['0.2', 'Yes']);
    // The test entered values only; the save has added who reported them and when.
    expect(onServer(VALUE, VOLTAGE)).toMatchObject({
      ReportingReponsible: '1007',
      ReportingDATE: expect.anything(),
    });
    expect(await Check.fetchUnreportedSafetyInspectionTasks(id)).toEqual([]);
    // The entry's text is kept in base64 and differs by mode: numbered questions with their
    // answers, or value and remark parted by a bar. '0.2|' ends at the bar because no remark was
    // given.
    await Check.fetchSafetyNotebookLog(id, log()[0]?.PrimaryKey ?? '');
    const [entry] = SafetyCheckStore.getSafetyEventLog();
    expect([entry?.Block, base64.decode(String(entry?.TextData))]).toEqual([
      'All inspection tasks PASSED.',
      text,
    ]);
  },
);

test('where failures may be saved, the log says FAILED; without any value there is no entry', async () => {
  const lenient = {
    reportingsafetyinspectionmandatory: 'false',
    reportsafetyinspectionagaintaskfailed: 'false',
  };
  const { load, save, letArrive, arrived, log } = await setUp(false, lenient);
  await load();
  // The first save has no values and logs nothing. The second breaks the voltage limit but is
  // accepted under these settings, so exactly one entry arrives, and it says FAILED.
  expect([await save('', ''), await save('9', '')]).toEqual([{ status: 'success' }, { status: 'success' }]);
  await letArrive();
  expect(arrived()).toEqual(['9', '']);
  expect(log()).toMatchObject([{ TextLine1: 'One or more inspection tasks FAILED.' }]);
});

test('an answer that a colleague gave before keeps his name and its day', async () => {
  const { Check, SafetyCheckStore, device, id, load, server, onServer } = await setUp(false);
  const before = { ReportedValue: 'Yes', ReportingReponsible: '1008', ReportingDATE: '2026-01-02' };
  server.store.table(VALUE).save({ PrimaryKey: SECURED, ...before });
  await load();
  // Only the voltage changes, although the whole list is saved. The save must put the user and the
  // day on changed values alone, or the colleague's 'Yes' would pass to 1007.
  Check.onInspectionItemChanged({ serviceAssignmentElementValueID: VOLTAGE, reportValue: '0.2' });
  await Check.saveInspectionTasks(id, SafetyCheckStore.getSafetyCheckList());
  await device.advance(120_000);
  expect([onServer(VALUE, VOLTAGE), onServer(VALUE, SECURED)]).toMatchObject([
    { ReportedValue: '0.2', ReportingReponsible: '1007' },
    before,
  ]);
});

test('a value that cannot be queued fails the check, and no entry says that it has passed', async () => {
  const { load, save, letArrive, log, actions } = await setUp(false);
  const { EntityService } = await import('../services/EntityService');
  // Only the first write to the queue fails; later calls reach the real method. One lost value is
  // enough to fail the check.
  vi.spyOn(EntityService, 'updateToQM').mockRejectedValueOnce(new Error('The disk is full'));
  await load();
  expect(await save('1', 'Yes')).toMatchObject({
    status: 'failed',
    value: { errorMessageList: ['The disk is full'] },
  });
  // Gives a wrongly queued entry the time to arrive, without which an empty log would prove
  // nothing.
  await letArrive();
  expect([log(), actions.includes('ON_SAFETY_CHECK_PASSED')]).toEqual([[], false]);
});

test('a new check empties the old values everywhere, and never those that follow it', async () => {
  const { load, save, clear, letArrive, arrived, server, statusOf } = await setUp(false);
  await load();
  await save('1', 'Yes');
  await letArrive();
  await clear();
  await letArrive();
  expect([arrived(), await load(), await statusOf(VOLTAGE)]).toEqual([
    ['', ''],
    ['', ''],
    'QM_SYNC_WITH_SUCCESS',
  ]);

  // The last value takes the place of the refused one, which stands ahead of the clearing.
  server.failures.order({
    record: VOLTAGE,
    on: `/${VALUE}/Update`,
    times: 2,
    failure: { kind: 'transactionFailed', text: 'Locked' },
  });
  await save('2', 'Yes');
  await letArrive();
  await clear();
  await letArrive();
  await save('3', 'Yes');
  await letArrive();
  await letArrive();
  // If 3 were sent in the place of 2 and the clearing still followed, the server would end up with
  // empty values. Expecting '3' rules that out.
  expect(arrived()).toEqual(['3', 'Yes']);
});

test.each(MODES)('%s, a new version empties its own task once, and no other', async (_, withRemarks) => {
  const { load, save, letArrive, arrived, server, id, device, SafetyCheckStore } = await setUp(withRemarks);
  const elements = server.store.table('ServiceAssignmentElement');
  // Moves the second task to an element of its own, a copy of the first. The new version of
  // element 102 then concerns the voltage alone, and 'Yes' has to survive.
  elements.save({ ...elements.get(element(102)), PrimaryKey: element(190), ServiceAssignmentID: id });
  server.store.table(VALUE).save({ PrimaryKey: SECURED, ServiceAssignmentElementID: element(190) });
  await load();
  await save('1', 'Yes');
  await letArrive();

  elements.save({ PrimaryKey: element(102), NewVersion: 1 });
  expect(await load()).toEqual(['', 'Yes']);
  expect(Object.keys(SafetyCheckStore.getNewVersionSafetyCheckList())).toEqual([element(102)]);
  await letArrive();
  expect(arrived()).toEqual(['', 'Yes']);
  // The emptied value must also be what the device has kept, since this load cannot ask the
  // server.
  device.setConnection('none');
  expect(await load()).toEqual(['', 'Yes']);

  device.setConnection('wifi');
  await save('2', 'Yes');
  // The new version has already had its effect. Another load must not empty the value that was
  // reported after it.
  expect(await load()).toEqual(['2', 'Yes']);
  await letArrive();
  expect(arrived()).toEqual(['2', 'Yes']);
});

test.each(MODES)(
  '%s, a task that the office has called off is not asked for again',
  async (_, withRemarks) => {
    const { load, save, letArrive, server, device } = await setUp(withRemarks);
    await load();
    await save('1', 'Yes');
    await letArrive();
    // The row disappears on the server while the device still holds its saved 'Yes'. The load that
    // follows must drop that copy too, or the task would return offline.
    server.store.table(VALUE).remove(SECURED);
    expect(await load()).toEqual(['1']);
    device.setConnection('none');
    expect(await load()).toEqual(['1']);
  },
);

test.each(MODES)(
  '%s, the tasks of an assignment made here count if they ask for one of the user’s skills',
  async (_, withRemarks) => {
    const { load, LocalCache, id, server } = await setUp(withRemarks);
    const skill = server.store.table('ServiceCheckList').all()[0]?.InspectionSkillCODE;
    // With the loading request of either mode refused, tasks can come only from the records on the
    // device. There are none at first, hence the empty list.
    server.failures.order({
      on: withRemarks ? '/Filter/GetFilterContent' : '/GetSafetyTasks',
      times: 'always',
      failure: { kind: 'error', status: 404, text: '' },
    });
    expect(await load()).toEqual([]);
    // Stores two tasks whose reported value is their index: 0 asks for the skill taken from the
    // server's check list, 1 for 'plumbing'. The result ['0'] therefore means that the second was
    // left out.
    await LocalCache.storeEntitiesUpload(
      [skill, 'plumbing'].map((InspectionSkillCODE, index) => ({
        entityId: elementValue(index),
        entityName: 'ServiceAssignmentValue',
        status: 'NO_ENTITY_STATUS',
        filterGroupId: filterGroup(6),
        childFilterParams: { P0: id },
        entityMap: {
          [VALUE]: { PrimaryKey: elementValue(index), ReportedValue: `${index}` },
          ServiceCheckList: { InspectionSkillCODE },
        },
      })),
    );
    expect(await load()).toEqual(['0']);
  },
);
