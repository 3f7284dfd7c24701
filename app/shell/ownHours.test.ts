// Time that is reported by itself on a job that the technician shares with a colleague, or with his own second device.
import { assignment, element, elementValue, timeReport } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import { easySettings } from 'tavrin-server/data/settings';
import { statusFlow, statusList } from 'tavrin-server/data/statusFlow';
import type { DemoServer } from 'tavrin-server/server';
import type { Fields } from 'tavrin-server/store/Table';
import { expect, test } from 'vitest';
import { Day, type Options } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import { choose, goHome, openTab, refresh, save } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

/**
 * Settings are given as strings, so a switch reads 'true' or 'false'. Tests spread this set into
 * their own settings where hours have to come from status changes alone, with nobody filling in a
 * time line.
 */
const AUTOMATIC = { autoreporttime: 'true', timereportstravellabor: 'true' };
const UNSIGNED = { techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' };
const { Accepted, ArrivedOnSite, Rejected, TravelStarted, WorkApprovedByCustomer, WorkStarted, WorkStopped } =
  statusList;

/**
 * Loaded once, before any test is registered, and shared by all of them. What differs between
 * tests lives in the Day that each one begins for itself.
 */
const app = await loadApp();

/** Notes at the office that somebody has given an element of the job a status now. */
function noteStatus({ server, device }: Day, job: number, elementId: string, change: Fields): void {
  // A fresh key makes this a new entry beside the earlier ones, dated by the device's clock, so
  // the calls to day.pass before it decide its time. It leaves the element's own Status as it is:
  // a test in which the office or another device changes the technician's element saves that
  // separately. As change is spread last, it would win over the fields above.
  server.store.table('ServiceAssignmentTime').save({
    PrimaryKey: server.newId(),
    ServiceAssignmentID: assignment(job),
    ServiceAssignmentElementID: elementId,
    UpdateDATE: device.now,
    ...change,
  });
}
/** Puts a colleague on job 2, who has an element of his own there, and gives that a status. */
function joinedBy({ server }: Day, Status: number): string {
  // The colleague's element is a copy of the technician's, so it stays on the same job. Key,
  // number, user and status must come after the spread, or the copied values would win and the
  // technician's own element would be overwritten. The key is returned for noteStatus, because no
  // entry with a time is written here.
  const elements = server.store.table('ServiceAssignmentElement');
  const PrimaryKey = server.newId();
  elements.save({ ...elements.get(element(2)), PrimaryKey, ElementNumber: 2, CRMUserID: jonas, Status });
  return PrimaryKey;
}

/**
 * Dates are in milliseconds. Rounding lets a report that lasts some seconds more or less still
 * count as whole minutes: 3,600,000 ms gives 60, and 1,790,000 ms gives 30.
 */
const minutesOf = ({ ActualStartDATE, ActualFinishDATE }: Fields): number =>
  Math.round((Number(ActualFinishDATE) - Number(ActualStartDATE)) / 60_000);

/** Job 5 needs nothing more to be finished. */
function letFinish(server: DemoServer): void {
  // Both the element value and the filed report are put in place beforehand, so that tests of job
  // 5 can go straight to finishing it and look at the hours only.
  const values = server.store.table('ServiceAssignmentElementValue');
  values.save({ PrimaryKey: elementValue(305), ReportedValue: '5' });
  fileReport(server, 5);
}

/** Lets other statuses follow than the demo's office does. */
const letFollow = (flow: typeof statusFlow) => (day: Day) => {
  // Only the answer about the status flow is made up; other requests go on to the server. The
  // merge is by status: one named in flow gets its whole list replaced, the rest keep the demo's.
  // With { TravelStarted: ['WorkCompleted'] }, travel can be followed by nothing but completion.
  day.network = day.usualNetwork = async (request, send) =>
    request.url.includes('/ServiceAssignment/StatusFlow')
      ? Response.json({ ...statusFlow, ...flow })
      : send(request);
};

// The colleague's hour of work lies on the same job as the declined element. If it were taken for
// the technician's own, declining would turn those 60 minutes into a report.
test('whoever declines a job on which a colleague works reports no hours for it', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: AUTOMATIC });
  const { store } = day.server;
  noteStatus(day, 2, joinedBy(day, WorkStarted), { CRMUserID: jonas, Status: WorkStarted });
  await day.pass(60);
  await choose(day.page, 2, 'Decline');
  await day.pass(5);
  // Shows that the refusal has reached the office. Without this check, the empty list below could
  // also mean that nothing had been sent yet.
  expect(store.table('ServiceAssignmentElement').get(element(2))?.Status).toBe(Rejected);
  const reports = store.table('ServiceAssignmentReportedTime').where({ ServiceAssignmentID: assignment(2) });
  expect(reports).toEqual([]);
});

