// Work that the office withdraws or plans anew while the technician has it. Once he has confirmed that, the server cancels
// all that it has of the job: what was entered for the new version must not be among it.
import { assignment, element, elementValue, other } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import { ask } from 'tavrin-server/testing/ask';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import {
  answerAll,
  cardOf,
  choose,
  goHome,
  goTo,
  openTab,
  printWorkOrder,
  refresh,
  reportHours,
  tapJob,
  tapStatus,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';

/**
 * Key of job 3. The tests that look at ERP requests filter by it, so entries made for another job
 * do not count there.
 */
const JOB = assignment(3);
const CANCEL = '/Transaction/Cancel';
/**
 * These are values of `RequestStatus` in the ERP log. They are not statuses of a job or an
 * element, which come from `statusList`.
 */
const [SENT, COMPLETED, CANCELLED] = [2, 3, 6];

/**
 * The app is loaded once for the whole file. Each test begins a `Day` of its own, so what one test
 * stores or enters is not handed on through a shared day.
 */
const app = await loadApp();

/** The statuses that an element was given at the office. */
const arrived = ({ server }: Day, key: string) =>
  server.store
    .table('ServiceAssignmentTime')
    .where({ ServiceAssignmentElementID: key })
    .map(({ Status }) => Status);

test.each([false, true])(
  'the status of a job that was planned anew changes once that is confirmed, and arrives (modern look: %s)',
  async (isModern) => {
    const day = await Day.begin(1, app, { isModern });
    await tapStatus(day.page, 12);
    await day.page.see('planned this job anew');
    await day.page.press('Confirm');
    // The choice of statuses is there again as soon as the notice is confirmed, so this presses
    // the next status directly and does not tap the job's status a second time.
    await day.page.press('Start travel');
    await answerAll(day.page);
    await choose(day.page, 12, 'Arrive on site');
    await tapJob(day.page, 12);
    await day.page.idle();
    expect(day.page.text()).not.toContain('planned this job anew');
    await goHome(day.page);
    await choose(day.page, 12, 'Start work');
    await day.pass(2);
    // `arrayContaining` asks that the three statuses are among the rows. It passes with further
    // rows and does not check the order.
    expect(arrived(day, element(12))).toEqual(expect.arrayContaining([141, 144, 145]));
  },
);

test.each([
  ['has chosen a status that waits', 2, true],
  ['has entered nothing', 12, false],
])(
  'the notice of a new plan asks for a status again only if one is lost with it: the technician %s',
  async (_, job, isLost) => {
    const day = await Day.begin(1, app, {});
    // Only the first row leaves a status waiting. Job 12 is left alone, so the notice has nothing
    // to report as lost there.
    if (isLost) await choose(day.page, job, 'Start travel');
    day.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(job), NewVersion: 1 });
    await refresh(day);
    await tapStatus(day.page, job);
    await day.page.see('planned this job anew');
    // Comparing with `isLost` tests both directions: the sentence must be there in the first case
    // and must be missing in the second.
    expect(day.page.text().includes('was not sent. Choose it again.')).toBe(isLost);
  },
);

// The first case moves the start from 9:30 to 10:30 and the finish from 10:30 to 11:30, so the job
// still takes one hour. Its pattern wants the button text "Confirm" right after the old start,
// which leaves no room for a line about the finish. The second case moves only the finish, from
// 10:30 AM to 6:30 PM, and so that line must appear. Months count from 0 in `Date.UTC`, so 0 is
// January.
test.each([
  [
    'its start, with which its finish has moved',
    {
      AssignmentPlannedStartDATE: Date.UTC(2026, 0, 5, 10, 30),
      AssignmentPlannedFinishDATE: Date.UTC(2026, 0, 5, 11, 30),
    },
    / 10:30 AM, instead of .+ 9:30 AMConfirm/,
  ],
  [
    'its length alone',
    { AssignmentPlannedFinishDATE: Date.UTC(2026, 0, 5, 18, 30) },
    /anew: .+ leaks at the shaft Planned finish: .+ 6:30 PM, instead of .+ 10:30 AM/,
  ],
  ['nothing of its time and place', {}, /time and place are as before/],
])('the notice of a new plan says that it has changed %s', async (_, changes, words) => {
  const day = await Day.begin(1, app, {});
  // The third case spreads an empty object: the version is new, but no time is saved with it, and
  // the notice has to say just that.
  day.server.store.table('ServiceAssignment').save({ PrimaryKey: assignment(2), NewVersion: 1, ...changes });
  // After the second reading the device has already seen the new times once. The notice must still
  // compare them with the plan from before, not with themselves.
  await refresh(day);
  await refresh(day); // the list goes on telling of it
  await tapStatus(day.page, 2);
  await day.page.see('planned this job anew');
  expect(day.page.text()).toMatch(words);
});

