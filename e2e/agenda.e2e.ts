/*
 * Takes job 2 from confirmation through travel, arrival and the safety check to the start of work,
 * with the network switched off from the first step of travel until work has started. The page is
 * closed on the way and a new one opened on the same device, so the changes that wait to be sent
 * have to outlive the page. Meanwhile the test reads the office's records directly: nothing new
 * may be there before the network returns, and afterwards the status changes must be there in the
 * order in which they were made.
 */
import type { Page } from 'playwright';
import { assignment } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { expectAccessible } from './testing/accessible';
import { press } from './testing/hands';
import { expectHome } from './testing/signIn';
import { signedIn } from './testing/story';

/**
 * These are compared with the `Status` of the office's new records, in this order.
 */
const [TRAVEL_STARTED, ARRIVED_ON_SITE, WORK_STARTED] = [141, 144, 145];
const SAFETY_CHECKED = 201;

const card = (page: Page) => page.locator(`[data-key="${assignment(2)}"]`);
const expectStatus = (page: Page, name: string) =>
  card(page).getByRole('button', { name, exact: true }).waitFor();

/**
 * The button carries the present status as its name, so looking for `from` also waits until the
 * job has got there before the next step is chosen.
 */
async function choose(page: Page, from: string, step: string): Promise<void> {
  await card(page).getByRole('button', { name: from, exact: true }).click();
  await press(page, step);
}
/** Takes the time that the picker offers, which is now. */
const confirmTime = (page: Page, step: string) =>
  page.getByRole('dialog', { name: step }).getByRole('button', { name: 'OK' }).dblclick();

test('a job goes from travel through the safety check to started without a network, and the office hears it in order', async () => {
  const { page, device, servers } = await signedIn({ look: 'classic', hasDeallocation: true });
  // The keys of the records that exist before the first step; `arrived` leaves them out, so that
  // what the demo data holds already is not taken for something the device has sent.
  const known = new Set((await servers.records('ServiceAssignmentTime')).map(({ PrimaryKey }) => PrimaryKey));
  const arrived = async () =>
    (await servers.records('ServiceAssignmentTime')).filter(
      ({ PrimaryKey, ServiceAssignmentID }) =>
        ServiceAssignmentID === assignment(2) && !known.has(PrimaryKey),
    );

  // The morning: the office has taken one job away, and the others are downloaded.
  await page.getByText('Work Order 0004000090 Operation 10').waitFor();
  await press(page, 'Confirm');
  await expectStatus(page, 'Assigned');
  await expectAccessible(page);
  await press(page, 'More');
  await page.getByRole('menuitem', { name: 'offline' }).click();
  await press(page, 'Download');
  await page.getByRole('dialog', { name: 'Offline use' }).getByRole('button', { name: 'OK' }).click();
  await press(page, 'Back');
  await card(page).getByText('Available offline').waitFor();

  await device.setOffline(true);
  const leftAt = Date.now();
  await choose(page, 'Assigned', 'Start travel');
  await confirmTime(page, 'Start travel');
  await expectStatus(page, 'Travelling');

  // The app is closed on the way, and opened again at the gate.
  await page.close();
  const atGate = await device.openApp();
  await expectHome(atGate);
  await choose(atGate, 'Travelling', 'Arrive on site');
  await confirmTime(atGate, 'Arrive on site');

  await choose(atGate, 'On site', 'Start work');
  await press(atGate, 'Confirm');
  await atGate.getByText('One or more safety inspection are not yet reported.').waitFor();
  await press(atGate, 'OK');
  await atGate.getByRole('textbox', { name: 'Voltage at the isolator' }).fill('0');
  await atGate.getByRole('combobox', { name: 'Area secured?' }).click();
  await atGate.getByRole('option', { name: 'Yes' }).click();
  await press(atGate, 'Confirm');
  await confirmTime(atGate, 'Start work');
  await expectStatus(atGate, 'Working');
  const startedAt = Date.now();
  // Nothing may have come through yet, or the order checked below would say little about the
  // queue.
  expect(await arrived()).toEqual([]);

  await device.setOffline(false);
  const statuses = async () => (await arrived()).map(({ Status }) => Number(Status));
  // The log entry of the safety check travels in a queue of its own.
  await expect.poll(statuses).toContain(SAFETY_CHECKED);
  // The entry of the safety check is filtered out, since it may land before, between or after the
  // three others.
  await expect
    .poll(async () => (await statuses()).filter((status) => status !== SAFETY_CHECKED))
    .toEqual([TRAVEL_STARTED, ARRIVED_ON_SITE, WORK_STARTED]);
  // The times are those that were chosen, which have no seconds.
  const times = (await arrived()).map(({ UpdateDATE }) => Number(UpdateDATE));
  // Leaving at 10:15:40 is recorded as 10:15:00, which is 40 seconds before `leftAt`, so a whole
  // minute is allowed.
  expect(Math.min(...times)).toBeGreaterThan(leftAt - 60_000);
  expect(Math.max(...times)).toBeLessThanOrEqual(startedAt);
  await expectStatus(atGate, 'Working');
  await expect.poll(() => servers.records('DeallocatedWork')).toEqual([]);
}, 240_000);
