// The office works too: what it changes, deletes or adds while the technician reports. By the app's own buttons.
import { RowLinks, ServiceReportStatus, StatusType } from 'tavrin-common/common/constants';
import {
  asBuiltMeter,
  assignment,
  element,
  elementValue,
  line,
  meter,
  other,
  timeReport,
} from 'tavrin-server/data/keys';
import { listsOfAssignment } from 'tavrin-server/data/lists/ofAssignment';
import { expect, onTestFinished, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import { inMenu, inTab } from './testing/day/forms';
import {
  answerAll,
  cardOf,
  choose,
  describeRepair,
  goHome,
  goTo,
  JOBS,
  openTab,
  refresh,
  reportHours,
  save,
  showCard,
  shownJobs,
  tapJob,
  tapStatus,
  tapTab,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { notesFrom } from './testing/day/OfficeBook';
import type { Page } from './testing/day/Page';
import { beginRefusable } from './testing/day/refusing';

/**
 * One loaded app serves the tests here, and each test begins a day of its own with it. Whatever a
 * test changes in a module of the app would therefore reach the next one, unless it is put back.
 */
const app = await loadApp();

/** Nothing has to be signed or checked before work is finished. */
const UNCHECKED = Object.fromEntries(
  ['reportingsafetyinspection', 'techniciansignature', 'customersignature'].map((what) => [
    `${what}mandatory`,
    'false',
  ]),
);

/** Job 4 can be completed as soon as its hours and costs are handed in. */
const APPROVABLE: Partial<Parameters<typeof Day.begin>[2]> = {
  settings: UNCHECKED,
  // Only the key and the changed field are given, because `save` leaves the other fields of a
  // stored record as they are. Many tests here rely on that when the office changes one field
  // beside the technician's.
  prepare: ({ store }) =>
    void store
      .table('ServiceAssignment')
      .save({ PrimaryKey: assignment(4), ServiceReportStatus: ServiceReportStatus.Definite }),
};

/**
 * The caller's switches are spread last, so they win over the tablet screen that is set here.
 */
const begin = (switches: Partial<Parameters<typeof Day.begin>[2]> = {}): Promise<Day> =>
  Day.begin(1, app, { screen: 'tablet', ...switches });

/**
 * It takes the server alone, so it can be given as `prepare` as it stands, or be called from a
 * longer `prepare` that has more to arrange.
 */
const withoutRequests = ({ store }: Day['server']) => {
  const requests = store.table('ORREXRequestTable');
  for (const { PrimaryKey } of requests.all()) requests.remove(PrimaryKey);
};

/**
 * Going home comes first, as the refresh is made from there. Tests call this after a change in the
 * server's store, so that the app has read the change before they look for it or build on it.
 */
async function refreshAtHome(day: Day): Promise<void> {
  await goHome(day.page);
  await refresh(day);
}

/** Reports a repair without notes. `meanwhile` happens while the form is open. */
async function report(
  page: Page,
  job: number,
  field: string,
  words: string,
  meanwhile = () => {},
): Promise<void> {
  // The order matters to the callers: the form is opened first, then `meanwhile` runs, and only
  // then is anything entered. What the office saves in `meanwhile` is thus newer than what the
  // form has read.
  await openTab(page, job, 'Service report');
  await page.press('Edit');
  meanwhile();
  await page.pick('Symptom', 'Leak');
  await page.pick('Action', 'Part changed');
  const notes = page.named('textarea', 'Repair notes') as HTMLTextAreaElement | undefined;
  // Notes are filled in only if there are none and the caller does not bring his own. A first
  // report of a symptom gets 'Sealed anew', while a later report of the same job leaves the notes
  // alone, so that it changes nothing but its own field.
  if (!notes?.value && field !== 'Repair notes') await page.enter('Repair notes', 'Sealed anew');
  await page.enter(field, words);
  await page.press('Work done on');
  await page.press('OK');
  await save(page);
}

test('what the office changes in a job whose report was sent shows, and stays when more is reported', async () => {
  const day = await begin();
  const { page, server } = day;
  const jobs = server.store.table('ServiceAssignment');
  await report(page, 2, 'Symptom in words', 'Leaks');
  await day.pass(2);
  expect(jobs.get(assignment(2))).toMatchObject({ ServiceErrorSymptomText: 'Leaks' });
  // The symptom is the very field that the technician has just sent. If the second report sent the
  // whole form again, 'Leaks' would replace 'Drips', and the last expectation would fail.
  const ofOffice = { Description: 'Changed at the office', ServiceErrorSymptomText: 'Drips' };
  jobs.save({ PrimaryKey: assignment(2), ...ofOffice });
  await refreshAtHome(day);
  await showCard(page, 2);
  expect(page.text()).toContain(ofOffice.Description);
  const later = { PrimaryKey: assignment(2), ServiceErrorCauseText: 'Worn' };
  // The cause is saved once the form is open, so the form knows nothing of it. It survives only if
  // the app sends the fields that the technician has touched, and not the empty cause that it has
  // read.
  await report(page, 2, 'Machine or part concerned', 'SEAL-12', () => void jobs.save(later));
  await day.pass(2);
  expect(jobs.get(assignment(2))).toMatchObject({
    ...ofOffice,
    ...later,
    ItemCausingFailureProductNo: 'SEAL-12',
  });
});

test('what was reported of a job that is through stands in the service history of its machine', async () => {
  const day = await begin({ settings: UNCHECKED });
  const { page, server } = day;
  const seal = { ProductNo: 'SEAL-12', ProductName: 'Shaft seal', LineType: 10 };
  // The history has to show what remained in the machine: 3 reported and 1 taken back make the 2
  // in '2 × SEAL-12 Shaft seal' further down. Showing either field alone would give 3 or -1.
  const used = { ReportedQty: 3, UsedQty: -1 }; // one went back
  server.store
    .table('ServiceLine')
    .save({ PrimaryKey: line(900), ServiceAssignmentID: assignment(2), ...seal, ...used });
  await choose(page, 2, 'Start work');
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Drips', 'Sealed anew');
  await save(page);
  await page.press('Time');
  await reportHours(page, '1:30');
  await page.press('Meters');
  await page.press('Edit');
  await page.enter('Reading now, Operating hours', '5300');
  await save(page);
  await page.press('Inspection');
  await page.press('Edit');
  await page.enter('Result, Voltage at the isolator', '0.2');
  for (const name of ['Result, Area secured?', 'Yes']) await page.press(name);
  await save(page);
  await goHome(page);
  // The job is finished and signed off only after the report, hours, reading and inspection are
  // saved. The refresh that follows lets the app learn that the job is through before the history
  // of its machine is opened.
  for (const step of ['Finish work', 'Sign off the job']) await choose(page, 2, step);
  await day.pass(3);
  await refreshAtHome(day);
  await inMenu('Equipment', '| P-7', 'Service history', '0004000102-10').open(page);
  // The text of a label and that of its value follow each other without a space, which is why the
  // words looked for are run together here and in 'Symptom in wordsDrips'.
  await page.see('Labor time1:30');
  await page.press('Work done');
  await page.see('Sealed anew');
  for (const [title, words] of [
    ['Breakdown and work', 'Work done on '],
    ['Parts used', '2 × SEAL-12 Shaft seal'],
    ['Safety check and inspections', 'Voltage at the isolator (5 V at most): 0.2 V Area secured? Yes'],
  ] as const) {
    // Each section is pressed before its words are looked for, since they belong to that section
    // and not to the page as it opens.
    await page.press(title);
    await page.see(words);
  }
  await page.press('Meter readings');
  await page.see('5300');
  await page.press('Service report');
  for (const words of ['Leak', 'Symptom in wordsDrips', 'Part changed']) await page.see(words);
});

test('a completed job leaves the agenda once the office has accepted its hours and costs', async () => {
  const day = await begin(APPROVABLE);
  await tapStatus(day.page, 4, 'Sign off the job');
  // `answerAll` gives back the questions it has answered. They are joined into one text, so the
  // pattern also checks the order: the warning comes first, then the parking cost, then the labor
  // hours.
  const asked = (await answerAll(day.page)).join();
  expect(asked).toMatch(/costs and hours are not handed in.*PARKING.*Labor, hours/);
  await day.pass(3);
  await refreshAtHome(day);
  // The card may go only after the office has taken in what was handed in. Hence the day passes
  // first and the list is read again, instead of looking right after the tap.
  expect(cardOf(day.page, assignment(4))).toBeUndefined();
});

test.each(['lines', 'records'])(
  'each job of the demo leaves the agenda once it is completed, with costs kept as %s',
  async (costs) => {
    // Both features follow the same word, so the test runs once with costs as lines and once with
    // costs as records of their own. The meter report is switched off as a duty, because no
    // readings are entered here.
    const { day, page, openRequest } = await beginRefusable(app, {
      settings: { ...UNCHECKED, enableMandatoryMeterReport: 'false' },
      features: {
        UseTkw402MiForMiscCost: costs === 'records',
        FlagMiscCostsStatus10And20AsPending: costs === 'records',
      },
      prepare(server) {
        const elements = server.store.table('ServiceAssignmentElement');
        // Every job starts with its work completed and its report filed, which leaves signing off
        // as the one step that the loop at the end has to take.
        for (const job of JOBS) {
          elements.save({ PrimaryKey: element(job), Status: StatusType.WorkCompleted });
          fileReport(server, job);
        }
      },
    });
    // Job 3 gets more to do than the others: a part is deleted, another is used, and the deletion
    // is sent a second time. None of this may keep the job in the agenda after it is signed off.
    await openTab(page, 3, 'Material');
    await page.press('BEARING-9 Ball bearing');
    await page.press('Delete');
    await answerAll(page);
    await page.press('Edit');
    await page.enter('Used, FILTER-3', '1');
    await save(page);
    await day.pass(1);
    await openRequest('Delete material');
    await page.press('Send again');
    await answerAll(page);
    await goHome(page);
    for (const job of JOBS) await choose(page, job, 'Sign off the job');
    await day.pass(3);
    await refresh(day);
    // An empty list covers all the jobs at once, so a single one that stays behind fails the test
    // and is named in the message.
    expect(shownJobs(page)).toEqual([]);
  },
);

test('in offline mode nothing is called on its way, and each change says what it waits for', async () => {
  const day = await begin(APPROVABLE);
  const { page } = day;
  // Time passes while the app is still connected, so that offline mode begins after the start of
  // the day and not in the middle of it.
  await day.pass(1);
  await page.press('Menu');
  await page.press('Offline mode');
  await page.press('My Agenda');
  await tapStatus(page, 4, 'Sign off the job');
  await answerAll(page);
  // Signing off would otherwise hand in hours and costs at once. In offline mode nothing leaves
  // the device, so the page must not claim that it does; the list of sent work names the reason
  // for waiting instead.
  expect(page.text()).not.toContain('being handed in');
  await goTo(page, 'Sent to the office');
  await page.see('To be sent once offline mode is off');
});

test('an approval without a network leaves what others have changed in the job since it was read', async () => {
  const day = await begin({ settings: UNCHECKED });
  const { page, server, device } = day;
  const PrimaryKey = assignment(4);
  const jobs = server.store.table('ServiceAssignment');
  const notebooks = server.store.table('ServiceRepairNotebook');
  // The notebook is looked up anew at each call, since it does not have to exist before the report
  // has arrived, and the last expectation needs its state at the end of the day.
  const notes = () => notebooks.where({ ServiceAssignmentID: PrimaryKey })[0];
  await openTab(page, 4, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Leaks');
  await save(page);
  await day.pass(3);
  // The status is set back, so that the approval has something to change. Without this, a status
  // that is already definite could pass the test although the approval never arrived.
  jobs.save({ PrimaryKey, ServiceReportStatus: ServiceReportStatus.Preliminary });
  await refreshAtHome(day);
  // The tab is opened and left again to let the app read the job as it now stands. The office's
  // next changes come after this reading, and the app is offline before it could learn of them.
  await openTab(page, 4, 'Service report');
  await goHome(page);
  const ofOffice = { Description: 'Changed at the office', PlannedStartDATE: day.device.now };
  const TextData = 'Q29sbGVhZ3Vl';
  jobs.save({ PrimaryKey, ...ofOffice });
  notebooks.save({ PrimaryKey: String(notes()?.PrimaryKey), TextData });
  device.setConnection('none');
  // Three changes of status wait on the device while the job and its notes at the office are
  // newer. When the network is back, they may set the report's status but must not carry the old
  // description, planned start or notes with them.
  for (const status of ['Start work', 'Finish work', 'Sign off the job']) {
    await choose(page, 4, status);
  }
  device.setConnection('wifi');
  await day.pass(5);
  expect([jobs.get(PrimaryKey), notes()]).toMatchObject([
    { ...ofOffice, ServiceReportStatus: ServiceReportStatus.Definite },
    { TextData },
  ]);
});

test('an inspection that the office calls off is no longer asked for, also while its values still wait', async () => {
  const day = await begin();
  const { page, server } = day;
  // This failure never ends, so the values of the inspection stay unsent for the whole test. The
  // app must accept that the check was called off even though it still holds work for it.
  server.failures.order({
    ...{ on: 'ServiceAssignmentElementValue/Update', times: 'always' },
    failure: { kind: 'unreachable' },
  });
  await choose(page, 2, 'Start work');
  const Status = StatusType.CancelledNotification;
  // The check is called off after the work has begun, when the app already knows it as something
  // to be done. Pausing and starting again gives the app an occasion to notice.
  server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(102), Status });
  await choose(page, 2, 'Pause work');
  await tapStatus(page, 2, 'Start work');
  await page.see('These safety checks were called off');
  await page.press('Confirm');
  await page.see('Start work');
});

test('a job that was opened again after its approval stands among the open ones of its machine', async () => {
  const { history } = listsOfAssignment;
  const before = { ...history };
  // The list is one object that the whole module shares. Its former values are noted before it is
  // changed, and writing them back is arranged at once, so that it also happens when an
  // expectation below fails.
  onTestFinished(() => void Object.assign(history, before));
  Object.assign(history, { rowLink: RowLinks.serviceAssignment, only: () => true });
  const day = await begin({ prepare: withoutRequests });
  const { page, server } = day;
  const isListed: boolean[] = [];
  // The same element is approved first and started again afterwards, and each time the history is
  // opened from another job. The outcome [false, true] shows that the row is missing while the job
  // is approved and comes back with the new status.
  for (const Status of [StatusType.WorkApprovedByCustomer, StatusType.WorkStarted]) {
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), Status });
    await openTab(page, 3, 'History');
    isListed.push(page.all('[data-row]').some((row) => page.text(row).includes('Pump P-7 leaks')));
    await goHome(page);
  }
  expect(isListed).toEqual([false, true]);
});

