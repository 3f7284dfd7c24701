// The office replaces or withdraws a job while the ERP is still at work on what was reported on it. Once somebody confirms that,
// the server cancels what it has of the job; what was reported has to arrive all the same, and only once.
import { assignment, element, line } from 'tavrin-server/data/keys';
import { statusList } from 'tavrin-server/data/statusFlow';
import { ask, basic } from 'tavrin-server/testing/ask';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import {
  answerAll,
  describeRepair,
  goHome,
  openTab,
  refresh,
  reportHours,
  save,
  tapJob,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const JOB = assignment(3);
const [SENT, COMPLETED, FAILED, CANCELLED] = [2, 3, 4, 6];
const app = await loadApp();

const begin = () =>
  Day.begin(1, app, {
    screen: 'tablet',
    prepare({ store }) {
      const log = store.table('ORREXRequestTable');
      for (const { PrimaryKey } of log.all()) log.remove(PrimaryKey);
      store
        .table('ServiceAssignmentElement')
        .save({ PrimaryKey: element(104), Status: statusList.Cancelled });
      store.table('ServiceAssignmentElement').save({ PrimaryKey: element(105), NewVersion: 0 });
    },
  });

async function reportOnJob({ page }: Day): Promise<void> {
  await openTab(page, 3, 'Time');
  await reportHours(page, '0.45');
}
async function openRow({ page }: Day, tab: string, words: string): Promise<void> {
  await openTab(page, 3, tab);
  const rows = () => page.all('[data-row] button');
  await page.tap('row', () => rows().find((row) => page.text(row).includes(words)));
}
async function correctHours(day: Day, from = 45, to = 50): Promise<void> {
  await openRow(day, 'Time', `${from} min`);
  await day.page.enter('Labor time', `0.${to}`);
  await save(day.page);
}
async function deleteHours(day: Day, minutes = 45): Promise<void> {
  await openRow(day, 'Time', `${minutes} min`);
  await day.page.press('Delete');
  await answerAll(day.page);
}
async function send(day: Day): Promise<void> {
  await day.page.press('Send');
  await day.pass(2);
  await goHome(day.page);
}
const logOf = ({ server }: Day) => server.store.table('ORREXRequestTable');
const requestsOf = (day: Day) => logOf(day).where({ ServiceAssignmentID: JOB });
const statusesOf = (day: Day) => requestsOf(day).map(({ RequestStatus }) => RequestStatus);
/** A request, the last one if not said otherwise, is not decided yet, or was refused. */
function leaveOpen(day: Day, RequestStatus = SENT, index = -1): void {
  logOf(day).save({ PrimaryKey: String(requestsOf(day).at(index)?.PrimaryKey), RequestStatus });
}

async function beginWithOpenHours(): Promise<Day> {
  const day = await begin();
  await reportOnJob(day);
  await send(day);
  leaveOpen(day);
  return day;
}

const REPORTS = {
  'new hours': reportOnJob,
  async 'a correction of accepted hours'(day: Day) {
    await reportOnJob(day);
    await send(day);
    await correctHours(day);
  },
  async 'the used quantity of a planned part'({ page }: Day) {
    await openTab(page, 3, 'Material');
    await page.tap('row', () => page.all(`[data-row="${line(302)}" i] button`)[0]);
    await page.enter('Used', '1');
    await save(page);
  },
};
const CHANGES = {
  'plans the job anew': ({ server }: Day) =>
    server.store.table('ServiceAssignment').save({ PrimaryKey: JOB, NewVersion: 1 }),
  'gives the job a new element': ({ server }: Day) =>
    server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(3), NewVersion: 1 }),
  'withdraws the job': ({ server }: Day) =>
    server.store.table('ServiceAssignment').save({ PrimaryKey: JOB, Status: 98 }),
};

async function hearOfIt(day: Day): Promise<void> {
  const { page } = day;
  await refresh(day);
  await tapJob(page, 3);
  await page.see('Confirm');
  await answerAll(page);
  await goHome(page);
  await day.pass(10);
}

test.each(
  Object.entries(REPORTS).flatMap(([what, enter]) =>
    Object.entries(CHANGES).map(([change, make]) => [what, change, enter, make] as const),
  ),
)('%s reaches the ERP, though the office %s', async (_what, _change, enter, make) => {
  const day = await begin();
  await enter(day);
  await send(day);
  leaveOpen(day);
  make(day);
  await hearOfIt(day);
  expect(statusesOf(day).filter((status) => status !== COMPLETED)).toEqual([]);
});

