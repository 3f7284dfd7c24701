// What a technician has tapped is done to that, also when the answers come after he has gone elsewhere.
import { assignment, element, line, other, timeReport } from 'tavrin-server/data/keys';
import { jonas, van1 } from 'tavrin-server/data/people';
import { expect, test } from 'vitest';
import { Day, type Options } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import { goHome, goTo, hurryBack, openTab, refresh, tapJob, tapStatus } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();

/** Begins a day on which no step asks for its time. */
const begin = (settings: Options['settings'], prepare?: Options['prepare'], screen?: Options['screen']) =>
  Day.begin(1, app, {
    screen: screen ?? 'tablet',
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true, HandlingMultipleSignatures: true },
    settings: { hidedatepickeronstatuschange: 'true', ...settings },
    prepare,
    wakeUp: (day) => holdBack(day, 10_000, /GetSafetyTasks/), // else a safety check is there before it is asked for
  });

/** Holds the answers of these addresses back. */
function holdBack(day: Day, ms: number, addresses = /./): void {
  // Each call replaces the one before, so a single rule holds at a time. The request goes to the
  // server at once and only its answer waits: the server has already changed while the app knows
  // nothing of it.
  day.network = async (request, send) => {
    const answer = await send(request);
    if (addresses.test(request.url)) await day.device.wait(ms);
    return answer;
  };
}

// Each row gives the screen, the job, the step that is tapped and the question that this step has
// to ask in the end.
test.each([
  ['phone', 5, 'Sign off the job', 'Did it take none?'],
  ['tablet', 2, 'Start work', 'Voltage at the isolator'],
] as const)(
  'on a %s, job %i asks nothing over another job after "%s"',
  async (screen, job, step, question) => {
    const unsigned = { customersignaturemandatory: 'false', techniciansignaturemandatory: 'false' };
    const day = await begin(unsigned, (server) => fileReport(server, 5), screen);
    const { page } = day;
    holdBack(day, 3_000);
    await tapStatus(page, job, step);
    await tapJob(page, 4);
    // Job 4 is open when the answers for the first job come, so the app may only say that
    // something waits.
    await page.see('needs an answer from you');
    expect(page.text()).not.toContain(question);
    await page.press('Show me');
    // Ten seconds leave room for three held answers in a row. After that the step is tapped again
    // with its own job open, and now the question has to come.
    await day.device.advance(10_000);
    await page.tap('status', () => page.all('button.status')[0]);
    await page.press(step);
    await page.see(question);
  },
);

test('the next technician hears nothing of a step that the last one has asked for', async () => {
  const day = await begin({});
  const { page, device } = day;
  holdBack(day, 4_900);
  await tapStatus(page, 5, 'Sign off the job');
  await day.signOut();
  // Answers already under way keep their 4.9 seconds, as each took its delay from the earlier
  // call. They arrive only after the next technician has signed in.
  holdBack(day, 0);
  await day.signIn('jberg');
  await device.advance(20_000);
  // No dialog lies in front of the page.
  expect(page.front).toBe(page.body);
});

test('whether picked parts were used is asked by the name of their job, whatever is open by then', async () => {
  const day = await begin(
    { enableMandatoryMeterReport: 'false', misccostlinesforapproval: 'false' },
    (server) => {
      // Prepares what the question needs: a filed report, and a part that now belongs to job 5.
      fileReport(server, 5);
      server.store.table('ServiceLine').save({ PrimaryKey: line(302), ServiceAssignmentID: assignment(5) });
      server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(5), Status: 145 });
    },
  );
  const { page } = day;
  await openTab(page, 5, 'Material');
  await goHome(page);
  // Only the checks with these words in their address wait, which gives three seconds to open job
  // 4 before the question comes.
  holdBack(day, 3_000, /Pending|Unreported/);
  await tapStatus(page, 5, 'Finish work');
  await tapJob(page, 4);
  await page.see('Report them as used?');
  // The text of job 5, which the question has to carry because another job is on the screen.
  expect(page.text()).toContain('Clean the burner');
});