test('hours that were sent stand in the time log without a network', async () => {
  const day = await begin({ features: { CacheAndDraftsInTimeLogSummaryScreen: true } });
  const { page, device } = day;
  // The time log is opened once before anything is reported, so the app may hold a log without
  // these hours. What is shown later without a network has to include what was sent in between.
  await goTo(page, 'Time Log');
  await goHome(page);
  await openTab(page, 2, 'Time');
  // '0.11' means no hours and eleven minutes. Read as a decimal fraction it would be about seven
  // minutes, and '11 min' would not appear in the log.
  await reportHours(page, '0.11');
  await day.pass(2);
  device.setConnection('none');
  await goHome(page);
  await goTo(page, 'Time Log');
  await page.see('11 min');
});

test('what the technician types in one column leaves what the office has entered beside it', async () => {
  const day = await begin();
  const { page, server } = day;
  const lines = server.store.table('ServiceLine');
  // This is a function and not an element, so the button is searched for at the moment of the tap,
  // when the list has been drawn.
  const row = () => page.all('[data-row] button').find((each) => page.text(each).includes('SEAL-12'));
  await openTab(page, 3, 'Material');
  await page.tap('line', row);
  await page.enter('Remark', 'From the van');
  await save(page);
  await day.pass(2);
  expect(lines.get(line(301))).toMatchObject({ Remark: 'From the van' });
  // The remark is one that the app has sent itself, so the app still knows it as 'From the van'.
  // Entering a quantity must send the quantity alone, or that old remark would replace 'From the
  // depot'.
  const ofOffice = { Remark: 'From the depot', SerialNumber: 'S-1' };
  lines.save({ PrimaryKey: line(301), ...ofOffice });
  await page.press('Edit');
  await page.enter('Used, SEAL-12', '1');
  await page.press('Save');
  await answerAll(page);
  await day.pass(2);
  expect(lines.get(line(301))).toMatchObject({ ...ofOffice, UsedQty: 1 });
});

