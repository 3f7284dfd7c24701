/*
 * Takes one job through three networks that answer for the servers with pages of their own: an
 * empty 200, a 200 with HTML, and a 403. Under the first two it adds work, first a travel status
 * and a meter reading, then a report; under the third it tries to send. `moveTo` swaps the answers
 * and restarts the app, and `expectHome` shows each time that the sign-in has held. The office
 * must have none of this work until the servers answer again.
 */
import { expect, test } from 'vitest';
import { officeView } from './testing/atTheOffice';
import { acceptTime, closeLoadAlerts, more, openTab, press } from './testing/hands';
import { beginReport, describeRepair, readMeter, save } from './testing/inJob';
import { downloadTheDay, expectStatus, leaveJob, openJob, takeStep } from './testing/onAgenda';
import { expectHome } from './testing/signIn';
import { signedIn } from './testing/story';

const NOTES = 'Typed in the lobby.';

test('networks that answer in place of the servers cost no work, and end no sign-in', async () => {
  const { page, servers, device } = await signedIn({ screen: 'tablet', isWatched: true });
  await closeLoadAlerts(page);
  await downloadTheDay(page);
  /** Moves to a network that gives this page for each address, and starts the app anew there. */
  async function moveTo(status: number, text: string): Promise<void> {
    await device.setOffline(true); // nothing leaves on the way from one network to the next
    await servers.recover();
    for (const on of ['/REST', '/kabro'])
      await servers.fail({ on, times: 'always', failure: { kind: 'page', status, text } });
    await device.setOffline(false);
    await page.reload();
    await expectHome(page);
  }

  await moveTo(200, '');
  await takeStep(page, 2, 'Start travel');
  await acceptTime(page, 'Start travel');
  await expectStatus(page, 2, 'Travelling');
  await openJob(page, 2);
  await readMeter(page, '5300');
  await leaveJob(page);

  await moveTo(200, '<html>Hotel Astoria</html>');
  await expectStatus(page, 2, 'Travelling');
  await openJob(page, 2);
  await beginReport(page);
  await describeRepair(page, NOTES);
  await save(page);
  await leaveJob(page);

  await moveTo(403, '<html>Forbidden</html>');
  await openJob(page, 2);
  await press(page, 'Send');
  await leaveJob(page);

  await device.setOffline(true);
  // The reload drops what the page held in memory, so without a network the notes can only come
  // from the device.
  await page.reload();
  await expectHome(page);
  await openJob(page, 2);
  await openTab(page, 'Service report');
  await expect.poll(() => page.getByLabel('Repair notes').textContent()).toBe(NOTES);
  // `toMatchObject` compares arrays whole, so an empty list here means that nothing has arrived.
  expect(await officeView(servers, 2)).toMatchObject({ statuses: [], readings: [], report: { notes: [] } });

  await leaveJob(page);
  // The servers recover while the device is still offline, so the first request to leave already
  // meets them.
  await servers.recover();
  await device.setOffline(false);
  await more(page, 'Send failed changes again'); // without waiting for their next turn
  await openJob(page, 2);
  await press(page, 'Send');
  // Array lengths must match too, so a reading sent twice fails here just like a lost one.
  await expect
    .poll(() => officeView(servers, 2), { timeout: 120_000 })
    .toMatchObject({ statuses: [141], readings: [5300], report: { symptom: 'Leak', notes: [NOTES] } });
}, 600_000);
