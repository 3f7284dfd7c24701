// One tap may lead to many writes. These tests end the app between two of them, and look at the office after the next start.
import { assignment, element, line, other } from 'tavrin-server/data/keys';
import { statusList } from 'tavrin-server/data/statusFlow';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import {
  answer,
  answerAll,
  cardOf,
  describeRepair,
  goHome,
  goTo,
  makeWork,
  openTab,
  refresh,
  reportHours,
  save,
  signOff,
  tapStatus,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { notesFrom, notesOf } from './testing/day/OfficeBook';
import { PageIsGone } from './testing/day/Page';
import { beginRefusable } from './testing/day/refusing';

/**
 * Cuts the app off in the middle of a tap by counting its calls into the databases, starts it
 * again and compares the server's tables with what the user meant. Most cases run through
 * endAfter, and the numbers in their titles are different places at which the same tap is cut.
 * Tests about a refused order start from beginAtRefusedOrder, whose accept lets the office book
 * that order at a chosen moment. After a restart nothing is tapped again unless the test is about
 * it, so whatever arrives was carried on by the app itself.
 */
const app = await loadApp();

/** Taps, and has the app ended after so many calls into the databases. */
async function endAfter(calls: number, day: Day, tap: () => Promise<unknown>): Promise<void> {
  // The count is armed before the tap, so it covers the tap's own calls only if nothing else is
  // running. A tap that needs fewer calls just ends normally.
  day.device.killAfter(calls);
  await tap().catch((error: unknown) => {
    // The end of the page is the expected outcome of a tap that was cut. Other errors are real
    // failures of the test and are passed on.
    if (!(error instanceof PageIsGone)) throw error;
  });
  // Gives work that the tap set off, but did not wait for, time to reach the count as well.
  await day.device.advance(2_000);
  // Some callers were offline while tapping. Without a connection the restarted app could not send
  // what it still holds.
  day.device.setConnection('wifi');
  // A page that a test took out of the day earlier belongs to the ended app, which is why the
  // tests read day.page from here on.
  await day.reopen();
}

/** Begins a day on which the office has refused a new order, with 5 hours that were sent for it and 6 that wait. */
async function beginAtRefusedOrder() {
  const story = await beginRefusable(app);
  const { day, page } = story;
  // Has to stand before the order is made, so that its first sending is the one refused.
  story.refuseNext('WorkOrder');
  await makeWork(page, 'New work order', 'Brand new');
  await day.pass(3);
  await page.press('No number yet');
  await page.press('Time');
  await reportHours(page, '5');
  // Sends the 5 hours. The 6 entered below are left without this step, so the order has hours in
  // both states.
  await page.press('Send');
  await day.pass(2);
  await page.press('Time');
  await reportHours(page, '6');
  /** The office takes the order after all. */
  function accept(): void {
    // Looks the request up at the moment of the call. If it is no longer there, nothing is
    // accepted.
    const [request] = story.table('ORREXRequestTable').where({ PrimaryKey: story.refused()[0] });
    if (request) story.server.backOffice.retry(request, 'resent');
  }
  return { ...story, accept };
}

test.each([14, 28, 42])(
  'a new order that is deleted is gone with its hours (ended after %s calls)',
  async (calls) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { page, server, device } = day;
    // Offline, so the order and its hours exist on the device alone when they are deleted.
    // Anything that reaches the server later was left over by the cut deletion.
    device.setConnection('none');
    await makeWork(page, 'New work order', 'Brand new');
    await goHome(page);
    // Finds the button in two steps: the cards that mention the order, then the button among
    // theirs that carries 'No number yet'. The markup is searched and not the text, so words in an
    // attribute count too.
    await page.tap('card', () =>
      page
        .all('[data-key]', page.body)
        .filter((card) => page.text(card).includes('Brand new'))
        .flatMap((card) => page.all('button', card))
        .find((button) => button.outerHTML.includes('No number yet')),
    );
    await page.press('Time');
    await reportHours(page, '5');
    await page.press('Details');
    await endAfter(calls, day, async () => {
      await page.press('Delete');
      await answerAll(page);
    });
    expect(day.page.text(day.page.body)).not.toContain('Brand new');
    await day.pass(6);
    expect(server.store.table('ServiceAssignment').where({ Description: 'Brand new' })).toEqual([]);
    expect(server.store.table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 5 })).toEqual([]);
  },
);

