// Changes that share one record on the device: a new order, its number and its report, or one meter's readings on several jobs.
import { assignment } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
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
  save,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';
import { beginRefusable, REASON } from './testing/day/refusing';

const app = await loadApp();

async function makeOrder(page: Page, name: string): Promise<void> {
  await makeWork(page, 'New work order', name);
  await goHome(page);
}
const newCard = (page: Page, name: string) =>
  page.all('[data-key]', page.body).find((card) => page.text(card).includes(name));
async function openNewJob(page: Page, name: string, tab: string): Promise<void> {
  const isOpener = ({ outerHTML }: Element) => outerHTML.includes('No number yet');
  await page.tap('new job', () => page.all('button', newCard(page, name)).find(isOpener));
  await page.idle();
  await page.press(tab);
  await page.idle();
}
async function deleteNewJob(page: Page, name: string): Promise<void> {
  await openNewJob(page, name, 'Details');
  await page.press('Delete');
  await answerAll(page);
  await goHome(page);
}
async function writeReport(page: Page): Promise<void> {
  await page.press('Edit');
  await describeRepair(page, 'Words');
  await save(page);
  await goHome(page);
}
/** Deletes the first row of "Not sent yet", which the card opens. */
async function deleteUnsent(page: Page, card: () => Element | undefined): Promise<void> {
  await page.tap('number of unsent changes', () => page.all('.cached-transactions', card())[0]);
  await page.idle();
  await page.tap('row', () => page.all('tbody tr .row-link')[0]);
  await page.idle();
  await page.press(page.named('button', 'Undo change') ? 'Undo change' : 'Delete');
  await answerAll(page);
  await goHome(page);
}
async function enterReading(page: Page, value: string): Promise<void> {
  await page.press('Edit');
  const field = () => page.all('input').find((each) => page.isCalled(each, /^Reading now, Operating hours/));
  await page.type((await page.until('reading', field)) as HTMLInputElement, value);
  await save(page);
  await goHome(page);
}

test('a new order arrives though its report was deleted before', async () => {
  const { day, page, table } = await beginRefusable(app, { settings: { seviceerrorreport: 'false' } });
  await openTab(page, 2, 'Service report');
  await goHome(page);
  day.device.setConnection('none');
  await makeOrder(page, 'Another leak');
  await openNewJob(page, 'Another leak', 'Service report');
  await writeReport(page);
  await deleteUnsent(page, () => newCard(page, 'Another leak'));
  expect(page.text(newCard(page, 'Another leak'))).toContain('Another leak');
  day.device.setConnection('wifi');
  await day.pass(5);
  const made = table('ServiceAssignment').where({ Description: 'Another leak' });
  expect(made.map(({ ServiceErrorSymptomText }) => ServiceErrorSymptomText ?? '')).toEqual(['']);
});

test('an order number arrives though the report beside it was deleted before', async () => {
  const { day, page, table } = await beginRefusable(app, { settings: { seviceerrorreport: 'false' } });
  for (const tab of ['Service report', 'Details']) {
    await openTab(page, 2, tab);
    await goHome(page);
  }
  day.device.setConnection('none');
  await openTab(page, 2, 'Details');
  await page.press('Edit');
  await page.enter('Customer order number', 'PO-2');
  await save(page);
  await goHome(page);
  await openTab(page, 2, 'Service report');
  await writeReport(page);
  await deleteUnsent(page, () => cardOf(page, assignment(2)));
  await openTab(page, 2, 'Details');
  expect(page.text()).toContain('PO-2');
  await goHome(page);
  day.device.setConnection('wifi');
  await day.pass(5);
  const job = table('ServiceAssignment').get(assignment(2));
  expect(job?.ServiceErrorSymptomText ?? '').not.toBe('Words');
  expect(table('ServiceOrderHead').get(job?.ServiceOrderHeadID)?.CustomerOrderNumber).toBe('PO-2');
});

