/*
 * Plays two stories on a tablet, each with a device and servers of its own. One reports on and
 * signs for several jobs at once and removes a part; the other visits the lookup screens and
 * corrects a refused report. The steps work in the app's window, while the results are polled at
 * the servers, since they may arrive after the screen has moved on. Helpers that open a job also
 * leave it, so the next step starts from the agenda. The device's faults are checked last, to
 * cover the whole story.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { expectAccessible, see } from './testing/accessible';
import { officeView } from './testing/atTheOffice';
import { acceptTime, enter, goTo, openTab, press } from './testing/hands';
import { describeRepair, save, sign } from './testing/inJob';
import { leaveJob, openJob, selectJobs } from './testing/onAgenda';
import { expectHome } from './testing/signIn';
import { firstSignIn } from './testing/story';

// What the demo shows beside the day of job 2, on a tablet that is online.

async function lookAtAgendaAndJob(page: Page): Promise<void> {
  for (const name of ['Today', 'Tomorrow']) await page.getByRole('heading', { name, exact: true }).waitFor();
  await expectAccessible(page);
  await openJob(page, 2);
  // The same button name occurs on several cards, so each is sought within the card that has the
  // text. `waitFor` fails if more than one button matches.
  for (const [text, link] of [
    ['0004000102 | 10', 'Show on map'],
    ['Northgate Dairy', 'Show on map'],
    ['+1 555 0111', 'Call'],
    ['PUMP-70 | P-7', 'Show on map'],
  ])
    await page
      .locator('.entity-card')
      .filter({ hasText: text })
      .getByRole('button', { name: link })
      .waitFor();
  await leaveJob(page);
}

async function removeTheHoist(page: Page): Promise<void> {
  await openJob(page, 9);
  await press(page, 'View installed parts');
  await see(page, 'HOIST-5 | HO-0501');
  await press(page, 'More: 010 | Hoist');
  await press(page, 'Remove');
  await see(page, 'Readings of parts');
  // The removal cannot be saved before the reading is entered. The wait proves that, so it has to
  // come before `enter`.
  await page.getByRole('button', { name: 'Save', disabled: true }).waitFor();
  await enter(page, 'Operating hours', '1300');
  await press(page, 'Save');
  await page.getByRole('combobox', { name: 'Date' }).click();
  await acceptTime(page, 'Date');
  await save(page);
  await see(page, 'CRANE-20 | CR-2001');
  // The list of parts is still open here and has to be closed before `leaveJob` can go back.
  await page
    .getByRole('dialog', { name: 'Installed parts' })
    .getByRole('button', { name: 'Close' })
    .first()
    .click();
  await leaveJob(page);
}

async function lookThingsUp(page: Page): Promise<void> {
  await goTo(page, 'Customers');
  await see(page, 'Northgate Dairy');
  await goTo(page, 'Van Inventory');
  await see(page, 'BEARING-9');
  await goTo(page, 'Equipment');
  await page.getByText('PUMP-70 | P-7').click();
  await see(page, 'TAG-0007');
  await openTab(page, 'Service history');
  // The entries may come after the tab opens, so their number is polled until there are at least
  // two.
  await expect
    .poll(() => page.getByRole('tabpanel', { name: 'Service history' }).getByRole('listitem').count())
    .toBeGreaterThan(1);
  await expectAccessible(page);
}

test('several jobs at once, and a part taken from a crane', async () => {
  const { page, device, servers } = await firstSignIn({ screen: 'tablet', isWatched: true });
  await lookAtAgendaAndJob(page);

  // The ticks belong to the classic look, so this story does not ask for the modern one.
  await selectJobs(page, 1, 2);
  await expectAccessible(page);
  await press(page, 'Service report');
  await describeRepair(page, 'Oil and seal changed.');
  await expectAccessible(page);
  await press(page, 'Save');
  await expectHome(page);
  // One saved report has to arrive at both jobs. Further fields are ignored, but `notes` must hold
  // exactly this one text.
  for (const job of [1, 2])
    await expect
      .poll(async () => (await officeView(servers, job)).report)
      .toMatchObject({ symptom: 'Leak', action: 'Part changed', notes: ['Oil and seal changed.'] });

  await selectJobs(page, 4, 5);
  await press(page, 'Customer signature');
  await sign(page, 'Ann Dale');
  for (const job of [4, 5])
    await expect
      .poll(async () => (await officeView(servers, job)).signatures)
      .toEqual(['Customer Signature: Ann Dale']);

  await removeTheHoist(page);
  await expect.poll(() => servers.records('AsBuiltRemoveInstall')).toHaveLength(1);
  // The reading typed during the removal must be among the meter records; others may stand beside
  // it. `Number` lets the comparison work for text as well.
  await expect
    .poll(async () =>
      (await servers.records('AsBuiltStructureMeters')).map((one) => Number(one.LastMeterReadingValue)),
    )
    .toContain(1300);
  expect(device.faults).toEqual([]);
});

test('customers, stock and equipment are looked up, and a refused time report is corrected', async () => {
  const { page, device, servers } = await firstSignIn({ screen: 'tablet', look: 'modern', isWatched: true });
  await see(page, 'Hi Mara!');
  await lookThingsUp(page);
  await goTo(page, 'Time Log');
  await see(page, 'Travel, hours');

  await goTo(page, 'Sent to the office');
  await see(page, 'Add time report');
  await page.locator('tbody tr').filter({ hasText: '0004000105-10' }).locator('.row-link').click();
  // Waits for the refused report's own time to be filled in, so that the form cannot overwrite
  // what is typed next.
  await expect.poll(() => page.getByRole('textbox', { name: 'Labor time' }).inputValue()).toBe('1:00');
  // The entry is read as hours and minutes: 2.15 means 2 hours 15 minutes, which the office holds
  // as 2 + 15/60 = 2.25 hours.
  await enter(page, 'Labor time', '2.15');
  await expectAccessible(page);
  await press(page, 'Save');
  await see(page, 'Sent to the office');
  // An array has to match in length too, so a second time entry beside the corrected one would
  // fail here, as would a request that is still open.
  await expect
    .poll(() => officeView(servers, 6))
    .toMatchObject({ times: [{ hours: 2.25 }], openRequests: [] });
  expect(device.faults).toEqual([]);
});