// In each case `own` and `ofOffice` name different fields of one record. Both can therefore stand
// at the end, and a lost one shows that the whole record was written. What is typed is text, while
// the office keeps the readings as numbers.
test.each([
  {
    what: 'reading',
    form: inTab(3, 'Meters', 'Operating hours'),
    entry: ['Reading', '5301'],
    record: ['EquipmentMeter', meter(1)],
    own: { LastMeterReadingValue: 5301 },
    ofOffice: { MeterValueSinceNew: 5290 },
  },
  {
    what: "part's reading",
    form: inTab(9, 'Readings of parts', 'Operating hours'),
    entry: ['Reading', '5301'],
    record: ['AsBuiltStructureMeters', asBuiltMeter(1)],
    own: { LastMeterReadingValue: 5301 },
    ofOffice: { ComponentSerialNumber: 'S-9' },
  },
  {
    what: "inspection's remark",
    form: inTab(3, 'Inspection', 'Noises'),
    entry: ['Remark', 'Only when cold'],
    record: ['ServiceAssignmentElementValue', elementValue(302)],
    own: { Remark: 'Only when cold' },
    ofOffice: { ReportedValue: 'Rattles' },
  },
] as const)(
  'what others enter in a record while its form is open stays beside the $what that is saved there',
  async ({ form, entry, record: [table, PrimaryKey], own, ofOffice }) => {
    const day = await begin();
    const { page, server } = day;
    await form.open(page);
    // The office writes after the form is open and before anything is entered, so the form holds
    // the old value of that field when it is saved.
    server.store.table(table).save({ PrimaryKey, ...ofOffice });
    await page.enter(entry[0], entry[1]);
    await save(page);
    await page.press('Send');
    await day.pass(3);
    expect(server.store.table(table).get(PrimaryKey)).toMatchObject({ ...own, ...ofOffice });
  },
);

test('a price that the office has changed stays, though a form was opened and saved with the old one', async () => {
  const day = await begin();
  const { page, server, device } = day;
  const lines = server.store.table('ServiceLine');
  const open = async () => {
    await openTab(page, 3, 'Material');
    await page.tap('line', () =>
      page.all('[data-row] button').find((row) => page.text(row).includes('FILTER-3')),
    );
    return page.until('price', () => page.named('input', 'Price') as HTMLInputElement);
  };
  expect((await open()).value).toBe('24');
  await goHome(page);
  lines.save({ PrimaryKey: line(302), SalesPrice: 99 });
  // Requests now take 20 seconds to leave, which gives the form time to open with the price the
  // device has kept. That is why '24' is expected once more although the office already says 99.
  day.network = async (request, send) => {
    await device.wait(20_000);
    return send(request);
  };
  expect((await open()).value).toBe('24');
  await page.enter('Remark', 'Fitted');
  await day.pass(1);
  // The remark was typed before the new price came. A field that nobody has touched takes the
  // office's value even in an open form, while the remark in the same form must remain for the
  // save that follows.
  expect(page.named('input', 'Price')).toMatchObject({ value: '99' });
  await save(page);
  await day.pass(5);
  expect(lines.get(line(302))).toMatchObject({ SalesPrice: 99, Remark: 'Fitted' });
});

test.each([
  ['a list of a job', 'ServiceLine', (page: Page) => openTab(page, 3, 'Material')],
  ['a list of its own', 'DistributionOrderLine', (page: Page) => goTo(page, 'Receiving')],
] as const)(
  '%s shows what the server says after its rows were taken from the device',
  async (_, table, open) => {
    const day = await begin();
    const { page, server, device } = day;
    const rows = server.store.table(table);
    await open(page);
    await goHome(page);
    // Every row is renamed while the app is elsewhere, so the old and the new product number tell
    // whether a row came from the device or from the server.
    for (const { PrimaryKey } of rows.all()) rows.save({ PrimaryKey, ProductNo: 'CHANGED' });
    day.network = async (request, send) => {
      await device.wait(7_000);
      return send(request);
    };
    await open(page);
    // The order of these two is the point: the old number appears while the request is held back
    // for seven seconds, and the new one replaces it afterwards without the list being opened
    // again.
    await page.see('FILTER-3');
    await page.see('CHANGED');
  },
);