test.each([10, 60, 135])(
  'a refused order that is deleted is gone with its hours, here and at the office (ended after %s calls)',
  async (calls) => {
    const { day, page, refused, table } = await beginAtRefusedOrder();
    await page.press('Details');
    await page.press('Delete');
    // Delete has been pressed already, so the count begins with the answers to its questions.
    await endAfter(calls, day, () => answerAll(page));
    await day.pass(4);
    await refresh(day);
    expect(day.page.text()).not.toContain('Brand new');
    const hours = table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 5 });
    // Checks three places at once: no refused request is left, the 5 hours that had been sent are
    // gone, and so is the order.
    expect([refused(), hours, table('ServiceAssignment').where({ Description: 'Brand new' })]).toEqual([
      [],
      [],
      [],
    ]);
  },
);

test.each(['with', 'without'])(
  'a refused order that the office accepts before its deletion goes on %s an answer stays with its hours',
  async (how) => {
    const { day, page, accept, table } = await beginAtRefusedOrder();
    await page.press('Details');
    await page.press('Delete');
    // The order is accepted in finally, which runs whether the answers came to their end or the
    // app was cut after 20 calls. The restarted app therefore meets an office that has already
    // booked what it is deleting.
    await endAfter(20, day, () =>
      answerAll(page).finally(() => {
        accept();
        // Fails in the way a browser's fetch does without a connection, so the app cannot learn
        // how its deletion ended.
        if (how === 'without') day.network = () => Promise.reject(new TypeError('Failed to fetch'));
      }),
    );
    await day.pass(1);
    day.walkOn();
    await day.pass(4);
    await refresh(day);
    await day.page.see('Brand new');
    // Exactly one row: the hours were neither deleted with the order nor sent a second time.
    expect(table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 5 })).toHaveLength(1);
  },
);

test.each([
  ['its row is open', 'Delete'],
  ['it is given another machine', 'Save'],
  ['its deletion is asked about', 'Delete'],
  ['its deletion is asked about in its row', 'Delete'],
])(
  'a refused order that the office books while %s stays with its hours, and says so',
  async (moment, button) => {
    const { day, page, accept, table, openRequest } = await beginAtRefusedOrder();
    // True for the last two moments. There the office accepts while the question is on the page;
    // in the first two it accepts before the button is pressed.
    const isAsked = moment.includes('asked');
    // Only the third moment starts from the order's details. The fourth also asks, but from the
    // row of the refused request, hence the comparison with the whole text.
    await (moment === 'its deletion is asked about' ? page.press('Details') : openRequest('New work order'));
    if (button === 'Save') await page.pick('Equipment', 'P-8');
    if (!isAsked) accept();
    await page.press(button);
    if (isAsked) {
      // Waits for the question, as accepting earlier would turn this into the first case.
      await page.see('Delete the new job');
      accept();
    }
    expect((await answerAll(page)).at(-1)).toContain('The office has this job by now');
    await day.pass(3);
    // An empty object matches any row, but the lengths of the lists must agree, so this asks for
    // exactly one order and one report of 5 hours.
    expect([
      table('ServiceAssignment').where({ Description: 'Brand new' }),
      table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 5 }),
    ]).toMatchObject([[{}], [{}]]);
  },
);

test.each([14, 24])('a signature leaves by itself (ended after %s calls)', async (calls) => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await openTab(page, 4, 'Details');
  await page.press('More');
  await page.press('Technician signature');
  await page.sign();
  await endAfter(calls, day, () => page.press('OK'));
  await day.pass(6);
  const documents = server.store.table('ServiceAssignmentDocument');
  // One document means that the signature was neither lost by the cut nor sent twice after it.
  expect(documents.where({ ServiceAssignmentID: assignment(4) })).toHaveLength(1);
});

