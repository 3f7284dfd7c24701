// What becomes of work that was made on this device once the office has it, or has refused it.
import { TransactionType } from 'tavrin-common/common/constants';
import { assignmentForm } from 'tavrin-server/data/forms/assignment';
import { account, assignment, contact, meter } from 'tavrin-server/data/keys';
import { picked } from 'tavrin-server/forms/fields';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import {
  answerAll,
  chooseWork,
  describeRepair,
  goHome,
  goTo,
  openTab,
  refresh,
  reportHours,
  save,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';
import { beginRefusable } from './testing/day/refusing';

/**
 * The loaded app is shared by the tests below, while each test begins a day of its own, with
 * `beginRefusable(app)` or `Day.begin(1, app, …)`. Whatever a test changes in the app's module
 * state would therefore still be there for the next one.
 */
const app = await loadApp();

// A form that lets the technician give new work to a colleague.
const section = assignmentForm.groups.find(({ isQuickEntry }) => isQuickEntry)?.sections.at(-1);
const users = { Tbl: 'CRMUser', Col: ['CRMUser.FirstName', 'CRMUser.Surname'] };
const technician = picked('ServiceAssignmentElement.CRMUserID', 'Technician', users);
// This changes the imported form object in place, so the additional field is there for the whole
// module and not just for the tests that pick a colleague. The former fields are spread first,
// which leaves the technician as the last one. If no group had `isQuickEntry`, `section` would be
// undefined, the assignment would go to a throwaway object, and picking a "Technician" would later
// find no such field.
Object.assign(section ?? {}, { fields: [...(section?.fields ?? []), technician] });

/**
 * Starts from the "More" menu and ends on the home screen, so a caller that wants to see the new
 * job has to open it from the agenda. The default description doubles as the key by which
 * `openNewJob` and `resultsOfNewJob` find the work again; with another description those two do
 * not find it.
 */
async function makeWork(
  page: Page,
  kind: `New work ${'order' | 'request'}` | 'More work on an order',
  description = 'Another leak',
): Promise<void> {
  await page.press('More');
  await page.press(kind);
  await page.idle();
  // More work takes the order of the job that was opened last, so callers that pass this kind open
  // job 3 first, and nothing is left to choose. Tests that have opened no job go through the menu
  // themselves and call `chooseWork` for this kind too.
  if (kind !== 'More work on an order') await chooseWork(page, kind);
  await page.enter('Description', description);
  await save(page);
  await goHome(page);
}
/**
 * Finds the card by its description, because the number changes: the button reads "No number yet"
 * until the office has numbered the work, and begins with "0004" afterwards. The pattern accepts
 * both, so the helper works before and after the sending.
 */
async function openNewJob(page: Page, tab: string): Promise<void> {
  const card = () => page.all('[data-key]', page.body).find((one) => page.text(one).includes('Another leak'));
  await page.tap('new job', () =>
    page.all('button', card()).find((each) => /^(No|0004)/.test(page.text(each))),
  );
  await page.idle();
  await page.press(tab);
  await page.idle();
}
/**
 * "Send" is pressed only if it is there after the questions have been answered, so the helper also
 * serves readings that offer nothing to send. The second `answerAll` takes the questions that
 * sending itself may raise.
 */
async function sendReading(page: Page, value: string): Promise<void> {
  await page.press('Operating hours');
  await page.enter('Reading', value);
  await page.press('Save');
  await answerAll(page);
  if (page.named('button', 'Send')) await page.press('Send');
  await answerAll(page);
}

/** Enters a value in a list's row, and sends it. */
async function sendRow(page: Page, field: RegExp, value: string): Promise<void> {
  // Saving and sending are two steps here: `save` closes the edit, and only "Send" hands the value
  // to the office. The input is found by the name it is called by, as in `/^Result, Voltage/`, and
  // is waited for, since it comes with the edit mode.
  await page.press('Edit');
  const input = () => page.all('input, textarea').find((each) => page.isCalled(each, field));
  await page.type((await page.until(`field ${field}`, input)) as HTMLInputElement, value);
  await save(page);
  await page.press('Send');
  await answerAll(page);
}

/**
 * Derived from what `beginRefusable` returns, so the helper's parameter follows that function
 * without a second declaration.
 */
type Tables = Awaited<ReturnType<typeof beginRefusable>>['table'];
/** The results of the new job, as the office has them. */
function resultsOfNewJob(table: Tables) {
  // Goes from the job to its elements and on to their values, by one foreign key at a time. Only
  // the first job with the description counts, so a test that uses this must not make two of them.
  // The job has to have reached the office before, because these are the office's tables and not
  // those of the device.
  const [job] = table('ServiceAssignment').where({ Description: 'Another leak' });
  return table('ServiceAssignmentElement')
    .where({ ServiceAssignmentID: job?.PrimaryKey })
    .flatMap(({ PrimaryKey }) =>
      table('ServiceAssignmentElementValue').where({ ServiceAssignmentElementID: PrimaryKey }),
    );
}

// The time that passes before the loop is needed for the job to arrive. With no rows yet, the loop
// would change nothing and the test would fail only at its last line. The time after it lets the
// colleague's value come back to the device before the job is opened.
test('a result that a colleague has reported on new work shows there', async () => {
  const { day, page, table } = await beginRefusable(app);
  await openTab(page, 3, 'Details');
  await makeWork(page, 'More work on an order');
  await day.pass(10);
  const results = table('ServiceAssignmentElementValue');
  for (const { PrimaryKey } of resultsOfNewJob(table))
    results.save({ PrimaryKey, ReportedValue: 'Seen by Jonas', UpdateDATE: day.device.now });
  await day.pass(60);
  await openNewJob(page, 'Inspection');
  expect(page.text()).toContain('Seen by Jonas');
});

// The office changes two columns that the technician does not enter, `Remark` and
// `MeterValueSinceNew`, and the technician then sends a result and a reading. Both changes have to
// survive, which they would not if the device sent its own older copy of the row along with the
// entered value.
test('a result or a reading on new work leaves all else as the office has it', async () => {
  const { day, page, table } = await beginRefusable(app);
  await openTab(page, 3, 'Details');
  await makeWork(page, 'More work on an order');
  await day.pass(10);
  const results = table('ServiceAssignmentElementValue');
  for (const { PrimaryKey } of resultsOfNewJob(table))
    results.save({ PrimaryKey, Remark: 'Seen by Jonas', UpdateDATE: day.device.now });
  const meters = table('EquipmentMeter');
  meters.save({ PrimaryKey: meter(1), MeterValueSinceNew: 5350, UpdateDATE: day.device.now });
  await day.pass(60);
  await openNewJob(page, 'Inspection');
  await sendRow(page, /^Result, Voltage/, '3');
  await page.press('Meters');
  await sendRow(page, /^Reading now, Operating hours/, '5400');
  await day.pass(5);
  // The remark went to all values of the job but the result to just one, so it is enough that one
  // row has both.
  expect(resultsOfNewJob(table)).toContainEqual(
    expect.objectContaining({ ReportedValue: '3', Remark: 'Seen by Jonas' }),
  );
  // The reading moves to 5400, while the value since new stays at the 5350 that the office has
  // written and does not follow it.
  expect(meters.get(meter(1))).toMatchObject({ LastMeterReadingValue: 5400, MeterValueSinceNew: 5350 });
});

// The last column says what is tapped after the job. In the first row it is the job's own
// selector, so nothing more is tapped and its card has to stay. In the second it is the label of a
// day, and the card has to change from "Move pump P-7" to "Entrance door sticks" before the screen
// is left.
test.each([
  ['job', 'Move pump P-7', '.day-event'],
  ['day', 'Entrance door sticks', '[aria-label="Tuesday, January 6, 2026"]'],
])(
  'the modern agenda still has the card of the picked %s after a look at another screen',
  async (_, words, place) => {
    const { page } = await Day.begin(1, app, { isModern: true, screen: 'tablet' });
    const banner = () => page.text(page.all('.calendar-v2 [data-key]')[0]);
    const job = (title: string) => page.all('.day-event').find((each) => page.text(each).includes(title));
    await page.tap('job', () => job('Move pump P-7'));
    await page.until('its card', () => banner().includes('Move pump P-7'));
    if (place !== '.day-event') await page.tap('day', () => page.all(place)[0]);
    await page.until('its card', () => banner().includes(words));
    await goTo(page, 'Time Log');
    await goTo(page, 'My Agenda');
    // Waits for some text first, so that the comparison below judges the card that has come back
    // and not a banner that is still empty.
    await page.until('a card', banner);
    expect(banner()).toContain(words);
  },
);

// Only the start is moved in the form. The finish has to follow it at one hour's distance,
// 3,600,000 ms; a finish that stayed on the earlier day would lie before the start and make the
// difference negative.
test('new work that is planned for another day takes its finish along', async () => {
  const day = await Day.begin(1, app, {});
  const { page, server } = day;
  await page.press('More');
  await page.press('New work order');
  await page.idle();
  await chooseWork(page, 'New work order');
  await page.enter('Description', 'Another leak');
  await page.press('Planned start');
  await page.press('Friday, January 9, 2026');
  await page.press('OK');
  await save(page);
  await day.pass(2);
  const made = server.store.table('ServiceAssignment').where({ Description: 'Another leak' })[0];
  const start = Number(made?.AssignmentPlannedStartDATE);
  expect(new Date(start).getDate()).toBe(9);
  expect(Number(made?.AssignmentPlannedFinishDATE) - start).toBe(3_600_000);
});

// Two dates compete here: deferring names January 9, the correction after it January 10. The
// office gets the work only after both, and must be given the later decision, so the day is 10 and
// not 9.
test('new work that was refused and deferred is planned for the day that its correction names', async () => {
  const { day, page, refuse, table } = await beginRefusable(app);
  refuse('/ServiceAssignment/SaveMultiple', 1);
  await makeWork(page, 'New work order');
  await day.pass(1);
  const card = () => page.all('[data-key]', page.body).find((one) => page.text(one).includes('Another leak'));
  await page.tap('its status', () => page.all('button.status', card())[0]);
  await page.press('Defer');
  await page.pick('Reason', 'Part missing');
  // The first "OK" closes the choice of the day and the second one the dialog for deferring, which
  // is why it is pressed twice.
  for (const button of ['New start', 'Friday, January 9, 2026', 'OK', 'OK']) await page.press(button);
  await page.tap('its form', () => page.all('button', card())[0]);
  await page.press('Edit');
  for (const button of ['Planned start', 'Saturday, January 10, 2026', 'OK']) await page.press(button);
  await save(page);
  await day.pass(5);
  const [made] = table('ServiceAssignment').where({ Description: 'Another leak' });
  expect(new Date(Number(made?.AssignmentPlannedStartDATE)).getDate()).toBe(10);
});

// Without a count, the refusal lasts until `failures.clear()`, so both the order and the report
// that is added to it are turned away. The correction then touches only the description, and
// "Drips" must still arrive: what was refused earlier has to travel with the next attempt. The job
// is looked up by its new description.
test('new work that is refused again with its report leaves with the next correction', async () => {
  const { day, page, server, refuse, table } = await beginRefusable(app);
  refuse('/ServiceAssignment/SaveMultiple');
  await makeWork(page, 'New work order', 'Another leak');
  await day.pass(1);
  await page.press('No number yet');
  await page.press('Service report');
  await page.press('Edit');
  await describeRepair(page, 'Drips');
  await save(page);
  await day.pass(1);
  server.failures.clear();
  await goHome(page);
  await page.press('No number yet');
  await page.press('Edit');
  await page.enter('Description', 'Another big leak');
  await save(page);
  await day.pass(1);
  const [made] = table('ServiceAssignment').where({ Description: 'Another big leak' });
  expect(made?.ServiceErrorSymptomText).toBe('Drips');
});

// Nothing is entered between "Edit" and the save, so a form that sent only changed fields would
// have nothing to send. The length of 1 checks two things: that the order arrives at all, and that
// it does not arrive twice.
test('a new order that the server has refused leaves again when it is saved as it is', async () => {
  const { day, page, refuse, table } = await beginRefusable(app);
  refuse('/ServiceAssignment/SaveMultiple', 1);
  await makeWork(page, 'New work order');
  await day.pass(1);
  await openNewJob(page, 'Details');
  await page.press('Edit');
  await save(page);
  await day.pass(1);
  expect(table('ServiceAssignment').where({ Description: 'Another leak' })).toHaveLength(1);
});

// The first reading has to be at the office before the new order is made, for the two work on the
// same meter. 5250 is above the 5210 that the meter begins with, but below the 5301 just sent, so
// the lower value must not win although it comes later.
test('a meter that only rises is not set back on new work', async () => {
  const { day, page, table } = await beginRefusable(app);
  await openTab(page, 3, 'Meters');
  await sendReading(page, '5301');
  await day.pass(5);
  await goHome(page);
  await makeWork(page, 'New work order');
  await day.pass(5);
  await openNewJob(page, 'Meters');
  await sendReading(page, '5250');
  await day.pass(5);
  expect(table('EquipmentMeter').get(meter(1))?.LastMeterReadingValue).toBe(5301);
});

// The machine is picked twice on purpose: customer, contact and address all have to come from
// P-12, with nothing left over from P-7. Waiting for the customer's name makes sure that the
// second choice has taken effect before the order is saved.
test('a new order is for the customer whose machine was chosen', async () => {
  const { day, page, table } = await beginRefusable(app);
  await page.press('More');
  await page.press('New work order');
  await page.pick('Equipment', 'P-7');
  await page.pick('Equipment', 'P-12');
  await page.see('Lakeside Hotel - C-1006');
  await page.pick('Service', 'REPAIR');
  await page.enter('Description', 'Another leak');
  await save(page);
  await day.pass(2);
  const [job] = table('ServiceAssignment').where({ Description: 'Another leak' });
  const ServiceOrderHeadID = job?.ServiceOrderHeadID;
  expect(table('ServiceOrderHead').get(ServiceOrderHeadID)).toMatchObject({
    AccountID: account(6),
    ContactID: contact(6),
  });
  expect(table('ServiceOrderHeadAddress').where({ ServiceOrderHeadID })).toMatchObject([
    { Address: '7 Shore Drive', City: 'Westbrook' },
  ]);
});

test.each(['New work order', 'New work request', 'More work on an order'])(
  '%s comes with a safety check',
  async (kind) => {
    const { day, page, table } = await beginRefusable(app);
    await page.press('More');
    await page.press(kind);
    await chooseWork(page, kind);
    await page.enter('Description', 'Another leak');
    await save(page);
    await day.pass(2);
    const [job] = table('ServiceAssignment').where({ Description: 'Another leak' });
    const inspections = { ServiceAssignmentID: job?.PrimaryKey, ElementType: 5 };
    const [safety, ...others] = table('ServiceAssignmentElement').where(inspections);
    // Taking the rest of the rows apart and comparing it with an empty list proves that there is
    // exactly one such inspection, not merely at least one.
    expect([safety?.InspectionIdentity, others]).toEqual(['Safety check', []]);
    const tasks = { ServiceAssignmentElementID: safety?.PrimaryKey };
    expect(table('ServiceAssignmentElementValue').where(tasks)).toHaveLength(2);
    const changes = { TransactionType: Number(TransactionType.ChangeInspection.Value) };
    // The inspection has to come into being with the work itself. A request to change inspections
    // would mean that the device had sent it separately.
    expect(table('ORREXRequestTable').where(changes)).toEqual([]);
  },
);

test.each(['New work order', 'New work request', 'More work on an order'] as const)(
  'a report on work from "%s" begins with its machine, as one on work from the office',
  async (kind) => {
    const { day, page, table } = await beginRefusable(app);
    // Gives job 3 a part of its own as the cause of failure. More work is made from that job, so a
    // report that copied the cause from there would show SEAL-12 in place of the machine, PUMP-70.
    table('ServiceAssignment').save({ PrimaryKey: assignment(3), ItemCausingFailureProductNo: 'SEAL-12' });
    if (kind === 'More work on an order') await openTab(page, 3, 'Details');
    await makeWork(page, kind);
    await day.pass(3);
    await openNewJob(page, 'Service report');
    const shown = /Machine or part concerned\s*PUMP-70\s*Its number\s*P-7/;
    expect(page.text()).toMatch(shown);
    const about = { ItemCausingFailureProductNo: 'PUMP-70', ItemCausingFailureSerialNumber: 'P-7' };
    expect(table('ServiceAssignment').where({ Description: 'Another leak' })).toMatchObject([about]);
    // The same pattern is then looked for in the report of a job that came from the office, so
    // that both kinds of work are held to one wording.
    await goHome(page);
    await openTab(page, 2, 'Service report');
    expect(page.text()).toMatch(shown);
  },
);

// The machine is exchanged while the order still waits on the device, and the page has to name the
// new one at once, with no answer from a server. After the network is back, the job, the order's
// customer and its address must all belong to HO-0501.
test('a job and its report name the other machine that a new order is given without a network', async () => {
  const { day, page, table } = await beginRefusable(app);
  day.device.setConnection('none');
  await makeWork(page, 'New work order');
  await openNewJob(page, 'New work');
  await page.press('Edit');
  await page.pick('Equipment', 'HO-0501');
  await save(page);
  expect(page.text()).toContain('HOIST-5 | HO-0501 Hoist unit for 20 t');
  day.device.setConnection('wifi');
  await day.pass(3);
  const [job] = table('ServiceAssignment').where({ Description: 'Another leak' });
  expect(job).toMatchObject({
    ItemCausingFailureProductNo: 'HOIST-5',
    ItemCausingFailureSerialNumber: 'HO-0501',
  });
  const ServiceOrderHeadID = job?.ServiceOrderHeadID;
  expect(table('ServiceOrderHead').get(ServiceOrderHeadID)).toMatchObject({
    AccountID: account(2),
    ContactID: contact(2),
  });
  expect(table('ServiceOrderHeadAddress').where({ ServiceOrderHeadID })).toMatchObject([
    { Address: '3 Quay Road' },
  ]);
  const numbers = { TransactionType: Number(TransactionType.UpdateMCO.Value) };
  // Because the change was made before the first sending, it belongs in the order itself. An entry
  // here would mean that it had gone out as a separate request on top of it.
  expect(table('ORREXRequestTable').where(numbers)).toEqual([]);
});

// The meter's last value, 5210, is known on the device but not its date. The reading of 5300 is
// higher, as a meter that only rises demands, and gets today's date although nothing has been
// sent.
test('a meter of a new order is read without a network, where its last date is not known', async () => {
  const { day, page } = await beginRefusable(app);
  day.device.setConnection('none');
  await makeWork(page, 'New work order');
  await openNewJob(page, 'Meters');
  await page.see('Reading 5210 Only rises');
  await page.press('Operating hours');
  await page.enter('Reading', '5300');
  await page.press('Save');
  await page.until('reading of today', () => /5300\s*January 5, 2026/.test(page.text()));
});

// The two rows differ in the network as well. In the first, the device stays offline, so the
// meters of P-7 have to come from what it already holds. In the second, the order goes out before
// the look, and the list must be empty: the meters of the machine chosen first may not linger.
test.each([
  ['HO-0501', 'P-7', 'none', 'Operating hours'],
  ['P-7', 'HO-0501', 'wifi', 'Nothing here.'],
] as const)('a new order for %s that is given %s has the meters of that one', async (...given) => {
  const [first, second, connection, words] = given;
  const { day, page } = await beginRefusable(app);
  day.device.setConnection('none');
  await page.press('More');
  await page.press('New work order');
  await page.pick('Equipment', first);
  await page.pick('Service', 'REPAIR');
  await page.enter('Description', 'Another leak');
  await save(page);
  await openNewJob(page, 'New work');
  await page.press('Edit');
  await page.pick('Equipment', second);
  await save(page);
  day.device.setConnection(connection);
  await day.pass(3);
  await page.press('Meters');
  await page.see(words);
});

// In the first two cases the office has the order, or a part of it, while the device believes that
// the sending failed. In the third, it leaves while the form is open. In each case the customer
// can no longer be exchanged, so the machine of another customer must be turned down and the order
// keep P-7 and account 1.
test.each(['whose answer was lost', 'of which a half has arrived', 'that arrives while it is corrected'])(
  'a new order %s stays whole: it takes no other customer, and says what to do',
  async (moment) => {
    const { day, page, table } = await beginRefusable(app);
    const isLate = moment === 'that arrives while it is corrected';
    if (isLate) day.device.setConnection('none');
    else {
      // The two cases are told apart by what follows the common path: "/WorkOrder" for one, a
      // query for the other. The network below cuts in only on a request that contains this text.
      const on = `/ServiceAssignment/SaveMultiple${moment === 'whose answer was lost' ? '/WorkOrder' : '?'}`;
      day.network = async (request, send) => {
        // The request is let through before the connection is cut, so the server has done its part
        // and only the answer is lost. Throwing first would test an order that had not arrived at
        // all. A `TypeError` is what `fetch` rejects with when the network fails.
        const answer = await send(request);
        if (!request.url.includes(on)) return answer;
        day.device.setConnection('none');
        throw new TypeError('Failed to fetch');
      };
    }
    await makeWork(page, 'New work order');
    await openNewJob(page, 'New work');
    await page.press('Edit');
    // The form is already open when the network comes back, so the order is sent behind the
    // correction that is being typed.
    if (isLate) {
      day.device.setConnection('wifi');
      await day.pass(2);
    }
    await page.pick('Equipment', 'HO-0501');
    await page.press('Save');
    await page.see('This can no longer be changed: Customer, Address. Make a new order');
    await goHome(page);
    day.walkOn();
    day.device.setConnection('wifi');
    await day.pass(3);
    const [job] = table('ServiceAssignment').where({ Description: 'Another leak' });
    expect(job).toMatchObject({ EquipmentSerialNumber: 'P-7' });
    expect(table('ServiceOrderHead').get(job?.ServiceOrderHeadID)?.AccountID).toBe(account(1));
  },
);

// The refusal has no count and is not lifted, so the order stays refused to the end. The reading
// concerns the same machine and must not queue up behind it.
test('a reading on a job arrives though a new order for the same machine was refused', async () => {
  const { day, page, refuse, table } = await beginRefusable(app);
  refuse('/ServiceAssignment/SaveMultiple');
  await makeWork(page, 'New work order');
  await day.pass(2);
  await openTab(page, 3, 'Meters');
  await sendReading(page, '5301');
  await day.pass(5);
  expect(table('EquipmentMeter').get(meter(1))?.LastMeterReadingValue).toBe(5301);
});

test.each([
  ['More work on an order', 'oneself'],
  ['More work on an order', 'Anna Weiss'],
  ['New work order', 'Anna Weiss'],
  ['New work request', 'Anna Weiss'],
])('%s for %s, refused on its way, is corrected where it waits, and arrives once', async (kind, who) => {
  const { day, page, refuse, tapRow, table } = await beginRefusable(app);
  refuse('/ServiceAssignment/SaveMultiple', 1);
  await page.press('More');
  await page.press(kind);
  await chooseWork(page, kind);
  await page.enter('Description', 'Pump leaks');
  if (who !== 'oneself') await page.pick('Technician', who);
  await save(page);
  await day.pass(2);
  const posts: string[] = [];
  // Recording begins only after the first refusal, so the list holds what the correction sends and
  // not the attempt that was turned away.
  day.network = (request, send) => {
    if (request.method === 'POST') posts.push(request.url);
    return send(request);
  };
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  await tapRow(kind, 'Needs your decision');
  await page.enter('Description', 'Pump leaks again');
  await save(page);
  await day.pass(3);
  await page.see('No changes');
  expect(table('ServiceAssignment').where({ Description: 'Pump leaks again' })).toHaveLength(1);
  // A set drops duplicates, so the two lists are equal only if no address was posted to twice.
  // Together with the single row above, this shows that the corrected work did not go out twice.
  expect(posts).toEqual([...new Set(posts)]);
});

test('a new operation joins the order of the job opened last, unless the agenda shows another one', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet', isModern: true });
  // Reads the order that the form proposes and returns an empty string if there is none. On the
  // way it checks that the hint about the job opened last appears exactly when a number does.
  // Going home without saving leaves no work behind, so it can be asked repeatedly.
  const proposed = async (): Promise<string> => {
    await page.press('More');
    await page.press('More work on an order');
    await page.idle();
    const order = page.text().match(/Work order(\d+)/)?.[1] ?? '';
    expect(page.text().includes('the job that you opened last: Yearly service')).toBe(order !== '');
    await goHome(page);
    return order;
  };
  await openTab(page, 3, 'Details');
  await goHome(page);
  expect(await proposed()).toBe('0004000103');
  await goTo(page, 'Sent to the office');
  // Looking at a sent report of order 0004000105 does not count as opening its job, so the
  // proposal afterwards is still 0004000103. Only the selection of another job in the agenda,
  // further down, takes it away.
  await page.press('0004000105-10'); // a refused report
  await page.see('The office was closing');
  await goHome(page);
  expect(await proposed()).toBe('0004000103');
  await page.tap('another job', () => page.all('.day-event[aria-pressed="false"]')[0]);
  expect(await proposed()).toBe('');
});

