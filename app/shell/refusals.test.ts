// What the servers refuse, mended by the app's own buttons.
import { StatusType, TableIDs, TransactionStatus } from 'tavrin-common/common/constants';
import { assignment, element, line, meter, other, request, timeReport } from 'tavrin-server/data/keys';
import { jonas } from 'tavrin-server/data/people';
import { isMended } from 'tavrin-server/writes/BackOffice';
import { expect, test } from 'vitest';
import { Day, type Send } from './testing/day/Day';
import { fileReport } from './testing/day/fileReport';
import {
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
  showCard,
  signOff,
  tapJob,
  tapStatus,
  typeHours,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { notesFrom, notesOf } from './testing/day/OfficeBook';
import { beginRefusable, REASON } from './testing/day/refusing';

const app = await loadApp();

/**
 * The status is turned into a number because the rows of the request table are written and
 * compared with a numeric RequestStatus. With a text here, no row would match.
 */
const FAILED = Number(TransactionStatus.failed.id);
/**
 * Each story starts its own day on the one app that is loaded above, so what a test refuses or
 * changes on the server belongs to that test's story.
 */
const begin = (switches?: Parameters<typeof beginRefusable>[1]) => beginRefusable(app, switches);
type Story = Awaited<ReturnType<typeof begin>>;
type Table = Story['table'];

/**
 * Gives the symptom first and then the text of each notebook of the job. One report with the words
 * "Words" thus reads as two equal entries, and a notebook that was stored twice would make the
 * list longer, which the exact comparisons in the tests would notice.
 */
const reportOf = ({ table }: Story, job: number) => [
  table('ServiceAssignment').get(assignment(job))?.ServiceErrorSymptomText,
  ...table('ServiceRepairNotebook')
    .where({ ServiceAssignmentID: assignment(job) })
    .map(({ TextData }) => notesOf(TextData)),
];
/**
 * Expects the Details tab to be open and not yet in editing. It ends with the save, so whether the
 * number has left for the server depends on the connection and on the time that the test lets pass
 * afterwards.
 */
async function changeOrderNumber(page: Day['page'], number: string): Promise<void> {
  await page.press('Edit');
  await page.enter('Customer order number', number);
  await save(page);
}
/**
 * The order number belongs to the head of the order and not to the job, so it is looked up by way
 * of the job's ServiceOrderHeadID.
 */
const numberOf = ({ table }: Story, job: number) =>
  table('ServiceOrderHead').get(table('ServiceAssignment').get(assignment(job))?.ServiceOrderHeadID)
    ?.CustomerOrderNumber;

test('a refused report is corrected with its notes, and its job keeps all tabs', async () => {
  const story = await begin();
  const { day, page, refuseNext, refused, openRequest, table } = story;
  refuseNext('Notebook');
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Old words');
  await save(page);
  await day.pass(3);
  expect(refused()).toHaveLength(1);
  await openRequest('Write repair notes');
  const [notes] = table('ServiceRepairNotebook').where({ ServiceAssignmentID: assignment(2) });
  const PrimaryKey = String(notes?.PrimaryKey);
  // The office adds its line only after the form was opened, so the form still rests on the old
  // notes. Its save has to put "New notes" in the place of "Old words" and keep "Valve ordered",
  // which gives the two lines that are expected below.
  table('ServiceRepairNotebook').save({ PrimaryKey, TextData: notesFrom('Old words\nValve ordered') });
  await page.enter('Symptom in words', 'New words');
  await page.enter('Repair notes', 'New notes');
  await page.press('Save');
  await answerAll(page);
  await day.pass(3);
  expect([refused(), reportOf(story, 2)]).toEqual([[], ['New words', 'Valve ordered\nNew notes']]);
  await goHome(page);
  await openTab(page, 2, 'Time');
});

test.each(['log', 'job', 'job while the log cannot be read'])(
  "a refused order number is corrected from the %s, and the job's waiting report arrives too",
  async (from) => {
    // Two changes of one job follow each other: the order number is refused first, and the report
    // is saved only after that. The last check therefore wants both, the number PO-2 and the
    // report, since a correction that left the report waiting would not be enough.
    const story = await begin({ settings: { seviceerrorreport: 'false' } });
    const { day, page, refuseNext, refused, openRequest } = story;
    refuseNext('CustomerOrderNumber');
    await openTab(page, 2, 'Details');
    await changeOrderNumber(page, 'PO-1');
    await day.pass(3);
    expect(refused()).toHaveLength(1);
    await page.press('Service report');
    await page.press('Edit');
    await describeRepair(page, 'Words');
    await save(page);
    await goHome(page);
    if (from === 'log') {
      await openRequest('Change customer order number');
      await page.enter('Customer order number', 'PO-2');
      await page.press('Save');
      await answerAll(page);
    } else {
      await refresh(day);
      await openTab(page, 2, 'Details');
      const failure = { kind: 'error', status: 500, text: 'Not now' } as const;
      // The log is made unreadable only once the Details tab stands open, and for every further
      // request. In this case the form has to correct the refusal without that list, whereas the
      // plain "job" case can still read it.
      if (from !== 'job')
        story.server.failures.order({ on: '/GetAssignmentTransactionList', times: 'always', failure });
      await changeOrderNumber(page, 'PO-2');
    }
    await day.pass(3);
    expect([refused(), numberOf(story, 2), reportOf(story, 2)]).toEqual([[], 'PO-2', ['Words', 'Words']]);
  },
);

test.each(['opened', 'listed'])(
  'a refused order number is corrected without a network, once its job was %s with one',
  async (seen) => {
    const story = await begin();
    const { day, page, refuseNext, refused } = story;
    await day.pass(10);
    refuseNext('CustomerOrderNumber');
    await openTab(page, 2, 'Details');
    day.device.setConnection('none');
    await changeOrderNumber(page, 'PO-1');
    await goHome(page);
    day.device.setConnection('wifi');
    await day.pass(3);
    await refresh(day);
    // The two cases differ only in which side of the cut the job is opened. "Opened" reads the
    // Details tab while there is a connection; "listed" opens it afterwards, so that nothing but
    // the refresh of the agenda can have told the device of the refusal.
    if (seen === 'opened') await openTab(page, 2, 'Details');
    day.device.setConnection('none');
    if (seen === 'listed') await openTab(page, 2, 'Details');
    await changeOrderNumber(page, 'PO-2');
    day.device.setConnection('wifi');
    await day.pass(3);
    expect([refused(), numberOf(story, 2)]).toEqual([[], 'PO-2']);
  },
);

test.each([
  ['office', 'Service report'],
  ['server', 'Service report'],
  ['office', 'Details'],
  ['server', 'Details'],
])('what the %s has refused of a job leaves again when its tab "%s" is saved as it is', async (by, tab) => {
  const story = await begin();
  const { day, page, server, refuse, refuseNext, refused } = story;
  // The two kinds of refusal reach the app differently. With "server" the POST itself is turned
  // down, so the change has not got through; with "office" only the next request on that subject
  // is refused. Both have to end the same way once the tab is saved untouched.
  if (by === 'server') refuse('POST');
  else refuseNext(tab === 'Details' ? 'CustomerOrderNumber' : 'Notebook');
  await openTab(page, 2, tab);
  if (tab === 'Details') await changeOrderNumber(page, 'PO-1');
  else {
    await page.press('Edit');
    await describeRepair(page, 'Words');
    await save(page);
  }
  await day.pass(3);
  // What was ordered against the POST has to be gone before the second save, which would otherwise
  // be turned down like the first one.
  server.failures.clear();
  await goHome(page);
  await refresh(day);
  await openTab(page, 2, tab);
  await page.press('Edit');
  await save(page);
  await day.pass(3);
  const arrived = tab === 'Details' ? numberOf(story, 2) : reportOf(story, 2);
  expect([refused(), arrived]).toEqual([[], tab === 'Details' ? 'PO-1' : ['Words', 'Words']]);
});

// Three receipts of one transfer line: 1 arrives, 2 is turned down on its way and undone, and 3
// arrives. The line must then show 1 + 3 = 4. Undoing too much would give 3, and a receipt of 2
// that still left would give 6.
test('a receipt that was refused on its way is cancelled without the one before it', async () => {
  const { day, page, refuse, table } = await begin();
  const received = () =>
    table('DistributionOrderLine')
      .all()
      .map(({ ReceivedQty }) => Number(ReceivedQty));
  const receive = async (quantity: string) => {
    await page.press('Edit');
    await page.enter('Received now', quantity);
    await save(page);
    await day.pass(2);
  };
  await goTo(page, 'Receiving');
  await page.press('Transfer 8001 | 10');
  await receive('1');
  refuse('POST /REST/DistributionOrderLine/', 1);
  await receive('2');
  await page.press('Undo change');
  await page.see('again as it was before');
  await page.press('OK');
  await day.pass(1);
  // The label and the value of a field follow each other without a space in the page's text, so
  // "now2" stands for a field "Received now" that still shows the undone quantity.
  expect([received(), page.text()]).toEqual([expect.arrayContaining([1]), expect.not.stringMatching('now2')]);
  await receive('3');
  expect(received()).toContain(4);
});

test.each(['Package 9001', 'Transfer 8001 | 10'])(
  'the receipt of %s that was refused on its way is sent again by its Save alone',
  async (row) => {
    const { day, page, refuse, table } = await begin();
    await goTo(page, 'Receiving');
    await page.press(row);
    refuse('POST /REST/', 1);
    await page.press('Edit');
    if (row.startsWith('Transfer')) await page.enter('Received now', '2');
    // Counts the lines with a received quantity in both tables together, so the same check serves
    // the package and the transfer. Number turns a missing quantity into NaN or 0, and neither is
    // counted.
    const received = () =>
      [...table('PackageLine').all(), ...table('DistributionOrderLine').all()].filter(({ ReceivedQty }) =>
        Number(ReceivedQty),
      ).length;
    // The number that is expected also steers the loop. In the first round the one ordered refusal
    // hits, nothing is received, and 0 leads to another press on Edit; in the second round the
    // untouched form is saved and exactly one line counts.
    for (const expected of [0, 1]) {
      await save(page);
      await answerAll(page);
      await day.pass(2);
      expect(received()).toBe(expected);
      if (!expected) await page.press('Edit');
    }
  },
);

test('a job’s overview names what the office has refused of it, until that is corrected', async () => {
  const { day, page } = await begin({ screen: 'phone' });
  const refusal = 'The office has refused something: "Add time report"';
  await tapJob(page, 6);
  await page.see(refusal);
  await page.press('The office has refused something');
  await page.see('Sent to the office');
  await page.see('0004000105-10');
  await goTo(page, 'My Agenda');
  await openTab(page, 6, 'Time');
  await page.tap('refused hours', () =>
    page.all('[data-row] button').find((row) => page.text(row).includes('1 h')),
  );
  await page.enter('Labor time', '2');
  await save(page);
  await day.pass(3);
  await page.press('Back');
  await page.see('Ines Okafor');
  // The page has to come to rest before the text is said to be absent. Checked at once, the
  // absence could merely mean that the refusals had not been loaded yet.
  await page.idle();
  expect(page.text()).not.toContain(refusal);
});

test('whoever wants to send again what the office has refused is told that he has to open it, until it is corrected', async () => {
  const { day, page, openRequest } = await begin({ screen: 'phone' });
  const resend = async (): Promise<void> => {
    await page.press('More');
    await page.press('Send failed changes again');
  };
  // These texts are how the message names the two changes that are refused from the start. Within
  // this test the name line means the first text and hides the imported function that makes line
  // keys.
  const [line, hours] = ['"Change material" (0004000103-10)', '"Add time report" (0004000105-10)'];
  await resend();
  await page.see(
    `on this device. The office has refused something: ${line}, ${hours}. To correct it, open it in`,
  );
  await openRequest('Add time report');
  await page.enter('Labor time', '2');
  await save(page);
  await day.pass(3);
  await goHome(page);
  await resend();
  // The full stop after the first text matters: it shows that the hours have left the list, as
  // they were named behind a comma before they were corrected.
  await page.see(`The office has refused something: ${line}. To correct it`);
});

test('an open job names what the office refuses meanwhile beside what it had refused before', async () => {
  const { page, refuseNext } = await begin({ hasDelays: true });
  // The refusal is ordered for hours that are entered only after the tab has shown the older one.
  // The open page thus has to add the new name to its message by itself, since the test neither
  // refreshes nor opens the job again.
  refuseNext('ReportedTime');
  await openTab(page, 3, 'Time');
  await page.see('The office has refused something: "Change material"');
  await reportHours(page, '2');
  await page.see('The office has refused something: "Change material", "Add time report"');
});

test('what has arrived is found by its order, and a refusal by what was done about it', async () => {
  const { day, page, openRequest } = await begin();
  const found = () => page.all('td.order').map((cell) => page.text(cell));
  // Each search begins with Clear, so the filters do not add up. Without it the status "Corrected"
  // would be looked for among the rows of the order number that was entered before.
  const filter = async (fill: () => Promise<void>) => {
    await page.press('Filter');
    await page.press('Clear');
    await fill();
    await page.press('Apply');
    await page.idle();
  };
  await goTo(page, 'Receiving');
  await page.press('Purchase 7002 | 10');
  await page.press('Edit');
  await page.enter('Received now', '1');
  await save(page);
  await openRequest('Add time report');
  await page.enter('Labor time', '2');
  await save(page);
  await goHome(page);
  await openTab(page, 3, 'Material');
  await page.press('SEAL-12');
  await page.press('Give up change');
  await answerAll(page);
  await day.pass(3);
  await goHome(page);
  await goTo(page, 'Sent to the office');
  await filter(() => page.enter('Order number', '7002'));
  expect(found()).toEqual(['Purchase 7002-10']);
  await filter(() => page.enter('Order number', '0004000105 | 10'));
  // The order number finds two rows, while the status "Corrected" that is picked next finds only
  // one for the same job. A correction therefore has its own row in the log beside the request
  // that it replaces.
  expect(found()).toEqual(['0004000105-10', '0004000105-10']);
  await filter(() => page.pick('Status', 'Corrected'));
  expect(found()).toEqual(['0004000105-10']);
  await filter(() => page.pick('Status', 'Given up or replaced'));
  expect(found()).toEqual(['0004000103-10']);
});

test('a completed job leaves the agenda once its refused hours are corrected', async () => {
  const { day, page, openRequest } = await begin();
  await openRequest('Add time report');
  await page.enter('Labor time', '2');
  await save(page);
  await day.pass(3);
  await goHome(page);
  await refresh(day);
  // Job 6 is shown only for as long as something of it is refused. Hence the refresh comes before
  // the check: the card is to be gone from an agenda that was read after the correction.
  expect(cardOf(page, assignment(6))).toBeUndefined();
});

test('a refused order without an address is corrected without one', async () => {
  const { day, page, server, table, refused, openRequest } = await begin();
  const ServiceOrderHeadID = String(table('ServiceAssignment').get(assignment(2))?.ServiceOrderHeadID);
  const addresses = table('ServiceOrderHeadAddress');
  // The order loses all its addresses before its refusal is put into the log, so the form opens on
  // an order that really has none. At the end the addresses are looked up once more, to see that
  // the correction has not brought one along.
  for (const { PrimaryKey } of addresses.where({ ServiceOrderHeadID })) addresses.remove(PrimaryKey);
  table('ORREXRequestTable').save({
    ...{ PrimaryKey: server.newId(), TransactionType: 9, TableID: TableIDs.ServiceOrderHead },
    ...{ Key: ServiceOrderHeadID, ServiceAssignmentID: assignment(2), ElementID: element(2) },
    ...{
      RequestStatus: FAILED,
      ResponseErrorMessage: 'Not like that',
      CreateDATE: day.device.now,
    },
  });
  await openRequest('New work order');
  await page.enter('Customer order number', 'PO-9');
  await page.press('Save');
  // The answers that are given on the way are returned as a list of what was asked. An empty list
  // means that the form has been saved without any question, also without one about the address.
  expect(await answerAll(page)).toEqual([]);
  await day.pass(3);
  expect(refused()).toEqual([]);
  expect(table('ServiceOrderHead').get(ServiceOrderHeadID)).toMatchObject({ CustomerOrderNumber: 'PO-9' });
  expect(addresses.where({ ServiceOrderHeadID })).toEqual([]);
});

test.each([
  ['leads back to the agenda', ['Back'], '0004000102 | 10'],
  ['shows the others with an empty filter', ['Filter', 'Clear', 'Apply'], '0004000105-10'],
])(
  'the list of what is refused of a new order is about that order alone, and once it is empty %s',
  async (_, way, next) => {
    const { day, page, refuseNext, refused, tapRow } = await begin();
    refuseNext('WorkOrder');
    await makeWork(page, 'New work order', 'Pump leaks');
    await day.pass(3);
    await goHome(page);
    const card = () => page.all('[data-key]').find((each) => page.text(each).includes('Pump leaks'));
    // The list is entered by the sign on the card and not from the menu, since that way it is
    // narrowed to this one order. The refused changes of other jobs must not show until the filter
    // is emptied.
    await page.tap('its sign', () => page.all('.work-order-status-icon', card())[0]);
    await tapRow('New work order', 'Refused');
    await page.enter('Description', 'Pump leaks a lot');
    await page.press('Save');
    await answerAll(page);
    await day.pass(3);
    expect(refused()).toEqual([]);
    await page.see('Nothing of this job is refused');
    // Both ways start from the same empty list. "Back" ends at the agenda, where a card of another
    // job is seen; clearing the filter brings a refusal of another order into view, which proves
    // that the list had only been narrowed.
    for (const button of way) await page.press(button);
    await page.see(next);
  },
);

test('a refused order that is given another machine keeps what was entered on it, and names what it cannot take along', async () => {
  const { day, page, refuseNext, refused, table, openRequest } = await begin({
    features: { HandlingMultipleSignatures: true },
    settings: { seviceerrorreport: 'false', repstosignoffmultipletimes: 'true' },
  });
  // Opens the new order by the words that its card has for as long as the server has given it no
  // number. It can therefore be used only until the corrected order has arrived; later the test
  // presses the number instead.
  const openNewWork = async (tab: string): Promise<void> => {
    await goHome(page);
    await page.press('No number yet');
    await page.idle();
    await page.press(tab);
    await page.idle();
  };
  const addMaterial = async (item: string): Promise<void> => {
    await page.press('Add');
    await page.enter('Search', '1');
    await page.press('Go');
    await page.press(`Add: ${item}`);
    await page.press('My cart');
    await page.press('Add to the job');
    await page.press('Cancel');
  };

  // Only the order itself is refused here. Everything that follows is entered on a job that the
  // office has not taken, in several states: material that was sent, refused hours, hours kept as
  // a draft, a report, a started status, a signature and material that still waits.
  refuseNext('WorkOrder');
  await makeWork(page, 'New work order', 'Pump leaks');
  await day.pass(3);
  expect(refused()).toHaveLength(1);

  await openNewWork('Material');
  await addMaterial('SEAL-12');
  await page.press('Send');
  await day.pass(3);
  await page.press('Time');
  refuseNext('ReportedTime');
  await reportHours(page, '5');
  await day.pass(3);
  // The hours of 5 were sent and refused, while these 6 are kept as a draft. They have to take
  // different ways: the 5 are expected on the server under the new job, the 6 only on the device,
  // still called a draft.
  await typeHours(page, '6');
  await page.press('Save as draft');
  await save(page);
  await page.press('Service report');
  await page.press('Edit');
  await describeRepair(page, 'New seal');
  await save(page);

  await goHome(page);
  const card = () => page.all('[data-key]').find((each) => page.text(each).includes('Pump leaks'));
  await page.tap('its status', () => page.all('button.status', card())[0]);
  await page.press('Start work');
  await answerAll(page);
  await openNewWork('Details');
  // Requests to this part of the server fail until the flag is set after the correction. The
  // signature thus still waits on the device while the order gets its new machine, and has to find
  // the new job when it leaves later.
  const isReached = { now: false };
  day.network = (request, send) =>
    request.url.includes('/kabro/') && !isReached.now
      ? Promise.reject(new TypeError('Failed to fetch'))
      : send(request);
  await page.press('More');
  await page.press('Customer signature');
  await page.enter('Signed by', 'Ann Dale');
  await page.sign();
  await page.press('OK');
  await day.pass(1);
  await page.press('Material');
  // Unlike SEAL-12 before, this part is added without a press on Send. At the end it is the only
  // line of the new job, while SEAL-12 is among those that the app has named as left behind.
  await addMaterial('FUSE-16');

  await openRequest('New work order');
  await page.pick('Equipment', 'P-8');
  await page.press('Save');
  // The text of the page has no spaces between its elements, so the word Cancel belongs to the
  // button behind the list. It makes sure that the list ends with the change of status and names
  // nothing more.
  await page.see(
    'Add material SEAL-12, Inspection or safety answer Voltage at the isolator (5 V at most), Inspection or safety answer Area secured?, Change statusCancel',
  );
  await answerAll(page);
  isReached.now = true;
  await day.pass(3);
  await goHome(page);
  await page.press('0004000113 | 10');
  await page.press('Send');
  await answerAll(page);
  await day.pass(3);

  // The others have to be empty: changing the machine may not leave a second job with this
  // description on the server beside the one that was accepted.
  const [job, ...others] = table('ServiceAssignment').where({ Description: 'Pump leaks' });
  expect([refused(), others]).toEqual([[], []]);
  expect(job?.ServiceErrorSymptomText).toBe('New seal');
  const ofJob = { ServiceAssignmentID: job?.PrimaryKey };
  // The hours are looked up by their quantity alone and not by the job. A single row that belongs
  // to the new job shows both that they were moved and that no copy stayed with the refused one.
  const hours = table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 5 });
  expect(hours).toEqual([expect.objectContaining(ofJob)]);
  expect(table('ServiceRepairNotebook').where(ofJob)).toHaveLength(1);
  const [signed] = table('ServiceAssignmentDocument').where(ofJob);
  expect(JSON.stringify(table('Document').all())).toContain(signed?.GUVIdentifier);
  expect(
    table('ServiceLine')
      .where(ofJob)
      .map(({ ProductNo }) => ProductNo),
  ).toEqual(['FUSE-16']);
  await page.press('Time');
  await page.see('6 h Saved as draft');
});

