// What the technician has asked for beside the records of a job, refused and given up by the app's own buttons.
import { StatusType } from 'tavrin-common/common/constants';
import { assignment, element, line } from 'tavrin-server/data/keys';
import { jonas, mara } from 'tavrin-server/data/people';
import { expect, test } from 'vitest';
import {
  answerAll,
  cardOf,
  choose,
  describeRepair,
  goHome,
  openTab,
  refresh,
  save,
  signOff,
  tapStatus,
} from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { beginRefusable } from './testing/day/refusing';

/**
 * Plays days on which the server refuses one request, gives it up, or signs anew, through the
 * app's own buttons, and then reads the server's tables. Each test gets its own story from
 * beginRefusable, while the loaded app is shared. The refusal is ordered before the tap that
 * causes the request, and day.pass lets time go by so that requests go out and answers come back.
 * The table of cases shares one body and varies only the request; the later tests follow a status,
 * work taken away and a signature.
 */
const app = await loadApp();

type Story = Awaited<ReturnType<typeof beginRefusable>>;

/**
 * Taps the first row of job 3's material whose text contains the name, so a name must fit one row
 * only. The default is the line that the cases below delete.
 */
async function openPart({ page }: Story, name = 'SEAL-12'): Promise<void> {
  await openTab(page, 3, 'Material');
  await page.tap('line', () =>
    page.all('[role=tabpanel] li button').find((row) => page.text(row).includes(name)),
  );
  await page.idle();
}
/**
 * Send is pressed only where the page offers it, so the helper serves both the cases that must
 * send by hand and those that need not.
 */
async function deleteSeal(story: Story): Promise<void> {
  await openPart(story);
  await story.page.press('Delete');
  await answerAll(story.page);
  if (story.page.named('button', 'Send')) await story.page.press('Send');
}

test.each<[name: string, on: string, ask: (story: Story) => Promise<void>]>([
  [
    'Give up refused change',
    '/Transaction/Cancel',
    async (story) => {
      // With this state the deletion of the seal is expected to ask for /Transaction/Cancel, and
      // not for the /ServiceLine/Update/Remove of the next case.
      story.table('ServiceLine').save({ PrimaryKey: line(301), ServiceLineNumber: 0 }); // refused when it was made
      await deleteSeal(story);
    },
  ],
  [
    'Delete material',
    '/ServiceLine/Update/Remove',
    async (story) => {
      for (const { PrimaryKey } of story.table('ORREXRequestTable').where({ Key: line(301) }))
        story.table('ORREXRequestTable').remove(PrimaryKey);
      await deleteSeal(story);
    },
  ],
  [
    'Add document',
    'POST /kabro/api/items',
    async ({ page }) => {
      await openTab(page, 3, 'Details');
      await page.press('More');
      await page.press('Attach file');
      await page.attach(new File(['Valve 3'], 'plan.txt', { type: 'text/plain' }));
      await page.enter('Comment', 'Of another pump');
      await page.press('Send');
    },
  ],
  [
    'Delete document',
    '/GUV/Remove',
    async ({ day, page }) => {
      await openTab(page, 3, 'Details');
      // Signing gives the job a document, and the pass that follows gives it time to reach the
      // server before it is deleted.
      await signOff(page);
      await day.pass(1);
      await page.press('Documents');
      await page.press('Delete');
      await page.press('Delete'); // that of its question
    },
  ],
])("a refused '%s' is given up on its job's card, and holds nothing back", async (name, on, ask) => {
  const story = await beginRefusable(app, {
    features: { HandlingMultipleSignatures: true },
    settings: { techtosignoffmultipletimes: 'true' },
  });
  const { day, page, refuse, giveUp, table } = story;
  refuse(on);
  await ask(story);
  await day.pass(1);
  await giveUp(name, 3);
  const sent: string[] = [];
  // Listens only from here on, after the giving up, so the refused attempts are not counted. Every
  // request is still passed on.
  day.network = (request, send) => {
    if (request.method === 'POST') sent.push(request.url);
    return send(request);
  };
  await goHome(page);
  // A line that the office never accepted is deleted, whatever becomes of its request.
  const [key, part] = name === 'Give up refused change' ? [line(302), 'FILTER-3'] : [line(301), 'SEAL-12'];
  await openPart(story, part);
  await page.enter('Remark', 'Later words');
  await save(page);
  if (page.named('button', 'Send')) await page.press('Send');
  await goHome(page);
  await page.press('More');
  // A request that was still kept as failed would go out again here and turn up in the list
  // checked at the end.
  await page.press('Send failed changes again');
  await answerAll(page);
  await day.pass(2);
  expect(table('ServiceLine').get(key)).toMatchObject({ Remark: 'Later words' });
  // The list holds bare URLs, so the method is cut off: 'POST /kabro/api/items' is looked for as
  // '/kabro/api/items'.
  expect(sent.filter((url) => url.includes(on.replace('POST ', '')))).toEqual([]);
});

