// A tablet shows the app in a part of its screen, whose width changes at any time.
import { timeReport } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { goTo, save } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';

const app = await loadApp();
const begin = () => Day.begin(1, app, { screen: 'tablet', isModern: true });

test('an edit in the time log goes on in a window that is narrowed meanwhile', async () => {
  const { page, server } = await begin();
  await goTo(page, 'Time Log');
  await page.press('Edit');
  // The entry reads as hours and minutes: 1.45 is 1 hour 45 minutes, stored as 1 + 45/60 = 1.75
  // hours.
  await page.enter('Travel time', '1.45');
  // The edit is still unsaved here, so the typed value has to survive the change of layout.
  await page.resize(500);
  await save(page);
  const report = server.store.table('ServiceAssignmentReportedTime').get(timeReport(1));
  expect(report?.TravelTimeHrs).toBe(1.75);
});

test('a window that is widened shows a customer beside their list', async () => {
  const { page } = await begin();
  await page.resize(500);
  await goTo(page, 'Customers');
  await page.see('Bright Foods');
  // Nothing is tapped after the resize: the customer's details must appear through the widening
  // alone.
  await page.resize(900);
  await page.see('Customer number');
});
