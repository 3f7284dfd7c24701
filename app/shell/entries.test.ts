// What is typed stays, and stays with its own record. `ended.seeds.test.ts` looks for that in every form of the demo.
import { ServiceReportStatus, StatusType } from 'tavrin-common/common/constants';
import { assignment, checkTask, element, elementValue, line, meter } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { typedFieldsIn } from './testing/day/fields';
import { fileReport } from './testing/day/fileReport';
import { beginEdit, detailsOf, ENTRIES, FORMS, fillIn } from './testing/day/forms';
import {
  answerAll,
  beginPurchase,
  cardOf,
  goHome,
  goTo,
  openTab,
  save,
  saveButton,
  sendJob,
  tapJob,
  tapStatus,
  typeHours,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';

const app = await loadApp();

/** Types into the first field of a form of the demo. */
async function typeInto(name: string, text: string) {
  // The name is looked up in FORMS first and then in ENTRIES. A misspelt name throws here, before
  // a day is begun.
  const form = [...FORMS, ...ENTRIES].find((one) => one.name === name);
  if (!form) throw new Error(`The demo has no ${name}`);
  // fillIn gets the same form that is opened below, so the server has its records before the app
  // first asks for them.
  const day = await Day.begin(1, app, { screen: 'tablet', prepare: (server) => fillIn(server, form) });
  await form.open(day.page);
  await beginEdit(day.page, form);
  await day.page.type(typedFieldsIn(day.page, form.within)[0] as HTMLInputElement, text);
  // Nothing has been saved at this point, so a reopen now ends the app amid the typing. openAgain
  // reads day.page only when it is called and so fits the page after a reopen, while page is the
  // one of this moment.
  return { day, page: day.page, openAgain: () => form.open(day.page) };
}

test.each([
  ['material', { LineStatus: 94 }, 'Needed for the job: 7'],
  ['rows of Material', { LineStatus: 94 }, 'Not saved: 7'],
])('%s: what the office no longer lets change is named once', async (name, fields, words) => {
  const { day, openAgain } = await typeInto(name, '7');
  // The office changes the line only after the 7 was typed. The app therefore learns of it at the
  // next start, when it already holds an entry for that line.
  day.server.store.table('ServiceLine').save({ PrimaryKey: line(301), ...fields });
  await day.reopen();
  await openAgain();
  await day.page.see(words);
  // Only a message that lies in front of the page has to be closed. Where the words stand in the
  // page itself, front and body are the same and there is no OK to press.
  if (day.page.front !== day.page.body) await day.page.press('OK');
  await day.reopen();
  await openAgain();
  // Time has to pass before the words are looked for. A second notice that came a little late
  // would otherwise be missed, and the test would pass wrongly.
  await day.pass(1);
  expect(day.page.text()).not.toContain(words);
});

test('repair notes that can no longer be saved are named in the words that were typed', async () => {
  const { day } = await typeInto('service report', '7');
  await day.page.enter('Repair notes', 'Valve ordered');
  // The report is printed at the office after both entries were typed, so the app can no longer
  // save them and has to name them when the job is opened.
  day.server.store
    .table('ServiceAssignment')
    .save({ PrimaryKey: assignment(4), ServiceReportStatus: ServiceReportStatus.Printed });
  await day.reopen();
  await tapJob(day.page, 4);
  await day.page.see('Repair notes: Valve ordered');
});

test('a reading has the time at which it was typed into its list, however late it is saved', async () => {
  const { day, openAgain } = await typeInto('rows of Meters', '5400');
  // The device's clock is read right after the typing. The pass of 600 below puts a long gap
  // before the save, so a reading stamped at the save would be far off.
  const typedAt = day.device.now;
  await day.reopen();
  await day.pass(600);
  await openAgain();
  await save(day.page);
  await goHome(day.page);
  await openTab(day.page, 3, 'Details');
  await sendJob(day.page);
  await day.pass(2);
  const read = day.server.store.table('EquipmentMeter').get(meter(1));
  // A missing reading gives undefined and NaN here, so the comparison below fails with both values
  // shown instead of throwing. The difference is rounded to minutes: 20 seconds give 0, while 30
  // seconds already give 1.
  const lateMs = Number(read?.LastMeterReadingDATE) - typedAt;
  expect([read?.LastMeterReadingValue, Math.round(lateMs / 60_000)]).toEqual([5400, 0]);
});

test('a cart stays with its own job until it is given up', async () => {
  const { day } = await typeInto('search for material', '2');
  await day.page.press('Add: SEAL-12');
  await answerAll(day.page);
  await day.page.see('My cart 1');
  await day.reopen();
  const counts: string[] = [];
  // The cart belongs to job 2. Job 3 comes first and must show 0 without using the cart up. Job 2
  // then still has its 1, and going home from there gives it up, so the second look at job 2 finds
  // 0.
  for (const job of [3, 2, 2]) {
    await openTab(day.page, job, 'Material');
    await day.page.press('Add');
    const cart = await day.page.until('cart', () => day.page.named('button', 'My cart'));
    counts.push(day.page.text(cart));
    await goHome(day.page);
  }
  expect(counts).toEqual(['My cart 0', 'My cart 1', 'My cart 0']);
});

test("without a network, too, a part's details stay with that part and its job", async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(2); // the items come behind the first screen
  // Opens the details of one part for one job and hands back the quantity field. It waits for the
  // field, since the form may not be there at once.
  async function order(item: string, job: number) {
    await detailsOf(item, job).open(day.page);
    return day.page.until('details', () => day.page.named('input', 'Needed') as HTMLInputElement);
  }
  // Both jobs are visited while there is still a network, because nothing more can be fetched once
  // the connection is cut below.
  for (const job of [2, 3]) {
    await openTab(day.page, job, 'Material');
    await goHome(day.page);
  }
  day.device.setConnection('none');
  await day.page.type(await order('OIL-1', 2), '5');
  await day.reopen();
  // The other part at the other job is looked at first. It must propose its own 1 instead of the
  // typed 5, and this look must not use up the 5 that is expected afterwards.
  expect((await order('SEAL-12', 3)).value).toBe('1');
  await goHome(day.page);
  expect((await order('OIL-1', 2)).value).toBe('5');
});