test('a job that opens with a new plan says what has changed, though the agenda was read before that', async () => {
  // The agenda is read while the day begins, before the office saves the new start. There is no
  // `refresh` afterwards, so opening the job is what has to bring the news and still find the old
  // time to compare it with.
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const start = { AssignmentPlannedStartDATE: Date.UTC(2026, 0, 5, 10, 30) };
  day.server.store.table('ServiceAssignment').save({ PrimaryKey: assignment(2), NewVersion: 1, ...start });
  await tapJob(day.page, 2);
  await day.page.see('planned this job anew');
  expect(day.page.text()).toMatch(/ 10:30 AM, instead of .+ 9:30 AM/);
});

test('the notice of a new plan says only when the job starts, where this device has shown no other plan', async () => {
  const day = await Day.begin(1, app, {});
  await refresh(day);
  await tapStatus(day.page, 12);
  await day.page.see('planned this job anew');
  // The lookahead refuses the word "before" anywhere later on the same line, so the notice may
  // neither name an old time nor claim that nothing has changed.
  expect(day.page.text()).toMatch(/Planned start: .+ 3:30 PM(?!.*before)/);
});

test.each(['wifi', 'none'])(
  'a job that was withdrawn takes no status, and leaves the agenda once that is confirmed (%s)',
  async (connection) => {
    const day = await Day.begin(1, app, {});
    await day.pass(2);
    // The connection is set after the day has run for a while and before the job is touched. With
    // "none", the confirmation has to take the card away without an answer from the server.
    day.device.setConnection(connection);
    await tapStatus(day.page, 11);
    await day.page.see('taken this job back');
    await day.page.press('Confirm');
    // The card need not be gone in the moment of the press, so the test waits for that and only
    // then looks for leftover buttons.
    await day.page.until('end of its card', () => !cardOf(day.page, assignment(11)));
    expect(day.page.named('button', 'Start travel')).toBeUndefined();
  },
);

test('a job that was withdrawn does not come back with a list from before the office heard that it is known', async () => {
  const day = await Day.begin(1, app, {});
  const { page, device } = day;
  await day.pass(2);
  device.setConnection('none');
  await tapStatus(page, 11);
  await page.see('taken this job back');
  await page.press('Confirm');
  await page.until('end of its card', () => !cardOf(page, assignment(11)));
  // A short spell of network lets the device exchange data with the server, then it is cut again.
  // What `goHome` shows afterwards can only come from what the device holds, and the withdrawn job
  // must not be in it.
  device.setConnection('wifi');
  await day.pass(1);
  device.setConnection('none');
  await tapJob(page, 3);
  await goHome(page);
  await page.idle();
  expect(cardOf(page, assignment(11))).toBeUndefined();
});

test('a job that is given back and withdrawn once more is told of again, also by a clock that was set back', async () => {
  const day = await Day.begin(1, app, {});
  const { page, device, server } = day;
  const [elements, operations] = ['ServiceAssignmentElement', 'ServiceAssignment'].map((name) =>
    server.store.table(name),
  );
  await day.pass(2);
  // The first round confirms the withdrawal and prepares the next one. The second round only
  // proves that the same notice comes again, and leaves the loop before it would prepare a third.
  for (const isAgain of [false, true]) {
    await tapStatus(page, 11);
    await page.see('taken this job back');
    await page.press('Confirm');
    await page.until('end of its card', () => !cardOf(page, assignment(11)));
    if (isAgain) break;
    await day.pass(2);
    // The device's clock goes back by one hour (3,600,000 ms), so the second withdrawal is met at
    // an earlier device time than the first confirmation. A rule that simply trusted the later
    // time would keep the job hidden.
    device.now -= 3_600_000;
    elements?.save({ PrimaryKey: element(11), Status: statusList.Accepted });
    // The job is first given back and then withdrawn once more, with a reading of the agenda after
    // each step. The card has to be there both times: a withdrawn job stays visible until its
    // notice is confirmed.
    for (const Status of [20, 98]) {
      operations?.save({ PrimaryKey: assignment(11), Status });
      await refresh(day);
      expect(cardOf(page, assignment(11))).toBeDefined();
    }
  }
});