test('a part that was picked and given up leaves the next one alone', async () => {
  const day = await begin({});
  const { page } = day;
  const pick = async (part: string, step: string) => {
    await page.press('View installed parts');
    await page.press(`More: ${part}`);
    await page.press(step);
  };
  await openTab(page, 9, 'Details');
  // The readings for the hoist take eight seconds and outlive its form, which is given up at once.
  holdBack(day, 8_000, /Meters/);
  await pick('010 | Hoist', 'Remove');
  await page.escape();
  // The trolley's own readings come without delay, so the late answer for the hoist meets a form
  // that is already filled in.
  holdBack(day, 0);
  await pick('020 | Trolley', 'Install');
  await page.enter('Operating hours', '1300');
  // Lets the eight seconds run out between the entry and the saving. An answer taken for the open
  // form would change the part or its 1300 hours here.
  await day.device.advance(10_000);
  await page.press('Save');
  await page.see('Position020');
});

test('a report that is deleted in the time log goes, whatever is opened next', async () => {
  const day = await begin({});
  const { page, server } = day;
  const open = (report: number) =>
    page.tap('report', () => page.all(`[data-row="${timeReport(report)}"] button`)[0]);
  await goTo(page, 'Time Log');
  holdBack(day, 4_900);
  await open(1);
  await page.press('Edit');
  // The first press asks, the second confirms.
  for (let taps = 2; taps > 0; taps--) await page.press('Delete');
  // The form may have closed by itself or may still be there; either way report 2 has to be opened
  // next.
  if (page.named('button', 'Cancel')) await page.press('Cancel');
  await open(2);
  await day.pass(2);
  const reports = server.store.table('ServiceAssignmentReportedTime');
  // Report 1 is gone, and report 2, which was open when the answer came, is still there.
  expect([1, 2].map((report) => reports.get(timeReport(report)) !== undefined)).toEqual([false, true]);
});

test('a signature for several jobs is for each of them, also when the agenda drops one meanwhile', async () => {
  const day = await begin({}, ({ store }) => {
    for (const job of [4, 5])
      store.table('ServiceAssignmentElement').save({ PrimaryKey: element(job), Status: 153 });
  });
  const { page, server } = day;
  await tapStatus(page, 2, 'Start travel');
  for (const operation of ['10', '20']) await page.press(`Select 0004000104 | ${operation}`);
  await page.press('Technician signature');
  await page.sign();
  // Set only after both jobs are picked and signed for. From here on the agenda comes without job
  // 5, while other answers pass unchanged.
  day.network = async (request, send) => {
    const answer = await send(request);
    if (!request.url.includes('GetFilterContent')) return answer;
    // A row may be null, which is kept; only the row with the key of job 5 goes.
    const isLeft = (row: { PrimaryKey?: string } | null) => row?.PrimaryKey !== assignment(5);
    return Response.json(
      JSON.parse(await answer.text(), (_, value) => (Array.isArray(value) ? value.filter(isLeft) : value)),
    );
  };
  await day.pass(1);
  // The signature is confirmed after the agenda had time to drop the job, so the app must still
  // know which ones were picked.
  await page.press('OK');
  await day.pass(1);
  const documents = server.store.table('ServiceAssignmentDocument').all();
  expect(documents.map((document) => document.ServiceAssignmentID).sort()).toEqual([4, 5].map(assignment));
});

