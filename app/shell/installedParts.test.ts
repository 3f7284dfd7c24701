// A part is taken out of a machine, and another one put in.
import { asBuiltMeter } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { Day } from './testing/day/Day';
import { answerAll, goHome, openTab } from './testing/day/hands';
import { loadApp } from './testing/day/loadApp';
import { beginRefusable } from './testing/day/refusing';

/**
 * Walks through the removal and installation of parts on the machine of job 9, from the list of
 * installed parts over the meter readings to the form that books the exchange. The tests check
 * which step comes next, which readings are asked for and kept, and what finally stands in the
 * server's tables. Server answers are slowed down or refused where the app has to cope with that,
 * and time is moved by hand to let bookings go out.
 */
const app = await loadApp();

test('who cancels the readings of a part is back at the parts, and who leaves them out goes on', async () => {
  const { page } = await Day.begin(1, app, { screen: 'tablet' });
  await openTab(page, 9, 'Details');
  await page.press('View installed parts');
  // The order matters: Cancel leads back to the list, from which the second round can start again,
  // while Skip readings leaves it.
  for (const [button, next] of [
    ['Cancel', 'More: 020 | Trolley'],
    ['Skip readings', 'Select the part to install'],
  ] as const) {
    await page.press('More: 020 | Trolley');
    await page.press('Install');
    await page.press(button);
    await page.until(next, () => page.isReady(page.named('button', next) as Element));
  }
});

test('a reading that is asked for has the time at which it was entered, however late it is saved', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page, server } = day;
  await openTab(page, 9, 'Details');
  await page.press('View installed parts');
  await page.press('More: 010 | Hoist');
  await page.press('Remove');
  await page.enter('Operating hours', '1250');
  // Noted right after typing. The long pass before Save then separates the time of entry from the
  // time of saving.
  const typedAt = day.device.now;
  await day.pass(120);
  await page.press('Save');
  await day.pass(2);
  const read = server.store.table('AsBuiltStructureMeters').get(asBuiltMeter(1));
  const lateMs = Number(read?.LastMeterReadingDATE) - typedAt;
  // Rounded to whole minutes, which leaves room for a few seconds: 20,000 ms late counts as 0,
  // 40,000 ms as 1.
  expect([Number(read?.LastMeterReadingValue), Math.round(lateMs / 60_000)]).toEqual([1250, 0]);
});

test('the readings asked for are those of the parts that are built in, and none goes below the last one', async () => {
  const day = await Day.begin(1, app, { screen: 'tablet' });
  const { page } = day;
  await openTab(page, 9, 'Details');
  await page.press('View installed parts');
  // Ends at the form with its date, after the reading has been saved but before the removal is
  // booked. The caller decides whether to cancel or to go on.
  const remove = async (reading: string) => {
    await page.press('More: 010 | Hoist');
    await page.press('Remove');
    await page.enter('Operating hours', reading);
    await page.press('Save');
    await page.until('form', () => page.named('button', 'Date'));
  };
  // Stops right after Install, because what follows is the point: the first call must lead to the
  // readings, the later ones straight to the form.
  const install = async () => {
    await page.press('More: 020 | Trolley');
    await page.press('Install');
  };
  await remove('1250');
  // Cancels the removal only. The reading of 1250 has been saved by then and is the last one that
  // the next step shows.
  await page.press('Cancel');
  await install();
  await page.see('1250 |');
  // 1245 is below the saved 1250 and is objected to. The 1251 entered further down is above it and
  // goes through.
  await page.enter('Operating hours', '1245');
  await page.see('stood at 1250 before');
  await page.press('Cancel');
  await page.press('Discard');
  await remove('1251');
  await page.pick('Date', 'OK');
  await page.press('Save');
  // Refreshes while the removal is still on its way, so the list must say that it is being booked.
  await day.device.advance(20_000);
  await page.press('Refresh');
  await page.see('What was changed here is being booked. Refresh this list in a few minutes to see it.');
  // The hoist has been read for its removal.
  await install();
  await page.until('form', () => page.named('button', 'Select the part to install'));
  await page.press('Cancel');
  await day.pass(2);
  await page.press('Refresh');
  // The two texts stand in neighbouring elements and are read without a space between them.
  await page.see('010 | HoistEmpty position');
  await page.press('More: 010 | Hoist');
  await page.press('Install');
  await page.until('form', () => page.named('button', 'Select the part to install'));
  expect(page.text()).not.toContain('HO-0501');
});

test.each([
  ['the suggested one', undefined, 'NEW', false],
  ['the one that was picked', 'Worn part removed', 'WORN', false],
  ['the one that was picked before the app was ended', 'Worn part removed', 'WORN', true],
])(
  'an installation that was opened before the server told the kinds of change has %s',
  async (_, kind, reason, isEnded) => {
    const day = await Day.begin(1, app, { screen: 'tablet' });
    const slow = { kind: 'slow', delayMs: 60_000 } as const;
    // Every request for the kinds of change is held up, so the form is opened and filled in before
    // the list has arrived.
    day.server.failures.order({ on: 'GetAsBuiltUpdTransType', times: 'always', failure: slow });
    // Restarts the app each time. The second call therefore also serves as the end of the app in
    // the last case.
    const openForm = async () => {
      await day.reopen();
      await openTab(day.page, 9, 'Details');
      for (const button of ['View installed parts', 'More: 020 | Trolley', 'Install', 'Skip readings'])
        await day.page.press(button);
    };
    await openForm();
    // Taken only after openForm, since the restart in it replaces the page.
    const { page, server } = day;
    await page.press('Select the part to install');
    await page.press('TROLLEY-5 | TR-0102');
    await page.pick('Date', 'OK');
    if (kind) await page.pick('Kind of change', kind);
    await day.pass(1);
    server.failures.clear();
    // Part, date and kind are not entered again. Save can only book them if the form has kept them
    // over the restart.
    if (isEnded) await openForm();
    await day.page.press('Save');
    await day.pass(1);
    // One row only, with the reason that belongs to the kind: NEW where nothing was picked, WORN
    // for 'Worn part removed'.
    expect(server.store.table('AsBuiltRemoveInstall').all()).toMatchObject([
      { AsBuiltUpdTransReasonCODE: reason, ReferenceOrderNumber: '0004000108' },
    ]);
  },
);

test('an exchange that was refused is no longer called so once it is given up', async () => {
  const { day, page, refuseNext, openRequest } = await beginRefusable(app);
  // Starts from home, as it is called from different pages, and waits for the hoist. Without that
  // wait the last check, which looks for a missing word, could pass on a list that is not there
  // yet.
  const openParts = async () => {
    await goHome(page);
    await openTab(page, 9, 'Details');
    await page.press('View installed parts');
    await page.see('010 | Hoist');
  };
  refuseNext('AsBuiltRemoveInstall');
  await openParts();
  await page.press('More: 010 | Hoist');
  await page.press('Remove');
  await page.enter('Operating hours', '1250');
  await page.press('Save');
  await page.pick('Date', 'OK');
  await page.press('Save');
  await day.pass(1);
  await openParts();
  await page.see('This change was refused.');
  await openRequest('Remove part');
  await page.press('Give it up');
  await answerAll(page);
  await day.pass(1);
  await openParts();
  expect(page.text()).not.toContain('refused');
});