test('a signature for several jobs comes after the news about each of them', async () => {
  const day = await Day.begin(1, app, {});
  const { page } = day;
  // Job 12 has a new plan from the start of the day, as the tests above show, while job 2 has
  // none. Choosing both makes sure that the signature waits for the news even if only one of the
  // jobs has any.
  for (const job of [2, 12])
    await page.tap('circle', () => page.all('button.circle', cardOf(page, assignment(job)))[0]);
  await page.tap('signature', () => page.all('#multiple-technician-sign-off')[0]);
  await page.see('planned this job anew');
});

/**
 * Enters a reading through the job's own tab, answers whatever is asked on saving, and ends on the
 * agenda, where the next helper expects to begin.
 */
async function readMeter(page: Page, job: number, value: string): Promise<void> {
  await openTab(page, job, 'Meters');
  await page.press('Edit');
  await page.enter('Reading now, Operating hours', value);
  await page.press('Save');
  await answerAll(page);
  await goHome(page);
}

/** Opens a job's card and gives what the app says of it. */
async function hear(page: Page): Promise<string> {
  await tapJob(page, 3);
  // `answerAll` gives the texts of what it has answered. Calling `hear` therefore also confirms a
  // notice; it does not merely read it.
  const said = (await answerAll(page)).join();
  await goHome(page);
  return said;
}

/** The new requests of the job to the ERP. That takes its time: what it has when a cancellation comes is cancelled. */
function atErp({ server }: Day) {
  const log = server.store.table('ORREXRequestTable');
  // The keys that exist now are remembered, so call `atErp` before anything is entered. `requests`
  // reads the log again at each call and leaves out these old keys.
  const old = new Set(log.all().map(({ PrimaryKey }) => PrimaryKey));
  const requests = () =>
    log.where({ ServiceAssignmentID: JOB }).filter(({ PrimaryKey }) => !old.has(PrimaryKey));
  return {
    statuses: () => requests().map(({ RequestStatus }) => RequestStatus),
    // Sets the job's completed requests back to sent, as if the ERP were still busy with them.
    // Called just before a cancellation is passed on, it makes that cancellation hit everything
    // that reached the office earlier.
    hold(): void {
      for (const { PrimaryKey, RequestStatus } of requests())
        if (RequestStatus === COMPLETED) log.save({ PrimaryKey, RequestStatus: SENT });
    },
  };
}

// The new version can be marked on the job or on its element. Both rows must lead to the same
// notice and the same result.
test.each([
  ['job', 'ServiceAssignment', JOB],
  ['element', 'ServiceAssignmentElement', element(3)],
] as const)(
  'what is entered after the notice of a new %s reaches the office, however late the cancellation is',
  async (_, table, PrimaryKey) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      prepare: ({ store }) => void store.table(table).save({ PrimaryKey, NewVersion: 1 }),
    });
    const { page, device, server } = day;
    const erp = atErp(day);
    await day.pass(1);
    // The notice is confirmed and everything is entered without a network, so the cancellation and
    // the entries all wait on the device. Only the order in which they leave later decides whether
    // the entries survive.
    device.setConnection('none');
    expect(await hear(page)).toContain('planned this job anew');
    await openTab(page, 3, 'Time');
    await reportHours(page, '0.45');
    await goHome(page);
    await readMeter(page, 3, '5301');
    await readMeter(page, 2, '5302'); // the same meter, which then belongs to the other job

    // The first cancellation is answered with 503 and has to be sent again. An entry that overtook
    // it would be set back to sent by `hold` and then cancelled by the repeated attempt.
    server.failures.order({ on: CANCEL, failure: { kind: 'error', status: 503, text: '' } });
    day.network = (request, send) => {
      if (request.url.includes(CANCEL)) erp.hold();
      return send(request);
    };
    device.setConnection('wifi');
    await day.pass(10);
    expect(page.text(cardOf(page, JOB))).not.toContain('Not sent');
    // Both requests of job 3 must have ended as completed. A single cancelled one would mean that
    // an entry had left before the cancellation was through.
    expect(erp.statuses()).toEqual([COMPLETED, COMPLETED]);
  },
);

