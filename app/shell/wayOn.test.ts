// A refused status leads to what is missing, from the agenda and from the open job. A refused batch says which jobs it takes.
import { StatusType } from 'tavrin-common/common/constants';
import { assignment, element, elementValue, filterGroup, line, other } from 'tavrin-server/data/keys';
import type { DemoServer } from 'tavrin-server/server';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import {
  answerAll,
  cardOf,
  describeRepair,
  goHome,
  openTab,
  refresh,
  save,
  showCard,
  tapStatus,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

/**
 * The app is loaded once while the module is evaluated, and each test hands the same loaded app to
 * Day.begin, which gives it a day of its own.
 */
const app = await loadApp();

const JOB = 2;

/** Begins a day on which the work of job 3 is finished, and its customer has not approved it. */
const withFinishedWork = () =>
  Day.begin(1, app, {
    screen: 'tablet',
    // The record is saved with its key and the one field that changes. Tests count on the other
    // fields staying as they were, as withPart does when it saves two status fields and still
    // reads the name FILTER-3.
    prepare: ({ store }) =>
      store
        .table('ServiceAssignmentElement')
        .save({ PrimaryKey: element(3), Status: StatusType.WorkCompleted }),
  });

/** The work of job 2 has started, after its safety check. */
function startWork({ store }: DemoServer): void {
  store.table('ServiceAssignmentElement').save({ PrimaryKey: element(JOB), Status: StatusType.WorkStarted });
  // Without "as const" each pair would be an array of string | number, and both names would get
  // that mixed type. As tuples, task stays a number and ReportedValue a string.
  for (const [task, ReportedValue] of [
    [201, '0'],
    [202, 'Yes'],
  ] as const)
    store.table('ServiceAssignmentElementValue').save({ PrimaryKey: elementValue(task), ReportedValue });
}

// One walk through two refusals in a row: the first leads to the service report, and once that is
// saved the form stands on the meters. Only when both are filled in does the same status button
// let the work be finished.
test.each(['phone', 'tablet'] as const)('on a %s', async (screen) => {
  const day = await Day.begin(1, app, {
    screen,
    isModern: screen === 'phone',
    prepare: startWork,
  });
  const { page } = day;
  const tab = () => page.text(page.all('[role=tab][aria-selected=true]')[0]);
  /** Finishes the work by the status button that is in sight. */
  async function finish(within?: Element): Promise<void> {
    // The button is handed over as a function, so it is looked up when the tap needs it. That
    // matters because the first call searches in a card of the agenda.
    await page.tap('status', () => page.all('button.status', within)[0]);
    await page.press('Finish work');
    await page.press('OK');
    await page.press('Show me');
    // A tab is selected only once the form has opened, and idle then lets the form settle. A
    // caller that reads tab() right after finish() therefore sees the tab to which the refusal has
    // led.
    await page.until('tab', () => tab());
    await page.idle();
  }
  await showCard(page, JOB);
  await finish(cardOf(page, assignment(JOB)));
  expect(tab()).toBe('Service report');
  // The empty report is saved on purpose. The list that answerAll returns is compared as a whole,
  // so a second message beside the one about the starred fields would fail the test.
  await page.press('Save');
  expect(await answerAll(page)).toEqual([expect.stringContaining('Fill in the fields with a star')]);
  await describeRepair(page, 'Words');
  // On a tablet the status button can be tapped while the words are still unsaved in the form. The
  // app then asks for a save first, and Close must leave the words there, since the Save below
  // relies on them.
  if (screen === 'tablet') {
    await page.tap('status', () => page.all('button.status')[0]);
    await page.press('Finish work');
    await page.see('Save it first');
    await page.press('Close');
  }
  await page.press('Save');

  // The test presses no tab here. Once the report is saved, the form has moved on to the meters by
  // itself, which the check after the entry confirms.
  await page.enter('Reading now, Operating hours', '5300');
  expect(tab()).toBe('Meters');
  await save(page);

  // A phone has the button in the job's panel, which shows by itself, and a tablet beside the form.
  await page.tap('status', () => page.all('button.status')[0]);
  // The same steps as in finish(), but without "Show me": nothing is refused any more, so the
  // button ends up with the name of the next status.
  await page.press('Finish work');
  await page.press('OK');
  await answerAll(page);
  await page.until('status', () => page.named('button', 'To be signed off'));
});

test.each([200, 500])(
  'a missing reading can be typed once the server has answered with %s',
  async (status) => {
    const day = await Day.begin(1, app, {
      // With the report already filed, the reading is what is left to ask for. So "Show me" leads
      // to the rows of the meters and not to the service report, as it does first in the test
      // above.
      prepare(server) {
        startWork(server);
        fileReport(server, JOB);
      },
    });
    const { device, page } = day;
    await day.pass(2);
    // Requests that name filter group 5 are held for four seconds, and others pass at once. In the
    // case of 500 the request is never sent on, so the app gets the refusal and no rows from it.
    day.network = async (request, send) => {
      if (!request.url.includes(filterGroup(5))) return send(request);
      await device.wait(4_000);
      return status === 200 ? send(request) : new Response('Not now', { status });
    };
    await showCard(page, JOB);
    await tapStatus(page, JOB, 'Finish work');
    await page.press('OK');
    await page.press('Show me');
    // The pattern wants "Loading" ahead of the meter's name, which catches the moment before the
    // four seconds are over. Without this wait the rows might have arrived already, and the entry
    // below would prove nothing.
    await page.until('rows that are loading', () =>
      /Loading.*Operating hours/.test(page.text(page.all('[role=tabpanel]')[0])),
    );
    // There is no expect, because the entry itself is the check: the field has to become ready for
    // typing after the late answer, whether that brought rows or an error.
    await page.enter('Reading now, Operating hours', '5300');
  },
);

test('nobody signs for work that cannot be completed yet: one list has all that is missing', async () => {
  const day = await withFinishedWork();
  const { page } = day;
  // Inside the callback, line is an item of the dialog's list and hides the imported key helper of
  // the same name.
  const lines = () => page.all('[role=alertdialog] li').map((line) => page.text(line));
  // It leaves the dialog open so that lines() can read it. Whoever calls it again has to close the
  // dialog first.
  async function complete(): Promise<void> {
    await page.tap('status', () => page.all('button.status', cardOf(page, assignment(3)))[0]);
    await page.press('Sign off the job');
    await page.see('signature is still needed');
  }
  await complete();
  // The whole list is compared, in order: the report, the parts with their line numbers, what the
  // warehouse still owes, and the signatures last. An extra or a doubled entry fails as well.
  expect(lines()).toEqual([
    'The service report is still missing. It needs repair notes.',
    expect.stringContaining('Some material is not reported yet'),
    'Line 1 | SEAL-12 | Shaft seal',
    'Line 2 | FILTER-3 | Oil filter',
    expect.stringContaining('Still to come from the warehouse: BEARING-9'),
    "Your signature is still needed, and so is the customer's.",
  ]);
  await page.press('Close');

  // From here each request takes two seconds, so the dialog opens before the server has said what
  // is lacking. It has no list at first, and the refusal follows when the answers are in.
  day.network = async (request, send) => {
    await day.device.wait(2_000);
    return send(request);
  };
  await complete();
  expect(lines()).toEqual([]);
  await page.see('The status cannot be changed yet');
  await page.press('Show me');
  await page.until('form', () => page.named('[role=tab][aria-selected=true]', 'Service report'));
});

test('whoever signs for work without any time reads so before', async () => {
  const day = await Day.begin(1, app, {
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
    prepare({ store }) {
      // The constant bears the name of the field, so the notebook record can take it in shorthand,
      // while the job's own record uses it as its key.
      const ServiceAssignmentID = assignment(5);
      store.table('ServiceAssignment').save({ PrimaryKey: ServiceAssignmentID, ServiceReportStatus: 5 });
      // The note is stored in base64: btoa('Done') gives 'RG9uZQ=='. With a report on file, the
      // signing can be looked at for the time alone.
      store
        .table('ServiceRepairNotebook')
        .save({ PrimaryKey: other(9_005), ServiceAssignmentID, Status: 20, TextData: btoa('Done') });
    },
  });
  const { page } = day;
  // It starts from the agenda because the second call comes from the Time tab. The text is read
  // only after idle, so that a remark which shows later than the line about the signature is not
  // overlooked. The dialog stays open, and the first caller closes it.
  const signing = async (): Promise<string> => {
    await goHome(page);
    await page.tap('status', () => page.all('button.status', cardOf(page, assignment(5)))[0]);
    await page.press('Sign off the job');
    await page.see('Your signature is still needed');
    await page.idle();
    return page.text();
  };
  expect(await signing()).toContain('No time is reported on this job yet.');
  await page.press('Close');
  await openTab(page, 5, 'Time');
  await page.press('Add');
  await page.enter('Labor time', '1:30');
  await save(page);
  expect(await signing()).not.toContain('No time is reported');
});

test('a part that was not needed holds nothing back once its form says so, also without a network', async () => {
  const day = await withFinishedWork();
  const { page } = day;
  await day.pass(2);
  // The connection goes after two minutes on the network, so what the dialog lists from here on
  // comes from what the device already holds, including the forms saved offline.
  day.device.setConnection('none');
  const complete = async (): Promise<string> => {
    await goHome(page);
    await page.tap('status', () => page.all('button.status', cardOf(page, assignment(3)))[0]);
    await page.press('Sign off the job');
    await page.see('signature is still needed');
    const shown = page.text();
    await page.press('Close');
    return shown;
  };
  // The pattern also fixes the order: the advice to tap a name comes first, then the two parts.
  // Later both the names and the advice have to be gone, since advice without a part would lead
  // nowhere.
  expect(await complete()).toMatch(/tap its name and tick.*SEAL-12.*FILTER-3/);
  for (const part of ['SEAL-12', 'FILTER-3']) {
    await openTab(page, 3, 'Material');
    await page.press(part);
    await page.press('No more of this part is needed');
    await save(page);
    await goHome(page);
  }
  const left = await complete();
  expect(left).not.toMatch(/SEAL-12|FILTER-3/);
  expect(left).not.toContain('tap its name and tick');
});

test('a part of which 0 was entered is closed in its form, to which its name leads from the list', async () => {
  const day = await withFinishedWork();
  const { page, server } = day;
  fileReport(server, 3);
  for (const other of [302, 303]) server.store.table('ServiceLine').remove(line(other));
  await refresh(day);
  await tapStatus(page, 3, 'Sign off the job');
  await page.press('Show me');
  const openForm = (): Promise<unknown> => page.press('SEAL-12');
  await page.enter('Used, SEAL-12', '1'); // saved later, it would overwrite what the form says
  await openForm();
  await page.idle();
  // With 1 entered as used, the form does not offer to close the part. With 0 entered it does, so
  // the same form is opened twice to see both.
  expect(page.text()).not.toContain('No more of this part is needed');
  await page.enter('Used, SEAL-12', '0');
  await openForm();
  await page.press('No more of this part is needed');
  await page.press('Save');
  await answerAll(page);
  await page.idle();
  await goHome(page);
  await answerAll(page);
  expect(server.store.table('ServiceLine').get(line(301))).toMatchObject({ IsComplete: 1 });
  await tapStatus(page, 3, 'Sign off the job');
  await page.see('signature is still needed');
  expect(page.text()).not.toContain('SEAL-12');
});

/**
 * Leaves FILTER-3 as the one part of job 3, with the given fields, and files the report so that
 * this does not stand in the way. The day comes back with the refusal still open, and the tests go
 * on from that dialog.
 */
async function withPart(fields: object): Promise<Day> {
  const day = await withFinishedWork();
  fileReport(day.server, 3);
  const lines = day.server.store.table('ServiceLine');
  for (const other of [301, 303]) lines.remove(line(other));
  lines.save({ PrimaryKey: line(302), ...fields });
  await refresh(day);
  await tapStatus(day.page, 3, 'Sign off the job');
  await day.page.see('signature is still needed');
  return day;
}

test('a part that the warehouse is still picking leads nowhere: only the office can help', async () => {
  const { page } = await withPart({ LineStatus: 80, PickingStatus: 40 });
  expect(page.text()).toContain('Still to come from the warehouse: FILTER-3. Ask the office');
  expect(page.named('button', 'Show me')).toBeUndefined();
});

test('a part that the warehouse has not begun to pick is reported where the refusal leads to', async () => {
  const { page, server } = await withPart({ LineStatus: 20, PickingStatus: null });
  await page.press('Show me');
  await page.see('Tap this part, and enter there what was used');
  // This amount is typed into the list and left unsaved while the form of another part is opened
  // and saved. The wait further down finds 0.5 in a field again, which shows that the list has
  // come back with it.
  await page.enter('Give back, OIL-1', '0.5');
  await page.press('FILTER-3');
  await page.enter('Used', '1');
  await page.press('Save');
  await answerAll(page);
  await page.until('list', () =>
    page.all('input').some((input) => (input as HTMLInputElement).value === '0.5'),
  );
  // This second Save is for the list itself. The stored quantity must still be the 1 from the
  // part's form, so saving the list may not write an older value over it.
  await page.press('Save');
  await answerAll(page);
  await page.idle();
  expect(server.store.table('ServiceLine').get(line(302))?.UsedQty).toBe(1);
});

test('a part from the van that the office has added is asked for without a network, once its job was opened', async () => {
  const day = await withFinishedWork();
  const { page, server } = day;
  await day.pass(2);
  const lines = server.store.table('ServiceLine');
  lines.save({ ...lines.get(line(301)), PrimaryKey: line(399), ProductNo: 'BELT-40' });
  await openTab(page, 3, 'Material');
  await page.see('BELT-40');
  await goHome(page);
  day.device.setConnection('none');
  await tapStatus(page, 3, 'Sign off the job');
  await page.see('signature is still needed');
  expect(page.text()).toContain('BELT-40');
});

test('the pad opens at the tap, however long the server takes to say what else is missing', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await day.pass(3);
  day.network = async (request, send) => {
    await device.wait(4_000);
    return send(request);
  };
  await page.tap('status', () => page.all('button.status', cardOf(page, assignment(4)))[0]);
  await page.press('Sign off the job');
  await page.until('question', () => page.named('button', 'Sign now'));
  // The time is taken from the device's clock once "Sign now" is in sight. Each request takes
  // 4,000 ms, so a pad that shows within 500 ms cannot have waited for even one answer.
  const tappedAt = device.now;
  await page.press('Sign now');
  await page.see('I confirm that the work has been done.');
  expect(device.now - tappedAt).toBeLessThan(500);
});