test('a job shows and keeps without a network what its card has told of the office’s changes', async () => {
  const day = await begin();
  const { page, server, device } = day;
  const jobs = server.store.table('ServiceAssignment');
  // Opening the details puts them on the device as they were. After the change only the agenda is
  // read again, so without a network the old details and the newer card have to be brought
  // together.
  await openTab(page, 2, 'Details');
  const Description = 'Changed at the office';
  jobs.save({ PrimaryKey: assignment(2), Description });
  await refreshAtHome(day);
  device.setConnection('none');
  await openTab(page, 2, 'Details');
  await page.see(`Description${Description}`);
  await goHome(page);
  // The report is written without a network, on top of details that are older than the card. It
  // must send the part alone, so that the description at the office stays as it was changed.
  await report(page, 2, 'Machine or part concerned', 'SEAL-12');
  device.setConnection('wifi');
  await day.pass(2);
  expect(jobs.get(assignment(2))).toMatchObject({ Description, ItemCausingFailureProductNo: 'SEAL-12' });
});

test('a refused line that is corrected in its list keeps what the office has changed since it was read', async () => {
  const { day, page, refuseNext, refused, table } = await beginRefusable(app);
  const lines = table('ServiceLine');
  const use = async (quantity: string) => {
    await page.press('Edit');
    await page.enter('Used, SEAL-12', quantity);
    await page.press('Save');
    await answerAll(page);
    await day.pass(3);
  };
  await openTab(page, 3, 'Material');
  refuseNext('ServiceLine');
  await use('1');
  expect(refused()).toHaveLength(1);
  // The app reads the refused line anew before the office adds its remark. The correction is then
  // made from a state without that remark, and may not wipe it out.
  await refreshAtHome(day);
  await openTab(page, 3, 'Material');
  lines.save({ PrimaryKey: line(301), Remark: 'From the depot' });
  await use('2');
  // The first quantity was refused and never counted, so entering 2 leaves 2 at the office and not
  // 3. An empty list of refusals shows that the correction has replaced the refused change instead
  // of standing beside it.
  expect([refused(), lines.get(line(301))]).toMatchObject([[], { UsedQty: 2, Remark: 'From the depot' }]);
});

test('what was entered in a line that the office has deleted stays and says why, until it is given up', async () => {
  const day = await begin({ prepare: withoutRequests });
  const { page, server, device } = day;
  const lines = server.store.table('ServiceLine');
  const row = () => page.all('[data-row] button').find((each) => page.text(each).includes('SEAL-12'));
  const upload = async () => {
    await page.press('Send');
    await day.pass(3);
  };
  await openTab(page, 3, 'Material');
  // The connection goes before the remark is saved and returns after the line is removed. The
  // change is thus certain to reach an office that no longer has the line.
  device.setConnection('none');
  await page.tap('line', row);
  await page.enter('Remark', 'From the van');
  await save(page);
  lines.remove(line(301));
  device.setConnection('wifi');
  await upload();
  await page.see('The office has deleted this entry');
  await page.tap('line', row);
  // The technician's words are still in the form although there is nothing left to save them in.
  // They go only when he deletes the line himself, after which it is gone from the list too.
  expect(page.named('textarea', 'Remark')).toMatchObject({ value: 'From the van' });
  await page.press('Delete');
  await answerAll(page);
  await upload();
  expect([row(), lines.get(line(301))]).toEqual([undefined, undefined]);
});

test('a part that the app reports when it is asked to, though the office has deleted it, says so until it is given up', async () => {
  const { day, page, table, openUnsent } = await beginRefusable(app, {
    settings: UNCHECKED,
    prepare(server) {
      withoutRequests(server);
      const ofJob4 = { PrimaryKey: line(302), ServiceAssignmentID: assignment(4) };
      server.store.table('ServiceLine').save(ofJob4);
    },
  });
  const row = () => page.all('[data-row]').find((each) => page.text(each).includes('FILTER-3'));
  // The list is opened once with a network, so that the device knows the part. Otherwise the
  // question about picked parts could not name it later, when there is no connection.
  await openTab(page, 4, 'Material');
  await goHome(page);
  await choose(page, 4, 'Start work');
  day.device.setConnection('none');
  table('ServiceLine').remove(line(302));
  // `choose` gives back the questions it was asked. The part is still offered here, because the
  // app cannot know yet that the office has removed it.
  expect((await choose(page, 4, 'Finish work')).join()).toContain('Report them as used?Line 2 | FILTER-3');
  day.device.setConnection('wifi');
  await day.pass(3);
  await openTab(page, 4, 'Material');
  // The quantity and the reason stand in the same row, so the technician sees what he had reported
  // as well as why it was not taken. Undoing the change is what finally removes the row.
  expect(page.text(row())).toMatch(/Used 1 .*The office has deleted this entry/);
  await openUnsent('Change material', 4);
  await page.press('Undo change');
  await answerAll(page);
  await goHome(page);
  await openTab(page, 4, 'Material');
  expect(row()).toBeUndefined();
});

/** Notes what is sent of a record, and answers the first request after a minute. `before` happens as one arrives. */
function withSlowAnswer(day: Day, key: string, before = (_count: number) => {}): string[] {
  const sent: string[] = [];
  day.network = async (request, send) => {
    // A body can be read only once, so a copy is read and the request itself stays whole for
    // `send`. Requests other than POST count as empty text and are never noted.
    const body = request.method === 'POST' ? await request.clone().text() : '';
    // `push` returns the new length, so only the first request that names the record waits. It
    // waits before it is sent on: during that minute the server has not received it yet, and later
    // requests can overtake it.
    if (body.includes(key) && sent.push(body) === 1) await day.device.wait(60_000);
    // The count is taken when a request goes on, not when it was noted. If others were noted while
    // the first one waited, its count is higher than 1.
    if (body.includes(key)) before(sent.length);
    return send(request);
  };
  // The array is handed out while it is still empty and grows as requests come, so a test can look
  // at it at any later moment.
  return sent;
}

test.each(['after', 'before'])(
  'what was used is reported once when its line is saved again and uploaded %s the first answer',
  async (when) => {
    const day = await begin({ prepare: withoutRequests });
    const { page, server } = day;
    const sent = withSlowAnswer(day, line(301));
    await openTab(page, 3, 'Material');
    await page.press('Edit');
    await page.enter('Used, SEAL-12', '1');
    await page.press('Save');
    await answerAll(page);
    await page.tap('line', () =>
      page.all('[data-row] button').find((each) => page.text(each).includes('SEAL-12')),
    );
    await page.enter('Remark', 'From the van');
    await save(page);
    // In one case time passes before Send is pressed, and the first answer can come in; in the
    // other, Send is pressed while that answer is still awaited. Both have to lead to the same two
    // messages.
    if (when === 'after') await day.pass(3);
    await page.press('Send');
    await day.pass(4);
    const PrimaryKey = line(301);
    // Each message holds only what was new in its save. If the second one named the quantity
    // again, the part could be counted twice, which the final state of the line alone might not
    // reveal.
    expect(sent.map((body) => JSON.parse(body)[0].Value)).toEqual([
      { PrimaryKey, UsedQty: 1 },
      { PrimaryKey, Remark: 'From the van' },
    ]);
    expect(server.store.table('ServiceLine').get(PrimaryKey)).toMatchObject({
      UsedQty: 1,
      Remark: 'From the van',
    });
  },
);