// The job is opened without a network, which makes it the job opened last. Once the device is
// online again, the form may not propose its order, and the empty customer field is the sign that
// none was taken.
test('an order that the office has closed is proposed for no further work', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, device } = day;
  await day.pass(2);
  device.setConnection('none');
  await openTab(page, 13, 'Details');
  await page.see('0004000112');
  await goHome(page);
  device.setConnection('wifi');
  await page.press('More');
  await page.press('More work on an order');
  await page.idle();
  expect(page.text(page.named('output', 'Customer'))).toBe('');
});

test('the modern agenda shows new work as soon as it is saved, and still once the office has numbered it', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', isModern: true });
  const { page, device } = day;
  await day.pass(1);
  device.setConnection('none');
  // Reads only the first card, so the work just saved has to be the one that is shown and not
  // merely be somewhere on the page. The last two checks together demand that the same card keeps
  // its description when the number arrives.
  const shown = () => page.text(page.all('[data-key]', page.body)[0]);
  for (const description of ['First leak', 'Second leak']) {
    await makeWork(page, 'New work order', description);
    expect(shown()).toContain(description);
    await page.tap('its status', () => page.all('button.status')[0]);
    await page.press('Start travel');
    await answerAll(page);
  }
  device.setConnection('wifi');
  await day.pass(2);
  expect(shown()).toMatch(/Second leak/);
  expect(shown()).toMatch(/0004/);
});

