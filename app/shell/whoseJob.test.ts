// Work that the office gives to somebody else, or gives out again.
import { assignment, element, filterGroup } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import {
  answer,
  answerAll,
  cardOf,
  choose,
  describeRepair,
  goHome,
  goTo,
  makeWork,
  openTab,
  printWorkOrder,
  refresh,
  reportHours,
  save,
  signOff,
  statusButton,
  tapJob,
  tapStatus,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

const HOUR_MS = 3_600_000;
const JOB = 5;
/**
 * Short names for two statuses that the tables below use again and again. An approval that got
 * through leaves APPROVED on the server, and one that was held back leaves FINISHED.
 */
const { WorkApprovedByCustomer: APPROVED, WorkCompleted: FINISHED } = statusList;
/**
 * "as const" keeps kind and status as literal types, which Story relies on when it takes the type
 * of these two constants.
 */
const REFUSED = { kind: 'error', status: 500, text: 'Not now' } as const;
const UNANSWERED = { kind: 'error', status: 504, text: 'Too late' } as const;
/**
 * The question mark belongs to the pattern: it matches the request for one record by "Get" and no
 * longer method name that begins with it. This is how the app asks whose a job is.
 */
const isAboutElement = ({ url }: Request): boolean => url.includes('/ServiceAssignmentElement/Get?');

/** Job 5 needs nothing more for its approval. */
const APPROVABLE: Partial<Parameters<typeof Day.begin>[2]> = {
  settings: {
    techniciansignaturemandatory: 'false',
    customersignaturemandatory: 'false',
    seviceerrorreport: 'false',
  },
  prepare: (server) => fileReport(server, JOB),
};

interface Story {
  /**
   * The job is given to a colleague on the server while the approval still waits on the device.
   */
  readonly isTaken?: boolean;
  /** The job was taken away, and given back. */
  readonly isBack?: boolean;
  /**
   * The app is closed and opened again before the network returns, so the approval has to survive
   * outside its memory.
   */
  readonly isKilled?: boolean;
  /** How often the answer whose the job is gets lost. */
  readonly lost?: number;
  /**
   * What the server answers each time it is asked whose the job is. Without it, the question gets
   * its ordinary answer.
   */
  readonly failure?: typeof REFUSED | typeof UNANSWERED;
  /** The office has refused it while the job was the technician's, who sends it again an hour later. */
  readonly isSentAgain?: boolean;
}

// The last column is the status that the server must hold at the end. A job that went to a
// colleague keeps FINISHED as long as the question whose it is can be answered. The two rows with
// a failure expect APPROVED: if the server itself fails each time it is asked, the approval goes
// out all the same rather than wait for good.
test.each<[what: string, story: Story, status: number]>([
  ['reaches the office', {}, APPROVED],
  ['reaches the office from a job that was away for a while', { isBack: true }, APPROVED],
  ['does not reach the office once somebody else has the job', { isTaken: true }, FINISHED],
  ['does not either after the app was ended', { isTaken: true, isKilled: true }, FINISHED],
  ['waits for the answer whose the job is', { isTaken: true, lost: 6 }, FINISHED],
  [
    "does not reach somebody else's job when it is sent again after a refusal",
    { isTaken: true, isSentAgain: true },
    FINISHED,
  ],
  ['reaches an office that refuses that answer', { isTaken: true, failure: REFUSED }, APPROVED],
  ['reaches an office that never gives that answer', { isTaken: true, failure: UNANSWERED }, APPROVED],
])(
  'an approval that was made offline %s',
  async (_, { isTaken, isBack, isKilled, isSentAgain, lost = 0, failure }, expected) => {
    const day = await Day.begin(1, app, APPROVABLE);
    const { device, page, server } = day;
    await day.pass(1);
    if (isBack) {
      // The entry says that the work was taken away, while the job's own record still names the
      // technician. The two together make a job that was away and is back.
      const entry = { CRMUserID: mara, ServiceAssignmentID: assignment(JOB), TransactionDATE: device.now };
      const ids = { PrimaryKey: server.newId(), ServiceAssignmentElementID: element(JOB) };
      server.store.table('DeallocatedWork').save({ ...entry, ...ids });
      await refresh(day); // the office's word that the job is his again is heard
    }
    device.setConnection('none');
    await choose(page, JOB, 'Sign off the job');
    await day.pass(2);

    if (isSentAgain) {
      // The later status wins over the one that is spread in, so the office refuses with 400 and
      // not 500. The hour that follows lets the change fail while the job is still the
      // technician's, before it is given away below.
      server.failures.order({ on: '/UpdateMultiple/Status', failure: { ...REFUSED, status: 400 } });
      device.setConnection('wifi');
      await day.pass(60);
    }
    const elements = server.store.table('ServiceAssignmentElement');
    if (isTaken) elements.save({ PrimaryKey: element(JOB), CRMUserID: jonas });
    if (failure) server.failures.order({ on: '/ServiceAssignmentElement/Get', times: 'always', failure });
    // The count goes down only for questions about the job, because && stops at other requests.
    // With lost = 6 the first six of them fail as a broken network would and the seventh gets
    // through. With 0 none is lost.
    let left = lost;
    day.network = (request, send) =>
      isAboutElement(request) && left-- > 0
        ? Promise.reject(new TypeError('Failed to fetch'))
        : send(request);
    if (isKilled) await day.reopen();
    // In this story the network is back already, so the change is set going by hand from the menu.
    // In the others the return of the connection has to be enough.
    if (isSentAgain) {
      await page.press('More');
      await page.press('Send failed changes again');
      await answerAll(page);
    } else device.setConnection('wifi');
    await day.pass(15);
    // The job's own record is read beside its status, since an approval that arrives also closes
    // the job. The two must agree: either both show the approval or neither does.
    const isClosed = Boolean(server.store.table('ServiceAssignment').get(assignment(JOB))?.IsComplete);
    expect([elements.get(element(JOB))?.Status, isClosed]).toEqual([expected, expected === APPROVED]);
  },
);

test('declined work stays away however late the lists are, and is back once it is given out again by any clock', async () => {
  const day = await Day.begin(1, app, {});
  const { device, page, server } = day;
  const card = () => cardOf(page, assignment(2));
  // The answer is fetched first and held afterwards. After its thirty seconds it still tells what
  // the server knew before the job was declined, which is the kind of late list that could bring
  // the card back.
  day.network = async (request, send) => {
    const answer = await send(request);
    if (request.url.includes('/GetFilterContent')) await device.wait(30_000);
    return answer;
  };
  await choose(page, 2, 'Decline');
  // Thirty looks at five seconds each make 150 seconds, five times the delay of a list, so lists
  // that were asked for before and after the refusal have come in by then.
  for (let looks = 0; looks < 30; looks++) {
    await device.advance(5_000);
    expect(card()).toBeUndefined();
  }
  const elements = server.store.table('ServiceAssignmentElement');
  expect(elements.get(element(2))?.Status).toBe(statusList.Rejected);

  const change = { CRMUserID: mara, Status: statusList.Dispatched };
  elements.save({ PrimaryKey: element(2), ...change });
  // The record of the new allocation is dated an hour before the device's present time, and so
  // before the moment of declining. The card has to come back although the office's clock seems to
  // run behind.
  server.store.table('ServiceAssignmentTime').save({
    PrimaryKey: server.newId(),
    ServiceAssignmentID: assignment(2),
    ServiceAssignmentElementID: element(2),
    UpdateDATE: device.now - 3_600_000,
    ...change,
  });
  await refresh(day, 2);
  expect(card()).toBeDefined();
  await tapJob(page, 2);
  // The card alone is not enough: the status button must also offer the next step, which shows
  // that the earlier refusal no longer counts on the device.
  await page.tap('status', () => page.all('button.status')[0]);
  await page.press('Start travel');
});

// Each row gives the job, the technician's last step, the changes that the office makes after it,
// and what the status button must read. For the completed job that is undefined, since the
// features below leave such work off the agenda and there is no button.
test.each([
  ['opened again after its approval', JOB, 'Sign off the job', [{ Status: statusList.Accepted }], 'Assigned'],
  [
    'given to a colleague and back',
    2,
    'Start work',
    [{ CRMUserID: jonas }, { CRMUserID: mara, Status: statusList.Dispatched }],
    'Assigned',
  ],
  ['completed', 2, 'Start work', [{ Status: APPROVED }], undefined],
])(
  'work that the office has %s stands as the office says, and keeps no other from its start',
  async (_, job, status, ofOffice, shown) => {
    const features = { DisplayCompletedOperations: false, SyncCompletedStatusFromK8: true };
    const day = await Day.begin(1, app, { ...APPROVABLE, screen: 'tablet', features });
    const { server } = day;
    await choose(day.page, job, status);
    await day.pass(5);
    const elements = server.store.table('ServiceAssignmentElement');
    // Each change is followed by its own refresh, so the device sees the steps in between as well:
    // first the job at the colleague's, then its return.
    for (const change of ofOffice) {
      elements.save({ PrimaryKey: element(job), ...change });
      await refresh(day, 2);
    }
    const statusShown = () => {
      const button = statusButton(day.page, job);
      return button && day.page.text(button);
    };
    expect(statusShown()).toBe(shown);
    // The check is repeated after a new start of the app, so the office's word has to hold there
    // too and not just on the screen that was open.
    await day.reopen();
    await day.pass(2);
    expect(statusShown()).toBe(shown);
    // If the device still took the first job for started or travelling, this start on job 4 could
    // be held back as a second one.
    await choose(day.page, 4, 'Start work');
    await day.pass(5);
    expect(elements.get(element(4))?.Status).toBe(statusList.WorkStarted);
  },
);

test.each([
  ['gives that another status', statusList.Accepted, 0],
  ['completes that, and is handed in', APPROVED, 1],
])(
  'time that runs on a job ends, whenever the device hears of it, when the office %s',
  async (_, Status, arrived) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      settings: { autoreporttime: 'true', timereportstravellabor: 'true' },
      features: { SyncCompletedStatusFromK8: true },
    });
    const { page, server, device } = day;
    await choose(page, 2, 'Start work');
    await day.pass(30);
    const ofJob = { ServiceAssignmentID: assignment(2) };
    // The change is dated half an hour after the start and written before the device goes offline.
    // Work began at 8:00, so the time must end at 8:30 or a few minutes later, which is what 8:3\d
    // allows. The device hears of it 15 hours on, and that moment must not become the end.
    const change = { Status, UpdateDATE: device.now };
    const time = { ...ofJob, ...change, ServiceAssignmentElementID: element(2) };
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), ...change });
    server.store.table('ServiceAssignmentTime').save({ PrimaryKey: server.newId(), ...time });
    device.setConnection('none');
    await device.advance(15 * HOUR_MS);
    device.setConnection('wifi');
    await refresh(day, 5);
    await openTab(page, 2, 'Time');
    expect(page.text()).toMatch(/January 5, 2026 8:00 AM \| January 5, 2026 8:3\d AM/);
    // The last column counts the reports at the office. Merely giving another status leaves the
    // time on the device, with 0 reports there, while completing the job hands it in.
    expect(server.store.table('ServiceAssignmentReportedTime').where(ofJob)).toHaveLength(arrived);
  },
);