test.each(['before', 'after'])(
  'a reading on a job arrives alone though the meter was read on a new order %s it, and that is deleted',
  async (when) => {
    const { day, page, table } = await beginRefusable(app);
    const readOnJob = async () => {
      await openTab(page, 3, 'Meters');
      await enterReading(page, '5301');
    };
    await openTab(page, 3, 'Meters');
    await goHome(page);
    day.device.setConnection('none');
    if (when === 'after') await readOnJob();
    await makeOrder(page, 'Another leak');
    await openNewJob(page, 'Another leak', 'Meters');
    await enterReading(page, '5302');
    if (when === 'before') await readOnJob();
    await deleteNewJob(page, 'Another leak');
    day.device.setConnection('wifi');
    await day.pass(6);
    await openTab(page, 3, 'Meters');
    if (page.named('button', 'Send')) await page.press('Send');
    await answerAll(page);
    await day.pass(5);
    const readings = table('MeterReading').all();
    expect(readings.map((one) => [one.ServiceAssignmentID, one.ReadingValue])).toEqual([
      [assignment(3), 5301],
    ]);
  },
);

test.each(['seen', 'read'])(
  'a new order keeps its meters when another one is deleted on which they were %s',
  async (what) => {
    const { day, page } = await beginRefusable(app);
    await openTab(page, 3, 'Meters');
    await goHome(page);
    day.device.setConnection('none');
    await makeOrder(page, 'First leak');
    await makeOrder(page, 'Second leak');
    await openNewJob(page, 'Second leak', 'Meters');
    if (what === 'read') await enterReading(page, '5301');
    else await goHome(page);
    await deleteNewJob(page, 'Second leak');
    await openNewJob(page, 'First leak', 'Meters');
    expect(page.text()).toContain('Operating hours');
  },
);

test('a print has the reading that was taken before it, though the machine was read on another job since', async () => {
  const { day, page, table } = await beginRefusable(app);
  for (const job of [2, 3]) {
    await openTab(page, job, 'Meters');
    await goHome(page);
  }
  day.device.setConnection('none');
  await openTab(page, 3, 'Meters');
  await enterReading(page, '5301');
  await openTab(page, 3, 'Details');
  await printWorkOrder(page);
  await goHome(page);
  await openTab(page, 2, 'Meters');
  await enterReading(page, '5302');
  const printedWith: number[] = [];
  day.network = async (request, send) => {
    if (request.url.includes('/EquipmentMeter/Update')) await day.device.wait(3_000);
    if (request.url.includes('/Print/'))
      printedWith.push(table('MeterReading').where({ ServiceAssignmentID: assignment(3) }).length);
    return send(request);
  };
  day.device.setConnection('wifi');
  await day.pass(5);
  expect(printedWith).toEqual([1]);
});

test('a reading behind a refused one of another job says where to enter that again, and follows it', async () => {
  const { day, page, refuse, table } = await beginRefusable(app);
  for (const job of [2, 3]) {
    await openTab(page, job, 'Meters');
    await goHome(page);
  }
  refuse('/EquipmentMeter/Update/Assignment', 1);
  day.device.setConnection('none');
  await openTab(page, 3, 'Meters');
  await enterReading(page, '5301');
  await openTab(page, 2, 'Meters');
  await enterReading(page, '5302');
  day.device.setConnection('wifi');
  await day.pass(3);
  await openTab(page, 2, 'Meters');
  await page.see('The reading of job 0004000103 | 10 was refused');
  await goHome(page);
  await openTab(page, 3, 'Meters');
  await enterReading(page, '5300');
  await day.pass(3);
  const readings = table('MeterReading').all();
  expect(readings.map((one) => [one.ServiceAssignmentID, one.ReadingValue])).toEqual([
    [assignment(3), 5300],
    [assignment(2), 5302],
  ]);
});

test('what waits for a refused order says so, also a reading on another job', async () => {
  const { day, page, refuse } = await beginRefusable(app);
  await openTab(page, 3, 'Meters');
  await goHome(page);
  refuse('/ServiceAssignment/SaveMultiple');
  await makeOrder(page, 'Another leak');
  await openNewJob(page, 'Another leak', 'Meters');
  await enterReading(page, '5301');
  await openTab(page, 3, 'Meters');
  await enterReading(page, '5302');
  await day.pass(3);
  await goTo(page, 'Sent to the office');
  await page.press('More');
  await page.press('Not sent yet');
  await page.see('0004000103-10Read meterWaits for: New work order');
});