test.each(['without a network', 'in a network on which nothing answers'])(
  '%s a new operation is told its way to an order, which leads there',
  async (where) => {
    const day = await Day.begin(1, app, { screen: where === 'without a network' ? 'phone' : 'tablet' });
    const { page, device, server } = day;
    await day.pass(1);
    if (where === 'without a network') device.setConnection('none');
    else
      day.network = async () => {
        // Keeps a request hanging for an hour of the device's time before it fails. The app thus
        // learns nothing from an error and has to show its advice without waiting for an answer.
        await device.wait(3_600_000);
        throw new TypeError('Failed to fetch');
      };
    await refresh(day);
    await answerAll(page);
    await page.press('More');
    await page.press('More work on an order');
    await page.see('open the "Details" of a job of the order');
    await page.press('Save');
    await page.see('Choose the work order');
    expect(page.text()).toContain('open the "Details" of a job of the order');
    await goHome(page);
    // Follows the advice that the form has just given. Opening the job makes its order the
    // proposed one, so the work can be saved even though the list of open orders cannot be read.
    await openTab(page, 3, 'Details');
    await page.press('More');
    await page.press('More work on an order');
    await page.press('Choose an order that is open at the office');
    await page.see('open the "Details" of a job of the order');
    await page.press('Close');
    await page.enter('Description', 'Another leak');
    await save(page);
    device.setConnection('wifi');
    day.walkOn();
    await day.pass(2);
    expect(server.store.table('ServiceAssignment').where({ Description: 'Another leak' })).toHaveLength(1);
  },
);

