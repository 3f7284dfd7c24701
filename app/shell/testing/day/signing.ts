// What the technician signs, prints and deletes on the jobs on which work has begun.
import { assignment } from 'tavrin-server/data/keys';
import type { StoredRecord } from 'tavrin-server/store/Table';
import type { Day } from './Day';
import { answerAll, openTab, printWorkOrder, saveButton, shownJobs } from './hands';

const JOBS = [3, 4];
/** A signature is a picture at the document server, and the document that ties it to its job. */
const PARTS = ['Document', 'ServiceAssignmentDocument'] as const;
const TOLD_MS = 3_000;

async function openJob(day: Day): Promise<number> {
  const { page } = day;
  const job = day.pickJob(shownJobs(page).filter((each) => JOBS.includes(each)));
  await openTab(page, job, 'Details');
  // What was typed when the app was killed is there again once the server has answered. It is given up.
  await page.until("job's buttons", () => page.named('button', 'More') ?? saveButton(page));
  if (saveButton(page)) {
    await page.press('Cancel');
    await answerAll(page);
  }
  return job;
}
const withWords = ({ server }: Day, table: (typeof PARTS)[number] | 'PrintJob', words: string) =>
  server.store
    .table(table)
    .all()
    .filter((record) => JSON.stringify(record).includes(words));

/** Whether the office finds the record among those of the job. The document server knows a job by its numbers. */
export function isFiledUnder({ server: { store } }: Day, job: number): (record: StoredRecord) => boolean {
  const own = store.table('ServiceAssignment').get(assignment(job));
  const order = store.table('ServiceOrderHead').get(own?.ServiceOrderHeadID);
  const numbers = { WO_Number: order?.OrderNumber, WO_OpNum: own?.ServiceAssignmentNumber };
  return ({ attributes, ServiceAssignmentID }) =>
    Array.isArray(attributes)
      ? Object.entries(numbers).every(([name, value]) =>
          attributes.some((one) => one.name === name && one.value === value),
        )
      : ServiceAssignmentID === assignment(job);
}

export async function signJob(day: Day): Promise<void> {
  const { page, dice } = day;
  const words = `signature ${day.nextNumber()}.`;
  const isOfJob = isFiledUnder(day, await openJob(day));
  await page.press('More');
  const isCustomer = dice.chance(0.3);
  await page.press(isCustomer ? 'Customer signature' : 'Technician signature');
  await page.enter(isCustomer ? 'Signed by' : 'Comment', words);
  await page.sign();
  const deeds = PARTS.map((part) =>
    day.begins({
      what: `${part} of ${words}`,
      timesAtOffice: () => withWords(day, part, words).filter(isOfJob).length,
    }),
  );
  await page.press('OK');
  await answerAll(page);
  for (const deed of deeds) deed.keep();
}

/** Deletes one of the technician's signatures, which must not be at the office in the end. */
export async function deleteSignature(day: Day): Promise<void> {
  const { page, dice, device } = day;
  await openJob(day);
  await page.press('Documents');
  await device.advance(TOLD_MS);
  const rows = page.all('li').filter((row) => /signature \d+\..*Delete/.test(page.text(row)));
  if (!rows.length) return;
  const row = dice.pick(rows);
  const [words = ''] = /signature \d+\./.exec(page.text(row)) ?? [];
  await page.tap(`deletion of ${words}`, () => page.all('button', row).at(-1));
  for (const deed of day.deeds) if (deed.what.endsWith(`of ${words}`)) deed.isKept = false;
  const left = () => PARTS.map((part) => withWords(day, part, words).length);
  const isGone = () => left().every((count) => !count);
  const whole = {
    what: `${words} is whole or gone`,
    timesAtOffice: () => Number(isGone() || left().every(Boolean)),
  };
  day.begins(whole).keep();
  const deed = day.begins({ what: `deletion of ${words}`, timesAtOffice: () => Number(isGone()) });
  await page.tap('its question', () => page.all('.is-asking .is-delete')[0]);
  await device.advance(TOLD_MS);
  if (device.isRunning && !page.text(page.body).includes('Deleting failed')) deed.keep();
}

export async function printJob(day: Day): Promise<void> {
  const isOfJob = isFiledUnder(day, await openJob(day));
  const email = `print${day.nextNumber()}@example.com`;
  const deed = day.begins({
    what: email,
    mayBeLost: true,
    timesAtOffice: () => withWords(day, 'PrintJob', email).filter(isOfJob).length,
  });
  const told = await printWorkOrder(day.page, email);
  if (!told.some((words) => words.includes('could not be sent'))) deed.keep();
}