test.each([
  ['waits for the next one', 'wifi', 'Start travel'],
  ['waits for the network', 'none', 'Start work'],
  ['waits for the next start of the app', 'none', 'Start work'],
])('a status that %s as the office completes the job is given up, and says so', async (how, net, status) => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    features: { SyncCompletedStatusFromK8: true },
  });
  const { server, device } = day;
  await day.pass(1);
  device.setConnection(net);
  await choose(day.page, 2, status);
  const elements = server.store.table('ServiceAssignmentElement');
  elements.save({ PrimaryKey: element(2), Status: APPROVED });
  device.setConnection('wifi');
  // The word "start" is only in the description of the third case, so changing the wording of the
  // table changes what the test does.
  if (how.includes('start')) await day.reopen();
  // The page is taken from the day only here, after the app may have been opened again, so the
  // steps below do not work on the earlier page.
  const { page } = day;
  await device.advance(5_000);
  await page.press('More');
  await page.press('Refresh');
  await page.see('The office has completed job 0004000102 | 10 meanwhile');
  await day.pass(1);
  expect(elements.get(element(2))?.Status).toBe(APPROVED);
  // The office's status has to stand, and the card may not go on saying that something is unsent,
  // since the status that waited was dropped and not merely kept back.
  expect(page.text(cardOf(page, assignment(2)))).not.toContain('Not sent');
});