test('a signature that is deleted as its job is left is missing at the approval', async () => {
  const day = await begin(
    { customersignaturemandatory: 'false', techtosignoffmultipletimes: 'true' },
    (server) => fileReport(server, 5),
  );
  const { page, server, device } = day;
  // Job 4 is signed by hand to get real records, which are then copied for job 5.
  await tapJob(page, 4);
  await page.press('More');
  await page.press('Technician signature');
  await page.sign();
  await page.press('OK');
  await day.pass(1);
  // The same signature under job 5, as a colleague's device would have given it.
  const guvIdentifier = other(9_300);
  // The newest document is the signature just drawn; it has to be fetched before anything else is
  // filed.
  const picture = server.store.table('Document').all().at(-1);
  const [document] = server.store.table('ServiceAssignmentDocument').all();
  // Replaces two attributes by name and leaves the others, for which the lookup gives undefined.
  // The identifier has to equal the `GUVIdentifier` of the record saved below, as that is what
  // joins picture and signature.
  const attributes = (picture?.attributes as { name: string; value: unknown }[] | undefined)?.map((one) => ({
    ...one,
    value: { VOKL_Fieldtxt: guvIdentifier, WO_OpNum: '20' }[one.name] ?? one.value,
  }));
  server.store
    .table('Document')
    .save({ ...picture, ...{ PrimaryKey: other(9_301), pid: other(9_301), attributes } } as never);
  server.store.table('ServiceAssignmentDocument').save({
    ...document,
    ...{ PrimaryKey: other(9_302), ServiceAssignmentID: assignment(5), GUVIdentifier: guvIdentifier },
  });
  await goHome(page);
  await refresh(day);

  await tapJob(page, 5);
  await page.idle();
  await page.press('Documents');
  // The deletion is answered two seconds late, and the job is left before that.
  holdBack(day, 2_000);
  await page.tap('deletion', () => page.all('li button').find((one) => page.isCalled(one, /Delete/)));
  await page.tap('its question', () => page.all('.is-asking .is-delete')[0]);
  await page.press('Close');
  await hurryBack(page);
  await device.advance(10_000);
  // Without a network the sign-off can go only by what the device knows, so the deletion must have
  // been noted there although its screen was gone.
  device.setConnection('none');
  await tapStatus(page, 5, 'Sign off the job');
  await page.see('Your signature is still needed');
});

test("one colleague's stock never shows under another's name", async () => {
  const day = await begin({}, ({ store }) => {
    // The second colleague is a copy of the first with another key, first name and warehouse, so
    // stock shown for the wrong one can be told apart.
    const users = store.table('CRMUser');
    users.save({
      ...users.get(jonas),
      PrimaryKey: other(9_100),
      FirstName: 'Ada',
      WarehouseID: van1,
    } as never);
  });
  const { page } = day;
  const unticked = () =>
    page.all('input[type=checkbox]').find((box) => !(box as HTMLInputElement).checked && page.isReady(box));
  const choose = async (technician: string) => {
    await page.press('Warehouses');
    // Ticks box after box until none is left, so the search covers all warehouses on offer.
    while (unticked()) await page.tap('warehouse', unticked);
    await page.pick('Technician', technician);
    await page.escape();
  };
  await openTab(page, 2, 'Material');
  await page.press('Add');
  await choose('Jonas Berg');
  // From here answers take four seconds, so the search for the first colleague is still running
  // when the second is chosen.
  holdBack(day, 4_000);
  await page.enter('Search', 'BELT-40');
  await page.press('Go');
  await choose('Ada Berg');
  await day.device.advance(10_000);
  await page.press("Other technicians' warehouses");
  // The late stock has arrived by now, but it belongs to the first colleague. For the second
  // nothing has been searched, and the page has to say so.
  await page.see('Not searched yet');
});

test('Back from a part that is still loading leads to the material, whichever tab was open before', async () => {
  const day = await begin({});
  const { page } = day;
  // Only the single part is slow; the list of the material loads at once.
  holdBack(day, 4_900, /ServiceLine.Get\?/);
  // Leaves Costs as the tab opened earlier, so that a way back to it would show.
  await openTab(page, 3, 'Costs');
  await goHome(page);
  await openTab(page, 3, 'Material');
  await page.press('BEARING-9');
  await page.see('Loading');
  await page.press('Back');
  // Another part of the same job, which stands in the list and not on the page of the bearing.
  await page.see('FILTER-3');
});
