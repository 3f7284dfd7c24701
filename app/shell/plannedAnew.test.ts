// The office plans a job anew. Once the technician has confirmed that, the server cancels all that it has of the job: what
// was entered for the new version must not be among it.
import type { Script } from 'node:vm';
import { assignment, element } from 'tavrin-server/data/keys';
import { beforeAll, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { answerAll, cardOf, goHome, openTab, printWorkOrder, save, tapJob } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import type { Page } from './testing/day/Page';

const JOB = assignment(3);
const CANCEL = '/Transaction/Cancel';
const [SENT, COMPLETED, CANCELLED] = [2, 3, 6];

let app: Script;
beforeAll(async () => {
  app = await loadApp();
}, 120_000);

async function reportHours(page: Page): Promise<void> {
  await openTab(page, 3, 'Time');
  await page.press('Add');
  await page.pick('Type', 'Labor, hours');
  await page.enter('Labor time', '0.45');
  await save(page);
}

/** Opens a job's card and gives what the app says of it. */
async function hear(page: Page): Promise<string> {
  await tapJob(page, 3);
  const said = (await answerAll(page)).join();
  await goHome(page);
  return said;
}

/** The new requests of the job to the ERP. That takes its time: what it has when a cancellation comes is cancelled. */
function atErp({ server }: Day) {
  const log = server.store.table('ORREXRequestTable');
  const old = new Set(log.all().map(({ PrimaryKey }) => PrimaryKey));
  const requests = () =>
    log.where({ ServiceAssignmentID: JOB }).filter(({ PrimaryKey }) => !old.has(PrimaryKey));
  return {
    statuses: () => requests().map(({ RequestStatus }) => RequestStatus),
    delay(): void {
      for (const { PrimaryKey, RequestStatus } of requests())
        if (RequestStatus === COMPLETED) log.save({ PrimaryKey, RequestStatus: SENT });
    },
  };
}

test.each([
  ['job', 'ServiceAssignment', JOB, 'has replaced operation'],
  ['element', 'ServiceAssignmentElement', element(3), 'planned this job anew'],
] as const)(
  'hours that are entered after the notice of a new %s reach the office, however late the cancellation is',
  async (_, table, PrimaryKey, notice) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      prepare: ({ store }) => void store.table(table).save({ PrimaryKey, NewVersion: 1 }),
    });
    const { page, device, server } = day;
    const erp = atErp(day);
    await day.pass(1);
    device.setConnection('none');
    expect(await hear(page)).toContain(notice);
    await reportHours(page);
    await goHome(page);

    server.failures.order({ on: CANCEL, failure: { kind: 'error', status: 503, text: '' } });
    day.network = (request, send) => {
      if (request.url.includes(CANCEL)) erp.delay();
      return send(request);
    };
    device.setConnection('wifi');
    await day.pass(10);
    expect(page.text(cardOf(page, JOB))).not.toContain('Not sent');
    expect(erp.statuses()).toEqual([COMPLETED]);
  },
);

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
    day.network = async (request, send) => {
      if (request.url.includes(CANCEL)) erp.delay();
      // Nor can the app ask whether the hours have arrived.
      const isLost = isBad && /POST|\/ServiceAssignmentReportedTime\//.test(request.method + request.url);
      if (isLost && hasArrived) await send(request);
      if (isLost) throw new TypeError('lost');
      return send(request);
    };
    await reportHours(page);
    await printWorkOrder(page, 'print1@example.com');
    await goHome(page);
    server.store.table('ServiceAssignment').save({ PrimaryKey: JOB, NewVersion: 1 });
    await page.press('More');
    await page.press('Refresh');
    await device.advance(5_000);
    expect(await hear(page)).toContain('has replaced operation');
    isBad = false;
    await day.pass(10);
    const prints = server.store.table('PrintJob').all();
    expect(prints.filter((job) => JSON.stringify(job).includes('print1@'))).toHaveLength(1);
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
    for (const name of ['Take jobs along offline', 'Download']) await page.press(name);
    await page.see('Done');
    for (const name of ['OK', 'Back']) await page.press(name);
    device.setConnection(connection);
    const card = () => cardOf(page, assignment(2));
    // The notice ends the first check. The second one can be made.
    for (let starts = 0; starts < 2; starts++) {
      await page.tap('status', () => page.all('button.status', card())[0]);
      await page.press('Start work');
      await answerAll(page);
      await device.advance(10_000);
    }
    expect(page.text(card())).toContain('Working');
  },
);