test('a refused operation of a numbered order is corrected without the fields of that order', async () => {
  const { day, page, refuseNext, refused, table, openRequest } = await begin();
  refuseNext('POST /REST/ServiceAssignment');
  await makeWork(page, 'More work on an order', 'Pump leaks');
  await day.pass(3);
  expect(refused()).toHaveLength(1);
  await openRequest('More work on an order');
  // The branch belongs to a whole order, and this operation hangs on an order that already has a
  // number. Its form must therefore not offer the field, although the form for a new order has the
  // same origin in the log.
  expect(page.named('[role=combobox], input', 'Branch')).toBeUndefined();
  await page.enter('Description', 'Pump leaks again');
  await page.press('Save');
  await answerAll(page);
  await day.pass(3);
  expect([refused(), table('ServiceAssignment').where({ Description: 'Pump leaks again' }).length]).toEqual([
    [],
    1,
  ]);
});

test.each([
  ['More work on an order', 'POST /REST/ServiceAssignment'],
  ['New work order', 'WorkOrder'],
  ['New work request', 'WorkRequest'],
])('refused work is corrected on its own card, but for its machine: %s', async (kind, address) => {
  const { day, page, refuseNext, refused, table } = await begin();
  refuseNext(address);
  await makeWork(page, kind, 'Pump leaks');
  await day.pass(3);
  expect(refused()).toHaveLength(1);
  // More work on an existing order carries that order's number at once, while a new order or
  // request has none until it is accepted. The same text then serves to find the row in the log
  // and the button on the card.
  const name = kind === 'More work on an order' ? '0004000102' : 'No number yet';
  await goTo(page, 'Sent to the office');
  await page.until('its name', () => page.all('td.order').some((cell) => page.text(cell).startsWith(name)));
  await goHome(page);
  await refresh(day);
  const openNewWork = async (): Promise<void> => {
    const card = page.all('[data-key]').find((each) => page.text(each).includes('Pump leaks'));
    await page.tap('its card', () => page.all('button', card).find((each) => page.isCalled(each, name)));
    await page.idle();
    await page.press('New work');
    await page.press('Edit');
  };
  // Another machine is tried only for the two kinds that make a new order. The card refuses it and
  // points to the log, and the test leaves the form without saving, so that the description can be
  // corrected in a fresh one.
  if (kind !== 'More work on an order') {
    await openNewWork();
    await page.pick('Equipment', 'P-8');
    await page.press('Save');
    await page.see('open its refused change under "Sent to the office"');
    await goHome(page);
  }
  await openNewWork();
  await page.enter('Description', 'Pump leaks again');
  await save(page);
  await day.pass(3);
  // The number may be anything but missing, since the server gives it. As the list has to hold
  // exactly one job, a correction that made a second one beside the first would not pass.
  const isCorrected = { Description: 'Pump leaks again', ServiceAssignmentNumber: expect.anything() };
  expect([refused(), table('ServiceAssignment').where({ Description: 'Pump leaks again' })]).toEqual([
    [],
    [expect.objectContaining(isCorrected)],
  ]);
});

test('a refused cost is corrected by what is typed into its list', async () => {
  const { day, page, server, table } = await begin({
    prepare: ({ store }) => {
      for (const { PrimaryKey } of store.table('ORREXRequestTable').where({ Key: line(301) }))
        store.table('ORREXRequestTable').save({ PrimaryKey, TransactionType: 4, Key: line(305) });
    },
  });
  const failed = () => table('ORREXRequestTable').where({ Key: line(305), RequestStatus: FAILED });
  expect(failed()).toHaveLength(1);
  await openTab(page, 3, 'Costs');
  await page.press('Edit');
  await page.enter('Quantity, PARKING', '3');
  await save(page);
  await day.pass(1);
  expect([server.store.table('ServiceLine').get(line(305))?.UsedQty, failed()]).toEqual([3, []]);
  await page.see('Sent');
});

test.each([
  ['reading', 'Meters', /^Reading now, Operating hours/, 'Meter', ['5301', '5302']],
  ['inspection result', 'Inspection', /Noises/, 'ElementValue', ['Loud', 'Quiet']],
] as const)('a refused %s is corrected by what is typed into its list', async (_, tab, field, on, values) => {
  const { day, page, refuseNext, refused } = await begin();
  refuseNext(on);
  // The first value is refused, the second one corrects it. So one refusal is left after round 0
  // and none after round 1. Going home and refreshing in between lets the list be opened anew with
  // the refusal known.
  for (const [index, value] of values.entries()) {
    await openTab(page, 3, tab);
    await answerAll(page);
    await page.press('Edit');
    // The field is searched among inputs and text areas alike, since its name comes as a pattern
    // and the two lists do not share one kind of field.
    const input = () => page.all('input, textarea').find((each) => page.isCalled(each, field));
    await page.type((await page.until(`field ${field}`, input)) as HTMLInputElement, value);
    await save(page);
    await page.press('Send');
    await answerAll(page);
    await day.pass(3);
    expect(refused()).toHaveLength(index ? 0 : 1);
    await goHome(page);
    await refresh(day);
  }
});

test('a job with a refusal asks for it once as it opens, and names it', async () => {
  const { day, page } = await begin();
  await day.pass(1);
  const asked: string[] = [];
  // The listener is put in only after the first minute, so that the requests of the start are not
  // counted. What is left are those that opening the job causes.
  day.network = async (request, send) => {
    if (request.url.includes('/GetAssignmentTransactionList')) asked.push(request.url);
    return send(request);
  };
  await openTab(page, 3, 'Details');
  await page.see('The office has refused');
  expect(asked).toHaveLength(1);
});