test.each([
  ['a start that waits for the network', 'offline'],
  ['a start from a card that does not show it yet', 'unseen'],
  ['the receipt of new work that waits for the server', 'receipt'],
])('%s does not undo that the office has called the work off', async (_, kind) => {
  const day = await Day.begin(1, app, {});
  const { device, page, server } = day;
  const elements = server.store.table('ServiceAssignmentElement');
  // It is called at different times: before the start for "unseen", where the card still shows the
  // old state, and afterwards for the two others, where a change already waits on the device.
  const callOff = () => elements.save({ PrimaryKey: element(2), Status: statusList.CancelledNotification });
  day.network = async (request, send) => {
    // The receipt asks whose the job is before it leaves.
    if (kind === 'receipt' && request.url.includes('/ServiceAssignmentElement/'))
      device.setConnection('none');
    return send(request);
  };
  let said = '';
  if (kind === 'receipt') {
    elements.save({ PrimaryKey: element(2), Status: statusList.TechAllocated });
    await refresh(day, 2);
  } else {
    if (kind === 'offline') device.setConnection('none');
    else callOff();
    said = (await choose(page, 2, 'Start work')).join();
    await day.pass(2);
  }
  if (kind !== 'unseen') callOff();
  // The replaced network has to go before the connection returns. Otherwise the next question of
  // the receipt would cut the connection again.
  day.walkOn();
  device.setConnection('wifi');
  await day.pass(5);
  // In the "unseen" case choose() has answered the notice and returned its words. In the others
  // the notice is still open, so the status can be checked twice: it stays at the notification
  // until Confirm, and only then becomes Cancelled.
  if (kind !== 'unseen') {
    expect(elements.get(element(2))?.Status).toBe(statusList.CancelledNotification);
    await page.see('The office has taken this job back');
    said = page.text();
    await page.press('Confirm');
    await day.pass(5);
  }
  // The s flag lets the dot match line breaks, since the notice and the job's number may stand on
  // different lines of the text that was gathered.
  expect(said).toMatch(/The office has taken this job back.*0004000102/s);
  expect([elements.get(element(2))?.Status, cardOf(page, assignment(2))]).toEqual([
    statusList.Cancelled,
    undefined,
  ]);
});