test('a photo that was chosen as the delivery note is there again, with what was typed since', async () => {
  const { day, openAgain } = await typeInto('distribution order line', '3');
  // A function and not a value, because the field has to be found anew after the app was reopened.
  const lot = () => day.page.until('lot', () => day.page.named('input', 'Lot number') as HTMLInputElement);
  // Six million characters of one byte each make a file of 6 MB, about the size of a real photo. A
  // tiny file would not show whether a large one is kept as well.
  await day.page.attach(new File(['x'.repeat(6_000_000)], 'note.jpg', { type: 'image/jpeg' }));
  await day.page.see('note.jpg');
  // The lot number is typed after the file was attached, so the entry is written again while it
  // already holds the photo. Both have to be there after the reopen.
  await day.page.type(await lot(), 'LOT-7');
  await day.reopen();
  await openAgain();
  await day.page.see('A file is attached');
  expect((await lot()).value).toBe('LOT-7');
});

/** Opens a job in whose service report was typed when the app was ended. The server takes three seconds for each answer. */
async function openTypedReport() {
  const typed = await typeInto('service report', '7');
  const { day } = typed;
  await day.reopen();
  // The network turns slow only after the reopen, so the typing itself went on at full speed. The
  // wait comes before the request is sent on, so the server answers from the state it has three
  // seconds later.
  day.network = async (request, send) => {
    await day.device.wait(3_000);
    return send(request);
  };
  await tapJob(day.page, 4);
  // The form is already visible here, from what the device holds, while answers of the server may
  // still be under way. The tests that use this function act within that gap.
  await day.page.see('Symptom in words');
  return typed;
}

test('what was typed outlives a look at its job that ends before the server has answered', async () => {
  const { day, openAgain } = await openTypedReport();
  await day.page.press('Back');
  day.walkOn();
  await openAgain();
  // A form shows Save only while it has entries. Finding the button therefore proves that the 7
  // was not dropped when the job was left early.
  await day.page.until('Save', () => saveButton(day.page));
});

