// Work that the office withdraws or plans anew while the technician has it.
import type { Script } from 'node:vm';
import { assignment, element } from 'tavrin-server/data/keys';
import { beforeAll, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { answerAll, cardOf, goHome, showCard, tapJob } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

let app: Script;

beforeAll(async () => {
  app = await loadApp();
}, 120_000);

async function tapStatus({ page }: Day, job: number): Promise<void> {
  await showCard(page, job);
  await page.tap('status', () => page.all('button.status', cardOf(page, assignment(job)))[0]);
}
async function choose(day: Day, job: number, step: string): Promise<void> {
  await tapStatus(day, job);
  await day.page.press(step);
  await answerAll(day.page);
}
/** The statuses that an element was given at the office. */
const arrived = ({ server }: Day, job: number) =>
  server.store
    .table('ServiceAssignmentTime')
    .where({ ServiceAssignmentElementID: element(job) })
    .map(({ Status }) => Status);

test.each([false, true])(
  'the status of a job that was planned anew changes once that is confirmed, and arrives (modern look: %s)',
  async (isModern) => {
    const day = await Day.begin(1, app, { isModern });
    await tapStatus(day, 12);
    await day.page.see('planned this job anew');
    await day.page.press('Confirm');
    await day.page.press('Start travel');
    await answerAll(day.page);
    await choose(day, 12, 'Arrive on site');
    await tapJob(day.page, 12);
    await day.page.idle();
    expect(day.page.text()).not.toContain('planned this job anew');
    await goHome(day.page);
    await choose(day, 12, 'Start work');
    await day.pass(2);
    expect(arrived(day, 12)).toEqual(expect.arrayContaining([141, 144, 145]));
  },
);

test('a job that was withdrawn takes no status, and leaves the agenda once that is confirmed', async () => {
  const day = await Day.begin(1, app, {});
  await tapStatus(day, 11);
  await day.page.see('withdrawn');
  await day.page.press('Confirm');
  await day.page.until('end of its card', () => !cardOf(day.page, assignment(11)));
  expect(day.page.named('button', 'Start travel')).toBeUndefined();
});

test('a signature for several jobs comes after the news about each of them', async () => {
  const day = await Day.begin(1, app, {});
  const { page } = day;
  for (const job of [2, 12])
    await page.tap('circle', () => page.all('button.circle', cardOf(page, assignment(job)))[0]);
  await page.tap('signature', () => page.all('#multiple-technician-sign-off')[0]);
  await page.see('planned this job anew');
});