test('a report that is saved again before the first answer leaves what others have changed since', async () => {
  const day = await begin();
  const { page, server } = day;
  const jobs = server.store.table('ServiceAssignment');
  const notebooks = server.store.table('ServiceRepairNotebook');
  const notes = () => notebooks.where({ ServiceAssignmentID: assignment(2) })[0];
  const ofOffice = { ServiceErrorSymptomText: 'Drips' };
  const TextData = 'Q29sbGVhZ3Vl';
  // The office's change is tied to the number of messages and not to the time, so it falls between
  // the technician's first report and what he saved on top of it.
  const sent = withSlowAnswer(day, assignment(2), (count) => {
    if (count !== 3) return; // the report and its notes have arrived
    jobs.save({ PrimaryKey: assignment(2), ...ofOffice });
    notebooks.save({ PrimaryKey: String(notes()?.PrimaryKey), TextData });
  });
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Leaks');
  await save(page);
  await goHome(page);
  await report(page, 2, 'Machine or part concerned', 'SEAL-12');
  // The second save must wait for the answer to the first. If it went out at once, two messages
  // would be noted here, and the office's change would not come between them.
  expect(sent).toHaveLength(1);
  await day.pass(4);
  expect([jobs.get(assignment(2)), notes()]).toMatchObject([
    { ...ofOffice, ItemCausingFailureProductNo: 'SEAL-12' },
    { TextData },
  ]);
});

test.each([
  ['while the form is open', 'wifi', undefined],
  ['while there is no network', 'none', undefined],
  ['and the answer is lost', 'wifi', { on: 'ServiceErrorReport', failure: { kind: 'answerLost' } }],
  ['before the others are worded anew', 'none', undefined, 'The seal leaks'],
] as const)(
  'the first notes of two technicians become one notebook when a colleague writes his %s',
  async (_, connection, failure, reworded?: string) => {
    const day = await begin();
    const { page, server, device } = day;
    const PrimaryKey = assignment(2);
    const jobs = server.store.table('ServiceAssignment');
    const notebooks = server.store.table('ServiceRepairNotebook');
    await openTab(page, 2, 'Service report');
    await page.press('Edit');
    // The form was opened while the job had no notebook. The colleague's notebook is created after
    // that, so the app will try to add a first one where there already is one.
    device.setConnection(connection);
    const TextData = notesFrom('Valve ordered');
    notebooks.save({ PrimaryKey: other(1), ServiceAssignmentID: PrimaryKey, TextData });
    jobs.save({ PrimaryKey, ServiceReportStatus: ServiceReportStatus.Printed });
    // With a lost answer the notes have arrived, but the app believes they have not and tries
    // again. The text expected below has 'Leaks' once, so the second attempt may not add it again.
    if (failure) server.failures.order(failure);
    await describeRepair(page, 'Leaks');
    await save(page);
    if (reworded) {
      await page.press('Edit');
      await page.enter('Repair notes', reworded);
      await save(page);
    }
    device.setConnection('wifi');
    await day.pass(5);
    const notes = notebooks.where({ ServiceAssignmentID: PrimaryKey });
    // An array in `toMatchObject` must have the same length, so this also proves that there is one
    // notebook and not two. The colleague's line comes first, then the technician's last wording:
    // 'Valve ordered' and 'The seal leaks' in the reworded case.
    expect(notes).toMatchObject([{ TextData: notesFrom(`Valve ordered\n${reworded ?? 'Leaks'}`) }]);
    expect(jobs.get(PrimaryKey)).toMatchObject({
      ServiceReportStatus: ServiceReportStatus.Printed,
      ServiceErrorSymptomText: 'Leaks',
    });
  },
);

test.each(['before they leave', 'once they have arrived'])(
  'notes that a colleague adds to stay whole when the technician words his own anew %s',
  async (when) => {
    const day = await begin();
    const { page, server, device } = day;
    const notebooks = server.store.table('ServiceRepairNotebook');
    const notebook = { PrimaryKey: other(1), ServiceAssignmentID: assignment(2) };
    notebooks.save({ ...notebook, TextData: notesFrom('Pump is loud') });
    await openTab(page, 2, 'Service report');
    await page.press('Edit');
    device.setConnection('none');
    // Both now build on 'Pump is loud' without knowing of each other: the colleague adds 'Valve
    // ordered', the technician 'Seal changed'. The line they share may appear only once when the
    // two are joined.
    notebooks.save({ ...notebook, TextData: notesFrom('Pump is loud\nValve ordered') });
    await describeRepair(page, 'Pump is loud\nSeal changed');
    await save(page);
    if (when === 'once they have arrived') {
      device.setConnection('wifi');
      await day.pass(5);
    }
    await page.press('Edit');
    const shown = (page.named('textarea', 'Repair notes') as HTMLTextAreaElement).value;
    // The new wording is made from what the form shows, which may already contain the colleague's
    // line if the notes have arrived. Only one word is changed, so a colleague's line that is
    // shown is kept.
    await page.enter('Repair notes', shown.replace('changed', 'replaced'));
    await save(page);
    device.setConnection('wifi');
    await day.pass(5);
    const TextData = notesFrom('Pump is loud\nValve ordered\nSeal replaced');
    expect(notebooks.where({ ServiceAssignmentID: assignment(2) })).toMatchObject([{ TextData }]);
  },
);

test.each(['while the technician types', 'after the app was ended'])(
  'notes that a colleague adds to stay whole when they reach the open form %s',
  async (when) => {
    const day = await begin();
    const { page, server } = day;
    const notebooks = server.store.table('ServiceRepairNotebook');
    const notebook = { PrimaryKey: other(1), ServiceAssignmentID: assignment(2) };
    const writeToo = () =>
      notebooks.save({ ...notebook, TextData: notesFrom('Pump is loud\nTag is lost\nValve ordered') });
    // This text is the common start of both. The technician then drops 'Tag is lost' and adds
    // 'Seal changed', while the colleague keeps that line and adds 'Valve ordered'. The result has
    // both additions and still lacks the dropped line.
    notebooks.save({ ...notebook, TextData: notesFrom('Pump is loud\nTag is lost') });
    await openTab(page, 2, 'Service report');
    if (when === 'while the technician types') {
      await goHome(page);
      writeToo();
      // Here the server answers at once but the answer is held back for 20 seconds. The form opens
      // with the old notes, and the colleague's text arrives after the technician has begun to
      // type.
      day.network = async (request, send) => {
        const answer = await send(request);
        await day.device.wait(20_000);
        return answer;
      };
      await tapTab(page, 2, 'Service report');
    }
    await page.press('Edit');
    await describeRepair(page, 'Pump is loud\nSeal changed');
    if (when === 'after the app was ended') {
      writeToo();
      await day.reopen();
      // After the app is opened again, the page is taken from `day` and no longer from the
      // variable above, which was read before the app was ended. The notes typed earlier have not
      // been saved at that point.
      await tapJob(day.page, 2);
    }
    await day.device.advance(60_000);
    await save(day.page);
    day.walkOn();
    await day.pass(5);
    const TextData = notesFrom('Pump is loud\nValve ordered\nSeal changed');
    expect(notebooks.where({ ServiceAssignmentID: assignment(2) })).toMatchObject([{ TextData }]);
  },
);