test('what was typed is there again though another tab was tapped before the server has answered', async () => {
  const { day } = await openTypedReport();
  await day.page.press('Time');
  await day.page.until('Save', () => saveButton(day.page));
  expect(typedFieldsIn(day.page)[0]?.value).toBe('7');
});

test('"Show me" stays where the form has taken up meanwhile what was typed', async () => {
  const { day } = await openTypedReport();
  const { page } = day;
  await page.press('To be signed off');
  await page.press('Sign off the job');
  await page.see('Show me');
  // Ten seconds cover even three answers in a row at three seconds each. The message with "Show
  // me" was raised before them, and the form beneath has taken up the entry by the time the button
  // is pressed.
  await day.device.advance(10_000);
  await page.press('Show me');
  // The page has to come to rest first, because a question that was still about to open would
  // escape the check for its absence.
  await page.idle();
  expect(page.text()).not.toContain('Discard it?');
  expect(typedFieldsIn(page)[0]?.value).toBe('7');
});

test('an answer that comes during an edit changes no quantity that a row proposes', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  const lines = server.store.table('ServiceLine');
  await openTab(page, 3, 'Material');
  // The office sets the quantity to 9 after the tab was opened, so the rows on the screen were
  // read before the change.
  lines.save({ PrimaryKey: line(301), Qty: 9 });
  day.network = async (request, send) => {
    // Here the request is sent first and its answer is held back, unlike in openTypedReport. The
    // answer thus carries the new quantity, but arrives only after Edit was pressed.
    const answer = send(request);
    await day.device.wait(3_000);
    return answer;
  };
  await page.press('Refresh');
  await page.press('Edit');
  await day.device.advance(10_000);
  // Read after the late answer has come in. The number that stands in the field now is the one
  // that Save must report, so it is compared with UsedQty at the end.
  const shown = Number(typedFieldsIn(page)[0]?.value);
  day.walkOn();
  await page.press('Save');
  await answerAll(page);
  await page.press('Send');
  await day.pass(2);
  expect(lines.get(line(301))).toMatchObject({ Qty: 9, UsedQty: shown });
});

test('a time report can be edited once the server has answered for it, and a refused one locks no other', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  const tap = (words: string) =>
    page.tap(words, () => page.all('[data-row] button').find((row) => page.text(row).includes(words)));
  await goTo(page, 'Time Log');
  // Both entries are opened once while the server answers normally. This shows that either can be
  // edited, so a missing Edit further down is due to the refusal alone.
  for (const words of ['Rejected', 'Travel, hours']) {
    await tap(words);
    await page.until('Edit', () => page.named('button', 'Edit'));
  }
  server.failures.order({
    on: '/ServiceAssignmentReportedTime/',
    times: 'always',
    failure: { kind: 'error', status: 403, text: 'No' },
  });
  // The delay leaves two seconds in which only the device's record can be shown. Without it the
  // refusal might arrive before the check that Edit is still missing.
  day.network = async (request, send) => {
    await day.device.wait(2_000);
    return send(request);
  };
  await tap('Rejected');
  await page.see('Mara Lind'); // the device's own record stands in
  expect(page.named('button', 'Edit')).toBeUndefined();
  await page.see('This could not be loaded');
  // Only requests from here on succeed again. The other entry must then offer Edit, although the
  // first one was refused and was not opened again.
  server.failures.clear();
  await tap('Travel, hours');
  await page.until('Edit', () => page.named('button', 'Edit'));
});

test('an installation into which nothing was typed is left without a question', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await ENTRIES.find(({ name }) => name === 'installation')?.open(page);
  await page.press('Cancel');
  expect(page.named('button', 'Select the part to install')).toBeUndefined();
});

