// Orders whose service foresees several operations and their costs, and further operations of an order.
import { TableIDs } from 'tavrin-common/common/constants';
import { other, product, service } from 'tavrin-server/data/keys';
import { mainFacility } from 'tavrin-server/data/people';
import { workCenter } from 'tavrin-server/data/services';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import {
  answerAll,
  chooseWork,
  goHome,
  goTo,
  makeWork,
  refresh,
  reportHours,
  save,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';

/**
 * Loaded once for the whole file; each test begins its own Day on it, so orders and settings are
 * not carried over through the app's caller.
 */
const app = await loadApp();

/** Opens what "Sent to the office" says of a new order, or of one of its operations. */
async function openSent(page: Page, operation = ''): Promise<void> {
  // Left out, operation is '' and every text includes that, so the first "New work order" row is
  // taken. A part such as '-20' narrows it to one operation's row.
  const isMeant = (row: string) => row.includes('New work order') && row.includes(operation);
  await page.tap('its row', () =>
    page.all('tbody tr .row-link').find((link) => isMeant(page.text(link.closest('tr') ?? link))),
  );
  await page.idle();
}

/** Makes an order of two operations, of which the second one foresees a parking fee. */
async function makeOrder(features: Record<string, boolean> = {}, begin = (_: Day): void => undefined) {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    features,
    prepare({ store }) {
      const ServiceFacilityID = other(802);
      store.table('ModelSite').save({ PrimaryKey: other(9300), ModelSite: 'LINE', MultiOps: 1 });
      store.table('Product').save({ PrimaryKey: product(71), ModelSite: 'LINE' });
      store.table('Service').save({ PrimaryKey: service(2), ProductID: product(71) });
      for (const n of [1, 2]) {
        // For n = 2 this gives key other(9102), operation number "20" and "Step 2", the texts by
        // which the tests find the second job.
        const PrimaryKey = other(9100 + n);
        const step = { OperationNumber: `${n}0`, SeqNo: n, Description: `Step ${n}` };
        store.table('ProductStructureOperation').save({ PrimaryKey, ...step });
        const ProductStructureOperationID = PrimaryKey;
        store
          .table('ServiceMaterialOperation')
          .save({ PrimaryKey, ServiceFacilityID, ProductStructureOperationID });
      }
      // other(9102) has to stay the key that the loop above gave to Step 2: it is what hangs the
      // foreseen material on the second operation and not on the first.
      const [PrimaryKey, ProductStructureOperationID] = [other(9200), other(9102)];
      store
        .table('ProductStructureMaterial')
        .save({ PrimaryKey, ProductID: product(5), Quantity: 2, SequenceNumber: 1 });
      store.table('ServiceMaterialOperation').save({
        ...{ PrimaryKey, ServiceFacilityID, ProductStructureOperationID },
        ProductStructureMaterialID: PrimaryKey,
      });
    },
    wakeUp(started: Day) {
      // The form's template names the work centre.
      started.network = async (request, send) => {
        // The request goes out unchanged and only the answer is altered. Answers to other requests
        // are returned before their body is read, because a body can be read only once.
        const answer = await send(request);
        if (!request.url.includes('CreateMultiple')) return answer;
        const list = await answer.json();
        // Value is changed in place, so the list sent on below already holds the work centre. Rows
        // of other tables in the same answer stay as they are.
        for (const { TableID, Value } of list)
          if (TableID.toUpperCase() === TableIDs.ServiceAssignment) Value.ServiceCenterID = workCenter;
        // Reading the JSON has used up the first answer's body, hence a new one with the same
        // status.
        return Response.json(list, { status: answer.status });
      };
    },
  });
  const { page } = day;
  // Runs before the order is made, so that a refusal or a lost connection set up by a test already
  // applies when the order is saved.
  begin(day);
  await makeWork(page, 'New work order', 'Pump leaks again');
  await day.pass(5);
  await goHome(page);
  // A function and not a stored element, so that each tap looks for the Step 2 card as the page
  // stands then.
  const second = () => page.all('[data-key]', page.body).find((card) => page.text(card).includes('Step 2'));
  const tap = (name: RegExp) =>
    page.tap(String(name), () => page.all('button', second()).find((one) => name.test(page.text(one))));
  return { day, page, tap };
}

test('each operation of a new order asks for its own safety check', async () => {
  const { page, tap } = await makeOrder();
  await tap(/^Assigned$/);
  await page.press('Start work');
  await page.see('Safety check');
});