test.each([10, 16])(
  "a machine's reading leaves by itself, though it is of no job (ended after %s calls)",
  async (calls) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { page, server } = day;
    await goTo(page, 'Equipment');
    for (const name of ['| P-7', 'Meters', 'Operating hours']) await page.press(name);
    await page.enter('Reading', '5300');
    // The answers to any questions after Save belong to the counted part, so the cut may fall
    // among them too.
    await endAfter(calls, day, () => page.press('Save').then(() => answerAll(page)));
    await day.pass(3);
    const readings = server.store.table('EquipmentMeter').where({ LastMeterReadingValue: 5300 });
    expect(readings).toHaveLength(1);
  },
);

test.each([40, 80])(
  'a refused order that is made anew takes its hours along (ended after %s calls)',
  async (calls) => {
    const { day, page, refused, table, openRequest } = await beginAtRefusedOrder();
    await openRequest('New work order');
    await page.pick('Equipment', 'P-8');
    await page.press('Save');
    await endAfter(calls, day, () => answerAll(page));
    await day.pass(4);
    const [job, ...others] = table('ServiceAssignment').where({ Description: 'Brand new' });
    // The rest of the list must be empty: a second order of this name would show that the making
    // was repeated after the restart.
    expect([refused(), others]).toEqual([[], []]);
    const hours = table('ServiceAssignmentReportedTime')
      .where({ ServiceAssignmentID: job?.PrimaryKey })
      .map(({ LaborRunTimeHrs }) => LaborRunTimeHrs);
    // Both the hours that were sent and those that waited must hang on the new order's key.
    expect(hours.sort()).toEqual([5, 6]);
  },
);

test.each([13, 16])(
  'hours that are corrected no longer stand as refused (ended after %s calls)',
  async (calls) => {
    const { day, page, refuseNext, refused, table } = await beginRefusable(app);
    refuseNext('ServiceAssignmentReportedTime');
    await openTab(page, 3, 'Details');
    await page.press('Time');
    await reportHours(page, '0.45');
    await day.pass(2);
    await goHome(page);
    await refresh(day);
    const reports = table('ServiceAssignmentReportedTime');
    // Time is entered as hours and minutes and kept as a fraction: 0.45 is 45 minutes, so 0.75
    // hours, and 1.15 below becomes 1.25. The key is remembered to show that the correction
    // changes this row and adds no other.
    const key = String(reports.where({ LaborRunTimeHrs: 0.75 })[0]?.PrimaryKey);
    await openTab(page, 3, 'Time');
    // The i in the selector ignores case, so the key may be written differently in the page and in
    // the table.
    await page.tap('row', () => page.all(`[data-row="${key}" i] button`)[0]);
    await page.idle();
    await page.enter('Labor time', '1.15');
    await endAfter(calls, day, () => save(page));
    await day.pass(8);
    expect([reports.get(key)?.LaborRunTimeHrs, refused()]).toEqual([1.25, []]);
  },
);

