/*
 * Checks that typed entries survive a restart and stay away once forgotten. Each test keeps one
 * simulated device and imports the module again at every start, so what is read after `load` has
 * to come from storage. Writes are not awaited; `advance` runs before the next start instead.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../../core/testing/device';

test('entries outlive the app, and go with their record or with the user', async () => {
  const device = await createDevice();
  async function restart() {
    const { typedEntries } = await device.startBare(() => import('./typedEntries'));
    await typedEntries.load();
    const read = () => [
      typedEntries.read(['FORM_J1']),
      typedEntries.read(['CART J1']),
      typedEntries.read(['FORM_J2', 'L']),
    ];
    return { ...typedEntries, read };
  }
  const first = await restart();
  first.write(['FORM_J1'], { A: 1, B: 'x' });
  // This replaces the earlier entry whole: `B` is missing from what the second start reads.
  first.write(['FORM_J1'], { A: 2 });
  first.write(['CART J1'], { Line: { Qty: 1 } });
  first.write(['FORM_J2', 'L'], { Row: [3] });
  await device.advance();

  const second = await restart();
  expect(second.read()).toEqual([{ A: 2 }, { Line: { Qty: 1 } }, { Row: [3] }]);
  // The lower-case id still clears both `FORM_J1` and `CART J1`, while the entry under `FORM_J2`
  // stays.
  await second.forgetRecord('j1');
  await device.advance();

  const third = await restart();
  expect(third.read()).toEqual([undefined, undefined, { Row: [3] }]);
  await third.forgetAll();
  expect((await restart()).read()).toEqual([undefined, undefined, undefined]);
});

test('what was typed before the update of the app is taken over, and does not come back once it is saved', async () => {
  const device = await createDevice();
  const typed = { 'Job.Note': 'half a sen', 'Job.Qty': null };
  /** Starts the app where local storage holds the old entries: for the second time after a kill. */
  async function start() {
    const { typedEntries } = await device.startBare(() => import('./typedEntries'));
    const { LocalStore } = await import('../storage/LocalStore');
    // Each start puts the old entries back, so one that was taken over twice would show up.
    for (const id of ['J1', 'J2']) LocalStore.set(`KEY_FORM_ENTRIES_${id}`, JSON.stringify(typed));
    await typedEntries.load();
    return { ...typedEntries, found: [typedEntries.read(['J1']), typedEntries.read(['J2'])] };
  }
  const first = await start();
  expect(first.found).toEqual([typed, typed]);
  // With nothing left in it, J1 must read as undefined next time, although its old entry is there
  // again.
  first.write(['J1'], {});
  await device.advance();
  const second = await start();
  expect(second.found).toEqual([undefined, typed]);
  await second.forgetAll();
  expect((await start()).found).toEqual([undefined, undefined]);
});
