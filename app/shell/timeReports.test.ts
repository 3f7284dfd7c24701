// What the app makes of a time report besides what was typed, by its own buttons.
import type { Script } from 'node:vm';
import { assignment, timeReport } from 'tavrin-server/data/keys';
import { beforeAll, expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { answerAll, cardOf, openTab, save } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

let app: Script;
beforeAll(async () => {
  app = await loadApp();
}, 120_000);

test('travel that becomes labour needs hours of labour, and no longer counts as travel', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await openTab(page, 3, 'Time');
  await page.press('41 - Travel, hours');
  await page.pick('Type', 'Labor, hours');
  await page.press('Save');
  expect(await answerAll(page)).toEqual([expect.stringContaining('should not be equal to zero')]);
  await page.enter('Labor time', '2.30');
  await save(page);
  await day.pass(2);
  expect(server.store.table('ServiceAssignmentReportedTime').get(timeReport(1))).toMatchObject({
    TimeReportLineType: 31,
    LaborRunTimeHrs: 2.5,
    TravelTimeHrs: null,
  });
});

test('work that is taken up again in the minute in which it was stopped is proposed from then on', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet', settings: { usehourfortimereporting: 'false' } });
  const { page } = day;
  const change = async (status: string): Promise<void> => {
    await page.tap('status', () => page.all('button.status', cardOf(page, assignment(2)))[0]);
    await page.press(status);
    await answerAll(page);
  };
  for (const status of ['Start travel', 'Arrive on site', 'Start work']) await change(status);
  await day.pass(30);
  for (const status of ['Stop work', 'Start work']) await change(status);
  await day.pass(20);
  await openTab(page, 2, 'Time');
  await page.press('Add');
  await page.see('8:30 AM');
  expect(page.text()).toMatch(/Start\D+5, 2026 8:30 AM\D+5, 2026 8:50 AM/);
});

test('work that takes the place of other work ends that when it begins, and not before its start is certain', async () => {
  const day = await Day.begin(1, app, {
    screen: 'tablet',
    settings: { autoreporttime: 'true', AllowParallelOperation: '2' },
  });
  const { page } = day;
  const card = (job: number) => cardOf(page, assignment(job));
  async function choose(job: number, status: string): Promise<void> {
    await page.tap('status', () => page.all('button.status', card(job))[0]);
    await page.press(status);
  }
  await choose(2, 'Start travel');
  await answerAll(page);
  await day.pass(180);
  await choose(1, 'Start travel');
  await page.press('Yes');
  await page.press('Cancel');
  await page.idle();
  expect(page.text(card(2))).toContain('Travelling');

  await choose(1, 'Start travel');
  await page.press('Yes');
  await page.pick('Hour', '10');
  await answerAll(page);
  await openTab(page, 2, 'Time');
  await page.see('8:00 AM | January 5, 2026 10:0');
});
