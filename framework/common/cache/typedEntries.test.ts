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
  first.write(['FORM_J1'], { A: 2 });
  first.write(['CART J1'], { Line: { Qty: 1 } });
  first.write(['FORM_J2', 'L'], { Row: [3] });
  await device.advance();

  const second = await restart();
  expect(second.read()).toEqual([{ A: 2 }, { Line: { Qty: 1 } }, { Row: [3] }]);
  await second.forgetRecord('j1');
  await device.advance();

  const third = await restart();
  expect(third.read()).toEqual([undefined, undefined, { Row: [3] }]);
  await third.forgetAll();
  expect((await restart()).read()).toEqual([undefined, undefined, undefined]);
});

test('what was typed before the update of the app is taken over once', async () => {
  const device = await createDevice();
  const typed = { 'Job.Note': 'half a sen', 'Job.Qty': null };
  const load = () => device.startBare(() => import('./typedEntries'));
  const { typedEntries } = await load();
  const { LocalStore } = await import('../storage/LocalStore');
  LocalStore.set('KEY_FORM_ENTRIES_FORM_J1', JSON.stringify(typed));
  await typedEntries.load();
  expect([typedEntries.read(['FORM_J1']), LocalStore.keys()]).toEqual([typed, []]);

  const { typedEntries: later } = await load();
  await later.load();
  expect(later.read(['FORM_J1'])).toEqual(typed);
});