// If the requests were lost, the office hears of the hours once: one completed request. If only
// the answers were lost, the hours had arrived, the cancellation cancels that first request, and
// they are sent once more: one cancelled, then one completed.
test.each([
  ['their requests', false, [COMPLETED]],
  ['the answers', true, [CANCELLED, COMPLETED]],
])(
  'hours and a print that waited leave by themselves after the notice, though %s were lost',
  async (_, hasArrived, statuses) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { page, device, server } = day;
    const erp = atErp(day);
    await day.pass(1);
    let isBad = true;
    // While `isBad` holds, writing fails and so does reading the reported hours. Otherwise the app
    // could find out for itself whether the hours had arrived. The flag is read at each request,
    // so clearing it below repairs the network at once.
    day.network = async (request, send) => {
      if (request.url.includes(CANCEL)) erp.hold();
      // Nor can the app ask whether the hours have arrived.
      const isLost = isBad && /POST|\/ServiceAssignmentReportedTime\//.test(request.method + request.url);
      // The request is carried out first and the failure thrown afterwards, so the server has the
      // data while the app believes the sending failed.
      if (isLost && hasArrived) await send(request);
      // `fetch` rejects with a `TypeError` when the network fails, so the app meets the same kind
      // of error here.
      if (isLost) throw new TypeError('lost');
      return send(request);
    };
    await openTab(page, 3, 'Time');
    await reportHours(page, '0.45');
    await printWorkOrder(page, 'print1@example.com');
    await goHome(page);
    // The office plans the job anew only after the hours and the print were entered. They then
    // wait across the notice, unlike in the test above, where they are entered after it.
    server.store.table('ServiceAssignment').save({ PrimaryKey: JOB, NewVersion: 1 });
    await page.press('More');
    await page.press('Refresh');
    await device.advance(5_000);
    expect(await hear(page)).toContain('planned this job anew');
    isBad = false;
    await day.pass(10);
    // The row is searched as JSON, so it does not matter which field holds the address. Exactly
    // one print may exist, even if the first attempt had reached the server.
    const prints = server.store.table('PrintJob').all();
    expect(prints.filter((job) => JSON.stringify(job).includes('print1@'))).toHaveLength(1);
    // "0.45" was entered as 45 minutes, and 45 / 60 gives the 0.75 hours that are stored. One row
    // is right in both cases, because a second sending must not add the hours twice.
    expect(
      server.store
        .table('ServiceAssignmentReportedTime')
        .where({ ServiceAssignmentID: JOB, LaborRunTimeHrs: 0.75 }),
    ).toHaveLength(1);
    expect(erp.statuses()).toEqual(statuses);
  },
);

test.each(['none', 'wifi'])(
  'work whose safety check the office has replaced can be started with connection %s',
  async (connection) => {
    const day = await Day.begin(1, app, {
      screen: 'phone',
      prepare: ({ store }) =>
        void store.table('ServiceAssignmentElement').save({ PrimaryKey: element(102), NewVersion: 1 }),
    });
    const { page, device } = day;
    await day.pass(1);
    await page.press('More');
    // The jobs are downloaded while there is still a connection. The run with "none" depends on
    // this for the replaced check.
    for (const name of ['Download jobs', 'Download']) await page.press(name);
    await page.see('Done');
    for (const name of ['OK', 'Back']) await page.press(name);
    device.setConnection(connection);
    // The notice ends the first check. The second one can be made.
    for (let starts = 0; starts < 2; starts++) {
      await choose(day.page, 2, 'Start work');
      await device.advance(10_000);
    }
    expect(page.text(cardOf(page, assignment(2)))).toContain('Working');
  },
);

/**
 * Key of the element that `planAnew` creates. Tests compare it with `element(2)` to see which of
 * the two a status has reached.
 */