test('who is asked whether to add the signers to the notes is asked again after the next start', async () => {
  const { day, page, table } = await beginRefusable(app, {
    features: { AllowAppendSignOffEventsInRepairNotes: true },
    settings: { customersignaturemandatory: 'false' },
    prepare: ({ store }) => {
      for (const { PrimaryKey } of store.table('EquipmentMeter').all())
        store.table('EquipmentMeter').remove(PrimaryKey);
    },
  });
  const [job] = table('ServiceAssignment').where({ Description: 'Boiler B-2 loses pressure' });
  const card = () => cardOf(page, String(job?.PrimaryKey));
  await page.tap('card', () =>
    page.all('button', card()).find((each) => page.isCalled(each, /^\d+ \| \d+$/)),
  );
  await page.idle();
  await signOff(page);
  await answerAll(page);
  await goHome(page);
  await page.tap('status', () => page.all('button.status', card())[0]);
  await page.press('Sign off the job');
  const question = 'Shall the repair notes say who has signed?';
  // Answers one question at a time and stops at this one. answerAll could answer it as well, and
  // nothing would be open at the restart.
  while (!page.text().includes(question)) await answer(page);
  await day.reopen();
  await day.page.see(question);
  await day.page.press('Yes');
  await day.pass(2);
  // A second restart after the answer shows that the question is settled and does not come back.
  await day.reopen();
  await day.pass(1);
  expect(day.page.text()).not.toContain(question);
  const [notes] = table('ServiceRepairNotebook').where({ ServiceAssignmentID: job?.PrimaryKey });
  const words = notesOf(notes?.TextData);
  // The signer is named once, although the app was started twice around the answer.
  expect(words.match(/Technician Signature/g)).toHaveLength(1);
});

test("notes that are worded anew stand once below a colleague's", async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server, device } = day;
  const notebooks = server.store.table('ServiceRepairNotebook');
  const ServiceAssignmentID = assignment(2);
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  device.setConnection('none');
  // A colleague's notes reach the server while this device is offline with its editor open, so the
  // app words its own without having seen them.
  notebooks.save({ PrimaryKey: other(1), ServiceAssignmentID, TextData: notesFrom('Valve ordered') });
  await describeRepair(page, 'Leaks');
  await save(page);
  await page.press('Edit');
  await page.enter('Repair notes', 'The seal drips');
  await save(page);
  let posts = 0;
  day.network = async (request, send) => {
    // Only writes to the notebook are counted, because the counter stands last in the condition.
    // The first passes; the second and later ones fail.
    if (request.method !== 'GET' && request.url.includes('Notebook') && ++posts > 1)
      throw new TypeError('Failed to fetch');
    return send(request);
  };
  device.setConnection('wifi');
  // Goes on only when the second wording has been tried and has failed, so the restarted app still
  // has it to send.
  await page.until('second wording', () => posts > 1, 120_000);
  await day.reopen();
  day.walkOn();
  await day.pass(5);
  const [notes, ...others] = notebooks.where({ ServiceAssignmentID });
  // The colleague's line stays first and stands once, and 'Leaks' has given way to the later
  // wording.
  expect([notes?.TextData, others]).toEqual([notesFrom('Valve ordered\nThe seal drips'), []]);
});

test('material that the office wants at once leaves without waiting for the next status', async () => {
  const settings = { materiallinewithlinetype1: 'true' };
  const day = await Day.begin(1, app, { screen: 'tablet', settings });
  const { page, server } = day;
  await openTab(page, 3, 'Material');
  await page.press('FILTER-3');
  await page.enter('Used', '1');
  // No status is changed anywhere in this test, so the used quantity can only have left on its own
  // account.
  await endAfter(14, day, () => page.press('Save'));
  await day.pass(5);
  expect(server.store.table('ServiceLine').get(line(302))).toMatchObject({ UsedQty: 1 });
});

test('the office hears at once that a job is deferred, and of its new dates', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await tapStatus(page, 8, 'Defer');
  await page.pick('Reason', 'Part missing');
  await page.press('New finish');
  await page.press('Thursday, January 8, 2026');
  // Confirms the choice of the date where the page asks for it. The OK that is cut below is
  // pressed in either case.
  if (page.named('button', 'OK')) await page.press('OK');
  await endAfter(8, day, () => page.press('OK'));
  await day.pass(4);
  const job = server.store.table('ServiceAssignment').get(assignment(8));
  // Read in UTC, so the time zone of the machine running the test does not matter. A missing job
  // gives NaN and fails.
  expect(new Date(Number(job?.AssignmentPlannedFinishDATE)).getUTCDate()).toBe(8);
  const own = server.store.table('ServiceAssignmentElement').get(element(8));
  expect(own?.Status).toBe(statusList.Deferred);
});