test('work that the office has not numbered yet is called so wherever it is named', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page, device } = day;
  await day.pass(1);
  device.setConnection('none');
  await makeWork(page, 'New work order');
  const titles = (rows: string) => page.all(rows).map((title) => page.text(title));
  await page.press('No number yet');
  await page.idle();
  expect(titles('.entity-card b')).toContain('No number yet');
  await page.tap('its order', () => page.all('.entity-card > button')[0]);
  await page.press('More');
  await page.press('More work on an order');
  // Label and value stand in neighbouring elements, and the page's text joins them without a
  // space.
  await page.see('Work orderNo number yet');
  await page.press('Back');
  await page.press('Time');
  await reportHours(page, '1:00');
  await goHome(page);
  await goTo(page, 'Time Log');
  expect(titles('[data-row]')).toContainEqual(
    expect.stringContaining('Another leak No number yet | Northgate Dairy'),
  );
  await goTo(page, 'Sent to the office');
  // Comparing sets requires that all rows bear this one title, however many there are. It fails as
  // well if there are no rows, since the set would then be empty.
  expect(new Set(titles('td.order'))).toEqual(new Set(['No number yet: Another leak']));
});

test.each(['New work order', 'More work on an order'])(
  '%s takes a parking fee, before the office has numbered it and after',
  async (kind) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const { page, device, server } = day;
    await day.pass(1);
    await page.press('More');
    await page.press(kind);
    await chooseWork(page, kind);
    await page.enter('Description', 'Another leak');
    device.setConnection('none');
    await save(page);
    await goHome(page);
    const card = () => page.all('[data-key]').find((each) => page.text(each).includes('Another leak'));
    // The first round opens the job while it has no number and the device is offline; the second
    // finds it after the office has numbered it. The quantities 2 and 3 tell the two fees apart at
    // the end.
    for (const quantity of ['2', '3']) {
      await page.tap('new job', () =>
        page.all('button', card()).find((each) => /^(No|0004)/.test(page.text(each))),
      );
      await page.press('Costs');
      await page.press('Add');
      await page.pick('Item number', 'PARKING');
      await page.enter('Quantity', quantity);
      await save(page);
      await page.idle();
      device.setConnection('wifi');
      await day.pass(3);
      await page.press('Send');
      await answerAll(page);
      await day.pass(2);
      await goHome(page);
    }
    const costs = server.store.table('ServiceLine').where({ ProductNo: 'PARKING' });
    expect(costs.map(({ UsedQty }) => UsedQty)).toEqual(expect.arrayContaining([2, 3]));
  },
);