const NEW = element(772);
/** The office gives job 2 to the technician through a new element. The old one becomes something else. */
function planAnew({ server }: Day, old: Readonly<Record<string, unknown>>): void {
  const elements = server.store.table('ServiceAssignmentElement');
  // The row is copied before it is removed, since both elements are built from it. The new one is
  // saved first and the old one last, because the order in the table matters to the agenda. `old`
  // is spread at the end and so wins over the copied fields; with an empty object the old element
  // comes back unchanged.
  const before = { PrimaryKey: element(2), ...elements.get(element(2)) };
  elements.remove(element(2)); // the demo's agenda names the element that was stored first
  elements.save({ ...before, PrimaryKey: NEW, ElementNumber: 2, CRMUserID: mara });
  elements.save({ ...before, ...old });
}

// The last entry of each row is the status that the old element must still have at the end:
// untouched in the colleague's case, cancelled in the other. Any later step that went to the old
// element would change it.
test.each([
  ['is a colleague’s', { CRMUserID: jonas }, statusList.Accepted],
  ['was cancelled', { Status: statusList.Cancelled }, statusList.Cancelled],
])(
  'work that comes back through a new element while a status waits goes on there: the old one %s',
  async (_, old, status) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { page, server } = day;
    await choose(day.page, 2, 'Start travel'); // it waits for "Start work"
    await day.pass(2);
    planAnew(day, old);
    await page.press('More');
    await page.press('Refresh');
    // Nothing is tapped on the job here. The notice follows from the refresh alone and names the
    // job by its number.
    await page.see('planned job 0004000102 | 10 anew');
    await choose(day.page, 2, 'Arrive on site');
    await choose(day.page, 2, 'Start work');
    await day.pass(5);
    const elements = server.store.table('ServiceAssignmentElement');
    expect([element(2), NEW].map((key) => elements.get(key)?.Status)).toEqual([
      status,
      statusList.WorkStarted,
    ]);
  },
);

test('a new plan that is confirmed gives up what waits for the old element, also when that is still the technician’s', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await choose(day.page, 2, 'Start travel');
  planAnew(day, {});
  // The new element is also marked as a new version, so this time there is a notice to confirm.
  // The old one still belongs to the technician, which means that ownership alone cannot tell the
  // app to drop the waiting status.
  day.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: NEW, NewVersion: 1 });
  await refresh(day);
  // The card already shows the new element's own status and no longer the one that was chosen for
  // the old element.
  expect(day.page.text(cardOf(day.page, assignment(2)))).toContain('Assigned');
  await tapStatus(day.page, 2);
  await day.page.see('planned this job anew');
  await day.page.press('Confirm');
  await day.page.press('Start work');
  await answerAll(day.page);
  await day.pass(5);
  // "Start travel" has reached neither element. It is dropped, not carried over, so the new one
  // has only the status that was chosen after the confirmation.
  expect([element(2), NEW].map((key) => arrived(day, key))).toEqual([[], [statusList.WorkStarted]]);
});

test('a status that is given from an agenda of before the new plan does not reach the old element, and says so', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  planAnew(day, { CRMUserID: jonas });
  // Time passes, but the test does not refresh, so the next status is chosen from an agenda that
  // may still name the old element.
  await day.pass(30);
  await choose(day.page, 2, 'Start work');
  await page.see('planned job 0004000102 | 10 anew');
  // The first choice only led to the notice. The status has to be chosen again, and one single row
  // on the new element proves that the first attempt was not sent as well.
  await choose(day.page, 2, 'Start work');
  await day.pass(5);
  expect([element(2), NEW].map((key) => arrived(day, key))).toEqual([[], [statusList.WorkStarted]]);
});

test('what the history tells of the old element takes nothing from the new one', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server, device } = day;
  planAnew(day, { CRMUserID: jonas });
  await refresh(day);
  await choose(day.page, 2, 'Start travel');
  const ids = { ServiceAssignmentID: assignment(2), ServiceAssignmentElementID: element(2) };
  const history = server.store.table('DeallocatedWork');
  // The history tells that the old element of this very job was taken away, one minute ago by the
  // device's clock. The job's key is the same for both elements, so only the element's key shows
  // that the new one is not meant.
  history.save({
    ...{ PrimaryKey: server.newId(), CRMUserID: mara, TransactionDATE: device.now - 60_000, ...ids },
    ...{ OrderNumber: '0004000102', ServiceAssignmentNumber: '10' },
  });
  await refresh(day);
  // No dialog may lie over the page, and the history must be empty: the row has been dealt with
  // silently.
  expect([page.front === page.body, history.all()]).toEqual([true, []]);
  await choose(day.page, 2, 'Arrive on site');
  await choose(day.page, 2, 'Start work');
  await day.pass(3);
  // Here the whole list is compared. The first status was chosen before the history arrived, so it
  // would be missing if the history had taken it away.
  expect(arrived(day, NEW)).toEqual([141, 144, 145]);
});

