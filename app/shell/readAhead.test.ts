// Jobs that the device has read ahead, that the office then changes, and that are opened without a network.
import { assignment, element, elementValue } from 'tavrin-server/data/keys';
import { mara } from 'tavrin-server/data/people';
import { statusList } from 'tavrin-server/data/statusFlow';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { typedFieldsIn } from './testing/day/fields';
import { answerAll, choose, goHome, openTab, refresh, reportHours, tapJob } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { beginRefusable, REASON } from './testing/day/refusing';

const app = await loadApp();

type Prepare = NonNullable<Parameters<typeof Day.begin>[2]>['prepare'];
/** Lets the device read the jobs ahead, lets the office work, and goes to the basement half an hour later. */
async function afterChange(work: (day: Day) => unknown, prepare?: Prepare): Promise<Day> {
  const day = await Day.begin(1, app, { screen: 'tablet', prepare });
  await day.pass(5);
  await work(day);
  await refresh(day, 2);
  await tapJob(day.page, 2);
  await answerAll(day.page);
  await day.pass(2);
  await goHome(day.page);
  await day.pass(30);
  day.device.setConnection('none');
  return day;
}

test('a job that is planned anew takes its repair notes in the basement', async () => {
  const { page } = await afterChange(({ server }) => {
    const elements = server.store.table('ServiceAssignmentElement');
    // The old element is copied before it is removed, since its other fields go into the new one.
    // The new values stand behind the spread and therefore win, so the job keeps its element
    // number 2 but has another key, 772.
    const before = { PrimaryKey: element(2), ...elements.get(element(2)) };
    elements.remove(element(2)); // the demo's agenda names the element that was stored first
    elements.save({ ...before, PrimaryKey: element(772), ElementNumber: 2, CRMUserID: mara });
  });
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  const notes = await page.until('notes', () =>
    page.all('textarea').find((field) => page.isCalled(field, 'Repair notes')),
  );
  expect([notes.matches(':disabled, [readonly]'), page.text().includes('could not be read')]).toEqual([
    false,
    false,
  ]);
});

test('a job that gets another machine has its meters in the basement', async () => {
  const { page } = await afterChange(({ server }) => {
    const jobs = server.store.table('ServiceAssignment');
    // Only the two machine fields of job 2 are replaced, by those of job 4, so the job itself
    // keeps its key and its place in the agenda.
    const other = jobs.get(assignment(4));
    jobs.save({
      PrimaryKey: assignment(2),
      EquipmentID: other?.EquipmentID,
      MainEquipmentID: other?.MainEquipmentID,
    });
  });
  await openTab(page, 2, 'Meters');
  expect(page.text()).not.toContain('not on the device');
});

const { CancelledNotification } = statusList;
const [OLD, NEW] = [elementValue(992), elementValue(993)];

test('an inspection that is made in the basement is that of the version that was confirmed above', async () => {
  const day = await afterChange(
    ({ server }) => {
      const values = server.store.table('ServiceAssignmentElementValue');
      // The copy has to be saved before OLD is removed, because it is made from that row.
      // Afterwards the same answer exists under NEW only, and the job names version 1 while the
      // inspection was prepared with version 0.
      values.save({ ...values.get(OLD), PrimaryKey: NEW });
      values.remove(OLD);
      server.store.table('ServiceAssignment').save({ PrimaryKey: assignment(2), NewVersion: 1 });
    },
    ({ store }) => {
      const elements = store.table('ServiceAssignmentElement');
      const inspection = { ServiceAssignmentID: assignment(2), Status: 140, NewVersion: 0 };
      elements.save({ ...elements.get(element(103)), PrimaryKey: element(902), ...inspection });
      const values = store.table('ServiceAssignmentElementValue');
      const ofJob = { ServiceAssignmentElementID: element(902) };
      values.save({ ...values.get(elementValue(302)), PrimaryKey: OLD, ...ofJob });
    },
  );
  const { page, device, server } = day;
  await openTab(page, 2, 'Inspection');
  await page.press('Edit');
  await page.type(typedFieldsIn(page).at(-1) as HTMLInputElement, 'Quiet');
  await page.press('Save');
  await answerAll(page);
  device.setConnection('wifi');
  await page.press('Send');
  await answerAll(page);
  await day.pass(5);
  // The word was typed without a network and sent later. It has to stand in the row NEW, since OLD
  // no longer exists on the server.
  expect(server.store.table('ServiceAssignmentElementValue').get(NEW)?.ReportedValue).toBe('Quiet');
});

test.each([false, true])(
  'the basement hears once that an inspection of the safety check was called off (remarks: %s)',
  async (AllowRemarksAgainstSafetyCheckTasks) => {
    const day = await Day.begin(1, app, {
      screen: 'tablet',
      features: { AllowRemarksAgainstSafetyCheckTasks },
      prepare: ({ store }) =>
        store
          .table('ServiceAssignmentElement')
          .save({ PrimaryKey: element(102), Status: CancelledNotification }),
    });
    await day.pass(5);
    day.device.setConnection('none');
    const asked: string[] = [];
    for (const step of ['Start work', 'Pause work', 'Start work']) {
      asked.push(...(await choose(day.page, 2, step)));
      await day.pass(1);
    }
    // Work is started twice in the three steps, so a notice that came with each start would be
    // counted twice here.
    expect(asked.filter((question) => question.includes('called off'))).toHaveLength(1);
  },
);

/**
 * Gives the part of a day's options that orders a failure as the server wakes up. It is ordered
 * for every matching request, so a test that needs the answers later has to clear the failures
 * itself.
 */
const refusing = (on: string, record?: string): { wakeUp(day: Day): void } => ({
  wakeUp: ({ server }) =>
    server.failures.order({
      on,
      record,
      times: 'always',
      failure: { kind: 'error', status: 500, text: 'No' },
    }),
});

test.each([
  'also of a job whose lists could not be read at first',
  'though the first answer for each layout is lost',
])('the basement knows why hours were refused, %s', async (what) => {
  const lists = refusing('/Filter/GetFilterContent', assignment(3));
  const { day, page, server, refuseNext } = await beginRefusable(app, lists);
  await day.pass(1);
  server.failures.clear();
  refuseNext('ServiceAssignmentReportedTime');
  await openTab(page, 3, 'Time');
  await reportHours(page, '3');
  await page.press('Send');
  await answerAll(page);
  const lost = new Set<string>();
  if (what.startsWith('though'))
    day.network = (request, send) => {
      // Each layout address that does not end in 0001 fails once. The first request finds its
      // address absent from the set, is noted and rejected; the second finds it there and is sent.
      const isFirst = /FilterLayout(?!.*0001$)/.test(request.url) && !lost.has(request.url);
      lost.add(request.url);
      return isFirst ? Promise.reject(new TypeError('Failed to fetch')) : send(request);
    };
  await goHome(page);
  await day.pass(2);
  day.device.setConnection('none');
  await openTab(page, 3, 'Time');
  await page.see(REASON);
});

test('the list of hours is in the basement when the server refuses to give the hours otherwise', async () => {
  const hours = refusing('/ServiceAssignmentReportedTime/GetList');
  const day = await Day.begin(1, app, { screen: 'tablet', ...hours });
  await day.pass(5);
  day.device.setConnection('none');
  await openTab(day.page, 3, 'Time');
  await day.page.see('The gate log says half an hour.');
});