// Both rows note travel by the colleague, but on different elements: first on one of his own, then
// on the very element that the technician now has. The second shows that the element alone does
// not tell whose time it is; the user of the entry counts too.
test.each([
  ['is still on his way', (day: Day) => joinedBy(day, TravelStarted)],
  ['was on his way before he had the job', () => element(2)],
])('whoever starts work reports no travel, though a colleague %s', async (_, elementOf) => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: AUTOMATIC });
  // Noted 30 minutes before the technician starts, so travel wrongly taken from it would have a
  // length and appear as a second row beside the labor.
  noteStatus(day, 2, elementOf(day), { CRMUserID: jonas, Status: TravelStarted });
  await day.pass(30);
  await choose(day.page, 2, 'Start work');
  await openTab(day.page, 2, 'Time');
  const rows = day.page.all('[data-row]').map((row) => day.page.text(row));
  expect(rows).toEqual([expect.stringContaining('Labor')]);
});

// Travel starts at 8:00, the colleague arrives at 8:10, and the office sets the element back to
// accepted at 9:00. The report has to run to 9:00; an end at 8:10 would mean that the colleague's
// arrival was used.
test('travel that the office ends, as it gives the job out anew, does not end with the arrival of a colleague', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: easySettings });
  await choose(day.page, 2, 'Start travel');
  await day.pass(10);
  noteStatus(day, 2, joinedBy(day, ArrivedOnSite), { CRMUserID: jonas, Status: ArrivedOnSite });
  await day.pass(50);
  const change = { CRMUserID: mara, Status: Accepted };
  // The office's change takes two writes: the status of the element itself, and the dated entry
  // from which the end of the travel can be told.
  day.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), ...change });
  noteStatus(day, 2, element(2), change);
  await refresh(day, 5);
  await openTab(day.page, 2, 'Time');
  await day.page.see('January 5, 2026 8:00 AM | January 5, 2026 9:00 AM');
});

// Work starts at 8:00, the colleague signs off at 9:00, and the technician's own element is
// completed 120 minutes later. The expected end is therefore 11:00, not 9:00.
test('work that goes on after a colleague has signed off his part ends as the office completes the job', async () => {
  const features = { SyncCompletedStatusFromK8: true };
  const day = await Day.begin(1, app, { screen: 'tablet', settings: AUTOMATIC, features });
  await choose(day.page, 2, 'Start work');
  await day.pass(60);
  const Status = WorkApprovedByCustomer;
  noteStatus(day, 2, joinedBy(day, Status), { CRMUserID: jonas, Status });
  await day.pass(120);
  day.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), Status });
  noteStatus(day, 2, element(2), { CRMUserID: mara, Status });
  await refresh(day, 5);
  await openTab(day.page, 2, 'Time');
  await day.page.see('January 5, 2026 8:00 AM | January 5, 2026 11:00 AM');
});

// The start at 8:00 is the technician's own, and the proposed end is the present, 30 + 20 minutes
// later. Had the colleague's start at 8:30 been used, the proposal would begin there.
test('a new report proposes the time of the technician, whatever a colleague has begun since', async () => {
  const settings = { usehourfortimereporting: 'false' };
  const day = await Day.begin(1, app, { screen: 'tablet', settings });
  const { page } = day;
  await choose(day.page, 2, 'Start work');
  await day.pass(30);
  noteStatus(day, 2, joinedBy(day, WorkStarted), { CRMUserID: jonas, Status: WorkStarted });
  await day.pass(20);
  await openTab(page, 2, 'Time');
  await page.press('Add');
  await page.see('8:50 AM');
  expect(page.text()).toMatch(/Start\D+5, 2026 8:00 AM\D+5, 2026 8:50 AM/);
});