test.each([
  ['corrected', 'waits'],
  ['corrected', 'stands behind it'],
  ['given up', 'waits'],
  ['given up', 'stands behind it'],
])('a refused order number shows, and is %s alone, while the report beside it %s', async (mended, report) => {
  const { day, page, server, table, refuse, openUnsent } = await beginRefusable(app, {
    settings: { seviceerrorreport: String(report !== 'waits') },
  });
  const job = () => table('ServiceAssignment').get(assignment(2));
  const numberOfOrder = () => table('ServiceOrderHead').get(job()?.ServiceOrderHeadID)?.CustomerOrderNumber;
  const before = numberOfOrder();
  refuse('CustomerOrderNumber');
  await openTab(page, 2, 'Details');
  await page.press('Edit');
  await page.enter('Customer order number', 'PO-2');
  await save(page);
  await day.pass(2);
  await page.press('Service report');
  await writeReport(page);
  await day.pass(2);
  await openUnsent('Change customer order number', 2);
  expect(page.text()).toContain(REASON);
  if (mended === 'given up') {
    await page.press('Undo change');
    await answerAll(page);
  } else {
    server.failures.clear();
    await page.enter('Customer order number', 'PO-3');
    await save(page);
  }
  await goHome(page);
  await choose(page, 2, 'Start work');
  await day.pass(5);
  expect([numberOfOrder(), job()?.ServiceErrorSymptomText]).toEqual([
    mended === 'corrected' ? 'PO-3' : before,
    'Words',
  ]);
  expect(page.text(cardOf(page, assignment(2)))).not.toContain('Not sent');
});

test('a refused reading is given up alone, though the machine was read on another job since', async () => {
  const { day, page, server, table, refuse, openUnsent } = await beginRefusable(app);
  refuse('/EquipmentMeter/Update');
  for (const [job, value] of [
    [3, '5301'],
    [2, '5302'],
  ] as const) {
    await openTab(page, job, 'Meters');
    await enterReading(page, value);
    await day.pass(2);
  }
  await openUnsent('Read meter', 2);
  server.failures.clear();
  await page.press('Undo change');
  await answerAll(page);
  await day.pass(5);
  const readings = table('MeterReading').all();
  expect(readings.map((one) => [one.ServiceAssignmentID, one.ReadingValue])).toEqual([[assignment(2), 5302]]);
});

test.each(['corrected', 'given up'])(
  'a refused order shows, and is %s, though a report was written on it',
  async (mended) => {
    const { day, page, server, refuse, tapRow, table } = await beginRefusable(app);
    refuse('/ServiceAssignment/SaveMultiple');
    day.network = async (request, send) => {
      if (request.method === 'POST') await day.device.wait(2_000); // the report is queued before the refusal is heard
      return send(request);
    };
    await makeOrder(page, 'Another leak');
    await day.pass(2);
    await openNewJob(page, 'Another leak', 'Service report');
    await writeReport(page);
    await day.pass(2);
    await page.tap(
      'number of unsent changes',
      () => page.all('.cached-transactions', newCard(page, 'Another leak'))[0],
    );
    await tapRow('New work order', 'Needs your decision');
    await page.see(REASON);
    server.failures.clear();
    if (mended === 'corrected') {
      await page.enter('Description', 'Another big leak');
      await save(page);
    } else {
      await page.press('Delete');
      await answerAll(page);
    }
    await day.pass(5);
    const made = table('ServiceAssignment')
      .all()
      .filter(({ Description }) => String(Description).startsWith('Another'));
    expect(made.map((job) => [job.Description, job.ServiceErrorSymptomText])).toEqual(
      mended === 'corrected' ? [['Another big leak', 'Words']] : [],
    );
  },
);