// Each row pairs the switched-on features with the server table in which the cost must then turn
// up.
test.each([
  ['ServiceLine', { MiscCostReporting: true }],
  ['ServiceMiscCostLine', { UseTkw402MiForMiscCost: true, PredefinedMiscCostForTkw402: true }],
] as const)('a foreseen cost of a new order arrives once it is filled in: %s', async (table, features) => {
  const { day, page, tap } = await makeOrder(features);
  // Matches a button whose whole text is two numbers with a bar between them, such as "0 | 1".
  await tap(/^\d+ \| \d+$/);
  await page.press('Costs');
  await page.idle();
  await page.tap('its line', () => page.all('[data-row] button')[0]);
  await page.enter('Quantity', '7');
  await save(page);
  await page.press('Send');
  await answerAll(page);
  await day.pass(5);
  // The template foresees a quantity of 2, so a 7 can only come from what was typed. The length of
  // 1 also catches a cost that arrives twice.
  expect(day.server.store.table(table).where({ UsedQty: 7 })).toHaveLength(1);
});

// The place is more than a title: the test body compares its wording to choose the way to the
// Delete button, so rewording a row can change what it does.
test.each([
  ['its job, before it has left', 'none'],
  ['its job, refused by the office', 'backOfficeFailed'],
  ['its job without a network, refused by the office', 'backOfficeFailed'],
  ['"Sent to the office"', 'backOfficeFailed'],
  ['"Not sent yet"', 'transactionFailed'],
] as const)(
  'a new order is deleted whole in %s: the question names each job that goes',
  async (place, refusal) => {
    // 'none' orders no refusal but cuts the connection before the order is made, so the order
    // cannot have left the device. The other values are passed on as the kind of failure for
    // 'WorkOrder'.
    const { day, page, tap } = await makeOrder({}, ({ device, server }) => {
      if (refusal === 'none') device.setConnection('none');
      else server.failures.order({ on: 'WorkOrder', failure: { kind: refusal, text: 'Not like that' } });
    });
    const jobs = () =>
      page.all('[data-key]', page.body).filter((card) => /Step 2|leaks again/.test(page.text(card)));
    // "20" is the operation number that the template gave to Step 2, so the hours below are
    // reported on the second job.
    await tap(/^20$/);
    await page.press('Time');
    await reportHours(page, '5');
    // The first and the last row skip this, so there the hours are deleted without Send having
    // been pressed.
    if (refusal === 'backOfficeFailed') await page.press('Send');
    await day.pass(2);
    if (place.startsWith('its job')) await page.press('Details');
    else {
      await goHome(page);
      await goTo(page, 'Sent to the office');
      if (place === '"Not sent yet"') {
        await page.press('More');
        await page.press('Not sent yet');
      }
      await openSent(page);
    }
    // Cut only now, after the refusal has had time to come in, so that just the deletion happens
    // offline.
    if (place.includes('without a network')) day.device.setConnection('none');
    await page.press('Delete');
    // The names may come in either order, since the row opened in "Sent to the office" can belong
    // to either operation.
    expect((await answerAll(page))[0]).toMatch(
      /Delete the new job "(Step 2|Pump leaks again)".*go too: "(Step 2|Pump leaks again)"/,
    );
    await goHome(page);
    // Checked before the connection returns: the cards must go at once, even where the server
    // cannot yet have heard of the deletion.
    expect(jobs()).toEqual([]);
    // With the connection back and a refresh done, neither the server nor the page may show the
    // order again, which would happen if a waiting order were still sent.
    day.device.setConnection('wifi');
    await day.pass(5);
    await refresh(day);
    const { store } = day.server;
    const made = store
      .table('ServiceAssignment')
      .all()
      .filter(({ Description }) => /Step 2|leaks again/.test(String(Description)));
    const hours = store.table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 5 });
    expect([jobs(), made, hours]).toEqual([[], [], []]);
  },
);