test('whoever requests work hears when the office has it, also once the network is back, and goes on with it', async () => {
  const day = await Day.begin(1, app, { screen: 'phone' });
  const { page, device } = day;
  await day.pass(1);
  device.setConnection('none');
  await makeWork(page, 'New work request');
  await page.see('To be sent once you are online');
  const card = () => page.all('[data-key]').find((each) => page.text(each).includes('Another leak'));
  // `querySelector` gives null where nothing matches, and the lookup is meant to return undefined
  // in that case, hence the conversion.
  await page.tap('status', () => card()?.querySelector('button.status') ?? undefined);
  await page.press('Start travel');
  await page.press('OK');
  device.setConnection('wifi');
  await page.see('The office has your request');
  await refresh(day);
  expect(page.text(card())).toMatch(/^0004.*Travelling/);
});

test('a work request that is refused is no longer called on its way', async () => {
  const { page, server } = await Day.begin(1, app, { screen: 'phone' });
  const failure = { kind: 'transactionFailed', text: 'No such service here' } as const;
  server.failures.order({ on: '/WorkRequest', failure });
  await makeWork(page, 'New work request');
  await page.see('Could not be sent: New work request');
  // This is checked only after the failure has been shown; earlier, the message could be absent
  // just because the sending had not begun.
  expect(page.text()).not.toContain('Sending: New work request');
});