// Each row changes the server's record without a refresh, so the agenda on the device is out of
// date. The last column is the status that must be left: Accepted, as it was before the tap, or
// undefined where the record is gone.
test.each<[string, (store: Day['server']['store']) => unknown, unknown]>([
  [
    'is a colleague’s',
    (store) => store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), CRMUserID: jonas }),
    statusList.Accepted,
  ],
  [
    'is nobody’s',
    (store) => store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), CRMUserID: null }),
    statusList.Accepted,
  ],
  ['was deleted', (store) => store.table('ServiceAssignmentElement').remove(element(2)), undefined],
  [
    'has a cancelled operation',
    (store) => store.table('ServiceAssignment').save({ PrimaryKey: assignment(2), Status: 99 }),
    statusList.Accepted,
  ],
])(
  'a status that is given from an old agenda stays here when the job %s by now, and says so',
  async (_, act, status) => {
    // Both ways to the button are tried, the card and the open job, each on a fresh day because
    // the change cannot be undone on the old one.
    for (const isOpen of [false, true]) {
      const day = await Day.begin(1, app, {});
      const { page, server, device } = day;
      act(server.store);
      await day.pass(30);
      if (isOpen) await tapJob(page, 2);
      const button = () => page.all('button.status', isOpen ? page.body : cardOf(page, assignment(2)))[0];
      await page.tap('status', button);
      await page.press('Start work');
      const isTold = () => page.text().includes('The office has taken this work back');
      // With no dialog in front, time moves on by 100 ms; otherwise the dialog is answered. The
      // loop stops as soon as the notice shows, so it is left for the Confirm below. Fifty looks
      // cover at most five seconds of waiting, and a notice that never comes fails the check
      // instead of hanging.
      for (let looks = 0; looks < 50 && !isTold(); looks++)
        await (page.front === page.body ? device.advance(100) : answer(page));
      expect(page.text()).toContain('0004000102');
      await page.press('Confirm');
      await goHome(page);
      await day.pass(3);
      expect(server.store.table('ServiceAssignmentElement').get(element(2))?.Status).toBe(status);
      expect(cardOf(page, assignment(2))).toBeUndefined();
    }
  },
);

/** From now on the server answers with another agenda. */
function changeAgenda(day: Day, change: (agenda: string) => string): void {
  // The server does its work as usual, and only the text of the agenda is replaced. The address is
  // compared in capitals because the case of a key in it is not relied on. Reading a clone leaves
  // the body of the first answer unused, and that answer serves as the options of the new one, so
  // its status and headers are kept.
  day.network = async (request, send) => {
    const answer = await send(request);
    const isAgenda = request.url.toUpperCase().includes(filterGroup(1).toUpperCase());
    if (!isAgenda || !request.url.includes('/GetFilterContent')) return answer;
    return new Response(change(await answer.clone().text()), answer);
  };
}
/** From now on the server's agenda stays as it is, whatever its records say. */
function holdAgenda(day: Day): void {
  // Nothing is held until the first agenda comes after this call. Tests that change records
  // therefore refresh first, so that the old state is what gets fixed; a change made before that
  // would be in the held agenda.
  let held: string | undefined;
  changeAgenda(day, (agenda) => {
    held ??= agenda;
    return held;
  });
}

test.each([
  ['Start work', false],
  ['Start travel', true],
])(
  "%s does not reach a colleague's job that the server's agenda still lists as the technician's",
  async (step, isUploaded) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    holdAgenda(day);
    await refresh(day, 2);
    const elements = day.server.store.table('ServiceAssignmentElement');
    elements.save({ PrimaryKey: element(2), CRMUserID: jonas });
    await tapStatus(day.page, 2, step);
    // "Start travel" does not leave by itself here: the job is opened and "Send" is pressed.
    // "Start work" needs no such step. Either way the notice must come and the colleague's job
    // must stay at Accepted.
    if (isUploaded) {
      await answerAll(day.page);
      await tapJob(day.page, 2);
      await day.page.press('Send');
    }
    const isTold = () => day.page.text().includes('The office has taken this work back');
    for (let looks = 0; looks < 50 && !isTold(); looks++)
      await (day.page.front === day.page.body ? day.device.advance(100) : answer(day.page));
    expect([isTold(), elements.get(element(2))?.Status]).toEqual([true, statusList.Accepted]);
  },
);

// The hours are turned into minutes for pass(), so 49 means 2,940 minutes offline. One case sends
// a fresh status, the other one that is more than two days old.
test.each([0, 49])(
  "a status that was given %i h ago does not reach a colleague's job though the server fails as it is asked whose that is",
  async (hours) => {
    const day = await Day.begin(1, app, {});
    const elements = day.server.store.table('ServiceAssignmentElement');
    day.device.setConnection('none');
    await choose(day.page, 2, 'Start work');
    await day.pass(60 * hours);
    elements.save({ PrimaryKey: element(2), CRMUserID: jonas });
    // The failure is ordered for this one record and without "always", unlike in the stories about
    // approvals above. There the approval goes out in the end, while here the start must stay away
    // from the colleague's job.
    day.server.failures.order({ on: 'ServiceAssignmentElement/Get', record: element(2), failure: REFUSED });
    day.device.setConnection('wifi');
    await day.pass(5);
    expect(elements.get(element(2))?.Status).toBe(statusList.Accepted);
  },
);