// As above, the first text of a row also steers the test: it decides whether the connection is cut
// and whether the app is ended. The second is the table in which the cost is looked for.
test.each([
  ['with a network', 'ServiceLine', { MiscCostReporting: true }],
  ['without a network', 'ServiceMiscCostLine', { UseTkw402MiForMiscCost: true }],
  ['without a network, and the app is ended', 'ServiceLine', { MiscCostReporting: true }],
] as const)(
  "whoever deletes an order's refused job %s leaves its accepted one as it is: %s",
  async (how, costs, features) => {
    const { day, page } = await makeOrder(features, ({ server }) =>
      server.failures.order({
        on: 'WorkOrder',
        failure: { kind: 'backOfficeFailed', text: 'Not like that' },
      }),
    );
    await goTo(page, 'Sent to the office');
    // Only the operation 10 row is opened and saved again. The one of operation 20 stays refused,
    // to be deleted further down.
    await openSent(page, '10-');
    await save(page);
    await day.pass(2);
    await goHome(page);
    await refresh(day);
    const card = () =>
      page.all('[data-key]', page.body).find((each) => page.text(each).includes('leaks again'));
    await page.tap('its accepted job', () =>
      page.all('button', card()).find((each) => page.isCalled(each, /^0004/)),
    );
    await page.press('Time');
    // The hours of 5, the cost of 7 and the SEAL-12 part all go on the accepted job. They are what
    // the deletion of the other job must not take along.
    await reportHours(page, '5');
    await page.press('Costs');
    await page.press('Add');
    await page.pick('Item number', 'PARKING');
    await page.enter('Quantity', '7');
    await save(page);
    await page.press('Material');
    await page.press('Add');
    await page.enter('Search', 'SEAL-12');
    // Pressed strictly one after another, as each button may appear only through the press before
    // it.
    for (const button of ['Go', 'Add: SEAL-12', 'My cart', 'Add to the job', 'Cancel', 'Send'])
      await page.press(button);
    await answerAll(page);
    await day.pass(3);

    await goHome(page);
    await goTo(page, 'Sent to the office');
    await openSent(page, '-20');
    if (how !== 'with a network') day.device.setConnection('none');
    await page.press('Delete');
    // Has to be ordered before the question is answered; afterwards the deletion could already be
    // through.
    if (how.endsWith('ended')) day.device.killAfter(40);
    await day.attempt(() => answerAll(page));
    if (how.endsWith('ended')) await day.reopen();
    // In the rows without a network the connection is still cut here, even after the app is
    // reopened. The deletion must therefore be kept on the device until wifi returns.
    await day.pass(1);
    day.device.setConnection('wifi');
    await day.pass(4);
    const table = (name: Parameters<typeof day.server.store.table>[0]) => day.server.store.table(name);
    const [job] = table('ServiceAssignment').where({ Description: 'Pump leaks again' });
    const ServiceAssignmentID = job?.PrimaryKey;
    // toMatchObject also compares the lengths of arrays: [{}] means exactly one row, whatever else
    // it holds, and [] means none. The first three belong to the accepted job; the last two would
    // be remains of the refused one.
    expect([
      table('ServiceAssignmentReportedTime').where({ ServiceAssignmentID, LaborRunTimeHrs: 5 }),
      table(costs).where({ ServiceAssignmentID, UsedQty: 7 }),
      table('ServiceLine').where({ ServiceAssignmentID, ProductNo: 'SEAL-12' }),
      table('ORREXRequestTable').where({ ResponseErrorMessage: 'Not like that', RequestStatus: 4 }),
      table('ServiceAssignment').where({ Description: 'Step 2' }),
    ]).toMatchObject([[{}], [{}], [{}], [], []]);
  },
);

test('a new operation marks its work order as required until one is chosen', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await page.press('More');
  await page.press('More work on an order');
  // Looks only among labels that carry the required class, so it turns false as soon as the class
  // goes, though the label itself stays.
  const isMarked = () =>
    page.all('label.required').some((label) => page.text(label).startsWith('Work order'));
  await page.until('mark', isMarked);
  // Saving without an order must be stopped with this message. It has to be answered before an
  // order can be chosen.
  await page.press('Save');
  await page.see('Choose the work order that the new job belongs to.');
  await answerAll(page);
  await chooseWork(page, 'More work on an order');
  expect(isMarked()).toBe(false);
});

test('a service that differs by model is the one for the machine, also if it was chosen before for another', async () => {
  const [ofPump, ofCrane] = [service(2), service(9)];
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    // Two services for two different products; the order's machine has to decide between them when
    // REPAIR is picked.
    prepare({ store }) {
      store.table('Service').save({ PrimaryKey: ofPump, ProductID: product(71) });
      const name = { Service: 'REPAIR', Description: 'Repair' };
      store.table('Service').save({ PrimaryKey: ofCrane, ProductID: product(72), ...name });
      const place = { ServiceID: ofCrane, FacilityID: mainFacility };
      store.table('ServiceFacility').save({ PrimaryKey: other(9400), ...place });
    },
  });
  const { page } = day;
  await makeWork(page, 'New work order', 'Pump leaks again');
  // The second order picks REPAIR while P-7 is the equipment and then changes to CR-2001 without
  // picking the service again. It must still end with the crane's service, service(9).
  const orders = [
    ['Crane squeaks', ['CR-2001', 'REPAIR']],
    ['Crane is slow', ['P-7', 'REPAIR', 'CR-2001']],
  ] as const;
  for (const [description, choices] of orders) {
    await goHome(page);
    await page.press('More');
    await page.press('New work order');
    await page.idle();
    for (const choice of choices) await page.pick(choice === 'REPAIR' ? 'Service' : 'Equipment', choice);
    await page.idle();
    await page.enter('Description', description);
    await save(page);
  }
  await day.pass(5);
  // An order that never reached the server gives undefined here, which fails the comparison
  // instead of passing unnoticed.
  const serviceOf = (Description: string) =>
    day.server.store.table('ServiceAssignment').where({ Description })[0]?.ServiceID;
  expect(['Pump leaks again', 'Crane squeaks', 'Crane is slow'].map(serviceOf)).toEqual([
    ofPump,
    ofCrane,
    ofCrane,
  ]);
});