test('a report for several jobs leaves that of a colleague, who has written it meanwhile', async () => {
  const day = await begin();
  const { page, server } = day;
  for (const job of [1, 2])
    await page.tap('tick', () => page.all('button.circle', cardOf(page, assignment(job)))[0]);
  await page.press('Service report');
  await page.idle();
  const notebooks = server.store.table('ServiceRepairNotebook');
  // The colleague's notes are stored after the form for both jobs has been opened, so the app
  // finds out about them only when it saves. It then has to leave job 2 out and still report job
  // 1.
  notebooks.save({ PrimaryKey: other(1), ServiceAssignmentID: assignment(2), TextData: 'Q29sbGVhZ3Vl' });
  await describeRepair(page, 'Leaks');
  await page.enter('Machine or part concerned', 'SEAL-12');
  await page.press('Save');
  await page.see('reported by somebody else');
  await page.press('OK');
  await page.see('My Agenda');
  await day.pass(3);
  const notes = [1, 2].map((job) => notebooks.where({ ServiceAssignmentID: assignment(job) }));
  // Each inner list must hold exactly one notebook. Job 1 has the new notes, and job 2 has the
  // colleague's text unchanged, neither replaced nor joined with 'Leaks'.
  expect(notes).toMatchObject([[{ TextData: notesFrom('Leaks') }], [{ TextData: 'Q29sbGVhZ3Vl' }]]);
  // The part has not the number of the machine, which the job had from the office.
  expect(server.store.table('ServiceAssignment').get(assignment(1))).toMatchObject({
    ItemCausingFailureProductNo: 'SEAL-12',
    ItemCausingFailureSerialNumber: null,
  });
});

test('goods are counted once when their lot number follows before the answer, beside those of a colleague', async () => {
  const day = await begin();
  const { page, server } = day;
  const PrimaryKey = other(931);
  const lines = server.store.table('DistributionOrderLine');
  withSlowAnswer(day, PrimaryKey);
  await goTo(page, 'Receiving');
  await page.press('Transfer 8001 | 10');
  await page.press('Edit');
  // The colleague receives 2 while the form is open, and the technician adds 1 to them, which
  // makes 3. Sending 1 as the new total would lose the colleague's goods, and sending it again
  // with the lot number would make 4.
  lines.save({ PrimaryKey, ReceivedQty: 2 });
  await page.enter('Received now', '1');
  await save(page);
  await page.press('Edit');
  await page.enter('Lot number', 'L-7');
  await save(page);
  await day.pass(4);
  expect(lines.get(PrimaryKey)).toMatchObject({ ReceivedQty: 3, LotNumber: 'L-7' });
});

/** A day on which the customer has signed job 4. */
async function beginSigned(): Promise<Day> {
  // Only the customer has to sign, so a question about a signature in the tests that use this day
  // can only be about his. The day ends with the signature already at the office.
  const settings = { techniciansignaturemandatory: 'false', customersignaturemandatory: 'true' };
  const day = await begin({ settings });
  const { page } = day;
  await openTab(page, 4, 'Details');
  await page.press('More');
  await page.press('Customer signature');
  await page.enter('Signed by', 'Ann Dale');
  await page.sign();
  await page.press('OK');
  await answerAll(page);
  await day.pass(3);
  return day;
}

test('a signature that the office has withdrawn is asked for again', async () => {
  const day = await beginSigned();
  const { page, server } = day;
  const documents = server.store.table('ServiceAssignmentDocument');
  const signed = documents.where({ ServiceAssignmentID: assignment(4) });
  // One document must exist before it is removed. Otherwise a signature that never arrived would
  // make the app ask again as well, and the test would pass for the wrong reason.
  expect(signed).toHaveLength(1);
  for (const { PrimaryKey } of signed) documents.remove(PrimaryKey);
  await refreshAtHome(day);
  await tapStatus(page, 4, 'Sign off the job');
  await page.see('Sign now');
});

test('a job with unsent work that the office does not list keeps the signature that has arrived', async () => {
  const day = await beginSigned();
  const { page } = day;
  const usual = day.network;
  let isListed = true;
  day.network = async (request, send) => {
    // Every attempt to save or update fails as it does in a browser without a connection, while
    // reading still works. The report written below therefore stays unsent, which is what should
    // keep the job on the device.
    if (/\/(Save|Update)/.test(request.url)) throw new TypeError('Failed to fetch');
    const answer = await usual(request, send);
    if (isListed || !request.url.includes('/GetFilterContent')) return answer;
    // Reading the answer uses it up, so a new one is built from its contents, with job 4 taken out
    // of the rows. The other fields of the list are passed on as they came.
    const list = (await answer.json()) as { FilterRow?: { PrimaryKey: string }[] };
    const FilterRow = list.FilterRow?.filter(({ PrimaryKey }) => PrimaryKey !== assignment(4));
    return Response.json({ ...list, FilterRow });
  };
  await goHome(page);
  await report(page, 4, 'Symptom in words', 'Leaks');
  // The job disappears from the list only now, since it had to be listed while the report was
  // being written. The variable is read at each request, so the next refresh already works without
  // the job.
  isListed = false;
  await refreshAtHome(day);
  await tapStatus(page, 4, 'Sign off the job');
  expect(page.text()).not.toContain("The customer's signature is still needed");
});

test('labour that the office has deleted can be entered again', async () => {
  const day = await begin({ features: { EnhancedTimeReporting: false } });
  const { page, server } = day;
  await day.pass(300);
  const lines = server.store.table('ServiceLine');
  const own = () => lines.where({ ServiceAssignmentID: assignment(2), LineType: 3 });
  // In the first round there is nothing to delete. In the second, the labour just entered is
  // removed at the office, and the same hour from 10 to 11 is entered again. The app may not take
  // it for something it has already sent.
  for (const _ of ['entered', 'entered again']) {
    for (const { PrimaryKey } of own()) lines.remove(PrimaryKey);
    await refreshAtHome(day);
    await openTab(page, 2, 'Labor');
    await page.press('Add');
    await page.idle();
    for (const [field, hour] of Object.entries({ Start: '10', Finish: '11' })) {
      await page.tap(field, () => page.named('[role=combobox]', field));
      await page.pick('Hour', hour);
      await page.press('OK');
    }
    await page.press('Save');
    await answerAll(page);
    if (page.named('button', 'Send')) await page.press('Send');
    await answerAll(page);
    await day.pass(3);
    expect(own()).toHaveLength(1);
  }
});