// After the title come the tasks of job 5, the results expected there in the same order, the words
// of a message, and what a colleague reported. Job 4 has tasks 3 and 4 in each case. In the first
// row job 5 has them the other way round, so "Quiet" comes before "2.5".
test.each([
  ['in another order', [4, 3], ['Quiet', '2.5'], ''],
  ['without one of them', [3], [''], 'other inspection tasks'],
  ['while a colleague reports one job', [4, 3], ['Loud', ''], 'reported by somebody else', 'Loud'],
])('inspection results for several jobs answer their own questions: %s', async (...row) => {
  // Only the last row has a fifth value. Elsewhere the colleague's result is empty, which is what
  // the record holds anyway, so saving it below changes nothing.
  const [, tasks, answers, words, ofColleague = ''] = row;
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      for (const [number, asked] of [
        [4, [3, 4]],
        [5, tasks],
      ] as const) {
        // Both jobs get the same inspection identity, and this common object is spread into two
        // elements for each job. The results hang on the second of them, 904 for job 4 and 905 for
        // job 5.
        const inspection = { ServiceAssignmentID: assignment(number), InspectionIdentity: 'Yearly check' };
        const elements = store.table('ServiceAssignmentElement');
        elements.save({ PrimaryKey: element(number), ...inspection });
        elements.save({ PrimaryKey: element(900 + number), ...inspection, ElementType: 5, Status: 145 });
        // The key follows from the job and the place: 4000 and 4001 for job 4, from 5000 on for
        // job 5. With the tasks [4, 3], key 5000 holds task 4 and key 5001 holds task 3.
        for (const [place, task] of asked.entries())
          store.table('ServiceAssignmentElementValue').save({
            PrimaryKey: elementValue(1000 * number + place),
            ServiceAssignmentElementID: element(900 + number),
            ServiceCheckListTaskID: checkTask(task),
            ResultIdentity: task === 3 ? 'BAR' : 'TEXT',
            SequenceNumber: place,
            ReportedValue: '',
          });
      }
    },
  });
  const { page, server } = day;
  for (const number of [4, 5])
    await page.tap(`tick of job ${number}`, () =>
      page.all('button', cardOf(page, assignment(number))).find((button) => page.isCalled(button, /^Select/)),
    );
  await page.press('Inspection');
  await page.until('its tasks', () => page.named('input', 'Pressure at the inlet'));
  const values = server.store.table('ServiceAssignmentElementValue');
  // The colleague's result reaches the server only when the form is already open, so the form
  // cannot know of it while the answers are typed.
  values.save({ PrimaryKey: elementValue(5000), ReportedValue: ofColleague });
  await page.enter('Pressure at the inlet', '2.5');
  await page.enter('Noises and vibration, in words', 'Quiet');
  await page.press('Save');
  await page.see(words || 'My Agenda');
  if (words) await page.press('OK');
  await tapJob(page, 5);
  await page.press('Send');
  await day.pass(2);
  // Looks at job 5 alone, place by place. In the last row "Loud" must stay and the second result
  // must stay empty, so nothing is saved for a job that somebody else has reported.
  expect(tasks.map((_task, place) => values.get(elementValue(5000 + place))?.ReportedValue)).toEqual(answers);
});

// The same result can be typed in two places, and the field is called differently in each: by its
// question in the list, and "Result" in the form of its own.
test.each([
  ['in its list', 'Pressure at the inlet', (page: Page) => page.press('Edit')],
  [
    'in its form',
    'Result',
    (page: Page) =>
      page.tap('its row', () =>
        page.all('[role=tabpanel] li button').find((row) => page.text(row).includes('Pressure at the inlet')),
      ),
  ],
])('a result outside the limits of its inspection is asked about %s', async (_, field, open) => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    prepare: ({ store }) =>
      void store.table('ServiceCheckListTask').save({ PrimaryKey: checkTask(3), ExpectedValue: '4' }),
  });
  const { page } = day;
  const doubt = 'Out of range (-1 to 6 bar).';
  await openTab(page, 3, 'Inspection');
  await answerAll(page); // another inspection was called off
  await open(page);
  await page.enter(field, '999');
  await page.press('Save');
  await page.see(doubt);
  // No leads back to the field with nothing saved. The 5 lies within -1 to 6, so this time the
  // save goes through without the question.
  await page.press('No');
  await page.enter(field, '5');
  await save(page);
  await page.see('5 bar');
});