const hasRefusalSign = (page: Day['page'], job: number): boolean =>
  page
    .all('[role=img], button', cardOf(page, assignment(job)))
    .some((each) => page.isCalled(each, 'The office has refused something'));

test.each([
  ['sent again', 'Save', 2, false],
  ['sent again and refused again', 'Save', 13, true],
  ['given up', 'Give up change', 2, false],
])(
  'without a network a card knows what the transaction manager has shown of a refused line: %s',
  async (_, deed, Qty, isRefused) => {
    const { day, page, table, openRequest } = await begin({ isModern: true });
    await showCard(page, 3);
    await page.until('sign', () => hasRefusalSign(page, 3));
    await openRequest('Change material');
    table('ServiceLine').save({ PrimaryKey: line(301), Qty }); // the office refuses 13 of anything
    // Both saves press the same button, and only the quantity that was put into the table
    // beforehand decides: 2 is accepted, 13 is refused again. Giving up sends no quantity that
    // matters, so its 2 just keeps the office content.
    await page.press(deed);
    await answerAll(page);
    await day.pass(1);
    await page.press('Menu');
    await page.press('Offline mode');
    await page.press('My Agenda');
    // The page is taken from the day at each call instead of from the variable above, because the
    // app is reopened between the two checks. The second one asks whether the knowledge has
    // outlived the restart, with the network gone.
    const isShown = async () => {
      await showCard(day.page, 3);
      await day.pass(1);
      return hasRefusalSign(day.page, 3);
    };
    expect(await isShown()).toBe(isRefused);
    day.device.setConnection('none');
    await day.reopen();
    expect(await isShown()).toBe(isRefused);
  },
);

test.each([
  ['sent again', 'Save', 2, 'Booked', 'pcs FILTER-3'],
  ['refused again', 'Save', 13, 'Refused', 'Save this once more'],
  ['given up', 'Give up change', 2, 'Given up or replaced', 'pcs FILTER-3'],
])(
  'a refused line that was %s is called so in the log by itself, and in its job without a network',
  async (_, deed, Qty, inLog, inJob) => {
    const { day, page, table, openRequest } = await begin();
    await day.pass(1);
    await openRequest('Change material');
    table('ServiceLine').save({ PrimaryKey: line(301), Qty });
    await page.press(deed);
    await answerAll(page);
    await day.pass(1);
    // Nothing is refreshed before this check, so the log has to change its row by itself. The
    // state follows the name without a space, as the two stand in neighbouring cells.
    await page.see(`Change material${inLog}`);
    day.device.setConnection('none');
    await goHome(page);
    await openTab(page, 3, 'Material');
    await page.see(inJob);
  },
);

test.each([
  ['Save', 'has arrived', 200],
  ['Give up change', 'is still on its way', 100_000],
])(
  'a card calls nothing refused once "%s" has mended it, though the log was read before that left, and it %s',
  async (deed, _, takesMs) => {
    const { day, page, tapRow } = await begin();
    const hasSign = () => hasRefusalSign(day.page, 3);
    await page.until('sign', hasSign);
    await page.tap('sign', () => page.all('.work-order-status-icon', cardOf(page, assignment(3)))[0]);
    await tapRow('0004000103', 'Refused');
    await page.idle();
    day.network = async (request, send) => {
      // A POST takes 200 ms in one case and 100 s in the other, while the test waits only 5 s
      // before it looks. So the change has arrived in the first case and is still out in the
      // second. Other requests take 200 ms in both.
      await day.device.wait(request.method === 'POST' ? takesMs : 200);
      return send(request);
    };
    await page.press(deed);
    await answerAll(page);
    await day.device.advance(5_000);
    await page.press('Menu');
    await page.press('Offline mode');
    await page.press('My Agenda');
    await page.idle();
    expect(hasSign()).toBe(false);
    day.device.setConnection('none');
    // The sign is looked for twice: first in the app's own offline mode, then after a restart
    // without a network. The second look finds only what the device has stored about the refusal.
    await day.reopen();
    await day.pass(1);
    expect(hasSign()).toBe(false);
  },
);

test('a card is not called refused for what was sent again after a restart', async () => {
  const { day, page, openRequest } = await begin({ isModern: true });
  await openRequest('Change material');
  // The save is made offline and the app is restarted before it could leave, so what was being
  // sent again is known only from the device. The network returns while another job is open; the
  // card of job 3 has to learn of it nevertheless.
  day.device.setConnection('none');
  await page.press('Save');
  await answerAll(page);
  await day.reopen();
  await openTab(day.page, 2, 'Time');
  day.device.setConnection('wifi');
  await goHome(day.page);
  await showCard(day.page, 3);
  await day.pass(1);
  expect(hasRefusalSign(day.page, 3)).toBe(false);
});

test('the modern agenda says in the list of a day of which job something was refused', async () => {
  const { day } = await begin({ isModern: true });
  const jobs = () => day.page.all('.day-event').map((each) => day.page.text(each));
  await day.page.until('mark', () => jobs().some((job) => job.includes('The office has refused something')));
  expect(jobs().filter((job) => job.includes('refused'))).toEqual([
    expect.stringContaining('Yearly service'),
  ]);
});

/** Whether the modern calendar marks yesterday's job 6 as refused. */
const isMarked = ({ page }: Day): boolean | undefined => {
  // Gives undefined when the calendar does not show the job at all. The tests compare with false
  // exactly, so a missing entry is not taken for one whose mark is gone.
  const job = page.all('.calendar-event').find((each) => page.text(each).includes('Calibrate'));
  return job?.innerHTML.includes('#icon-error');
};

test('the modern calendar marks a refusal on any day, until it is mended, also without a network', async () => {
  const { day, page, tapRow } = await begin({ isModern: true });
  await page.press('Month');
  await page.until('its mark', () => isMarked(day));
  await goTo(page, 'Sent to the office');
  await tapRow('0004000105', 'Refused');
  // The form is opened while the log can still be read, and only its save happens offline. The
  // mark has to go at that moment, before the server has heard anything, and must not return with
  // the restart.
  day.device.setConnection('none');
  await page.press('Save');
  await answerAll(page);
  await goHome(page);
  await day.pass(1);
  expect(isMarked(day)).toBe(false);
  await day.reopen();
  await day.page.press('Month');
  await day.pass(1);
  expect(isMarked(day)).toBe(false);
});

test('the modern calendar takes its mark off another day once the office has settled the refusal itself', async () => {
  const { day, page, table } = await begin({ isModern: true });
  await page.press('Month');
  await page.until('its mark', () => isMarked(day));
  const log = table('ORREXRequestTable');
  // The office settles each refusal by completing its request, without any deed on the device.
  // Only the refresh that follows can tell the calendar, and it has to do so for a job of another
  // day too.
  for (const { PrimaryKey } of log.where({ RequestStatus: FAILED }))
    log.save({ PrimaryKey, RequestStatus: Number(TransactionStatus.completed.id) });
  await refresh(day);
  expect(isMarked(day)).toBe(false);
});

test('the modern agenda asks once about the signs of the job with which it opens', async () => {
  const { day } = await begin({ isModern: true });
  await day.pass(10);
  const asked: string[] = [];
  // Only requests for this one operation are counted, and only from the restart on. The ten
  // minutes before give the first start time to finish its own questions.
  day.network = (request, send) => {
    if (/OrderNo=0004000103&OperationNo=10/.test(request.url)) asked.push(request.url);
    return send(request);
  };
  await day.reopen();
  await day.device.advance(3_000);
  expect(asked).toHaveLength(1);
});

test('what was refused of a job is not said of its contact', async () => {
  const { day } = await begin();
  await openTab(day.page, 3, 'Details');
  await day.page.tap('contact', () =>
    day.page.all('button').find((one) => day.page.text(one).includes('Ines Okafor')),
  );
  await day.page.see('Plant manager');
  expect(day.page.text()).not.toContain('The van was being counted');
});

test('a line whose error is ignored without a network is called neither refused nor waiting, also after a restart', async () => {
  const { day } = await begin();
  const seal = () =>
    day.page.all('[role=tabpanel] li button').find((row) => day.page.text(row).includes('SEAL-12'));
  // Leaves the job and opens it again, waits for the row and for the page to rest, and gives the
  // first of the three phrases that the row holds. Since the row has been found by then, undefined
  // means that it says none of them, and not that it is missing.
  const said = async () => {
    await goHome(day.page);
    await openTab(day.page, 3, 'Material');
    await day.page.until('its row', seal);
    await day.page.idle();
    return /The van was being counted|To be sent once|Being sent/.exec(
      day.page.text(seal()?.closest('li') ?? undefined),
    )?.[0];
  };
  expect(await said()).toBe('The van was being counted');
  day.device.setConnection('none');
  await day.page.tap('its row', seal);
  await day.page.press('Give up change');
  await answerAll(day.page);
  expect(await said()).toBeUndefined();
  await day.reopen();
  expect(await said()).toBeUndefined();
  await goHome(day.page);
  day.device.setConnection('wifi');
  // In this minute the network is back and the ignored error can be told to the server and read
  // again. The last look is once more offline, to see that this has not brought the old reason
  // back to the device.
  await day.pass(1);
  day.device.setConnection('none');
  expect(await said()).toBeUndefined();
});

test('a card shows that hours were refused, until they are corrected', async () => {
  const { day, page, refuseNext, refused } = await begin({ screen: 'phone', isModern: true });
  // Everything but reading takes a minute, so a save is on its way for a while after the network
  // returns. The three minutes in isShown are long enough for it to arrive.
  day.network = async (request, send) => {
    if (request.method !== 'GET') await day.device.wait(60_000);
    return send(request);
  };
  const isShown = async () => {
    await goHome(page);
    await showCard(page, 2);
    day.device.setConnection('wifi'); // what waits is sent while the agenda stands open
    await day.pass(3);
    return hasRefusalSign(page, 2);
  };
  const enter = async (hours: string) => {
    await page.enter('Labor time', hours);
    day.device.setConnection('none');
    await save(page);
    await answerAll(page);
  };
  expect(await isShown()).toBe(false);
  await openTab(page, 2, 'Time');
  await page.press('Add');
  await page.pick('Type', 'Labor, hours');
  refuseNext('ReportedTime');
  await enter('0.11');
  expect([await isShown(), refused().length]).toEqual([true, 1]);
  await openTab(page, 2, 'Time');
  // Six minutes pass with the tab open before the card is looked at again. The sign must not fade
  // with time or with a later reading of the list, only with the correction.
  await day.pass(6);
  expect(await isShown()).toBe(true);

  await openTab(page, 2, 'Time');
  // The report was entered as 0.11 and the row calls it 11 min, so the digits behind the point are
  // minutes and not hundredths of an hour.
  await page.tap('report', () =>
    page.all('[data-row] button').find((row) => page.text(row).includes('11 min')),
  );
  await enter('0.12');
  expect([await isShown(), refused().length]).toEqual([false, 0]);
});

test('a refused result of the safety check is corrected by the next check', async () => {
  const { day, page, refuseNext, refused } = await begin();
  const start = ['Start travel', 'Arrive on site', 'Start work'];
  refuseNext('ElementValue');
  // In the first round the work is started for the first time and one result of the check is
  // refused, which leaves one refusal. Pausing and starting again brings the check once more, and
  // its result has to settle the old one, so none is left.
  for (const [steps, left] of [
    [start, 1],
    [['Pause work', 'Start work'], 0],
  ] as const) {
    for (const step of steps) {
      await choose(page, 2, step);
      await day.pass(1);
    }
    expect(refused()).toHaveLength(left);
  }
});

test('a refused reading is corrected for its job, and the one that waits for another job arrives too', async () => {
  const { day, page, table, refuseNext, openRequest } = await begin();
  const readOn = async (job: number, value: string) => {
    await openTab(page, job, 'Meters');
    await page.press('Operating hours');
    await page.enter('Reading', value);
    await save(page);
  };
  refuseNext('Meter');
  await readOn(2, '5301');
  await page.press('Send');
  await answerAll(page);
  await day.pass(3);
  await goHome(page);
  // This second reading is saved without a press on Send, while the first one is already refused.
  // Both belong to the same meter, so the correction must keep them apart by their job: 5303 takes
  // the place of 5301 on job 2, and job 3 keeps its 5302.
  await readOn(3, '5302');
  await openRequest('meter');
  await page.enter('Reading', '5303');
  await save(page);
  await day.pass(3);
  const valueOn = (job: number) =>
    table('MeterReading').where({ ServiceAssignmentID: assignment(job) })[0]?.ReadingValue;
  expect([2, 3].map(valueOn)).toEqual([5303, 5302]);
});

test.each([
  ['line', 'Material', 'FILTER-3', 'Used', 'ServiceLine'],
  ['time report', 'Time', 'Travel, hours', 'Travel time', 'ReportedTime'],
])(
  'a refused %s is corrected without a network, though its list was read before the refusal',
  async (_, tab, row, field, address) => {
    const { day, page, refuseNext, refused } = await begin();
    const { device } = day;
    refuseNext(address);
    // The keys are gone through in the order in which they are written, as neither is a whole
    // number in its plain form. A key such as 1 would come first whatever its place, and then the
    // refused value and its correction would change places.
    for (const [value, left] of Object.entries({ '0.50': 1, '1.00': 0 })) {
      await openTab(page, 3, tab);
      await page.tap(row, () =>
        page.all('[role=tabpanel] li button').find((each) => page.text(each).includes(row)),
      );
      device.setConnection('none');
      await page.enter(field, value);
      await save(page);
      await goHome(page);
      device.setConnection('wifi');
      await day.pass(3);
      expect(refused()).toHaveLength(left);
      await refresh(day);
      // The second round opens the tab without a network and so works with the list from the first
      // round, which did not know of the refusal yet. Only the refresh just before has told the
      // device about it.
      device.setConnection('none');
    }
  },
);