test('what a colleague has reported on the new version stays when its notice is confirmed here too', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare: ({ store }) => store.table('ServiceAssignment').save({ PrimaryKey: JOB, NewVersion: 1 }),
  });
  const { page, server } = day;
  await day.pass(1);
  // This request goes straight to the server and stands for the same notice being confirmed on
  // another device. This device is not told through its own screens.
  await ask(server, `POST /REST/Transaction/Cancel?ServiceAssignmentID=${JOB}&NewVersion=true`);
  const hours = { PrimaryKey: other(970), ServiceAssignmentID: JOB, TechnicianCRMUserID: jonas };
  const body = { ...hours, TimeReportLineType: 31, LaborRunTimeHrs: 1, Status: 20 };
  await ask(
    server,
    'POST /REST/ServiceAssignmentReportedTime/Save',
    { 'Content-Type': 'application/json' },
    body,
  );
  await day.pass(1);
  const log = server.store.table('ORREXRequestTable');
  const own = log.where({ Key: hours.PrimaryKey });
  // Makes sure that the colleague's hours have led to a request, so that the loop below really has
  // something to put back.
  expect(own).toHaveLength(1);
  // The request is set back to sent so that a second cancellation could still hit it. A completed
  // request would prove nothing in the last check.
  for (const { PrimaryKey } of own) log.save({ PrimaryKey, RequestStatus: SENT });
  await tapJob(page, 3); // the agenda here still says that the job is new
  await page.see('planned this job anew');
  await answerAll(page);
  await goHome(page);
  await day.pass(2);
  // Still sent, and still only one: confirming the notice here has not cancelled the new version's
  // hours a second time.
  expect(log.where({ Key: hours.PrimaryKey })).toMatchObject([{ RequestStatus: SENT }]);
});

test('an inspection that was planned anew, and is called off later, is told of again', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      const elements = store.table('ServiceAssignmentElement');
      elements.save({ PrimaryKey: element(104), Status: statusList.Cancelled });
      elements.save({ PrimaryKey: element(105), NewVersion: 1 });
    },
  });
  const elements = day.server.store.table('ServiceAssignmentElement');
  // The status in each pair has two uses. After the first notice it is what the office saves,
  // which calls the inspection off; after the second it is what the confirmation must have led to
  // on the server.
  for (const [told, Status] of [
    ['has changed', statusList.CancelledNotification],
    ['called off', statusList.Cancelled],
  ] as const) {
    await openTab(day.page, 3, 'Inspection');
    await day.page.see(told);
    await answerAll(day.page);
    await goHome(day.page);
    await day.pass(1);
    if (told === 'has changed') elements.save({ PrimaryKey: element(105), Status });
    else expect(elements.get(element(105))).toMatchObject({ Status });
  }
});

test('a replaced safety check is asked for until it is made anew, whoever has made the old one', async () => {
  // The two results are written straight into the store and not entered through the app, so the
  // device has no part in the old check and must still ask for a new one.
  const values = [201, 202].map(elementValue);
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      const elements = store.table('ServiceAssignmentElement');
      elements.save({ PrimaryKey: element(2), Status: statusList.WorkStarted });
      elements.save({ PrimaryKey: element(102), NewVersion: 1 });
      for (const PrimaryKey of values)
        store.table('ServiceAssignmentElementValue').save({ PrimaryKey, ReportedValue: '3' });
    },
  });
  const { page, server } = day;
  // Opens the check in the same way twice: first to meet the notice, then to see what is left of
  // the old results. The pause in between gives the job time to load before the button is pressed.
  const openCheck = async () => {
    await tapJob(page, 2);
    await day.pass(1);
    await page.press('Report safety check');
  };
  await openCheck();
  await page.see('has changed');
  await answerAll(page);
  await goHome(page);
  await openCheck();
  const results = server.store.table('ServiceAssignmentElementValue');
  expect(values.map((key) => results.get(key)?.ReportedValue)).toEqual(['', '']);
});