test("time runs on, and a signature counts, while the server's agenda lacks what has arrived", async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: {
      autoreporttime: 'true',
      timereportstravellabor: 'true',
      customersignaturemandatory: 'false',
      seviceerrorreport: 'false',
    },
  });
  const { page } = day;
  // The agenda is fixed before work begins, so it goes on saying that job 2 has not started and
  // job 5 is unsigned. The device has to trust what it has sent over this older list.
  holdAgenda(day);
  await refresh(day, 2);
  await choose(day.page, 2, 'Start work');
  await openTab(page, 5, 'Time');
  await signOff(page);
  await day.pass(3);
  await goHome(page);
  await refresh(day, 2);
  await tapStatus(page, 5, 'Sign off the job');
  await page.idle();
  // The i flag covers both wordings in any case of letters. If the signature were not counted,
  // signing off would ask for it a second time.
  expect(page.text()).not.toMatch(/signature is still needed|Sign now/i);
  await answerAll(page);
  day.walkOn();
  await refresh(day, 2);
  await day.pass(60);
  await choose(day.page, 2, 'Pause work');
  await day.pass(3);
  await openTab(page, 2, 'Time');
  // The start lies in the first minutes after 8:00 and the pause an hour of passed time later, so
  // one row from 8:0x to 9:xx shows that the clock was not stopped or begun anew in between.
  expect(page.text()).toMatch(/January 5, 2026 8:0\d AM \| January 5, 2026 9:\d\d AM/);
});

test("new work that was begun is not received again while the server's agenda lags behind, and its records fail", async () => {
  // The agenda is held from the moment the app wakes up, so each later start sees job 1 as new
  // work, although it has been begun.
  const day = await Day.begin(1, app, { screen: 'tablet', wakeUp: holdAgenda });
  const { server } = day;
  await day.pass(1);
  await choose(day.page, 1, 'Start work');
  await day.pass(2);
  // The first round opens the app while the job's record can still be read. In the second, reading
  // it fails each time, so neither agenda nor record tells of the start, and the app may still not
  // send a receipt that would set the status back.
  for (const failure of [undefined, REFUSED]) {
    if (failure)
      server.failures.order({
        ...{ on: 'ServiceAssignmentElement/Get', record: element(1) },
        ...{ times: 'always', failure },
      });
    await day.reopen();
    await day.pass(3);
    const job = server.store.table('ServiceAssignmentElement').get(element(1));
    expect(job?.Status).toBe(statusList.WorkStarted);
  }
});

test('work that the office has given back keeps what waits for it, also when the server cannot say whose it is', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: WAITING });
  const { page, server } = day;
  await reportOn(page, 2);
  await choose(page, 2, 'Start travel');
  const entry = { CRMUserID: mara, ServiceAssignmentID: assignment(2), TransactionDATE: day.device.now };
  const ids = { PrimaryKey: server.newId(), ServiceAssignmentElementID: element(2) };
  server.store.table('DeallocatedWork').save({ ...entry, ...ids });
  server.failures.order({ on: 'ServiceAssignmentElement/Get', record: element(2), failure: REFUSED });
  await refresh(day);
  // No dialog may be in front: the job is still the technician's, so there is no reason to tell
  // him of a loss or to ask about his hours.
  expect(page.front === page.body).toBe(true);
  await choose(page, 2, 'Arrive on site');
  await choose(page, 2, 'Start work');
  await day.pass(3);
  const times = server.store.table('ServiceAssignmentTime').where({ ServiceAssignmentElementID: element(2) });
  // One record for each of the three steps, in the order in which they were tapped. A step that
  // was dropped or sent twice would change this list.
  expect(times.map(({ Status }) => Status)).toEqual([141, 144, 145]);
});

test('an upload of which a part is given up is not called successful', async () => {
  const settings = { seviceerrorreport: 'false' };
  const day = await Day.begin(1, app, { screen: 'tablet', settings });
  const { device, page, server } = day;
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Words');
  await save(page);
  await page.tap('status', () => page.all('button.status')[0]);
  await page.press('Start travel');
  await answerAll(page);
  // The whole network fails as "Send" is pressed, so the report and the status both have to wait.
  // While they do, the job is given to the colleague.
  day.network = () => Promise.reject(new TypeError('Failed to fetch'));
  await page.press('Send');
  await day.pass(5);
  server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), CRMUserID: jonas });
  // Holding the agenda for 20 seconds lets the upload run before the device can learn from the
  // list that the job is gone.
  day.network = async (request, send) => {
    if (request.url.toUpperCase().includes(filterGroup(1).toUpperCase())) await device.wait(20_000);
    return send(request);
  };
  await page.until('status that waits again', () => page.named('button', 'Send'), 600_000);
  await printWorkOrder(page); // before the agenda tells whose the job is
  // Sixty looks, one second apart, outlast the 20 seconds of the agenda. A toast may show only
  // briefly, so each look checks those in sight, not just the last one. The words of the report
  // arrive, yet no toast may say "Sent" while the status was given up.
  for (let looks = 0; looks < 60; looks++) {
    await device.advance(1_000);
    for (const toast of page.all('.toast', page.body)) expect(page.text(toast)).not.toContain('Sent');
  }
  expect(server.store.table('ServiceAssignment').get(assignment(2))?.ServiceErrorSymptomText).toBe('Words');
});

/**
 * With this setting the hours stay on the device until something sends them, where otherwise they
 * leave at once. It must stand above the test.each tables that name it, as these are evaluated
 * while the module loads. A test body further up can use it because it runs later.
 */