test('a refused line that is saved without a change is sent again, from its own list too, which says so at once', async () => {
  const { day, page, table } = await begin();
  const failed = () => table('ORREXRequestTable').where({ RequestStatus: FAILED, Key: line(301) });
  const row = () => page.all('[role=tabpanel] li').find((each) => page.text(each).includes('SEAL-12'));
  expect(failed()).toHaveLength(1);
  await openTab(page, 3, 'Material');
  await page.tap('its row', () => page.all('button', row())[0]);
  await page.press('Save');
  // An untouched form would normally have nothing to send, so the app asks first. Only the OK that
  // follows, given offline here, turns the save into a repetition.
  await page.see('Send it again as it was?');
  day.device.setConnection('none');
  await page.press('OK');
  await page.until('its state', () => page.text(row()).endsWith('To be sent once you are online'));
  day.device.setConnection('wifi');
  await day.pass(3);
  expect(failed()).toEqual([]);
  expect(page.text(row())).toMatch(/Sent$/);
});

test('a refused line that is given up in the manager is called neither refused nor sent', async () => {
  const { day, page, tapRow } = await begin();
  const row = () => page.all('[role=tabpanel] li').find((each) => page.text(each).includes('SEAL-12'));
  await openTab(page, 3, 'Material');
  expect(page.text(row())).toMatch(/Save this once more.$/);
  await goHome(page);
  await goTo(page, 'Sent to the office');
  await tapRow('0004000103', 'Refused');
  day.device.setConnection('none');
  await page.press('Give up change');
  await answerAll(page);
  await goHome(page);
  await openTab(page, 3, 'Material');
  // The row has to be there, with none of the three states anywhere behind the item's name.
  // Looking only at the end of the text would miss a state that is followed by something else.
  expect(page.text(row())).toMatch(/SEAL-12(?!.*(?:Sent|Refused|Save this once more))/);
});

test.each([
  ['hours that were refused twice are settled by', 'Time', 37, timeReport(1), 2, []],
  ['a refused deletion of unused material is left by', 'Material', 3, line(302), 1, [FAILED]],
] as const)('%s a save without a change', async (_, tab, TransactionType, Key, count, left) => {
  const { day, page, table } = await begin();
  const TableID = TableIDs[tab === 'Time' ? 'ServiceAssignmentReportedTime' : 'ServiceLine'];
  // The refusals are written straight into the log, two for the hours and one for the part, so
  // that there is more than one request with the same key where the test needs it.
  for (let n = 1; n <= count; n++)
    table('ORREXRequestTable').save({
      ...{ PrimaryKey: request(90 + n), TransactionType, TableID, Key, RequestStatus: FAILED },
      ...{ ServiceAssignmentID: assignment(3), ElementID: element(3), CreateDATE: day.device.now },
      ResponseErrorMessage: REASON,
    });
  await refresh(day);
  await openTab(page, 3, tab);
  await page.tap('its row', () =>
    page.all('[role=tabpanel] li button').find((each) => page.text(each).includes(REASON)),
  );
  await page.press('Save');
  await day.pass(3);
  const requests = table('ORREXRequestTable')
    .where({ Key })
    .filter((one) => !isMended(one));
  // The length is checked first, because an empty list would also have no failed entries. For the
  // hours both requests must be there and neither may be failed any more; for the part, the
  // refused deletion has to stay as it was, since saving an untouched form is no wish to delete.
  expect(requests).toHaveLength(count);
  expect(requests.flatMap(({ RequestStatus: is }) => (is === FAILED ? [is] : []))).toEqual(left);
});

test.each([
  ['form', 'twice', 'SEAL-12', 'Used'],
  ['list', 'twice', 'Edit', 'Used, SEAL-12'],
  ['list', 'before the log is read', 'Edit', 'Used, SEAL-12'],
])(
  'a part whose deletion was refused a moment ago is saved in its %s without being deleted: %s',
  async (_, how, opening, field) => {
    const { day, page, table, refuseNext } = await begin();
    // The job comes with refusals of its own. They are removed and the agenda is refreshed, so
    // that the only reason that can show up later is the one for the deletion made here.
    const requests = table('ORREXRequestTable');
    for (const { PrimaryKey } of requests.where({ ServiceAssignmentID: assignment(3) }))
      requests.remove(PrimaryKey);
    await refresh(day);
    await openTab(page, 3, 'Material');
    await page.press('SEAL-12');
    await page.press('Delete');
    await answerAll(page);
    refuseNext('ServiceLine');
    const isTwice = how === 'twice';
    day.network = async (request: Request, send: Send) => {
      // In the last case the list of requests takes a minute. The row may show the reason by then,
      // but the log behind it has not been read when the save is made, and the app must not take
      // the entry for a repeated deletion.
      if (!isTwice && request.url.includes('TransactionList')) await day.device.wait(60_000);
      return send(request);
    };
    await page.press('Send');
    await answerAll(page);
    // The job's row does not know of it yet.
    while (!page.text().includes(REASON))
      for (const tab of ['Time', 'Material']) {
        // Changing between the two tabs makes the list be shown anew, and each change moves the
        // clock by only 100 ms. The loop thus stops soon after the reason has appeared, before
        // other parts of the app have had time to catch up.
        await page.press(tab);
        await day.device.advance(100);
      }
    await day.device.advance(1_000);
    day.device.setConnection('none');
    // The second save finds the first one on its way.
    for (const quantity of isTwice ? ['1', '2'] : ['1']) {
      await page.press(opening);
      await page.enter(field, quantity);
      await page.press('Save');
      await answerAll(page);
    }
    day.device.setConnection('wifi');
    await day.pass(3);
    // The part still exists on the server. Had one of the saves sent the refused deletion again,
    // which is no longer refused now, the line would be gone.
    expect(table('ServiceLine').get(line(301))).toBeDefined();
  },
);

test.each(['wifi', 'none'])(
  'a refused deletion is sent again from its reason, which is read only once: %s',
  async (connection) => {
    const { day, page, table } = await begin();
    const PrimaryKey = request(90);
    table('ORREXRequestTable').save({
      ...{ PrimaryKey, TransactionType: 3, TableID: TableIDs.ServiceLine, Key: line(302) },
      ...{ ServiceAssignmentID: assignment(3), ElementID: element(3), CreateDATE: day.device.now },
      ...{ RequestStatus: FAILED, ResponseErrorMessage: REASON },
    });
    await goTo(page, 'Sent to the office');
    const row = () => page.all('tbody tr').find((each) => page.text(each).includes('Delete material'));
    await page.tap('its sign', () => row()?.querySelector('.bezel') ?? undefined);
    await page.see(REASON);
    // The connection changes only after the reason is on the screen. In the offline case the
    // question that follows thus has to work with what was read for it, and the deletion leaves
    // when the network returns.
    day.device.setConnection(connection);
    await page.idle();
    await page.press('Send again');
    await page.see('Send it again as it was?');
    expect(page.text()).not.toContain(REASON);
    await page.press('Confirm');
    await page.idle();
    day.device.setConnection('wifi');
    await day.pass(3);
    // The request is looked up by its old key, so it is this very request that has to leave the
    // failed state, not a new one beside it.
    expect(table('ORREXRequestTable').get(PrimaryKey)?.RequestStatus).not.toBe(FAILED);
  },
);

test.each([
  ['wifi', 'Material', 'BEARING-9', 'Delete material'],
  ['none', 'Material', 'BEARING-9', 'Delete material'],
  ['wifi', 'Costs', 'PARKING', 'Delete cost'],
])(
  'what was deleted is back in its job once the office has refused that, and stays when the deletion is given up: %s, %s',
  async (connection, tab, item, request) => {
    const { day, page, refuseNext, openRequest } = await begin();
    const row = () => page.all('[role=tabpanel] li button').find((each) => page.text(each).includes(item));
    await openTab(page, 3, tab);
    // Only the deletion of the cost needs a refusal to be ordered. For the part the test orders
    // none and still expects its deletion to be refused.
    if (tab === 'Costs') refuseNext('ServiceLine');
    day.device.setConnection(connection);
    await page.tap('its row', row);
    await page.press('Delete');
    await answerAll(page);
    day.device.setConnection('wifi');
    await page.press('Send');
    await day.pass(3);
    await page.press('Refresh');
    await page.until('its row', row);
    // At this point the refusal is known and the row has to look like any other again. The second
    // wait for the row, after the deletion was given up and the job opened anew, makes sure that
    // giving up does not carry it out after all.
    expect(page.text(row())).not.toContain('Deleted');
    await openRequest(request);
    await page.press('Give it up');
    await page.press('Confirm');
    await day.pass(3);
    await goHome(page);
    await openTab(page, 3, tab);
    await page.until('its row', row);
  },
);

test.each([
  ['Material', 'SEAL-12', 'Used', line(301)],
  ['Costs', 'PARKING', 'Quantity', line(305)],
] as const)(
  'a line whose deletion the server has refused takes no entries until that is taken back: %s',
  async (tab, item, field, key) => {
    const { day, page, server, table, refuse } = await begin();
    const row = () => page.all('[role=tabpanel] li button').find((each) => page.text(each).includes(item));
    for (const { PrimaryKey } of table('ORREXRequestTable').where({ Key: key }))
      table('ORREXRequestTable').remove(PrimaryKey);
    await openTab(page, 3, tab);
    await page.tap('its row', row);
    await page.press('Delete');
    await answerAll(page);
    // The server turns down the POST itself, so the deletion stays with the device as a change
    // that could not leave. That is another case than a refusal by the office, after which the row
    // is simply back.
    refuse('POST');
    await page.press('Send');
    await day.pass(1);
    server.failures.clear();
    await page.tap('its row', row);
    await page.see('Undo change');
    // While the deletion stands, the form has neither its field nor a Delete button and offers
    // just the way back. After Undo change the same row takes the quantity 2, and with the
    // failures cleared it arrives.
    expect([page.named('input', field), page.named('button', 'Delete')]).toEqual([undefined, undefined]);
    await page.press('Undo change');
    await answerAll(page);
    await page.tap('its row', row);
    await page.enter(field, '2');
    await save(page);
    expect(page.text(row())).not.toContain('Deleted');
    await page.press('Send');
    await day.pass(3);
    expect(table('ServiceLine').get(key)).toMatchObject({ UsedQty: 2 });
  },
);

test('a deletion that the office may yet refuse is called sent, without a sign of success', async () => {
  const { page, device } = await begin().then(({ day }) => day);
  await openTab(page, 3, 'Material');
  await page.press('BEARING-9');
  await page.press('Delete');
  await answerAll(page);
  await page.press('Send');
  // The notice is searched in the whole body, and by its first word. It has to say "Sent", but may
  // not carry the icon of success, since the office can still turn the deletion down later.
  const notice = () => page.all('.toast', page.body).find((each) => /^Sent/.test(page.text(each)));
  await page.until('notice', notice);
  expect(notice()?.innerHTML).not.toContain('icon-success');
  await device.advance(1_000);
});

test('a part that is still to come is not reported as used after its deletion was refused', async () => {
  const { day, page, table } = await begin();
  const row = () => page.all('[role=tabpanel] li button').find((each) => /BEARING-9/.test(page.text(each)));
  await openTab(page, 3, 'Material');
  await page.tap('its row', row);
  await page.press('Delete');
  await answerAll(page);
  await day.pass(3);
  await page.press('Refresh');
  await page.see('Delete it once more');
  await page.press('Edit');
  await page.enter('Used, BEARING-9', '1');
  // The part has not come from the warehouse, so nothing of it can have been used. The test enters
  // a quantity by both ways, in the list and in the form of the line, and each has to give the
  // same warning.
  await page.see('Still to come from the warehouse: BEARING-9.');
  for (const button of ['Cancel', 'Discard']) await page.press(button);
  await page.tap('its row', row);
  await page.enter('Used', '1');
  await page.press('Save');
  await page.see('Still to come from the warehouse: BEARING-9.');
  await answerAll(page);
  await day.pass(3);
  // No quantity may have reached the server. The check accepts a missing value as well as 0,
  // because it does not matter which of them the line had before.
  expect(table('ServiceLine').get(line(303))?.UsedQty).toBeFalsy();
});

test('a refused time report that was corrected without a network no longer keeps the work from being finished', async () => {
  const { day, page, refuseNext, refused } = await begin();
  // Tries to finish the work and gives back all that the screen says then, so that the caller can
  // look for the obstacle. It starts from the agenda each time, since the dialog of the last try
  // may still be open.
  const finish = async (): Promise<string> => {
    await goHome(page);
    await tapStatus(page, 3, 'Finish work');
    await page.press('OK');
    await page.idle();
    return page.text();
  };
  await openTab(page, 3, 'Time');
  await page.press('Add');
  await page.pick('Type', 'Labor, hours');
  refuseNext('ReportedTime');
  await page.enter('Labor time', '5');
  await save(page);
  await day.pass(3);
  expect(refused()).toHaveLength(1);
  expect(await finish()).toContain('A time report was refused');
  await goHome(page);
  await openTab(page, 3, 'Time');
  day.device.setConnection('none');
  await page.tap('its row', () =>
    page.all('[role=tabpanel] li button').find((each) => page.text(each).includes('5 h')),
  );
  await page.enter('Labor time', '6');
  await save(page);
  const left = await finish();
  // With the refused hours out of the way, the app gets to the next thing that is missing. Seeing
  // that message proves that the check has gone on and has not merely failed to show the old one.
  expect(left).toContain('The service report is still missing');
  expect(left).not.toContain('A time report was refused');
});