/** The office plans job 2 anew, and the technician confirms the notice. */
async function confirmNewPlan(day: Day): Promise<void> {
  day.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), NewVersion: 1 });
  await refresh(day);
  await tapJob(day.page, 2);
  await answerAll(day.page);
}
async function replaceElement(day: Day): Promise<void> {
  planAnew(day, { CRMUserID: jonas });
  await refresh(day);
}
async function deleteRefused({ page }: Day): Promise<void> {
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  // The row is looked up when it is needed and not kept, because the list may be drawn again
  // before the tap.
  const row = () => page.all('tr').find((each) => page.text(each).includes('Needs your decision'));
  await page.tap('row', () => page.all('button', row())[0]);
  for (const name of ['Give it up', 'Confirm']) await page.press(name);
}

test.each([
  ['Start travel', 'is given up for a new plan', confirmNewPlan],
  ['Start work', 'is deleted as refused', deleteRefused],
  ['Start work', 'has arrived, and the job comes back through a new element', replaceElement],
])('the time that runs since "%s" ends when that %s', async (step, _, giveUp) => {
  const settings = { autoreporttime: 'true', AllowParallelOperation: '2' };
  const day = await Day.begin(1, app, { screen: 'tablet', settings });
  const { page, server } = day;
  const failure = { kind: 'error', status: 400, text: '{"Title":"No"}' } as const;
  // The server refuses the status only in the case that deletes it. In the others it has to be
  // accepted, or they would end the time for the wrong reason.
  if (giveUp === deleteRefused) server.failures.order({ on: 'UpdateMultiple/Status', failure });
  await choose(day.page, 2, step);
  await day.pass(10);
  await giveUp(day);
  await day.pass(60);
  await goHome(page);
  await openTab(page, 2, 'Time');
  await day.pass(1);
  const reports = page.all('[data-row]').map((row) => page.text(row));
  // There may be just one report, and it must end between 8:10 and 8:19. The status is given up
  // after `pass(10)`; if the time went on running through `pass(60)`, the end would lie far later.
  expect(reports).toEqual([expect.stringMatching(/8:00 AM \| January 5, 2026 8:1\d AM/)]);
});

test('the statuses that are given without a network after a second new version arrive', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device, server } = day;
  const elements = server.store.table('ServiceAssignmentElement');
  await tapJob(page, 12);
  await answerAll(page);
  await goHome(page);
  await day.pass(2);
  // The first new version has to be settled at the office before the second is made. Otherwise the
  // test would only see one notice that was never finished.
  expect(elements.get(element(12))?.NewVersion).toBe(0);
  elements.save({ PrimaryKey: element(12), NewVersion: 1 });
  await refresh(day);
  device.setConnection('none');
  await tapStatus(day.page, 12);
  await page.see('planned this job anew');
  await page.press('Confirm');
  await page.press('Start travel');
  await answerAll(page);
  // Two statuses are given without a network and the third after it is back. The confirmation of
  // the second version waits together with the first two and must not take them with it.
  await choose(day.page, 12, 'Arrive on site');
  device.setConnection('wifi');
  await day.pass(1);
  await choose(day.page, 12, 'Start work');
  await day.pass(3);
  expect(arrived(day, element(12))).toEqual(expect.arrayContaining([141, 144, 145]));
});

test('work whose other inspections are made is finished without a network, once he knows that one was called off', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      const values = store.table('ServiceAssignmentElementValue');
      // All results are filled in except those of element 104. That one was called off, so its gap
      // must not hold up the finish once the technician knows of it.
      for (const { PrimaryKey, ServiceAssignmentElementID } of values.all())
        if (ServiceAssignmentElementID !== element(104)) values.save({ PrimaryKey, ReportedValue: '1' });
      store.table('ServiceAssignmentElement').save({ PrimaryKey: element(105), NewVersion: 0 });
    },
  });
  const { page, device } = day;
  await day.pass(5); // the job is read ahead
  device.setConnection('none');
  await openTab(page, 3, 'Inspection');
  await answerAll(page);
  await goHome(page);
  await tapStatus(page, 3, 'Finish work');
  await page.press('OK');
  await page.idle();
  // The next complaint is about the service report, so the check of the inspections was passed.
  // The line after it rules out that both are shown together.
  await page.see('The service report is still missing');
  expect(page.text()).not.toContain('The inspection is not finished');
});