test("whoever is about to delete a colleague's hours reads whose they are", async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    // Only the first report is given to the colleague. The second stays as the demo has it, so
    // that the two questions can be compared.
    prepare: ({ store }) =>
      store
        .table('ServiceAssignmentReportedTime')
        .save({ PrimaryKey: timeReport(1), TechnicianCRMUserID: jonas }),
  });
  const { page } = day;
  await openTab(page, 3, 'Time');
  for (const [report, name] of [
    [1, 'Jonas Berg'],
    [2, ''],
  ] as const) {
    await page.tap('report', () => page.all(`[data-row="${timeReport(report)}"] button`)[0]);
    await page.press('Delete');
    // The whole text of the page is compared, not a part of it, so a name too many fails as well
    // as a missing one.
    expect(page.text()).toBe(`ConfirmationDelete this line?${name}NoYes`);
    // Answering No keeps the line, and Back leaves the report, so that the next round finds its
    // row in the list again.
    await page.press('No');
    await page.press('Back');
  }
});

test.each([true, false])(
  'work that is begun on one device and stopped on another is reported once (agenda refreshed: %s)',
  async (isRefreshed) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      settings: { ...AUTOMATIC, seviceerrorreport: 'false' },
      prepare: letFinish,
    });
    const { server, device } = day;
    // Taken before the work starts, so that the report of the other device covers the same hour as
    // the one this device might make: from here to 60 minutes later.
    const begun = device.now;
    await choose(day.page, 5, 'Start work');
    await day.pass(60);
    // What his other device sends when he stops the work there, with the hour that it has made of that.
    const change = { Status: WorkStopped, CRMUserID: mara };
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), ...change });
    noteStatus(day, 5, element(5), change);
    const reports = server.store.table('ServiceAssignmentReportedTime');
    reports.save({
      PrimaryKey: server.newId(),
      ServiceAssignmentID: assignment(5),
      TechnicianCRMUserID: mara,
      TimeReportLineType: 32,
      AutoReporting: 1,
      Status: 10,
      ActualStartDATE: begun,
      ActualFinishDATE: device.now,
    });
    // The unrefreshed case goes on to finish the work without asking for the agenda first,
    // although the office already has the stop and its hour. Neither case may add a second report.
    if (isRefreshed) await refresh(day, 3);
    await choose(day.page, 5, 'Finish work');
    await day.pass(5);
    expect(reports.where({ ServiceAssignmentID: assignment(5), TimeReportLineType: 32 })).toHaveLength(1);
  },
);

/** The technician's phone and laptop, both with job 5. */
async function onTwoDevices(features: Options['features'] = {}) {
  // The phone comes first because its server, already prepared, is handed to the laptop. Both then
  // work on one store, and what one device sends can reach the other by a refresh.
  const phone = await Day.begin(1, app, {
    features,
    settings: { ...easySettings, ...UNSIGNED, timereportstravellabor: 'true', inspectionsSkillCodes: '' },
    prepare(server) {
      letFinish(server);
      const elements = server.store.table('ServiceAssignmentElement');
      elements.save({ PrimaryKey: element(5), Status: statusList.Accepted });
    },
  });
  const { server } = phone;
  const laptop = await Day.begin(2, app, { screen: 'tablet', server });
  return {
    ...{ phone, laptop },
    // The devices take turns minute by minute. Letting one live through the whole span before the
    // other would put them up to an hour apart, and the order of their messages would no longer be
    // that of two devices used side by side.
    async pass(minutes: number): Promise<void> {
      for (let minute = 0; minute < minutes; minute++) for (const day of [phone, laptop]) await day.pass(1);
    },
    // Empty fields select everything of job 5 in that table, so a count also catches surplus
    // reports of another type.
    atOffice: (table: 'ServiceAssignmentReportedTime' | 'ServiceLine', fields: Fields) =>
      server.store.table(table).where({ ServiceAssignmentID: assignment(5), ...fields }),
  };
}

// The phone knows the start and the laptop the pause, and either could make a report of the 60
// minutes. The phone is refreshed after the pause and again before signing off, which gives it two
// occasions to hand the hour in once more.
test('work that is begun on one device and paused on another is handed in once', async () => {
  const { phone, laptop, pass, atOffice } = await onTwoDevices();
  await choose(phone.page, 5, 'Start work');
  await pass(60);
  await refresh(laptop);
  await choose(laptop.page, 5, 'Pause work');
  await refresh(phone);
  await choose(laptop.page, 5, 'Finish work');
  await pass(2);
  await refresh(phone);
  await choose(phone.page, 5, 'Sign off the job');
  await pass(5);
  expect(atOffice('ServiceAssignmentReportedTime', {})).toHaveLength(1);
});