test.each(['list', 'manager'])(
  'a time report that was refused twice no longer keeps the work from being finished once it is corrected in the %s',
  async (place) => {
    const { day, page, refused, table, openRequest } = await beginRefusable(app);
    const correct = async (hours: string) => {
      await page.enter('Travel time', hours);
      await save(page);
      await day.pass(3);
      await goHome(page);
      await refresh(day);
    };
    const openReport = async () => {
      await openTab(page, 3, 'Time');
      await page.tap('its row', () =>
        page.all('[role=tabpanel] li button').find((each) => page.text(each).includes('Travel, hours')),
      );
    };
    const log = table('ORREXRequestTable');
    // The number of requests before the two saves is kept, so that the ones behind it are exactly
    // those that the saves have added. Both are accepted at first and marked as refused
    // afterwards, which gives two refusals for one report.
    const known = log.all().length;
    for (const hours of ['5', '6']) {
      await openReport();
      await correct(hours);
    }
    for (const { PrimaryKey } of log.all().slice(known))
      log.save({ PrimaryKey, RequestStatus: FAILED, ResponseErrorMessage: REASON });
    expect(refused()).toHaveLength(2);
    await refresh(day);
    await (place === 'list' ? openReport() : openRequest('time report'));
    await page.until('reason', () => page.text(page.all('.record-form')[0]).includes(REASON));
    await correct('7');
    // One correction has to settle both refusals. Were only the newest one replaced, the older
    // would stay in the list and go on blocking the end of the work.
    expect([refused(), table('ServiceAssignmentReportedTime').get(timeReport(1))?.TravelTimeHrs]).toEqual([
      [],
      7,
    ]);
  },
);

/** What is refused once, and then corrected twice without a network. */
const CORRECTED: readonly {
  readonly what: string;
  readonly on: string;
  readonly open: readonly [job: number, tab: string, button: string];
  readonly field: string;
  /**
   * The first value is sent and refused. The other two are entered one after the other without a
   * network, so only the last may be on the server in the end.
   */
  readonly values: readonly [string, string, string];
  /** The record that the office changes meanwhile. */
  readonly record: (table: Table) => readonly [table: Parameters<Table>[0], key: unknown];
  /**
   * Fields that the office writes while the corrections are still waiting on the device. They have
   * to be unchanged after the corrections have arrived, so a correction must not send back old
   * values of fields that nobody has touched.
   */
  readonly ofOffice: object;
  /**
   * What the technician's last value has to look like in the same record. It is left out for the
   * report, where the record that the office changes is the notebook, while the corrected symptom
   * stands in the job.
   */
  readonly own?: object;
}[] = [
  ...(['form', 'list'] as const).map((place) => ({
    what: `line in its ${place}`,
    on: 'ServiceLine',
    open: [3, 'Material', place === 'list' ? 'Edit' : 'FILTER-3'] as const,
    field: place === 'list' ? 'Used, FILTER-3' : 'Used',
    values: ['1', '0.7', '0.5'] as const,
    record: () => ['ServiceLine', line(302)] as const,
    ofOffice: { Qty: 5, SalesPrice: 99, Remark: 'Take the new one' },
    own: { UsedQty: 0.5 },
  })),
  {
    what: 'reading',
    on: 'Meter',
    open: [3, 'Meters', 'Edit'],
    field: 'Reading now, Operating hours',
    values: ['5220', '5230', '5240'],
    record: () => ['EquipmentMeter', meter(1)],
    ofOffice: { MeterValueSinceNew: 5290 },
    own: { LastMeterReadingValue: 5240 },
  },
  {
    what: 'order number',
    on: 'CustomerOrderNumber',
    open: [2, 'Details', 'Edit'],
    field: 'Customer order number',
    values: ['PO-1', 'PO-2', 'PO-3'],
    record: (table) => [
      'ServiceOrderHead',
      table('ServiceAssignment').get(assignment(2))?.ServiceOrderHeadID,
    ],
    ofOffice: { YourReference: 'Office' },
    own: { CustomerOrderNumber: 'PO-3' },
  },
  {
    what: 'report, whose notes a colleague has changed',
    on: 'Notebook',
    open: [2, 'Service report', 'Edit'],
    field: 'Symptom in words',
    values: ['Leaks', 'Drips', 'Pours'],
    record: (table) => [
      'ServiceRepairNotebook',
      table('ServiceRepairNotebook').where({ ServiceAssignmentID: assignment(2) })[0]?.PrimaryKey,
    ],
    ofOffice: { TextData: 'Q29sbGVhZ3Vl' },
  },
];
test.each(CORRECTED)(
  'what is refused and corrected without a network takes back nothing of the office: $what',
  async ({ on, open: [job, tab, button], field, values, record, ofOffice, own }) => {
    const { day, page, refuseNext, refused, table } = await begin();
    const open = async () => {
      await openTab(page, job, tab);
      await page.press(button);
    };
    const enter = async (value: string) => {
      await open();
      // Only the first value of the report is entered with its notes, since these are what the
      // office refuses. The later ones change the symptom alone, so the notes that a colleague
      // writes meanwhile must not be replaced.
      if (value === 'Leaks') await describeRepair(page, value);
      else await page.enter(field, value);
      await save(page);
      await goHome(page);
    };
    const [first, ...later] = values;
    refuseNext(on);
    await enter(first);
    await day.pass(3);
    expect(refused()).toHaveLength(1);
    await refresh(day);
    // The form is opened once and left again while there is a network. That way the device gets to
    // know the refusal and the record it belongs to, both of which the offline corrections need.
    await open();
    await goHome(page);
    day.device.setConnection('none');
    for (const value of later) await enter(value);
    const [name, key] = record(table);
    table(name).save({ PrimaryKey: String(key), ...ofOffice });
    day.device.setConnection('wifi');
    await day.pass(3);
    // The list of refusals has to be empty, and the record has to hold the office's fields and the
    // own ones together. Other fields are not compared, which is why the looser comparison is
    // enough.
    expect([refused(), table(name).get(key)]).toMatchObject([[], { ...ofOffice, ...own }]);
  },
);

test('corrected new work stays started', async () => {
  const { day, page, refuseNext, table } = await begin();
  refuseNext('WorkOrder');
  await makeWork(page, 'New work order', 'Pump leaks');
  await day.pass(3);
  await refresh(day);
  const card = () => page.all('[data-key]').find((each) => page.text(each).includes('Pump leaks'));
  const edit = async () => {
    await page.tap('card', () =>
      page.all('button', card()).find((each) => page.isCalled(each, 'No number yet')),
    );
    await page.idle();
    await page.press('New work');
    await page.press('Edit');
  };
  await edit(); // it is then on the device
  await goHome(page);
  await page.tap('status', () => page.all('button.status', card())[0]);
  await page.press('Start work');
  await answerAll(page);
  // The started status has two minutes to reach the server before the network goes. The correction
  // of the order is made after that, offline, and must not put the new work back to the state in
  // which it was first entered.
  await day.pass(2);
  day.device.setConnection('none');
  await edit();
  await page.enter('Description', 'Pump leaks again');
  await save(page);
  day.device.setConnection('wifi');
  await day.pass(5);
  const [job] = table('ServiceAssignment').where({ Description: 'Pump leaks again' });
  const isWork = { ServiceAssignmentID: job?.PrimaryKey, ElementType: 1 };
  // The list must hold exactly one element of work, and that one started. A correction that
  // replaced the element would either lose the status or leave a second element behind.
  expect(table('ServiceAssignmentElement').where(isWork)).toMatchObject([{ Status: StatusType.WorkStarted }]);
});

test.each([
  [
    'is deleted there',
    ({ table }: Story) => table('ServiceLine').remove(line(302)),
    'The office has deleted this entry',
    undefined,
  ],
  [
    'cannot be read any more',
    ({ server }: Story) =>
      server.failures.order({
        ...{ on: 'GET /REST/ServiceLine/Get', times: 'always' },
        failure: { kind: 'error', status: 400, text: 'Closed for today' },
      }),
    'Closed for today',
    1,
  ],
])('a corrected line stays on the device and says why once it %s', async (_, meanwhile, why, used) => {
  const story = await begin();
  const { day, page, refuseNext, table } = story;
  const enter = async (quantity: string) => {
    await openTab(page, 3, 'Material');
    await page.press('FILTER-3');
    await page.enter('Used', quantity);
    await save(page);
    await day.pass(3);
    await goHome(page);
  };
  refuseNext('ServiceLine');
  await enter('1');
  // The refresh makes the first refusal known before the network is cut. The 0.5 is therefore a
  // correction that waits on the device when the line is deleted, or made unreadable, at the
  // office.
  await refresh(day);
  day.device.setConnection('none');
  await enter('0.5');
  meanwhile(story);
  day.device.setConnection('wifi');
  await day.pass(3);
  // In neither case may the waiting 0.5 be written. With the line deleted there is no quantity at
  // all, and where only the reading fails, the 1 from the first save is still in the table.
  expect(table('ServiceLine').get(line(302))?.UsedQty).toBe(used);
  await openTab(page, 3, 'Material');
  await page.see(why);
});

async function openReceipt(page: Day['page']): Promise<void> {
  await goTo(page, 'Receiving');
  await page.press('Purchase 7001 | 10');
  await page.press('Edit');
}
/**
 * One whole receipt of the same order line, from the agenda and back to it. The five minutes let
 * it arrive when there is a network; without one it simply waits on the device, which the tests
 * use to line up several receipts.
 */
async function receive({ day, page }: Story, quantity: string, isTimePicked = false): Promise<void> {
  await openReceipt(page);
  await page.enter('Received now', quantity);
  if (isTimePicked) for (const name of ['Received on', 'OK']) await page.press(name);
  await save(page);
  await goHome(page);
  await day.pass(5);
}

test.each([1, 2])(
  'a corrected receipt whose answer is lost is received once, the last one of %i that were refused',
  async (count) => {
    const story = await begin();
    const { day, page, refuseNext, refused, table, server } = story;
    refuseNext('PurchaseOrderLine');
    await receive(story, '1');
    if (count === 2) {
      day.device.setConnection('none');
      refuseNext('PurchaseOrderLine');
      await receive(story, '1');
      day.device.setConnection('wifi');
      await day.pass(5);
    }
    expect(refused()).toHaveLength(count);
    // The correction is carried out, but its answer does not come back, so the device cannot know
    // and will try again. The line must still end at 2, not at 4, and with two refusals only the
    // last one may be taken off the list.
    server.failures.order({ on: '/Correction', failure: { kind: 'answerLost' } });
    await goTo(page, 'Receiving');
    await page.press('More');
    await page.press('Refresh');
    await goHome(page);
    await receive(story, '2');
    expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused().length]).toEqual([
      2,
      count - 1,
    ]);
  },
);

test.each([
  ['corrected in the list', 'the same goods', 'at once'],
  ['corrected in the log', 'the same goods', 'at once'],
  ['corrected in the list', 'another lot', 'at once'],
  ['sent again in the log', 'another lot', 'at once'],
  ['corrected in the list', 'another lot', 'only then'],
])(
  'a refused receipt is %s with its own quantity and lot, though %s came since and the office refused it %s',
  async (mended, goods, refusedWhen) => {
    const story = await begin();
    const { day, page, refuseNext, refused, table, openRequest } = story;
    const field = (name: string) => (page.named('input', name) as HTMLInputElement).value;
    const line = () => table('PurchaseOrderLine').get(other(921));
    if (refusedWhen === 'at once') refuseNext('PurchaseOrderLine');
    await receive(story, '2');
    day.device.setConnection('none');
    await openReceipt(page);
    await page.enter('Received now', '3');
    if (goods === 'another lot') await page.enter('Lot number', 'B-7');
    await save(page);
    await goHome(page);
    day.device.setConnection('wifi');
    await day.pass(5);
    // In the last case the office changes its mind later: the first request is set to failed, and
    // the received quantity falls from 2 + 3 = 5 to 3. From there on it looks like the other
    // cases, in which the 2 was refused at once.
    if (refusedWhen === 'only then') {
      const [first] = table('ORREXRequestTable').where({ Key: other(921) });
      table('ORREXRequestTable').save({
        ...{ PrimaryKey: String(first?.PrimaryKey), RequestStatus: FAILED, ResponseErrorMessage: REASON },
      });
      table('PurchaseOrderLine').save({ PrimaryKey: other(921), ReceivedQty: 3 });
    }
    expect([line()?.ReceivedQty, refused().length]).toEqual([3, 1]);
    await goTo(page, 'Receiving');
    await page.press('More');
    await page.press('Refresh');
    await page.idle();
    if (mended.endsWith('log')) await openRequest('purchase');
    else await openReceipt(page);
    await page.idle();
    // The form has to show the refused receipt itself: its quantity 2 and no lot. The 3 pieces, or
    // the lot B-7, belong to the later receipt that was accepted and must not be offered as part
    // of the correction.
    expect([field('Received now'), field('Lot number')]).toEqual(['2', '']);
    const isCorrected = mended.startsWith('corrected');
    if (isCorrected) await page.enter('Lot number', 'A-7');
    await save(page);
    await day.pass(5);
    // The 3 that were accepted and the 2 that are sent again make 5. The lot is the one typed into
    // the correction, or none where the receipt was sent again as it was.
    expect([line()?.ReceivedQty, line()?.LotNumber ?? null, refused()]).toEqual([
      ...[5, isCorrected ? 'A-7' : null, []],
    ]);
  },
);

test('a refused receipt is corrected while the next one is on its way, and both count', async () => {
  const story = await begin();
  const { day, page, refuseNext, refused, table, openRequest, server } = story;
  refuseNext('PurchaseOrderLine');
  await receive(story, '2');
  day.device.setConnection('none');
  await receive(story, '3');
  // The second receipt needs twenty polls until its end is known, so it is still on its way when
  // the first one is opened for correction. The form must show the 2 of the refused one, and 3 + 1
  // = 4 pieces have to count in the end.
  server.failures.order({
    ...{ on: '/PurchaseOrderLine/Update', failure: { kind: 'transactionSlow', polls: 20 } },
  });
  day.device.setConnection('wifi');
  await day.pass(1);
  await openRequest('purchase');
  expect((page.named('input', 'Received now') as HTMLInputElement).value).toBe('2');
  await page.enter('Received now', '1');
  await save(page);
  await day.pass(60);
  expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused()]).toEqual([4, []]);
});