test.each([
  ['never arrive', false],
  ['arrive, and their answers are lost', true],
])('hours reach the ERP once, though requests %s', async (_, hasArrived) => {
  const day = await beginWithOpenHours();
  CHANGES['plans the job anew'](day);
  const heard: string[] = [];
  const lost = new Set<string>();
  day.network = async (request, post) => {
    const { method, url } = request;
    const isLost = method === 'POST' && /Transaction.(Cancel|Resend)/.test(url) && !lost.has(url);
    if (isLost) lost.add(url);
    if (!isLost || hasArrived) heard.push(new URL(url).pathname);
    const answer = isLost && !hasArrived ? undefined : await post(request);
    if (isLost || !answer) throw new TypeError('lost');
    return answer;
  };
  await hearOfIt(day);
  expect(lost.size).toBe(2);
  expect(heard.filter((path) => path.endsWith('/Resend'))).toHaveLength(1);
  expect(statusesOf(day)).toEqual([COMPLETED]);
});

test('hours whose answer was lost reach the ERP once, though the cancellation needs two tries', async () => {
  const day = await begin();
  let isBad = true;
  day.network = async (request, post) => {
    const isLost = isBad && request.method === 'POST' && request.url.includes('/REST/');
    const isCancellation = request.url.includes('/Transaction/Cancel');
    if (isLost && isCancellation) isBad = false;
    if (!isLost || !isCancellation) {
      const answer = await post(request);
      if (!isLost) return answer;
    }
    throw new TypeError('lost');
  };
  await reportOnJob(day);
  await day.page.press('Send');
  await day.pass(2);
  await goHome(day.page);
  leaveOpen(day);
  CHANGES['plans the job anew'](day);
  await hearOfIt(day);
  expect(statusesOf(day)).toEqual([CANCELLED, COMPLETED]);
});

test.each([
  [
    'a deletion',
    /Remove/,
    async (day: Day) => {
      await reportOnJob(day);
      await send(day);
      await deleteHours(day);
    },
    [COMPLETED, COMPLETED],
  ],
  [
    'notes',
    /Notebook/,
    async ({ page }: Day) => {
      await openTab(page, 3, 'Service report');
      await page.press('Edit');
      await describeRepair(page, 'Seal changed');
      await save(page);
    },
    [CANCELLED, COMPLETED],
  ],
])('%s whose answer was lost reaches the ERP once', async (_, on, enter, statuses) => {
  const day = await begin();
  let [isBad, posts] = [true, 0];
  day.network = async (request, post) => {
    if (request.url.includes('/Transaction/Cancel')) isBad = false;
    const isLost = isBad && request.method !== 'GET' && on.test(request.url);
    if (!isLost) return post(request);
    if (!posts++) await post(request);
    throw new TypeError('lost');
  };
  await enter(day);
  await send(day);
  leaveOpen(day);
  CHANGES['plans the job anew'](day);
  await hearOfIt(day);
  expect(statusesOf(day)).toEqual(statuses);
});

test.each([
  ['corrected', SENT, correctHours, ['Cancel', 'Resend', 'Update']],
  ['deleted', SENT, deleteHours, ['Cancel', 'Resend', 'Remove']],
  ['deleted as refused', FAILED, deleteHours, ['Cancel', 'Cancel', 'Remove']],
])(
  'requests leave in order when hours are %s while the cancellation waits',
  async (_, status, change, paths) => {
    const day = await begin();
    await reportOnJob(day);
    await send(day);
    leaveOpen(day, status);
    CHANGES['plans the job anew'](day);
    let isBad = true;
    const heard: string[] = [];
    day.network = (request, post) => {
      if (request.method === 'GET') return post(request);
      if (isBad) throw new TypeError('lost');
      const [, name] = /(Cancel|Resend|Update|Remove)(\?|$)/.exec(request.url) ?? [];
      if (name) heard.push(name);
      return post(request);
    };
    await hearOfIt(day);
    await change(day);
    await goHome(day.page);
    isBad = false;
    await day.pass(10);
    expect(heard).toEqual(paths);
  },
);

test('results of an inspection that was replaced too stay cancelled', async () => {
  const day = await begin();
  await openRow(day, 'Inspection', 'Noises');
  await day.page.enter('Remark', 'At noon');
  await save(day.page);
  await send(day);
  leaveOpen(day);
  CHANGES['plans the job anew'](day);
  day.server.store.table('ServiceAssignmentElement').save({ PrimaryKey: element(103), NewVersion: 1 });
  await hearOfIt(day);
  expect(statusesOf(day)).toEqual([CANCELLED]);
});