test('travel that is begun on one device ends with the arrival on another, and the work there is handed in', async () => {
  const { phone, laptop, pass, atOffice } = await onTwoDevices({ SyncCompletedStatusFromK8: true });
  await choose(phone.page, 5, 'Start travel');
  await pass(20);
  await refresh(laptop);
  for (const [step, minutes] of [
    ['Arrive on site', 5],
    ['Start work', 60],
    ['Pause work', 2],
  ] as const) {
    await choose(laptop.page, 5, step);
    await pass(minutes);
  }
  await refresh(phone);
  for (const step of ['Finish work', 'Sign off the job']) await choose(phone.page, 5, step);
  await pass(2);
  await refresh(laptop);
  await pass(5);
  // Travel comes to the 20 minutes passed and one more before the laptop arrives. The 5 minutes on
  // site belong to neither report, and labor runs the 60 minutes from start to pause.
  expect(atOffice('ServiceAssignmentReportedTime', {}).map(minutesOf)).toEqual([21, 60]);
});

// The phone begins an hour before the laptop but cannot tell anyone. Only the laptop's 60 minutes
// may reach the office; once the phone is connected again, its own time remains there as a draft.
test('work that is begun without a network, and done on another device, is handed in once', async () => {
  const { phone, laptop, pass, atOffice } = await onTwoDevices({ SyncCompletedStatusFromK8: true });
  phone.device.setConnection('none');
  await choose(phone.page, 5, 'Start work');
  await pass(60);
  await choose(laptop.page, 5, 'Start work');
  await pass(60);
  for (const step of ['Finish work', 'Sign off the job']) await choose(laptop.page, 5, step);
  await pass(2);
  phone.device.setConnection('wifi');
  await refresh(phone, 5);
  expect(atOffice('ServiceAssignmentReportedTime', {}).map(minutesOf)).toEqual([60]);
  await phone.page.see('1 Saved as draft'); // what he did before is his to correct
});

test.each(['phone', 'laptop'] as const)(
  'a cost and travel of the laptop are handed in once the phone has signed off the job: arrived by %s',
  async (arriving) => {
    // Kept whole as well as taken apart, so that the row's name can pick the device that arrives.
    const devices = await onTwoDevices();
    const { phone, laptop, pass, atOffice } = devices;
    await choose(laptop.page, 5, 'Start travel');
    await openTab(laptop.page, 5, 'Costs');
    await laptop.page.press('Add');
    await laptop.page.pick('Item number', 'PARKING');
    await laptop.page.enter('Quantity', '2');
    await save(laptop.page);
    await goHome(laptop.page);
    await pass(20);
    await refresh(phone);
    await choose(devices[arriving].page, 5, 'Arrive on site');
    await pass(2);
    await refresh(phone);
    await choose(phone.page, 5, 'Start work');
    await pass(10);
    await refresh(laptop);
    for (const step of ['Finish work', 'Sign off the job']) await choose(phone.page, 5, step);
    await pass(2);
    await refresh(laptop);
    await pass(5);
    expect(atOffice('ServiceAssignmentReportedTime', { TimeReportLineType: 42 })).toHaveLength(1);
    // Matching against a list of one also checks the count: the cost must be there once, and
    // submitted.
    expect(atOffice('ServiceLine', { ProductNo: 'PARKING' })).toMatchObject([{ SubmitForApproval: 1 }]);
  },
);

test('no load of the agenda asks the server about the draft of a job that is signed off', async () => {
  const day = await Day.begin(1, app, {});
  const { page, server } = day;
  await openTab(page, 3, 'Time');
  await page.press('Add');
  await page.pick('Type', 'Labor, hours');
  await page.enter('Labor time', '5');
  await page.press("Save as draft, don't send yet");
  await save(page);
  await goHome(page);
  const status = { PrimaryKey: element(3), Status: statusList.WorkApprovedByCustomer };
  server.store.table('ServiceAssignmentElement').save(status);
  // Brings the signed-off status to the device before recording starts. Only the requests of the
  // next refresh are then judged.
  await refresh(day);
  const asked: string[] = [];
  day.network = (request, send) => {
    asked.push(request.url);
    return send(request);
  };
  await refresh(day);
  expect(asked.filter((address) => address.includes('/ServiceLine/'))).toEqual([]);
});

const HOUR_MS = 3_600_000;