test.each([
  ['is corrected', 'This corrects your refused receipt of 2.', [3, 0]],
  ['whose list was only read ahead is corrected', 'This corrects your refused receipt of 2.', [3, 0]],
  [
    'that could not be read stays, and its form takes the next one',
    'An earlier receipt was refused.',
    [3, 1],
  ],
])('without a network, a refused receipt %s', async (what, said, expected) => {
  const story = await begin();
  const { day, page, refuseNext, refused, table, server } = story;
  const failure = { kind: 'unreachable' } as const;
  // In this case the contents of the refused request cannot be read at any time. The form then has
  // nothing to correct and takes a new receipt instead, leaving the refusal in place.
  if (what.startsWith('that')) server.failures.order({ on: 'GetRequestData', times: 'always', failure });
  refuseNext('PurchaseOrderLine');
  await receive(story, '2');
  if (what.startsWith('whose')) await refresh(day, 30);
  else {
    await goTo(page, 'Receiving');
    await page.press('More');
    await page.press('Refresh');
    await page.idle();
    await goHome(page);
  }
  day.device.setConnection('none');
  await openReceipt(page);
  await page.see(said);
  await page.enter('Received now', '3');
  await save(page);
  day.device.setConnection('wifi');
  await day.pass(5);
  // The quantity is 3 either way: the refused 2 becomes 3, or it stays refused and a new 3 is
  // received. Only the number of refusals tells the two apart.
  expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused().length]).toEqual(expected);
});

/**
 * While the last receipt still waits on the device, the form changes that receipt, so the sum has
 * to be typed: 2 entered and 1 more is 3. Once it has left, only the new pieces are typed, hence
 * the 1 in the other cases.
 */
const MORE = '2 is entered already. Received 1 more? Enter 3.';
test.each([
  ['waits', MORE, '3'],
  ['is on its way', 'Your last receipt of 2 is entered', '1'],
])(
  'a refused receipt that was saved once more as it was counts beside the next one while it %s',
  async (what, said, next) => {
    const story = await begin();
    const { day, page, refuseNext, refused, table, server } = story;
    refuseNext('PurchaseOrderLine');
    await receive(story, '2');
    await openReceipt(page);
    if (what === 'waits') day.device.setConnection('none');
    else server.failures.order({ on: '/Transaction/', failure: { kind: 'transactionSlow', polls: 20 } });
    await save(page);
    await goHome(page);
    await openReceipt(page);
    await page.see(said);
    await page.enter('Received now', next);
    await save(page);
    day.device.setConnection('wifi');
    await day.pass(30);
    // Both cases come to 2 + 1 = 3. Counting the new entry beside the waiting one would give 5,
    // and forgetting the one on its way would give 1.
    expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused()]).toEqual([3, []]);
  },
);

test.each([
  ['of which nobody has heard', 'waits', MORE, '3', 1],
  ['that is corrected', 'waits', MORE, '3', 0],
  ['that is corrected', 'leaves while the next is entered', MORE, '3', 0],
  ['that is corrected', 'has left', 'Your last receipt of 2 is entered', '1', 0],
])(
  'after a refused receipt %s, the next one counts once beside the second, which %s',
  async (heard, second, said, third, stillRefused) => {
    const story = await begin();
    const { day, page, refuseNext, refused, table, server } = story;
    refuseNext('PurchaseOrderLine');
    await receive(story, '1');
    // Opening the receipt while there is a network is what tells the device of the refusal.
    // Without it the second receipt is taken for a new one, and the refused 1 stays in the list.
    if (heard === 'that is corrected') await openReceipt(page);
    await goHome(page);
    if (second === 'has left')
      server.failures.order({ on: '/Correction', failure: { kind: 'transactionSlow', polls: 20 } });
    else day.device.setConnection('none');
    await receive(story, '2');
    await openReceipt(page);
    await page.see(said);
    // The form was opened while the second receipt still waited and has therefore asked for the
    // sum. That receipt leaves before the 3 is typed, and the app has to take the 3 as the sum all
    // the same, which makes 3 pieces and not 2 + 3 = 5.
    if (second.startsWith('leaves')) {
      day.device.setConnection('wifi');
      await day.pass(1);
    }
    await page.enter('Received now', third);
    await save(page);
    day.device.setConnection('wifi');
    await day.pass(30);
    expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused().length]).toEqual([
      3,
      stillRefused,
    ]);
  },
);

test.each([
  ['list', 'none'],
  ['log', 'none'],
  ['list', 'wifi'],
] as const)(
  'a refused receipt that is given up in the %s (network: %s) is not offered to the next one',
  async (where, network) => {
    const story = await begin();
    const { day, page, refuseNext, refused, table, openRequest } = story;
    refuseNext('PurchaseOrderLine');
    await receive(story, '2');
    if (where === 'log') await openRequest('purchase');
    else {
      await goTo(page, 'Receiving');
      await page.press('Purchase 7001 | 10');
    }
    day.device.setConnection(network);
    await page.press('Undo change');
    await answerAll(page);
    if (where === 'log') await openReceipt(page);
    else await page.press('Edit');
    await page.idle();
    // The form starts at 0 and speaks of no earlier receipt, though the office may not have heard
    // yet that the refused one was given up. The next 3 pieces are then received on their own.
    expect((page.named('input', 'Received now') as HTMLInputElement).value).toBe('0');
    expect(page.text()).not.toMatch(/corrects your|is entered|is counted/);
    await page.enter('Received now', '3');
    await save(page);
    day.device.setConnection('wifi');
    await day.pass(5);
    expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused()]).toEqual([3, []]);
  },
);

test('a package is received once more after its refused receipt was given up without a network', async () => {
  const { day, page, refuseNext, refused, table } = await begin();
  const receivePackage = async () => {
    await page.press('Edit');
    await save(page);
    // The package is received twice by the same steps, once refused and once after the refusal was
    // given up offline. The last check wants the full 20 of its line and no refusal left.
    await day.pass(5);
  };
  refuseNext('PackageLine');
  await goTo(page, 'Receiving');
  await page.press('Package 9001');
  await receivePackage();
  await goHome(page);
  await goTo(page, 'Receiving');
  await page.press('Package 9001');
  day.device.setConnection('none');
  await page.press('Undo change');
  await answerAll(page);
  await receivePackage();
  day.device.setConnection('wifi');
  await day.pass(5);
  expect([table('PackageLine').all()[0]?.ReceivedQty, refused()]).toEqual([20, []]);
});

test('of two refused receipts of a line, the list gives up the one that it shows', async () => {
  const story = await begin();
  const { day, page, refuseNext, refused } = story;
  refuseNext('PurchaseOrderLine');
  await receive(story, '1');
  day.device.setConnection('none');
  refuseNext('PurchaseOrderLine');
  await receive(story, '2');
  day.device.setConnection('wifi');
  await day.pass(5);
  await goTo(page, 'Receiving');
  await page.press('Purchase 7001 | 10');
  // Of the refused receipts of 1 and 2, the list shows the later one. Undoing has to remove just
  // that, after which one refusal is left and the row shows the 1.
  await page.see('Received now2');
  await page.press('Undo change');
  await answerAll(page);
  await day.pass(5);
  expect(refused()).toHaveLength(1);
  await page.press('Purchase 7001 | 10');
  await page.see('Received now1');
});

test('a refused receipt that was given up is not called counted', async () => {
  const story = await begin();
  const { page, day, refuseNext, openRequest } = story;
  refuseNext('PurchaseOrderLine');
  await receive(story, '2');
  await openRequest('purchase');
  await page.press('Undo change');
  await answerAll(page);
  await day.pass(5);
  await goTo(page, 'Receiving');
  await page.press('More');
  await page.press('Refresh');
  // The list is read anew before the row is opened, so the text comes from what the server says
  // after the request was given up. The wait for "Received so far" makes sure that the record is
  // there before a phrase is said to be absent.
  await page.press('Purchase 7001 | 10');
  await page.see('Received so far');
  expect(page.text()).not.toContain('counted already');
});

test('a refused receipt that was given up is not received with the next one, though that could leave first', async () => {
  const story = await begin();
  const { day, page, refuseNext, refused, table, server, openRequest } = story;
  refuseNext('PurchaseOrderLine');
  await receive(story, '2');
  await openRequest('purchase');
  day.device.setConnection('none');
  await page.press('Undo change');
  await answerAll(page);
  await goHome(page);
  await receive(story, '3');
  // The first attempt to delete the refused request does not reach the server, so the new receipt
  // can get there before it. The result has to be 3 in either order; a receipt that still carried
  // the refused 2 would make it 5.
  server.failures.order({ on: '/DeleteTransaction', failure: { kind: 'unreachable' } });
  day.device.setConnection('wifi');
  await day.pass(5);
  expect([table('PurchaseOrderLine').get(other(921))?.ReceivedQty, refused()]).toEqual([3, []]);
});

test.each([
  ['corrected', 'list', '5', 4],
  ['corrected', 'form', '5', 4],
  ['corrected', 'log', '5', 4],
  ['saved once more', 'list', undefined, 2],
  ['saved once more', 'form', undefined, 2],
  ['saved once more', 'log', undefined, 2],
] as const)(
  'a refused quantity that is %s in the %s has in it what the office has booked meanwhile',
  async (_, place, corrected, left) => {
    const { day, page, table, refuseNext, refused, openRequest } = await begin();
    const lines = table('ServiceLine');
    // The line starts with 20 pieces picked and none used or booked, so that the sums below do not
    // depend on the data of the day.
    lines.save({ PrimaryKey: line(302), Qty: 20, ReportedPickQty: 20, UsedQty: 0, ReportedQty: 0 });
    await day.pass(1);
    const use = async (quantity: string | undefined, where: 'list' | 'form' | 'log') => {
      if (where === 'log') await openRequest('Change material');
      else await openTab(page, 3, 'Material');
      if (where !== 'log') await page.press(where === 'list' ? 'Edit' : 'FILTER-3');
      await page.idle();
      if (quantity) await page.enter(where === 'list' ? 'Used, FILTER-3' : 'Used', quantity);
      await save(page);
      await day.pass(3);
      await goHome(page);
    };
    await use('1', 'form');
    refuseNext('ServiceLine');
    await use('3', 'form');
    expect(refused()).toHaveLength(1);
    // The office books the first piece while the second entry is refused. The form's quantity is a
    // total that includes this piece, so the line must get 5 - 1 = 4 for the corrected entry and 3
    // - 1 = 2 for the one that is saved as it was.
    lines.save({ PrimaryKey: line(302), ReportedQty: 1 });
    await use(corrected, place);
    expect([refused(), lines.get(line(302))?.UsedQty]).toEqual([[], left]);
  },
);

test.each([
  ['was booked before', 'Remark', 'Old', 0, 2, 0],
  ['is not booked yet', 'Remark', 'Old', 0, 0, 2],
  ['was refused', 'Used', '5', 0, 2, 3],
  ['was refused, and had left without what was booked', 'Used', '5', 2, 2, 3],
])(
  'the corrected remark of a part uses nothing once more: its quantity %s',
  async (_, field, words, bookedAsItLeft, ReportedQty, left) => {
    const { day, page, table, refuseNext, refused } = await begin();
    const lines = table('ServiceLine');
    // Sets what the office has booked without touching the quantity that the device has reported.
    // The tests move it between the steps, since the sum of the two is what the technician sees as
    // used.
    const book = (booked: number) => lines.save({ PrimaryKey: line(302), ReportedQty: booked });
    lines.save({ PrimaryKey: line(302), Qty: 20, ReportedPickQty: 20, UsedQty: 0 });
    book(0);
    await day.pass(1);
    const enter = async (name: string, value: string, booked: number) => {
      await openTab(page, 3, 'Material');
      await page.press('FILTER-3');
      await page.enter(name, value);
      // The booking is set after the form was opened and right before its save, so the change
      // leaves with a form that may not know of it. That is the difference between the last two
      // cases.
      book(booked);
      await save(page);
      await day.pass(3);
      await goHome(page);
    };
    await enter('Used', '2', 0);
    refuseNext('ServiceLine');
    await enter(field, words, bookedAsItLeft);
    expect(refused()).toHaveLength(1);
    book(ReportedQty);
    await enter('Remark', 'New', ReportedQty);
    // With 2 used and 2 booked, 0 is left to report; with nothing booked, all 2 remain. Where 5
    // was refused after 2 were booked, 5 - 2 = 3 must arrive with the new remark.
    expect([refused(), lines.get(line(302))]).toMatchObject([[], { UsedQty: left, Remark: 'New' }]);
  },
);

test.each([
  ['is used', { LineStatus: 20, UsedQty: 3, ReportedQty: 5 }],
  ['goes back', { LineStatus: 90, UsedQty: -1, ReportedQty: 4 }],
])('a corrected remark repeats nothing of what another device has reported: the part %s', async (_, told) => {
  const { day, page, table, refuseNext, refused } = await begin();
  const lines = table('ServiceLine');
  lines.save({ PrimaryKey: line(302), Qty: 20, ReportedPickQty: 20, ...told });
  const sent: unknown[] = [];
  day.network = async (request: Request, send: Send) => {
    // The body is read from a copy of the request, because it can be read only once and the
    // request itself still has to be sent.
    if (request.url.includes('/Correction')) sent.push((await request.clone().json())[0].Value);
    return send(request);
  };
  await day.pass(1);
  refuseNext('ServiceLine');
  for (const remark of ['Old', 'New']) {
    await openTab(page, 3, 'Material');
    await page.press('FILTER-3');
    await page.enter('Remark', remark);
    await save(page);
    await day.pass(3);
    await goHome(page);
  }
  // Exactly one correction may have left, and it must say 0 for the quantity. Repeating the 3, or
  // the -1 of the part that goes back, would count what the other device has already reported a
  // second time.
  expect([refused(), sent]).toMatchObject([[], [{ Remark: 'New', UsedQty: 0 }]]);
});