test('a status that the server refuses for good is given up, and those after it arrive', async () => {
  const { day, page, server, table, refuse, giveUp } = await beginRefusable(app);
  const start = async () => {
    await goHome(page);
    await choose(page, 5, 'Start work');
    await day.pass(1);
  };
  const status = () => table('ServiceAssignmentElement').get(element(5))?.Status;
  refuse('UpdateMultiple/Status');
  const before = status();
  await start();
  await giveUp('Start work', 5);
  // Lifted only after the giving up. The unchanged status after the next pass then shows that the
  // first tap is not delivered late, and the second start can succeed.
  server.failures.clear();
  await day.pass(1);
  expect(status()).toBe(before);
  await start();
  expect(status()).toBe(StatusType.WorkStarted);
});

test('work that was taken away and given back is reported, though the office refused to hear that its loss was seen', async () => {
  const { day, page, server, table, refuse, giveUp } = await beginRefusable(app, {
    settings: { seviceerrorreport: 'false' },
  });
  refuse('/K8DeallocationHistory/Confirm');
  const taken = table('DeallocatedWork').save({
    ...{ PrimaryKey: server.newId(), ServiceAssignmentID: assignment(2), OrderNumber: '0004000102' },
    ...{ ServiceAssignmentElementID: element(2), TransactionDATE: day.device.now, CRMUserID: mara },
  });
  // Taking the job away needs both writes: the row that tells of the loss, and the element's new
  // owner. Both are undone below once the loss has been seen.
  table('ServiceAssignmentElement').save({ PrimaryKey: element(2), CRMUserID: jonas });
  await refresh(day);
  await answerAll(page);
  expect(cardOf(page, assignment(2))).toBeUndefined();
  table('DeallocatedWork').remove(taken.PrimaryKey);
  table('ServiceAssignmentElement').save({ PrimaryKey: element(2), CRMUserID: mara });
  await refresh(day);
  await answerAll(page);
  await openTab(page, 2, 'Service report');
  await page.press('Edit');
  await describeRepair(page, 'Words');
  await save(page);
  // Names the confirmation, not the report saved just before. Giving it up must leave the words of
  // that report to be sent.
  await giveUp('Confirm that a job was taken back', 2);
  await page.press('More');
  await page.press('Send all');
  await day.pass(2);
  expect(table('ServiceAssignment').get(assignment(2))).toMatchObject({ ServiceErrorSymptomText: 'Words' });
});

test('a refused signature says why among the documents and before the work is completed, and the next one replaces it', async () => {
  const settings = { customersignaturemandatory: 'false' };
  const { day, page, table, refuse } = await beginRefusable(app, { settings });
  // Refuses a single time, so the second signature of the loop gets through.
  refuse('POST /kabro/api/items', 1);
  const saysWhy = () => page.text().includes('Not like that');
  for (const isRefused of [true, false]) {
    await openTab(page, 4, 'Details');
    await signOff(page);
    await day.pass(1);
    await page.press('Documents');
    await page.idle();
    expect(saysWhy()).toBe(isRefused);
    await goHome(page);
    await tapStatus(page, 4, 'Sign off the job');
    await page.idle();
    expect(saysWhy()).toBe(isRefused);
    // The refused signature brings up a question that is left with No; without it the dialog is
    // left with Cancel.
    await page.press(isRefused ? 'No' : 'Cancel');
  }
  await page.press('More');
  await page.press('Send failed changes again');
  await day.pass(2);
  // Two documents here would mean that the refused signature was sent again beside its successor.
  expect(table('ServiceAssignmentDocument').where({ ServiceAssignmentID: assignment(4) })).toHaveLength(1);
});
