/*
 * Lives days with the app against the server of the tests and compares what the two hold. Random
 * days come from seeds; two fixed ones follow, one that reopens everything read before on
 * disturbed networks, and one that takes an installed part from the list to the office. All of
 * them use the one app loaded at the top.
 */
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { expect, test } from 'vitest';
import { Day, type Send } from './testing/day/Day';
import { FAULTS, type Fault } from './testing/day/faults';
import { openTab } from './testing/day/hands';
import { liveThrough, SEEDS_OF_ALL_DAYS } from './testing/day/liveThrough';
import { loadApp } from './testing/day/loadApp';
import { lookAtAll, reopenWithNotice } from './testing/day/look';

const app = await loadApp();

testSeeds('the office ends with what the technician has done', seedsUpTo(SEEDS_OF_ALL_DAYS), (seed) =>
  liveThrough(seed, app),
);

test('all that was read opens on networks that answer in place of the server, without one, and without codes', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  await day.pass(1);
  // Taken while the network is still sound, as the measure for every later look.
  const before = await lookAtAll(day, 2);
  for (const [name, { network }] of Object.entries<Fault>(FAULTS)) {
    // Faults are chosen by the beginning of their names, so one that is renamed drops out of this
    // loop without a failure.
    if (!/^(there is no network|the network answers|a proxy)/.test(name)) continue;
    // A fault without a `network` of its own lets the request through.
    day.network = (request, send) => network?.(day, request, send) ?? send(request);
    await reopenWithNotice(day);
    expect(await lookAtAll(day, 2)).toEqual(before);
  }
  await day.device.damage('core', ['NewBasedata_Code'], ([first]) => first);
  await reopenWithNotice(day);
  await openTab(day.page, 2, 'Time');
  await day.page.press('Add');
  // No expectation follows: it is enough that the form opens and its draft can be saved with the
  // codes damaged.
  await day.page.press('Save as draft');
}, 300_000);

test('whoever installs a part picks it from the list, and its numbers arrive at the office once', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await openTab(page, 9, 'Details');
  await page.press('View installed parts');
  await page.press('More: 020 | Trolley');
  await page.press('Install');
  await page.enter('Operating hours', '1300');
  await page.press('Save');
  await page.press('Select the part to install');
  await page.tap('trolley', () => page.all('button').find((button) => page.isCalled(button, /TR-0102/)));
  await page.pick('Date', 'OK'); // now
  const position = () => page.named('button', 'More: 020 | Trolley');
  const isOffered = () => page.isReady(position() as Element);
  let isHeld = true;
  // Holds back the saving alone, in steps of one second on the device's clock, until `isHeld`
  // falls. That opens the gap between the tap and the arrival at the office, in which the position
  // must not be offered again.
  day.network = async (request: Request, send: Send) => {
    while (isHeld && request.url.includes('/AsBuiltRemoveInstall/Save')) await day.device.wait(1000);
    return send(request);
  };
  await page.press('Save');
  await page.until('structure', position);
  expect(isOffered()).toBe(false); // or the part would be installed twice
  isHeld = false;
  await page.until('change', () => server.store.table('AsBuiltRemoveInstall').all().length);
  // For arrays this also compares the length, so a change that arrived twice would fail here.
  expect(server.store.table('AsBuiltRemoveInstall').all()).toMatchObject([
    { InstallComponentProductNo: 'TROLLEY-5', InstallComponentSerialNumber: 'TR-0102' },
  ]);

  await day.pass(1);
  const positions = server.store.table('AsBuiltStructure');
  const [{ PrimaryKey = '' } = {}] = positions.where({ Position: '020' });
  positions.save({ PrimaryKey, Enabled: true, HasPending: false }); // the office is done with it
  await page.press('Refresh');
  // The position is offered again only once the office has released it and the app has read that.
  await page.until('free position', () => isOffered());
}, 60_000);