test('once another order is picked for a new operation, all that came with the proposed one goes', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(2); // the machines come behind the first screen
  // Job 4 was the last one looked at, and its order is then proposed for the new operation. That
  // is why the steam boiler appears without a choice.
  await tapJob(page, 4);
  await goHome(page);
  await page.press('More');
  await page.press('More work on an order');
  await page.enter('Description', 'Leaks again');
  // Customer and machine come with the order, the description was typed by hand. The first two
  // have to change with each order, while the third must stay true throughout.
  const shown = () => {
    const customer = page.text(page.named('output', 'Customer'));
    const machine = page.text(page.named('[role=combobox]', 'Equipment'));
    return [customer, machine, page.text().includes('Leaks again')];
  };
  await page.see('Steam boiler');
  expect(shown()).toEqual(['Harbour Logistics - C-1002', expect.stringContaining('B-2'), true]);
  await page.press('Choose an order that is open at the office');
  await page.press('0004000102');
  // The new customer comes a moment after the choice, so the test waits for the old one to go
  // before it compares all three values.
  await page.until('customer', () => !shown().includes('Harbour Logistics - C-1002'));
  expect(shown()).toEqual(['Northgate Dairy - C-1001', '', true]);
  // Now a machine is picked by hand. It has to go as well when the next order is chosen, since it
  // was picked under the order before.
  await page.pick('Equipment', 'P-7');
  await page.press('Choose an order that is open at the office');
  await page.press('0004000104');
  await page.until('customer', () => shown().includes('Harbour Logistics - C-1002'));
  expect(shown()).toEqual(['Harbour Logistics - C-1002', '', true]);
});

test('a new operation whose proposed order is cleared has nothing of it left', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await day.pass(2);
  await tapJob(page, 4);
  await goHome(page);
  await page.press('More');
  await page.press('More work on an order');
  await page.see('Steam boiler');
  await page.press('Choose an order that is open at the office');
  await page.press('Close');
  await page.press('Clear');
  await page.idle();
  const fields = ['Work order', 'Customer', 'Equipment', 'Service'];
  const left = fields.map((name) => page.text(page.named('output, [role=combobox]', name)));
  // The four texts are joined, so a remnant in one of them is enough to make the result differ
  // from the empty string.
  expect(left.join('')).toBe('');
});

/** Takes such a step by the button beside the open form. */
async function endOpenJob(page: Page, step: string): Promise<void> {
  // The status button is tapped with the form still open, so what was typed there is unsaved when
  // the step is taken.
  await page.tap('status', () => page.all('button.status')[0]);
  await page.press(step);
}

test('hours that a sign-off waits for are saved first, and it then goes on by itself', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
    settings: { techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' },
    prepare: (server) => fileReport(server, 5),
  });
  const { page, server } = day;
  await tapJob(page, 5);
  const signOff = () => endOpenJob(page, 'Sign off the job');
  // The first attempt only finds that time is missing, and its message leads to the form in which
  // the hours are entered.
  await signOff();
  for (const button of ['OK', 'Enter time']) await page.press(button);
  await page.pick('Type', 'Labor, hours');
  await page.enter('Labor time', '0.07');
  // The second attempt meets hours that are typed but not saved. It must wait for them, and after
  // the save nobody asks for the sign-off a third time: the status at the end comes from this
  // attempt.
  await signOff();
  await page.see('Save it first');
  await page.press('Close');
  await save(page);
  await day.pass(5);
  expect(server.store.table('ServiceAssignmentElement').get(element(5))?.Status).toBe(
    StatusType.WorkApprovedByCustomer,
  );
});

test('what was typed for several jobs holds none of them back, and stays when other entries of one are given up', async () => {
  const { day, openAgain } = await typeInto('report for several jobs', '7');
  await day.reopen();
  await openTab(day.page, 2, 'Time');
  await typeHours(day.page, '0.07');
  await day.reopen();
  const decline = () => tapStatus(day.page, 2, 'Decline');
  // The hours belong to job 2 alone, so they are what the app asks about. The report for several
  // jobs must not be asked about, nor go with them.
  await decline();
  await day.page.press('Discard');
  await day.page.see('Decline this job?');
  await day.reopen();
  // After another start the question about declining comes at once. The hours have stayed
  // discarded, and the report that still waits does not stand in the way.
  await decline();
  await day.page.see('Decline this job?');
  await day.page.press('Cancel');
  await openAgain();
  expect(typedFieldsIn(day.page)[0]?.value).toBe('7');
});