test('a remark on a cost opens nothing again that the office has closed meanwhile', async () => {
  const day = await begin();
  const { page, server } = day;
  const lines = server.store.table('ServiceLine');
  await openTab(page, 3, 'Costs');
  await page.press('PARKING');
  await page.enter('Remark', 'At the gate');
  await save(page);
  // The office closes the line between the technician's save and his upload. The remark may still
  // arrive, but the status that the app read earlier must not be sent along with it.
  lines.save({ PrimaryKey: line(305), LineStatus: 90 });
  await page.press('Send');
  await answerAll(page);
  await day.pass(3);
  expect(lines.get(line(305))).toMatchObject({ LineStatus: 90, Remark: 'At the gate' });
});

test('picked parts that are reported without a network are those that no colleague has reported by then, also once a server that fails at first tells of them', async () => {
  const day = await begin({
    settings: UNCHECKED,
    prepare({ store }) {
      const lines = store.table('ServiceLine');
      const picked = { Qty: 5, OrderedQty: 5, ReportedPickQty: 5, ServiceAssignmentID: assignment(4) };
      // The new line is a copy of an existing one, and its key is spread last, as the copy brings
      // the old key with it. With 5 picked and nothing reported yet, the whole quantity is open
      // when the day starts.
      lines.save({ ...lines.get(line(302)), ...picked, PrimaryKey: line(950) });
    },
  });
  const { page, server, device } = day;
  const lines = server.store.table('ServiceLine');
  await report(page, 4, 'Repair notes', 'Leaks');
  await goHome(page);
  await choose(page, 4, 'Start work');
  await day.pass(3);
  device.setConnection('none');
  // While the device is offline, a colleague reports 3 of the 5. When the finish of the job is
  // sent, only the remaining 2 may be reported, whatever the device had counted before.
  lines.save({ PrimaryKey: line(950), UsedQty: 3, ReportedQty: 3 });
  await choose(page, 4, 'Finish work');
  const failure = { kind: 'error', status: 503, text: 'Busy' } as const;
  // The first three attempts to read the line fail. The app must go on asking and not fall back on
  // what it knew, because that would report 5 parts where 2 are left.
  server.failures.order({ on: 'GET /REST/ServiceLine/Get', record: line(950), times: 3, failure });
  device.setConnection('wifi');
  await day.pass(5);
  expect(lines.get(line(950))).toMatchObject({ UsedQty: 2, IsComplete: 1 });
  await openTab(page, 4, 'Material');
  await page.press('Edit');
  await page.see('2 is entered already');
});

test('hours that the office has approved outlast a reset without a network, which says so', async () => {
  const day = await begin();
  const { page, server, device } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  const own = () => reports.where({ ServiceAssignmentID: assignment(2) });
  await choose(page, 2, 'Start travel');
  await openTab(page, 2, 'Time');
  await reportHours(page, '5');
  await day.pass(3);
  await goHome(page);
  device.setConnection('none');
  for (const { PrimaryKey } of own()) reports.save({ PrimaryKey, Status: 90 });
  // Going back to "Assigned" gives up the hours of the job. The app still takes them for
  // unapproved, as the office's approval came after the connection was lost, so it can find this
  // out only later.
  await choose(page, 2, 'Back to "Assigned"');
  device.setConnection('wifi');
  await page.see('not deleted');
  await day.pass(5);
  // The approved hours are still the only ones of the job: they were neither deleted nor entered a
  // second time. The app then shows their real status instead of hiding them.
  expect(own()).toMatchObject([{ Status: 90 }]);
  await openTab(page, 2, 'Time');
  await page.see('Approved');
});

test.each([
  ['Material', 'SEAL-12', line(301)],
  ['Costs', 'PARKING', line(305)],
  ['Costs', 'PARKING', line(305), { MiscCostStatus: 30 }],
])(
  'a line of %s that the office has closed or approved outlasts its deletion without a network',
  async (tab, item, PrimaryKey, status: object = { LineStatus: 90 }) => {
    const day = await begin({ prepare: withoutRequests });
    const { page, server, device } = day;
    const lines = server.store.table('ServiceLine');
    await inTab(3, tab, item).open(page);
    // The form was opened with a network and showed a line that could be deleted. The status
    // changes only afterwards, so the technician deletes it without having seen that.
    device.setConnection('none');
    lines.save({ PrimaryKey, ...status });
    await page.press('Delete');
    await answerAll(page);
    device.setConnection('wifi');
    await page.press('Send');
    await page.see('not deleted');
    await day.pass(3);
    expect(lines.get(PrimaryKey)).toMatchObject(status);
    await page.see(item);
  },
);

/**
 * The approved values differ from what is typed in the tests below, 0.5 against 1.00 hours and 1
 * against 7 pieces. A correction that slips through is therefore visible in the quantity, even if
 * the status is kept.
 */
const APPROVED = [
  {
    what: 'hours',
    form: inTab(3, 'Time', 'Travel, hours'),
    entry: ['Travel time', '1.00'],
    record: ['ServiceAssignmentReportedTime', timeReport(1)],
    approved: { Status: 90, TravelTimeHrs: 0.5 },
  },
  {
    what: 'costs',
    form: inTab(3, 'Costs', 'PARKING'),
    entry: ['Quantity', '7'],
    record: ['ServiceLine', line(305)],
    approved: { MiscCostStatus: 30, UsedQty: 1 },
  },
] as const;
test.each(APPROVED)(
  '$what that are corrected without a network stay as the office has approved them meanwhile, and say so',
  async ({ form, entry, record: [table, PrimaryKey], approved }) => {
    const day = await begin({ prepare: withoutRequests });
    const { page, server, device } = day;
    const records = server.store.table(table);
    await form.open(page);
    device.setConnection('none');
    // Some of these forms open ready for typing and others have to be switched first, so Edit is
    // pressed only where it is offered.
    if (page.named('button', 'Edit')) await page.press('Edit');
    await page.enter(entry[0], entry[1]);
    await save(page);
    // The correction is already saved on the device when the office approves. It can be turned
    // down only when it is sent, which is when the message has to appear.
    records.save({ PrimaryKey, ...approved });
    device.setConnection('wifi');
    await page.press('Send');
    await day.pass(3);
    expect(records.get(PrimaryKey)).toMatchObject(approved);
    await page.see('The office has approved this meanwhile');

    await goHome(page); // by now he has seen the approval
    await form.open(page);
    if (page.named('button', 'Edit')) await page.press('Edit');
    await save(page);
    await page.press('Send');
    await day.pass(3);
    expect(records.get(PrimaryKey)).toMatchObject(approved);
  },
);