test('hours that the ERP has refused can be corrected after the job was planned anew', async () => {
  const day = await begin();
  await reportOnJob(day);
  await send(day);
  const [hours] = day.server.store.table('ServiceAssignmentReportedTime').where({ LaborRunTimeHrs: 0.75 });
  const refused = { PrimaryKey: String(hours?.PrimaryKey), LaborRunTimeHrs: 13, TimeSuffix: null };
  day.server.store.table('ServiceAssignmentReportedTime').save(refused);
  leaveOpen(day, FAILED);
  CHANGES['plans the job anew'](day);
  await hearOfIt(day);
  expect(statusesOf(day)).toEqual([FAILED]);
});

test.each([
  ['correction', (day: Day) => correctHours(day, 50, 55)],
  ['deletion', (day: Day) => deleteHours(day, 50)],
])('a refused correction of hours stays behind once a later %s was taken', async (_, changeAgain) => {
  const day = await begin();
  await reportOnJob(day);
  await send(day);
  await correctHours(day);
  await send(day);
  await changeAgain(day);
  await send(day);
  leaveOpen(day, FAILED, 1);
  CHANGES['plans the job anew'](day);
  await hearOfIt(day);
  expect(statusesOf(day)).toEqual([COMPLETED, CANCELLED, COMPLETED]);
});

test('hours reach the ERP though a colleague has confirmed first that the job was withdrawn', async () => {
  const day = await beginWithOpenHours();
  CHANGES['withdraws the job'](day);
  await refresh(day);
  await day.pass(1);
  const cancel = `POST /REST/Transaction/Cancel?ServiceAssignmentID=${JOB}`;
  await ask(day.server, cancel, { Authorization: basic('jberg') });
  await tapJob(day.page, 3);
  await answerAll(day.page);
  await goHome(day.page);
  await day.pass(10);
  expect(statusesOf(day)).toEqual([COMPLETED]);
});

test('the ERP hears of new hours before their correction, whose answer was lost', async () => {
  const day = await beginWithOpenHours();
  let isBad = true;
  day.network = (request, post) => {
    if (request.url.includes('/Transaction/Cancel')) isBad = false;
    if (isBad && request.method !== 'GET') throw new TypeError('lost');
    return post(request);
  };
  await correctHours(day);
  await send(day);
  CHANGES['plans the job anew'](day);
  await hearOfIt(day);
  const kinds = requestsOf(day).map(({ TransactionType, RequestStatus }) => [TransactionType, RequestStatus]);
  expect(kinds).toEqual([
    [36, COMPLETED],
    [37, COMPLETED],
  ]);
});

test('a colleague who confirms the new plan first takes nothing of the technician with it', async () => {
  const day = await beginWithOpenHours();
  CHANGES['plans the job anew'](day);
  const cancel = `POST /REST/Transaction/Cancel?ServiceAssignmentID=${JOB}&NewVersion=true`;
  await ask(day.server, cancel, { Authorization: basic('jberg') });
  await day.pass(1);
  expect(day.server.store.table('ServiceAssignment').get(JOB)?.NewVersion).toBe(0);
  expect(statusesOf(day)).toEqual([SENT]);
});

test.each([
  ['refuses a quantity, and has booked the one before', FAILED, undefined, 1, 2],
  ['is still at work on a quantity, and has booked the one before', SENT, undefined, 1, 2],
  ['refuses a quantity whose remark waits, and has booked the one before', FAILED, 'waits', 1, 2],
  ['refuses a remark, and has booked the quantity', FAILED, 'is sent', 3, 0],
])(
  'a used part counts once on a job that is planned anew while the office %s',
  async (_, status, remark, ReportedQty, left) => {
    const day = await begin();
    const { page, server } = day;
    const lines = server.store.table('ServiceLine');
    lines.save({ PrimaryKey: line(304), Qty: 9, LineStatus: 20, UsedQty: 0, ReportedQty: 0 });
    const enter = async (field: string, text: string) => {
      await openRow(day, 'Material', 'OIL-1');
      await page.enter(field, text);
      await save(page);
    };
    for (const quantity of ['1', '3']) {
      await enter('Used', quantity);
      await send(day);
    }
    if (remark) await enter('Remark', 'Words');
    await (remark === 'is sent' ? send(day) : goHome(page));
    leaveOpen(day, status);
    lines.save({ PrimaryKey: line(304), ReportedQty });
    CHANGES['plans the job anew'](day);
    await hearOfIt(day);
    expect(statusesOf(day).filter((each) => each !== COMPLETED)).toEqual([]);
    expect(lines.get(line(304))?.UsedQty).toBe(left);
  },
);