test('while another job is under way, a start leads to it, from the agenda and from the open job', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { AllowParallelOperation: '0' } });
  const { page } = day;
  const choose = async (step: string, within?: Element): Promise<void> => {
    await page.tap('status', () => page.all('button.status', within)[0]);
    await page.press(step);
  };
  await showCard(page, JOB);
  await choose('Start travel', cardOf(page, assignment(JOB)));
  await page.press('OK');
  await page.idle();
  // The agenda comes first and ends with goHome, then job 1 is opened and its own status button is
  // used, for which no card is given. Both ways must name job 2, which is travelling, and lead to
  // it.
  for (const place of ['agenda', 'job']) {
    if (place === 'job') await openTab(page, 1, 'Time');
    await choose('Start travel', place === 'agenda' ? cardOf(page, assignment(1)) : undefined);
    await page.see('Pump P-7 leaks at the shaft. First choose "Pause travel" there.');
    await page.press('Show me');
    await page.until('its status', () => page.named('button', 'Travelling'));
    await page.until('its form', () => page.named('[role=tab]', 'Time'));
    await goHome(page);
  }
});

test('back from a row of the tab to which a refusal has led, that tab shows', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      store
        .table('ServiceAssignmentElement')
        .save({ PrimaryKey: element(2), Status: StatusType.WorkStarted });
      const values = store.table('ServiceAssignmentElementValue');
      for (const [task, ReportedValue] of [
        [201, '0'],
        [202, 'Yes'],
      ] as const)
        values.save({ PrimaryKey: elementValue(task), ReportedValue });
    },
  });
  const { page } = day;
  const tab = () => page.text(page.all('[role=tab][aria-selected=true]')[0]);
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Words');
  await save(page);
  // The test moves away to Time first, so that Meters can be the selected tab only because the
  // refusal has led there.
  await page.press('Time');
  await page.tap('status', () => page.all('button.status')[0]);
  await page.idle();
  await page.press('Finish work');
  await page.press('OK');
  await page.press('Show me');
  await page.idle();
  const first = tab();
  await page.press('Cancel');
  await page.tap('row', () =>
    page.all('[role=tabpanel] li button').find((one) => page.text(one).includes('Operating hours')),
  );
  await page.idle();
  await page.enter('Reading', '5300');
  await page.press('Save');
  await answerAll(page);
  await day.pass(1);
  // The first value is the tab after "Show me", the second the one after a row was opened, saved
  // and left again. Comparing them together shows both when one is wrong.
  expect([first, tab()]).toEqual(['Meters', 'Meters']);
});

test('jobs that cannot be reported or signed together: the technician reads which can', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  // The two jobs differ in customer and in work order, so each of the two actions is refused, with
  // one message that tells which jobs it would take.
  for (const job of ['0004000103 | 10', '0004000104 | 10']) await page.press(`Select ${job}`);
  for (const [action, wanted] of [
    ['Customer signature', 'jobs of one customer'],
    ['Service report', 'jobs of one work order'],
  ] as const) {
    await page.press(action);
    expect(await answerAll(page)).toEqual([expect.stringContaining(wanted)]);
  }
});