test.each(APPROVED)(
  '$what that the office has refused, and approved by itself since, take no correction, and their refusal is settled by Save alone',
  async ({ form, entry, record: [table, PrimaryKey], approved }) => {
    const { day, page, refuseNext, refused, openUnsent } = await beginRefusable(app, {
      prepare: withoutRequests,
    });
    const records = day.server.store.table(table);
    // It starts from the home page, so it works wherever the step before has ended. Without a
    // quantity the form is saved as it stands, which is how the test tells a bare Save from a
    // correction.
    const saveAndSend = async (quantity?: string) => {
      await goHome(page);
      await form.open(page);
      if (page.named('button', 'Edit')) await page.press('Edit');
      if (quantity) await page.enter(entry[0], quantity);
      await save(page);
      if (page.named('button', 'Send')) await page.press('Send');
      await day.pass(3);
    };
    refuseNext(table);
    await saveAndSend('3');
    records.save({ PrimaryKey, ...approved });
    // The first round enters a new quantity, the second only saves. In both, the one refusal
    // remains and the approved values stay, so repeating the save settles nothing as long as the
    // old change is still waiting.
    for (const quantity of [entry[1], undefined]) {
      await saveAndSend(quantity);
      await page.see('The office has approved this meanwhile');
      expect([refused(), records.get(PrimaryKey)]).toMatchObject([[expect.anything()], approved]);
    }
    await openUnsent('0004000103', 3);
    await page.press('Undo change');
    await answerAll(page);
    // The waiting change has now been undone. A Save with nothing entered clears the refusal and
    // leaves the office's values untouched.
    await saveAndSend();
    expect([refused(), records.get(PrimaryKey)]).toMatchObject([[], approved]);
  },
);

test("after a start today's running job is on top, not yesterday's whose order the office has closed", async () => {
  const { page } = await begin({
    isModern: true,
    prepare({ store }) {
      store
        .table('ServiceAssignmentElement')
        .save({ PrimaryKey: element(6), Status: StatusType.WorkStarted });
      // The order is not known by its key here, so it is found through the job that belongs to it.
      // Closing the order while the element stays started gives a job that looks as if it were
      // running.
      const job = store.table('ServiceAssignment').get(assignment(6));
      store.table('ServiceOrderHead').save({ PrimaryKey: String(job?.ServiceOrderHeadID), Status: 90 });
    },
  });
  await page.until('card', () => cardOf(page, assignment(3)));
});

test('hours that the office has approved meanwhile are not handed in again', async () => {
  const keys = [timeReport(1), timeReport(3)];
  const day = await begin({
    settings: UNCHECKED,
    prepare({ store }) {
      for (const PrimaryKey of keys)
        store.table('ServiceAssignmentReportedTime').save({ PrimaryKey, ServiceAssignmentID: assignment(4) });
    },
  });
  const { page, server, device } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  await report(page, 4, 'Repair notes', 'Leaks');
  await goHome(page);
  // The hours are read once with a network and are known on the device as not approved. Finishing
  // the job offline then marks both of them to be handed in.
  await openTab(page, 4, 'Time');
  await goHome(page);
  await choose(page, 4, 'Start work');
  await day.pass(3);
  device.setConnection('none');
  await choose(page, 4, 'Finish work');
  reports.save({ PrimaryKey: timeReport(1), Status: 90, ForApproval: 0 });
  device.setConnection('wifi');
  await day.pass(5);
  // The first report was approved meanwhile and must keep its 0. The second was left alone by the
  // office and has to become 1, which shows that the handing in took place at all.
  expect(keys.map((key) => reports.get(key)?.ForApproval)).toEqual([0, 1]);
});

test('a cost that was submitted can still be deleted', async () => {
  const day = await begin({ features: { UseTkw402MiForMiscCost: true }, prepare: withoutRequests });
  const { page, server } = day;
  const costs = server.store.table('ServiceMiscCostLine');
  // The status is set before the form is opened, so the app knows it when the technician deletes
  // the cost. In the test of closed lines above, the status changes behind his back.
  costs.save({ PrimaryKey: line(351), MiscCostStatus: 30 });
  await inTab(3, 'Costs', 'PARKING').open(page);
  await page.press('Delete');
  await answerAll(page);
  await page.press('Send');
  await answerAll(page);
  await day.pass(3);
  expect(costs.get(line(351))).toBeUndefined();
});

test('a correction that has arrived before the office approved the hours counts, though its answer was lost', async () => {
  const day = await begin({ prepare: withoutRequests });
  const { page, server } = day;
  const reports = server.store.table('ServiceAssignmentReportedTime');
  let isLost = false;
  day.network = async (request, send) => {
    // The correction is passed on first, so it is stored before the approval is written and the
    // answer is dropped. The app sees a failure and must find out that its value had already
    // arrived, instead of reporting a conflict.
    const answer = await send(request);
    if (isLost || !request.url.includes('ReportedTime/Update')) return answer;
    isLost = true;
    reports.save({ PrimaryKey: timeReport(1), Status: 90 });
    throw new TypeError('Failed to fetch');
  };
  await inTab(3, 'Time', 'Travel, hours').open(page);
  if (page.named('button', 'Edit')) await page.press('Edit');
  await page.enter('Travel time', '1.00');
  await save(page);
  await page.press('Send');
  await answerAll(page);
  await day.pass(3);
  // The flag is checked too, because without a lost answer the value 1 would prove nothing about
  // this case.
  expect([isLost, reports.get(timeReport(1))?.TravelTimeHrs]).toEqual([true, 1]);
  expect(page.text()).not.toContain('The office has approved this meanwhile');
});

test.each([
  {
    what: 'new hours',
    table: 'ServiceAssignmentReportedTime',
    ofOffice: { LaborRunTimeHrs: 4 },
    enter: async (page: Page) => {
      await openTab(page, 2, 'Time');
      await reportHours(page, '5');
    },
  },
  {
    what: 'a part',
    table: 'ServiceLine',
    ofOffice: { ReportedQty: 1 },
    enter: async (page: Page) => {
      await openTab(page, 3, 'Material');
      await page.press('Edit');
      await page.enter('Used, SEAL-12', '1');
      await page.press('Save');
    },
  },
  {
    what: 'a receipt',
    table: 'DistributionOrderLine',
    ofOffice: { DeliveryNote: 'D-1' },
    enter: async (page: Page) => {
      await goTo(page, 'Receiving');
      await page.press('Transfer 8001 | 10');
      await page.press('Edit');
      await page.enter('Received now', '5');
      await save(page);
    },
  },
] as const)(
  '$what that the office works on before the app hears that it has arrived is not sent again',
  async ({ table, ofOffice, enter }) => {
    const day = await begin({ prepare: withoutRequests });
    const { page, server } = day;
    const sent: string[] = [];
    day.network = async (request, send) => {
      const isChange = request.method === 'POST' && request.url.includes(`/${table}/`);
      const body = isChange ? await request.clone().text() : '';
      const answer = await send(request);
      // A request that is no change of this table is passed through and not noted. Only the first
      // change loses its answer; later ones are noted and answered as usual.
      if (!isChange || sent.push(body) > 1) return answer;
      // The key of a new record is not known to the test, so it is taken from the message itself.
      // The office then changes that record, which no longer looks exactly as the app has sent it.
      const [, PrimaryKey = ''] = /"PrimaryKey":"([^"]+)"/.exec(body) ?? [];
      server.store.table(table).save({ PrimaryKey, ...ofOffice });
      throw new TypeError('Failed to fetch');
    };
    await enter(page);
    await answerAll(page);
    if (page.named('button', 'Send')) await page.press('Send');
    await answerAll(page);
    await day.pass(3);
    // Further messages are allowed as long as they differ. The same one twice would mean that the
    // app took the office's change as a sign that its own had not arrived.
    expect(sent.filter((body) => body === sent[0])).toHaveLength(1);
  },
);
