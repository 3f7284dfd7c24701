/*
 * Works through two lists of the app, the time log and the receiving list, once for each entry of
 * DEVICES. Both tests sign in, open a list, bring a row into its form and answer the dialogs that
 * follow a save, a cancel or a delete. The outcome is then read from the list, and for changes the
 * server accepts also from its records. Those records are polled, because a row on the screen does
 * not prove that the server has the change.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { expectAccessible } from './testing/accessible';
import { answer, goTo, press } from './testing/hands';
import { signedIn } from './testing/story';

/**
 * Two of the four possible pairs are run, so each screen is seen with one look. The screen also
 * fills in the title of the test.
 */
const DEVICES = [
  { screen: 'phone', look: 'classic' },
  { screen: 'tablet', look: 'modern' },
] as const;

/**
 * The locator looks at the list anew at each use. A string matches any part of a row's text and
 * ignores case, while a pattern keeps to its own flags.
 */
const row = (page: Page, text: string | RegExp) => page.locator('.filter-list li').filter({ hasText: text });
/**
 * Several rows may match, and Playwright refuses to click when a locator finds more than one,
 * hence the first.
 */
async function edit(page: Page, text: string | RegExp): Promise<void> {
  await row(page, text).first().click();
  await press(page, 'Edit');
}

test.each(DEVICES)('time is refused, corrected and deleted in the time log of a $screen', async (device) => {
  // Who is asked for hours may report that it took none.
  const features = { AdditionalChecksOnWorkCompletionForTimeReports: false };
  const { page, servers } = await signedIn({ ...device, features });
  const reports = () => servers.records('ServiceAssignmentReportedTime');
  await goTo(page, 'Time Log');
  await edit(page, 'Travel, hours');
  await page.getByLabel('Travel time').fill('0');
  await press(page, 'Save');
  await answer(page, 'Enter more than 0:00', 'OK');

  // The digits after the point are minutes: 1.30 is shown as 1 h 30 min and reaches the server as
  // 1 + 30/60 = 1.5 hours.
  await page.getByLabel('Travel time').fill('1.30');
  await press(page, 'Cancel');
  // Keep editing leaves 1.30 in the field, and the Save below depends on that.
  await answer(page, /not saved yet/, 'Keep editing');
  await expectAccessible(page);
  await press(page, 'Save');
  await row(page, /Travel, hours.*1 h 30 min/).waitFor();
  await expect.poll(reports).toContainEqual(expect.objectContaining({ TravelTimeHrs: 1.5 }));

  const ofJob4 = /0004000104.*Labor, hours.*Still to be handed in for approval/;
  await edit(page, ofJob4);
  await press(page, 'Delete');
  await answer(page, /delete/i, 'Delete');
  await row(page, ofJob4).waitFor({ state: 'detached' });
});

test.each(DEVICES)('goods are received on a $screen, and a refused receipt is cancelled', async (device) => {
  const { page, servers } = await signedIn(device);
  await goTo(page, 'Receiving');
  await edit(page, 'Transfer 8001 | 10');
  if (device.screen === 'tablet') {
    // While the form is open, a click on another row has to be turned down. It is forced because
    // Playwright would otherwise wait for the row to be ready for a click.
    await row(page, 'Transfer 8002').click({ force: true });
    await page.getByText('Press Save or Cancel first').waitFor();
  }
  await press(page, 'Save');
  await answer(page, 'Received now', 'OK');
  await page.getByLabel('Received now').fill('6');
  await press(page, 'Save');
  // Five are expected, so 6 brings the question. No returns to the form with nothing booked, and 4
  // then passes without being asked about.
  await answer(page, /Still expected: 5. This books 6/, 'No');
  await page.getByLabel('Received now').fill('4');
  await press(page, 'Save');
  const received = async () =>
    (await servers.records('DistributionOrderLine')).map((line) => Number(line.ReceivedQty));
  await expect.poll(received).toContain(4);

  await edit(page, 'Transfer 8002 | 10');
  await page.getByLabel('Received now').fill('13');
  await press(page, 'Save');
  // This time the excess is confirmed, 13 against 2, so that the refusal comes from the server and
  // shows up in the row.
  await answer(page, /Still expected: 2. This books 13/, 'Yes');
  await row(page, 'Transfer 8002 | 10')
    .getByRole('button', { name: /no quantity of 13/ })
    .waitFor();
  await expectAccessible(page);
  // A click goes to the middle of an element unless told otherwise. This one lands near the top
  // left corner of the row's own button.
  await row(page, 'Transfer 8002 | 10')
    .getByRole('button', { name: 'Transfer 8002' })
    .click({ position: { x: 4, y: 4 } });
  await press(page, 'Undo change');
  await answer(page, 'again as it was before', 'OK');
  await row(page, 'Transfer 8002 | 10')
    .getByRole('button', { name: /no quantity of 13/ })
    .waitFor({ state: 'detached' });
});