test('what is discarded as its job ends does not come back with the answer of the server', async () => {
  const { day } = await openTypedReport();
  const { page } = day;
  await endOpenJob(page, 'Sign off the job');
  await page.press('Discard');
  await page.press('Close');
  // The answers that were held back for three seconds arrive during this time. The form must not
  // take up the discarded entry again when they do.
  await day.pass(1);
  await page.until('Edit', () => page.named('button', 'Edit')); // a form with entries has Save in its place
});

test('what was typed and taken out again holds no job back', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await openTab(page, 2, 'Time');
  await typeHours(page, '0.07');
  // Emptying the field brings the form back to where it began. Declining must then ask its own
  // question straight away, with no Discard before it.
  await page.enter('Labor time', '');
  await endOpenJob(page, 'Decline');
  await page.see('Decline this job?');
});

/** Calls into the databases that are done when the app ends: its record is written in between. */
const MOMENTS = [5, 6, 8, 9, 10];
/** Types into a place whose Save makes a new record. */
const NEW_RECORDS = {
  // Fills in the form and returns the name of the button that saves it. The test presses that
  // button itself, because the app is to end during this very step.
  async cost(day: Day, words: string): Promise<string> {
    await openTab(day.page, 3, 'Costs');
    await day.page.press('Add');
    await day.page.pick('Item number', 'PARKING');
    await day.page.enter('Quantity', '3');
    await day.page.enter('Remark', words);
    return 'Save';
  },
  async cart({ page }: Day, words: string): Promise<string> {
    await openTab(page, 3, 'Material');
    await page.press('Add');
    await page.enter('Search', 'SEAL');
    await page.press('Go');
    await beginPurchase(page, 'SEAL-12');
    await page.enter('Remark', words);
    // This Save only puts the part into the cart. The record is made by the button in the cart,
    // which is therefore the one that is returned.
    await page.press('Save');
    await answerAll(page);
    await page.press('My cart');
    return 'Add to the job';
  },
};
test.each(Object.entries(NEW_RECORDS))(
  'an app that is ended at any moment of a save has saved a new record or still shows it, never both: %s',
  async (kind, type) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { device, server } = day;
    const kept: boolean[] = [];
    for (const calls of MOMENTS) {
      // The remark carries the number of calls, so each round's record can be counted on its own
      // at the end.
      const button = await type(day, `Ended after ${calls}`);
      // Lets the writes that the typing caused come to an end, so that the calls counted from the
      // next line on are those of the save.
      await device.advance(2_000);
      device.killAfter(calls);
      await day.attempt(() => day.page.press(button));
      await device.advance(3_000);
      await day.reopen();
      await openTab(day.page, 3, kind === 'cost' ? 'Costs' : 'Material');
      await day.page.press('Add');
      await day.page.idle();
      // For a cost, a remark that is still filled in means the entry was kept. For a cart it is a
      // count other than 0.
      const isThere =
        kind === 'cost'
          ? day.page.all('textarea').some((box) => (box as HTMLTextAreaElement).value)
          : !day.page.named('button', 'My cart 0');
      kept.push(isThere);
      // Leaving for the home screen gives up what was kept, so the next round starts with an empty
      // form.
      await goHome(day.page);
    }
    await openTab(day.page, 3, 'Details');
    await day.page.press('Send');
    await day.pass(4);
    const lines = server.store.table('ServiceLine');
    const saved = MOMENTS.map((calls) => lines.where({ Remark: `Ended after ${calls}` }).length);
    // Kept and saved have to exclude each other. If kept were true, true, false, false, false, the
    // counts would have to be 0, 0, 1, 1, 1. A 1 beside true would be a duplicate, a 0 beside
    // false a loss.
    expect(saved).toEqual(kept.map((isThere) => (isThere ? 0 : 1)));
    // Both outcomes must have occurred. If a save came to need more or fewer calls, all moments
    // could fall on one side of the write and the test would prove little; MOMENTS then has to be
    // chosen anew.
    expect(new Set(kept).size).toBe(2);
  },
);