test.each([
  ['the reads of the job are lost', /ServiceAssignment\/Get\?/, /ServiceAssignment\/Get\?/],
  ['all fails once more before its first status is sent', /UpdateMultiple\/Status/, /./],
])(
  'an open job that was made while every request failed is whole once the office has it, though %s',
  async (_, begins, lost) => {
    const day = await Day.begin(1, app, {});
    const { page, device } = day;
    // The return type `never` lets the call stand in an expression beside `send(request)` without
    // changing the type of the result.
    const fails = (): never => {
      throw new TypeError('Failed to fetch');
    };
    await day.pass(3);
    day.network = async () => fails();
    await makeWork(page, 'New work order');
    const card = () =>
      page.all('[data-key]', page.body).find((one) => page.text(one).includes('Another leak'));
    await page.tap('new job', () => page.all('button', card())[0]);
    await page.tap('its order', () => page.all('.entity-card > button')[0]);
    await page.press('Details');
    await page.idle();

    let failsUntil: number | undefined;
    day.network = async (request, send) => {
      // The first request that matches `begins` opens a window of 60 seconds. `??=` keeps that
      // first moment, so later matches do not prolong it. The triggering request is itself lost if
      // it matches `lost`, as it does in both rows: the same pattern in the first, any address in
      // the second.
      if (begins.test(request.url)) failsUntil ??= device.now + 60_000;
      return failsUntil && device.now < failsUntil && lost.test(request.url) ? fails() : send(request);
    };
    // Goes on for 180 seconds, well past the window of 60, so that the app has time to recover.
    // Looking after every second also catches an error message that would show only briefly and be
    // gone at the end.
    for (let second = 0; second < 180; second++) {
      await device.advance(1000);
      expect(page.text()).not.toContain('Parts of this form do not work');
    }
    expect(page.text()).toMatch(/Work order00040001\d\d/);
    expect(page.text()).not.toContain('Not everything here could be read');
  },
);

test('whoever adds work from a job has time to read where it is', async () => {
  const { page, device } = await Day.begin(1, app, { screen: 'phone' });
  await openTab(page, 3, 'Details');
  await page.press('More');
  await page.press('More work on an order');
  await page.enter('Description', 'Another leak');
  await save(page);
  // The clock is moved by hand, so the notice has to outlast four seconds of the device's time,
  // whatever the test itself takes.
  await device.advance(4_000);
  expect(page.text()).toContain('The new job is in your agenda');
});