const WAITING = { timereportstravellabor: 'false' };
/** Reports five hours, which wait on the job. */
async function reportOn(page: Day['page'], job: number): Promise<void> {
  await openTab(page, job, 'Time');
  await reportHours(page, '5');
  await goHome(page);
}
/**
 * Counts the reports of five hours, not the hours. A result of 1 means that the report of reportOn
 * has arrived exactly once.
 */
const hoursAtOffice = ({ server }: Day, job: number): number =>
  server.store
    .table('ServiceAssignmentReportedTime')
    .where({ ServiceAssignmentID: assignment(job), LaborRunTimeHrs: 5 }).length;

// In both cases the hours must arrive. What differs is the status that waits: it is sent if the
// job has merely left the list, and dropped if the office has completed the job.
test.each([
  ['and the status that waits, when the office plans it for next month', undefined, statusList.TravelStarted],
  ['when the office completes it, and the status that waits is given up', APPROVED, APPROVED],
])('hours of a job that the agenda lists no more leave %s', async (_, Status, expected) => {
  const features = { SyncCompletedStatusFromK8: true };
  const day = await Day.begin(1, app, { screen: 'tablet', settings: WAITING, features });
  const { page, server } = day;
  await reportOn(page, 2);
  await choose(page, 2, 'Start travel');
  await day.pass(1);
  const elements = server.store.table('ServiceAssignmentElement');
  if (Status) elements.save({ PrimaryKey: element(2), Status });
  // The row of job 2 is taken out of the agenda's content, while its records on the server stay as
  // they are. The device has to ask for the record to learn why the job is gone.
  changeAgenda(day, (agenda) => {
    const content = JSON.parse(agenda);
    const isOther = (row: { PrimaryKey: string }) =>
      row.PrimaryKey.toUpperCase() !== assignment(2).toUpperCase();
    return JSON.stringify({ ...content, FilterRow: content.FilterRow.filter(isOther) });
  });
  await page.press('More');
  await page.press('Refresh');
  if (Status) await page.see('The office has completed job 0004000102 | 10 meanwhile');
  await day.pass(2);
  expect([hoursAtOffice(day, 2), elements.get(element(2))?.Status]).toEqual([1, expected]);
});

test.each([
  ['is in use', true, false],
  ['was closed, and whose office keeps no history of that', false, true],
])(
  'hours that wait on a job are asked about and sent when the office gives it to somebody else while the app %s',
  async (_, HandleCreateEventsWithExistingEntities, isClosed) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      settings: WAITING,
      features: { HandleCreateEventsWithExistingEntities },
    });
    const { page, server } = day;
    await reportOn(page, 3);
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(3), CRMUserID: jonas });
    // After a new start the steps below use day.page and not the page from before. Without one,
    // the refresh from the menu is what lets the device notice the change.
    if (isClosed) await day.reopen();
    else {
      await page.press('More');
      await page.press('Refresh');
    }
    await day.page.see('Send what you have entered');
    expect(day.page.text()).toContain('0004000103');
    await day.page.press('Yes');
    await day.pass(2);
    expect(hoursAtOffice(day, 3)).toBe(1);
  },
);

test('hours of a job that has left the agenda wait until the office has said whose that is', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: WAITING });
  const { page, server } = day;
  await reportOn(page, 3);
  server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(3), CRMUserID: jonas });
  // Only the question whose the job is gets lost; the agenda itself arrives and no longer has the
  // job. Leaving the list is not proof enough, so nothing may be sent until that question can be
  // answered.
  day.network = (request, send) =>
    isAboutElement(request) ? Promise.reject(new TypeError('Failed to fetch')) : send(request);
  await refresh(day, 2);
  expect(hoursAtOffice(day, 3)).toBe(0);
  day.walkOn();
  await refresh(day, 2);
  await page.see('Send what you have entered');
});

// The five ways differ in the record that changes, in its new status, and in whether the
// technician gets a notice. A row without a change has its record deleted.
test.each([
  ['withdraws its operation', 'ServiceAssignment', assignment(3), { Status: 99 }, false],
  ['withdraws its operation with a notice', 'ServiceAssignment', assignment(3), { Status: 98 }, true],
  [
    'calls it off with a notice',
    'ServiceAssignmentElement',
    element(3),
    { Status: statusList.CancelledNotification },
    true,
  ],
  [
    'means it for somebody else',
    'ServiceAssignmentElement',
    element(3),
    { Status: statusList.ToBeReassigned },
    false,
  ],
  ['deletes it', 'ServiceAssignmentElement', element(3), undefined, false],
] as const)(
  'hours that wait on a job are asked about and sent when the office %s',
  async (_, table, PrimaryKey, change, isNoticed) => {
    const day = await Day.begin(1, app, { screen: 'tablet', settings: WAITING });
    const { page, server } = day;
    await reportOn(page, 3);
    if (change) server.store.table(table).save({ PrimaryKey, ...change });
    else server.store.table(table).remove(PrimaryKey);
    await refresh(day, 2);
    // A notice has to be confirmed in the opened job before the question about the hours comes.
    // Without a notice the question comes by itself after the refresh.
    if (isNoticed) {
      await tapJob(page, 3);
      await page.press('Confirm');
    }
    await page.see('Send what you have entered');
    await page.press('Yes');
    await day.pass(2);
    expect(hoursAtOffice(day, 3)).toBe(1);
  },
);