test('a refused line that is corrected in its list keeps what its form had sent', async () => {
  const { day, page, table, refuseNext, refused } = await begin();
  await openTab(page, 3, 'Material');
  await page.press('FILTER-3');
  refuseNext('ServiceLine');
  await page.enter('Used', '1');
  await page.enter('Remark', 'Words');
  await save(page);
  await day.pass(3);
  expect(refused()).toHaveLength(1);
  await goHome(page);
  await openTab(page, 3, 'Material');
  await page.press('Refresh');
  await page.press('Edit');
  // The list has a field for the quantity but the remark was typed in the form. The correction
  // must therefore join the new 0.5 with the rest of the refused entry, or the remark would be
  // lost with it.
  await page.enter('Used, FILTER-3', '0.5');
  await save(page);
  await day.pass(1);
  const corrected = table('ServiceLine').get(line(302));
  expect([refused(), corrected?.UsedQty, corrected?.Remark]).toEqual([[], 0.5, 'Words']);
});

test.each([
  ['unsent', false, 2, '.cached-transactions', 'Add service report'],
  ['failed', true, 3, '.work-order-status-icon', 'Change material'],
] as const)(
  "a card's %s requests are shown, whatever the log was filtered by",
  async (_, isModern, job, sign, request) => {
    const { page } = await begin({
      isModern,
      features: { CachedTransactionsCount: true, HandleFailedCreateWOOrWRTransactions: false },
      settings: { seviceerrorreport: 'false' },
    });
    await openTab(page, 2, 'Service report');
    await page.press('Edit');
    await describeRepair(page, 'Words');
    await save(page);
    await goHome(page);
    await goTo(page, 'Sent to the office');
    await page.press('Filter');
    await page.press('Sent on');
    await page.press('Saturday, January 3, 2026');
    await page.press('OK');
    await page.press('Apply');
    // The filter is left on a day without any requests, so the log is known to be empty as the
    // test leaves it. The sign on the card then has to open it with its own choice and not with
    // the one that was kept.
    await page.see('No matches found');
    await goHome(page);
    await showCard(page, job);
    await page.tap(sign, () => page.all(sign, cardOf(page, assignment(job)))[0]);
    await page.see(request);
  },
);

test("a refused print is given up by itself, and the job's report behind it arrives", async () => {
  const story = await begin({ settings: { seviceerrorreport: 'false' } });
  const { day, page, refuse, giveUp } = story;
  refuse('/Print/');
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Words');
  await save(page);
  await printWorkOrder(page);
  await day.pass(1);
  await giveUp('Send paperwork: work order', 2);
  await page.see('to 1 of 1');
  await page.press('More');
  // Giving up the print does not send the report by itself in this test: everything that still
  // waits is sent by hand, and the report has to arrive with its symptom and its notes.
  await page.press('Send all');
  await day.pass(2);
  expect(reportOf(story, 2)).toEqual(['Words', 'Words']);
});

test('of two time reports that overlap only the first is saved, however slow the list of them is', async () => {
  const { day, page, table } = await begin({ settings: { AllowParallelOperation: '1' } });
  await day.pass(200);
  day.network = async (request, send) => {
    // The list of time reports takes a minute to come, so the second entry is checked while the
    // server's answer is still out. The overlap has to be found from what the device itself knows
    // of the first report.
    if (request.method === 'GET' && request.url.includes('ReportedTime')) await day.device.wait(60_000);
    return send(request);
  };
  // Every text contains the empty one, so the first round accepts whatever is asked. Only the
  // second round wants the words about the overlap, and the single report on the server shows that
  // it was not saved.
  for (const said of ['', 'The time overlaps another time report']) {
    await openTab(page, 2, 'Time');
    await page.press('Add');
    await page.pick('Type', 'Labor, start and finish');
    for (const [field, hour] of Object.entries({ Start: '10', Finish: '11' })) {
      await page.press(field);
      await page.pick('Hour', hour);
      await page.press('OK');
    }
    await page.press('Save');
    expect((await answerAll(page)).join()).toContain(said);
    await goHome(page);
  }
  await day.pass(5);
  const ofJob = { ServiceAssignmentID: assignment(2) };
  expect(table('ServiceAssignmentReportedTime').where(ofJob)).toHaveLength(1);
});

/** What a refused refresh may add to a screen. Lists of notes have but the button that was pressed. */
const FAILURE = /This (list may be old or incomplete\.|could not be loaded)(Reload)?/;

test('a refused refresh leaves each list as it was, and says so', async () => {
  const { day, page } = await begin();
  const isRefused = { now: false };
  day.network = async (request, send) =>
    isRefused.now && request.method === 'GET'
      ? Response.json({ Title: 'Not now' }, { status: 500 })
      : send(request);
  async function refuse(list: string, readAgain: () => Promise<void>): Promise<void> {
    await day.device.advance(5_000);
    const before = page.text();
    isRefused.now = true;
    await readAgain();
    await day.device.advance(5_000);
    const told = await answerAll(page);
    isRefused.now = false;
    // The notice of a failed reading is cut out of the text, and the rest has to equal the screen
    // from before. What was cut out then counts as the message; a list that says so in a dialog
    // instead is covered by the answers gathered above.
    const [now, shown] = [page.text(), page.text().replace(FAILURE, '')];
    expect(shown, list).toBe(before);
    expect(told.length > 0 || now !== shown, `${list} says so`).toBe(true);
    // Reads once more with the refusals switched off, so that the notice is gone and the next list
    // does not start with an old one.
    await readAgain();
  }

  await day.pass(1);
  const menu = ['Time Log', 'Receiving', 'Sent to the office', 'Customers', 'Equipment', 'Van Inventory'];
  for (const list of ['My Agenda', ...menu]) {
    await goTo(page, list);
    await refuse(list, async () => {
      await page.press('More');
      await page.press('Refresh');
    });
  }
  await goHome(page);
  await openTab(page, 3, 'Details');
  for (const tab of [
    'Time',
    'Material',
    'Costs',
    'Meters',
    'Status log',
    'Office notes',
    'History',
    'In the van',
  ]) {
    await page.press(tab);
    // A tab may hold several lists, each with its own button. They are looked up again for each
    // press and chosen by their position, as the elements may have been replaced by the reading
    // before.
    const buttons = () => page.all('[role=tabpanel] button').filter((each) => page.isCalled(each, 'Refresh'));
    for (const index of buttons().keys())
      await refuse(`${tab}, list ${index}`, () => page.tap('refresh', () => buttons()[index]));
  }
});

test.each([
  ['read', 'These hours are not handed in for approval yet'],
  ['not read', 'The time reports could not be read'],
])('an approval adds no planned hours to the reports of a job that were %s', async (state, question) => {
  const { day, page, server, table } = await begin({
    features: { AdditionalChecksOnWorkCompletionForTimeReports: true },
    settings: {
      timereportingpriortooperationcompletion: '1',
      techniciansignaturemandatory: 'false',
      customersignaturemandatory: 'false',
      seviceerrorreport: 'false',
    },
  });
  const ofJob = { ServiceAssignmentID: assignment(5) };
  fileReport(server, 5);
  const reports = table('ServiceAssignmentReportedTime');
  // The job already has 3 hours reported. The approval therefore has to ask its question, in one
  // case about these hours and in the other about their not being readable, and may not add
  // planned hours to them: the list has to stay at the single 3.
  reports.save({ PrimaryKey: server.newId(), ...ofJob, LineType: 31, Status: 10, LaborRunTimeHrs: 3 });
  if (state === 'not read')
    server.failures.order({
      on: '/ServiceAssignmentReportedTime/',
      times: 'always',
      failure: { kind: 'error', status: 500, text: 'Not now' },
    });
  await tapStatus(page, 5, 'Sign off the job');
  await page.press('OK');
  await page.see(question);
  await day.pass(5);
  expect(reports.where(ofJob).map(({ LaborRunTimeHrs }) => LaborRunTimeHrs)).toEqual([3]);
});

test('a card no longer counts a refused signature once that was sent again', async () => {
  const { day, page, server, table } = await begin();
  const failure = { kind: 'error', status: 400, text: 'No room' } as const;
  // The failure is ordered for one upload only. The first attempt is turned down and the card
  // counts what is left behind; the second goes through, and one document shows that the signature
  // was not stored twice.
  server.failures.order({ on: 'POST /kabro/api/items', failure });
  await openTab(page, 4, 'Details');
  await page.press('More');
  await page.press('Customer signature');
  await page.enter('Signed by', 'Ann Dale');
  await page.sign();
  await page.press('OK');
  await day.pass(1);
  await goHome(page);
  const card = () => page.text(cardOf(page, assignment(4)));
  expect(card()).toContain('2 Not sent');
  await page.press('More');
  await page.press('Send failed changes again');
  await answerAll(page);
  await day.pass(1);
  expect(card()).not.toContain('Not sent');
  const isOfJob = { ServiceAssignmentID: assignment(4) };
  expect(table('ServiceAssignmentDocument').where(isOfJob)).toHaveLength(1);
});