// The start lies the given hours before 8:00 on January 5: two hours give 6:00 AM, and 70 give
// 10:00 AM on January 2. The short span is proposed and handed in as 2 h, also without a network.
// For the long one the technician is asked to enter the start, and nothing is reported.
test.each<[hours: number, step: string, connection: 'wifi' | 'none', asked: string, reported: number[]]>([
  [2, 'Finish work', 'wifi', 'Labor, start and finish | January 5, 2026 6:00 AM | 2 h', [2]],
  [2, 'Finish work', 'none', 'Labor, start and finish | January 5, 2026 6:00 AM | 2 h', [2]],
  [2, 'Sign off the job', 'wifi', 'Labor, start and finish | January 5, 2026 6:00 AM | 2 h', [2]],
  [70, 'Finish work', 'wifi', 'It has been running since January 2, 2026 10:00 AM. Enter its start', []],
])(
  'work that another device has begun %s h ago is named before it is handed in ("%s", network: %s)',
  async (hours, step, connection, asked, reported) => {
    const day = await Day.begin(1, app, {
      screen: 'phone',
      settings: { ...AUTOMATIC, ...UNSIGNED, hidedatepickeronstatuschange: 'true' },
      features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
      wakeUp: letFollow({ WorkStarted: ['WorkCompleted', 'WorkApprovedByCustomer'] }),
      prepare(server) {
        letFinish(server);
        // Date.UTC carries hours below zero over into earlier days: 8 - 70 is -62, which is 62
        // hours before midnight of January 5.
        const StatusChangeDATE = Date.UTC(2026, 0, 5, 8 - hours);
        const elements = server.store.table('ServiceAssignmentElement');
        elements.save({ PrimaryKey: element(5), Status: WorkStarted, StatusChangeDATE });
      },
    });
    // Set only after the day has begun, so that the app has started with its usual connection. It
    // is restored below, since the report must reach the office before it can be counted.
    day.device.setConnection(connection);
    expect((await choose(day.page, 5, step)).join()).toContain(asked);
    day.device.setConnection('wifi');
    await day.pass(5);
    const reports = day.server.store.table('ServiceAssignmentReportedTime');
    const handedIn = reports.where({ ServiceAssignmentID: assignment(5) });
    expect(
      handedIn.map((each) => (Number(each.ActualFinishDATE) - Number(each.ActualStartDATE)) / HOUR_MS),
    ).toEqual(reported);
  },
);

// Each step is followed by 30 minutes, so the one report of the row's type must last 30. Start
// work, Defer, Accept, Finish work: labor ends with Defer at 8:30, and finishing later from the
// accepted status adds no second line. In the row with Arrive on site, the labor at its end is
// left out, as only type 42 is counted there.
test.each<[steps: readonly string[], flow: typeof statusFlow, lineType: number]>([
  [['Start travel', 'Finish work', 'Sign off the job'], { TravelStarted: ['WorkCompleted'] }, 42],
  [['Start work', 'Sign off the job'], { WorkStarted: ['WorkApprovedByCustomer'] }, 32],
  [
    ['Start work', 'Start travel back', 'Arrive at depot', 'Sign off the job'],
    { WorkStarted: ['TravelBackStarted'] },
    32,
  ],
  [['Start travel', 'Arrive on site', 'Defer', 'Accept', 'Start work', 'Finish work'], {}, 42],
  [['Start work', 'Defer', 'Accept', 'Finish work'], { Accepted: ['WorkStarted', 'WorkCompleted'] }, 32],
])('time ends with the next status, whichever the office lets follow: %j', async (steps, flow, lineType) => {
  const ofJob = { ServiceAssignmentID: assignment(5) };
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: {
      ...{ autoreporttime: 'true', inspectionsSkillCodes: '', enableMandatoryMeterReport: 'false' },
      ...UNSIGNED,
    },
    prepare(server) {
      const { store } = server;
      fileReport(server, 5);
      store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), Status: statusList.Accepted });
      const values = store.table('ServiceAssignmentElementValue');
      // Every value is filled, not just the one that letFinish sets, so that no open entry stands
      // in the way of whichever steps a row takes.
      for (const { PrimaryKey } of values.all()) values.save({ PrimaryKey, ReportedValue: '0' });
    },
    wakeUp: letFollow(flow),
  });
  for (const step of steps) {
    await choose(day.page, 5, step);
    await day.pass(30);
  }
  await day.pass(10);
  const reports = day.server.store
    .table('ServiceAssignmentReportedTime')
    .where({ ...ofJob, TimeReportLineType: lineType });
  expect(reports.map(minutesOf)).toEqual([30]);
});