// Each row lists the dialogs in the order in which they must come, each with the button to press,
// and then how many reports reach the office. Refusing to send leads to a second question before
// anything is deleted, and then 0 arrive.
test.each([
  ['sent at once', {}, [['If you have questions', 'Confirm']], 1],
  ['asked about, and sent', WAITING, [['Send what you have entered', 'Yes']], 1],
  [
    'asked about, and deleted',
    WAITING,
    [
      ['Send what you have entered', 'No'],
      ['Delete what you have entered', 'Confirm'],
    ],
    0,
  ],
] as const)(
  'hours on new work that the office takes back before the device has its number are %s; the lost start is told once',
  async (_, settings, questions, arrived) => {
    const day = await Day.begin(1, app, { screen: 'tablet', settings });
    const { page, server, device } = day;
    await day.pass(1);
    // The work is made, started and given its hours without a network, so all of it waits on the
    // device, and the job has no number yet.
    device.setConnection('none');
    await makeWork(page, 'New work request', 'Another leak');
    const card = () => page.all('[data-key]').find((one) => page.text(one).includes('Another leak'));
    await page.tap('its status', () => page.all('button.status', card())[0]);
    await page.press('Start work');
    await answerAll(page);
    await page.press('No number yet');
    await page.idle();
    await page.press('Time');
    await reportHours(page, '5');
    await goHome(page);

    const madeHere = () => server.store.table('ServiceAssignment').where({ Description: 'Another leak' })[0];
    const elements = server.store.table('ServiceAssignmentElement');
    // The office takes the work back after the server has saved it but before the answer is handed
    // to the device. So the device learns the number of work that is no longer the technician's.
    // The key is not known beforehand, which is why the job is looked up by its description.
    day.network = async (request, send) => {
      const answered = await send(request);
      if (request.url.includes('/SaveMultiple'))
        for (const { PrimaryKey } of elements.where({ ServiceAssignmentID: madeHere()?.PrimaryKey }))
          elements.save({ PrimaryKey, Status: statusList.ToBeReassigned });
      return answered;
    };
    device.setConnection('wifi');
    for (const [words, button] of questions) {
      await page.see(words);
      expect(page.text()).toContain('Another leak');
      // The lost start is named in the question or notice that comes first. The second question,
      // about deleting, is left out of the check because the start has been told of by then.
      if (words !== 'Delete what you have entered')
        expect(page.text()).toContain('Status changes that are not sent yet');
      await page.press(button);
    }
    // For thirty seconds more no dialog may come to the front. A second telling of the lost start,
    // or another question about the hours, would fail here.
    for (let looks = 0; looks < 30; looks++) {
      await device.advance(1_000);
      expect(page.front === page.body).toBe(true);
    }
    const reports = server.store.table('ServiceAssignmentReportedTime');
    expect(reports.where({ ServiceAssignmentID: madeHere()?.PrimaryKey })).toHaveLength(arrived);
  },
);

test.each([
  ['somebody else has', 3, { CRMUserID: jonas }],
  ['is approved', 3, { Status: APPROVED }],
])(
  'hours that are corrected in the time log reach the office, though their job %s',
  async (_, job, change) => {
    const day = await Day.begin(1, app, { screen: 'tablet', settings: WAITING });
    const { page, server } = day;
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(job), ...change });
    await refresh(day, 2);
    await goTo(page, 'Time Log');
    await page.tap('row', () => page.all('button').find((row) => page.text(row).includes('Travel')));
    await page.press('Edit');
    // The entry is read as hours and minutes, not as a decimal fraction: 1.30 is one hour and 30
    // minutes, so the office gets 1.5 hours.
    await page.enter('Travel time', '1.30');
    await page.press('Save');
    await day.pass(2);
    const travel = { ServiceAssignmentID: assignment(job), TimeReportLineType: 41 };
    expect(server.store.table('ServiceAssignmentReportedTime').where(travel)).toMatchObject([
      { TravelTimeHrs: 1.5 },
    ]);
  },
);

test('a time report that ran when the office took the work ends with the last word that it was his', async () => {
  const day = await Day.begin(1, app, {
    settings: { ...WAITING, autoreporttime: 'true', syncPointsStatus: '189,190' },
    features: { HandleCreateEventsWithExistingEntities: false },
  });
  const { device, server } = day;
  await choose(day.page, 2, 'Start work');
  await day.pass(60);
  // This refresh is the last time that the device hears that the job is his, about an hour after
  // the start. He loses the job while offline, and the app is opened again 20 hours later.
  await refresh(day, 2);
  device.setConnection('none');
  server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(2), CRMUserID: jonas });
  await device.advance(20 * HOUR_MS);
  device.setConnection('wifi');
  await day.reopen();
  await day.page.see('Send what you have entered');
  await day.page.press('Yes');
  await day.pass(5);
  const reports = server.store
    .table('ServiceAssignmentReportedTime')
    .where({ ServiceAssignmentID: assignment(2) });
  const hours = reports.map(
    (each) => (Number(each.ActualFinishDATE) - Number(each.ActualStartDATE)) / HOUR_MS,
  );
  // The end is the last confirmed moment, so the one report rounds to 1 hour and not to the 21
  // that have passed. Rounding takes up the few minutes that the steps themselves need.
  expect(hours.map(Math.round)).toEqual([1]);
});