test('a card that stays in the agenda, since its approval was refused, goes on counting what is not sent', async () => {
  const { day, page, server, table } = await begin({
    features: { CachedTransactionsCount: true, DisplayCompletedOperations: false },
    settings: { techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' },
  });
  // A refused request of job 4 is written into the log so that the approval meets an obstacle. The
  // job then stays in the agenda, and its card has to keep its count current.
  table('ORREXRequestTable').save({
    ...{ PrimaryKey: server.newId(), TransactionType: 36, RequestStatus: FAILED, CreateDATE: day.device.now },
    ...{ Key: server.newId(), ServiceAssignmentID: assignment(4), ElementID: element(4) },
  });
  const card = () => cardOf(page, assignment(4));
  await openTab(page, 4, 'Service report');
  await page.press('Edit');
  server.failures.order({ on: 'POST /REST', times: 'always', failure: { kind: 'transactionPending' } });
  await describeRepair(page, 'Words');
  await save(page);
  await goHome(page);
  await tapStatus(page, 4, 'Sign off the job');
  await page.press('OK');
  await page.see('A time report was refused');
  await goHome(page);
  expect(page.text(card())).toContain('1 Not sent');
  server.failures.clear();
  // Both steps are needed: clearing the failures lets new requests through, while releasing ends
  // those that were already left pending. Only then can the count on the card go down.
  server.transactions.release();
  await day.pass(5);
  expect(page.text(card())).not.toContain('Not sent');
});

test('signatures that cannot be read of the device do not count as missing', async () => {
  const { day } = await begin({
    features: { CachedTransactionsCount: true },
    settings: { techniciansignaturemandatory: 'true', customersignaturemandatory: 'false' },
  });
  async function complete(): Promise<string> {
    await tapStatus(day.page, 4, 'Sign off the job');
    await day.page.idle();
    const answer = day.page.text();
    await goHome(day.page);
    return answer;
  }
  expect(await complete()).toContain('Your signature is still needed');

  // The upload fails, so the signature exists on the device alone. When the database query for it
  // fails as well, after a restart, the app has no place left to learn of it, and must say so
  // instead of asking for a new signature.
  day.network = (request, send) =>
    request.url.includes('/kabro/') ? Promise.reject(new TypeError('Failed to fetch')) : send(request);
  await openTab(day.page, 4, 'Details');
  await signOff(day.page);
  await day.pass(1);
  day.device.isUnreadable = (sql) => /link_entity_name = /.test(sql);
  await day.reopen();
  await day.pass(1);
  expect(await complete()).toContain('The signatures could not be read');
  day.device.isUnreadable = () => false;
  // The query works again, and with it the same press leads on to the question about the time,
  // although the signature has still not reached the server.
  expect(await complete()).toContain('Hour'); // it asks when
});

test('a picked file says how its upload has ended while its job is open', async () => {
  const { page, server } = await begin();
  const failure = { kind: 'error', status: 400, text: 'No room' } as const;
  server.failures.order({ on: 'POST /kabro/api/items', failure });
  await openTab(page, 4, 'Details');
  // The refusal is ordered once. The first file therefore ends with the notice of failure and the
  // second, attached in the same way while the job stays open, with that of success.
  for (const notice of ['Could not be sent: plan.txt', 'Sent: plan.txt']) {
    await page.press('More');
    await page.press('Attach file');
    await page.attach(new File(['Valve 3'], 'plan.txt', { type: 'text/plain' }));
    await page.enter('Comment', 'Where it leaks');
    await page.press('Send');
    await page.see(notice);
  }
});

test('an ordered part waits for a late delivery address, and no other part takes its place', async () => {
  const { day, page, table } = await begin();
  const addresses = table('ServiceOrderHeadAddress');
  const setType = (AddressType: number) => {
    for (const { PrimaryKey } of addresses.all()) addresses.save({ PrimaryKey, AddressType });
  };
  setType(1); // the job's form comes without a delivery address
  await page.press('More');
  await page.press('Refresh');
  await openTab(page, 2, 'Material');
  // The address type is changed only after the job's form was read without a delivery address. The
  // separate list of addresses has the right one, but takes 20 seconds to come.
  setType(7);
  day.network = async (request, send) => {
    if (request.url.includes('HeadAddressList')) await day.device.wait(20_000);
    return send(request);
  };
  await page.press('Add');
  await page.enter('Search', 'ea');
  await page.press('Go');
  await page.see('SEAL-12');
  await page.tap('line type of the last part', () =>
    page.all('[role=combobox]').findLast((each) => page.text(each) === 'From stock'),
  );
  await page.press('Purchase to warehouse');
  await page.press('Add: SEAL-12');
  // The second part is added while the first still waits for the address. The form that opens in
  // the end has to belong to SEAL-12, as the last check sees from its text.
  await page.press('Add: BEARING-9');
  await page.until('form', () => page.named('input, textarea', 'Remark'));
  expect(page.text()).toMatch(/SEAL-12.*12 Creamery Lane/);
});

test.each(['new', 'accepted'])(
  'a %s time report whose last request was refused is deleted with that request',
  async (state) => {
    const { day, page, table, refuseNext, refused } = await begin();
    // Finds the entry by 5 hours or more, so it is found with its first value and with the changed
    // 6 alike, and other reports of the job with less time stay out of the count.
    const reports = () =>
      table('ServiceAssignmentReportedTime')
        .where({ ServiceAssignmentID: assignment(3) })
        .filter(({ LaborRunTimeHrs, Status }) => Number(LaborRunTimeHrs) >= 5 && Status !== 94);
    const rowOf = (hours: string) =>
      page.all('[role=tabpanel] li button').find((each) => page.text(each).includes(hours));
    const enter = async (hours: string): Promise<void> => {
      await page.enter('Labor time', hours);
      await save(page);
      await day.pass(3);
    };
    await openTab(page, 3, 'Time');
    await page.press('Add');
    await page.pick('Type', 'Labor, hours');
    if (state === 'new') refuseNext('ReportedTime');
    await enter('5');
    if (state === 'accepted') {
      await page.tap('its row', () => rowOf('5 h'));
      refuseNext('ReportedTime');
      await enter('6');
    }
    expect([refused().length, reports().length]).toEqual([1, 1]);
    await page.press('Refresh');
    // After the refusal the row may show the accepted 5 or the refused 6, depending on the case,
    // so either is taken. The last check uses the same pair, to be sure that no form of the row is
    // left.
    await page.tap('its row', () => rowOf('5 h') ?? rowOf('6 h'));
    await page.press('Delete');
    await page.press('Yes');
    await day.pass(3);
    expect([refused(), reports(), rowOf('5 h') ?? rowOf('6 h')]).toEqual([[], [], undefined]);
  },
);

test.each(['Edit', 'Delete'])(
  'a new time report that was refused is deleted in the time log with its request by "%s", also without a network',
  async (button) => {
    const { day, page, table, refuseNext, refused } = await begin();
    const reports = () =>
      table('ServiceAssignmentReportedTime').where({
        ServiceAssignmentID: assignment(3),
        LaborRunTimeHrs: 5,
      });
    await openTab(page, 3, 'Time');
    await typeHours(page, '5');
    refuseNext('ReportedTime');
    await save(page);
    await day.pass(3);
    expect([refused().length, reports().length]).toEqual([1, 1]);
    await goHome(page);
    await goTo(page, 'Time Log');
    await page.tap('its row', () =>
      page.all('[data-row] button').find((each) => page.text(each).includes('5 h')),
    );
    day.device.setConnection('none');
    await page.press(button);
    if (button === 'Edit') {
      await page.see('These hours can be corrected in their job');
      // Edit shows a notice that points to the job and offers Delete as well. The warning about
      // the loss must not stand there yet; it comes after Delete is pressed, and from there both
      // cases take the same way.
      expect(page.text()).not.toContain('It is gone then');
      await page.press('Delete');
    }
    await page.see('It is gone then');
    await page.press('OK');
    await page.idle();
    day.device.setConnection('wifi');
    await day.pass(3);
    expect([refused(), reports()]).toEqual([[], []]);
  },
);

test.each([
  ['on its way', 'Undo change'],
  ['by the office', 'Give up change'],
])('a change of accepted hours that was refused %s is given up in the time log', async (where, button) => {
  const { day, page, server, refuse, refuseNext, table } = await begin();
  const changed = () => page.all('[data-row] button').find((row) => page.text(row).includes('5 h'));
  await openTab(page, 3, 'Time');
  await page.tap('accepted hours', () =>
    page.all('[data-row] button').find((row) => page.text(row).includes('Travel, hours')),
  );
  await page.enter('Travel time', '5');
  if (where === 'on its way') refuse('POST');
  else refuseNext('ReportedTime');
  await save(page);
  await day.pass(3);
  // Nothing may be refused from here on, so that giving up works the same whether the change was
  // stopped on its way or turned down by the office.
  server.failures.clear();
  await goHome(page);
  await goTo(page, 'Time Log');
  await page.tap('its row', changed);
  await page.press(button);
  await answerAll(page);
  await page.until('hours as they were before', () => !changed());
  await day.pass(3);
  // The server has to hold the 0.5 hours from before the change. In the case of the office the
  // refused 5 had already got there, so giving up has to take it back.
  expect(table('ServiceAssignmentReportedTime').get(timeReport(1))?.TravelTimeHrs).toBe(0.5);
});

test.each(['phone', 'tablet'] as const)(
  'refused hours lead from the time log of a %s to their job, where they are corrected',
  async (screen) => {
    const { day, page, table } = await begin({ screen });
    const failed = () => table('ORREXRequestTable').where({ RequestStatus: FAILED, Key: timeReport(5) });
    const reason = 'Save this once more.';
    const row = (selector: string) => page.all(selector).find((each) => page.text(each).includes(reason));
    expect(failed()).toHaveLength(1);
    await goTo(page, 'Time Log');
    await page.tap('its row', () => row('[data-row] button'));
    await page.idle();
    expect(page.text(page.all('.record')[0])).toContain(reason);
    // The ten minutes with a network give the device time to store the job to which the hours
    // belong. Without a network, "Show me" could not open it otherwise.
    await day.pass(10);
    day.device.setConnection('none');
    await page.press('Edit');
    await page.see('0004000105 | 10');
    await page.press('Show me');
    await page.tap('its row in the job', () => row('[role=tabpanel] li button'));
    await page.press('Save');
    await answerAll(page);
    day.device.setConnection('wifi');
    await day.pass(3);
    expect(failed()).toEqual([]);
  },
);

test("refused hours on what is a colleague's job by now are left to the office", async () => {
  const { day, page, table } = await begin();
  // The element of job 6 goes to another technician, and the agenda is read again. The hours stay
  // in this technician's time log, but their job can no longer be opened by him, so no way to it
  // is offered.
  table('ServiceAssignmentElement').save({ PrimaryKey: element(6), CRMUserID: jonas });
  await refresh(day, 2);
  await goTo(page, 'Time Log');
  await page.tap('its row', () =>
    page.all('[data-row] button').find((each) => page.text(each).includes('Save this once more.')),
  );
  await page.press('Edit');
  await page.see('Ask the office to correct them.');
});

test('a new cost that was refused is deleted with its request, and shows so until the office can be told', async () => {
  const { day, page, table, refuseNext, refused } = await begin();
  const costs = () => table('ServiceLine').where({ ServiceAssignmentID: assignment(3), Remark: 'Gate' });
  const row = () =>
    page.all('[role=tabpanel] li button').find((each) => page.text(each).includes('Quantity 7'));
  await openTab(page, 3, 'Costs');
  await page.press('Add');
  await page.pick('Item number', 'PARKING');
  await page.enter('Quantity', '7');
  await page.enter('Remark', 'Gate');
  refuseNext('ServiceLine');
  await save(page);
  await page.press('Send');
  await day.pass(3);
  // A refused cost still has its row on the server beside the failed request. Deleting it
  // therefore has two things to remove, which the last check looks at together with the row on the
  // screen.
  expect([refused().length, costs().length]).toEqual([1, 1]);
  await page.press('Refresh');
  await page.tap('its row', row);
  day.device.setConnection('none');
  await page.press('Delete');
  await page.press('Yes');
  await page.idle();
  expect(page.text(row())).toContain('Deleted');
  day.device.setConnection('wifi');
  await day.pass(3);
  expect([refused(), costs(), row()]).toEqual([[], [], undefined]);
});

test.each([true, false])(
  'a card leads to what was refused three weeks ago, with its signs asked for one by one: %s',
  async (EnableControlsForCalendarFiltersInRetrievingAdditionalData) => {
    const { page } = await begin({
      isModern: true,
      features: { EnableControlsForCalendarFiltersInRetrievingAdditionalData },
      prepare({ store }) {
        const log = store.table('ORREXRequestTable');
        for (const { PrimaryKey, CreateDATE } of log.all())
          log.save({ PrimaryKey, CreateDATE: Number(CreateDATE) - 21 * 86_400_000 });
      },
    });
    await showCard(page, 3);
    await page.tap('red sign', () => page.all('.work-order-status-icon', cardOf(page, assignment(3)))[0]);
    await page.see('Change material');
  },
);

test('a card tells of a refusal from the start, while a slow server is asked about it', async () => {
  const { day } = await begin();
  await day.pass(10);
  day.network = (request, send) => day.device.wait(4_000).then(() => send(request));
  await day.reopen();
  // Each request takes four seconds and the look comes after two, so no answer can have arrived.
  // The sign must come from what the device had stored before the restart.
  await day.device.advance(2_000);
  expect(day.page.named('button', 'The office has refused something')).toBeDefined();
});

/** The core server's own refusal, which stops a change on its way. */
const NOT_TAKEN = { kind: 'error', status: 400, text: 'Not like that' } as const;

test.each([true, false])(
  'a report that is refused after the approval can be corrected, and the approval arrives; edit feature: %s',
  async (AllowTechEditCacheInTransactionManager) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      features: { AllowTechEditCacheInTransactionManager },
      settings: { techniciansignaturemandatory: 'false', customersignaturemandatory: 'false' },
    });
    const { page, device, server } = day;
    const card = () => cardOf(page, assignment(4));
    await openTab(page, 4, 'Service report');
    device.setConnection('none');
    await page.press('Edit');
    await describeRepair(page, 'Zigzag');
    await save(page);
    await goHome(page);
    await choose(page, 4, 'Sign off the job');
    // Only a POST with the word Zigzag is turned down, as often as it comes. The corrected words
    // do not contain it, so they pass without the failures being cleared, and the approval that
    // waits behind the report can follow.
    server.failures.order({ on: 'POST', record: 'Zigzag', times: 'always', failure: NOT_TAKEN });
    device.setConnection('wifi');
    await day.pass(10);
    await goHome(page);
    expect(page.text(card())).toContain('Completed3 Not sent yet: needs your decision');

    await page.tap('number of unsent changes', () => page.all('.cached-transactions', card())[0]);
    await page.see('Needs your decision');
    await page.idle();
    await page.tap('its row', () => page.all('tbody .row-link')[0]);
    await page.enter('Symptom in words', 'Other words');
    await page.enter('Repair notes', 'Other words');
    await page.press('Save');
    await page.idle();
    // Depending on the feature, a dialog may lie in front after the save. It is answered only if
    // there is one, since a press on Send without it would look for a button on the page itself.
    if (page.front !== page.body) await page.press('Send');
    await page.idle();
    await day.pass(5);
    const table = (name: string) => server.store.table(name);
    expect([
      table('ServiceAssignment').get(assignment(4))?.ServiceErrorSymptomText,
      table('ServiceAssignmentElement').get(element(4))?.Status,
    ]).toEqual(['Other words', 190]);
  },
);

test('new hours that were refused on their way do not say that their fields are locked', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await openTab(page, 3, 'Time');
  await typeHours(page, '7');
  // The refusal holds for each attempt, so the hours are still unsent when their row is opened.
  // The form has to give the server's reason, and not the one for hours whose fields are locked.
  server.failures.order({
    on: 'POST /REST/ServiceAssignmentReportedTime',
    times: 'always',
    failure: NOT_TAKEN,
  });
  await save(page);
  await day.pass(3);
  await page.tap('its row', () =>
    page.all('[role=tabpanel] li button').find((each) => page.text(each).includes('7 h')),
  );
  await page.idle();
  expect(page.text()).toContain('Not like that');
  expect(page.text()).not.toContain('Their fields are locked');
});

test("what was typed into one job's refused report doesn't get into another's", async () => {
  const { day, page: first, table, refuseNext, refused } = await beginRefusable(app);
  for (const job of [2, 5]) {
    refuseNext('Notebook');
    await openTab(first, job, 'Service report');
    await first.press('Edit');
    await describeRepair(first, `Words of job ${job}`);
    await save(first);
    await day.pass(3);
    await goHome(first);
  }
  expect(refused()).toHaveLength(2);
  // Finds the row by three words at once, because both jobs have a refused report and each may
  // have further rows in the log. The page is taken from the day at each call, as the app is
  // reopened between the two.
  const open = async (order: string) => {
    const { page } = day;
    await goHome(page);
    await goTo(page, 'Sent to the office');
    const row = () =>
      page
        .all('tbody tr')
        .find((one) => ['Refused', 'notes', order].every((word) => page.text(one).includes(word)))
        ?.querySelector('.row-link') ?? undefined;
    await page.tap(`row of ${order}`, row);
    await page.idle();
    return page.until('symptom', () => page.named('input, textarea', 'Symptom in words') as HTMLInputElement);
  };
  const field = await open('0004000102');
  expect(field.value).toBe('Words of job 2');
  expect(day.page.text()).toMatch(/0004000102-10\S*: /); // the form tells its job
  // The words are typed but not saved, and the app is restarted on top of them. If they were kept
  // for the kind of form and not for this one request, they would turn up in the report of the
  // other job.
  await day.page.type(field, 'Corrected for job 2');
  await day.reopen();
  const other = await open('0004000104');
  const shown = other.value;
  await day.page.press('Save');
  await answerAll(day.page);
  await day.pass(3);
  // The shown value and the stored one are compared, since a form could show the right words and
  // still send the wrong ones.
  expect([shown, table('ServiceAssignment').get(assignment(5))?.ServiceErrorSymptomText]).toEqual([
    'Words of job 5',
    'Words of job 5',
  ]);
});