test('a job of a closed order opens as long as labour waits on it', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: WAITING,
    features: { EnhancedTimeReporting: false },
  });
  const { page, server } = day;
  await openTab(page, 2, 'Labor');
  await page.press('Add');
  await page.idle();
  await page.enter('Quantity', '5');
  await page.press('Save');
  await page.press('Hours');
  await goHome(page);
  const job = server.store.table('ServiceAssignment').get(assignment(2));
  // The order is closed on the server while the labour still waits on the device. The job must
  // open all the same, or nobody could reach what was entered.
  server.store.table('ServiceOrderHead').save({ PrimaryKey: String(job?.ServiceOrderHeadID), Status: 90 });
  await refresh(day, 2);
  await tapJob(page, 2);
  // The form counts as open in either of its shapes: with a button named Labor, or with a tab of
  // that name.
  await page.until('form', () => page.named('button', 'Labor') ?? page.named('[role=tab]', 'Labor'));
});

test("a confirmed notice stays answered while the server's agenda goes on telling of that version", async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  // The agenda that is held contains the notice, so each refresh tells of it again. Confirming has
  // to be remembered for that version, even after a new status was given and the list was loaded
  // once more.
  holdAgenda(day);
  await tapJob(page, 12);
  await page.see('planned this job anew');
  await answerAll(page);
  await goHome(page);
  await day.pass(2);
  await refresh(day, 2);
  await choose(day.page, 12, 'Start travel');
  await refresh(day, 2);
  await tapJob(page, 12);
  expect(page.text()).not.toContain('planned this job anew');
});

test('work that was taken back before the first sign-in is told of unasked, however long the agenda takes', async () => {
  const day = await Day.begin(1, app, {
    screen: 'phone',
    // The entry about the withdrawn work is in the store before the app starts, and its date lies
    // far before the day. The device has never had this job, so it can know of it from the server
    // alone.
    prepare({ store, newId }) {
      const ids = { ServiceAssignmentID: assignment(90), ServiceAssignmentElementID: element(90) };
      store
        .table('DeallocatedWork')
        .save({ PrimaryKey: newId(), CRMUserID: mara, TransactionDATE: 1, ...ids });
    },
    // The delay is set as the app wakes up, so it also holds for the first agenda. The notice must
    // come although the test taps nothing.
    wakeUp(started) {
      started.network = async (request, send) => {
        if (request.url.toUpperCase().includes(filterGroup(1).toUpperCase()))
          await started.device.wait(3_000);
        return send(request);
      };
    },
  });
  await day.page.see('The office has taken this work back');
  expect(day.page.text()).toContain('Grease the rails of crane CR-2001');
});

test('a job that the technician gives to a colleague leaves her agenda, and he goes on with it', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await tapStatus(page, 2, 'Give to a colleague');
  await page.pick('Technician', 'Jonas Berg');
  await answerAll(page);
  await day.pass(1);
  expect(cardOf(page, assignment(2))).toBeUndefined();
  // The same device changes hands. The colleague has to see the job as newly assigned, with the
  // notes of the office, and be able to start it and to make further work on an order.
  await day.signOut();
  await day.signIn('jberg');
  await page.until('job', () => cardOf(page, assignment(2)));
  expect(page.text(statusButton(page, 2))).toBe('Assigned');
  await openTab(page, 2, 'Office notes');
  expect(page.text()).toContain('The shut-off valve is behind the cabinet');
  await goHome(page);
  await choose(page, 2, 'Start work');
  await day.pass(1);
  const own = server.store.table('ServiceAssignmentElement').get(element(2));
  expect(own).toMatchObject({ CRMUserID: jonas, Status: statusList.WorkStarted });
  await makeWork(page, 'More work on an order', 'Look at the coupling too');
  await page.see('Look at the coupling too');
});

test('whoever declines a job hands in its costs, which nobody can do afterwards', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const costs = { ServiceAssignmentID: assignment(3), LineType: 2 };
  // Counts the costs of job 3 that are not handed in yet. The check before the first step makes
  // sure there are some, since a 0 at the end would otherwise prove nothing.
  const open = () => day.server.store.table('ServiceLine').where({ ...costs, MiscCostStatus: 10 }).length;
  expect(open()).toBeGreaterThan(0);
  // The job is declined by way of these three steps, each chosen after the last. The status and
  // the costs are then compared together: the refusal has arrived, and no cost is left open.
  for (const step of ['Pause work', 'Defer', 'Decline']) await choose(day.page, 3, step);
  await day.pass(1);
  expect([day.server.store.table('ServiceAssignmentElement').get(element(3))?.Status, open()]).toEqual([
    statusList.Rejected,
    0,
  ]);
});
