/*
 * These tests open AsBuiltModel without its view and check what it asks, opens and announces. The
 * dialog and the navigation are replaced by counters, while the reads go to the demo server, which
 * can be told to fail.
 */
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import { fieldServiceSettings } from 'tavrin-server/data/settings';
import { expect, test, vi } from 'vitest';

/**
 * Hoisted because the mocks are moved above the imports, and their factories need this object by
 * then.
 */
const screen = vi.hoisted(() => ({ asked: [] as string[], opened: 0 }));
vi.mock('../base/dialogs/ask', () => ({
  // push gives the new length, which is above zero, so each question is recorded and answered with
  // yes.
  ask: async ({ message }: { message: string }) => screen.asked.push(message) > 0,
}));
vi.mock('../base/navigation/goToDetail', () => ({ goToDetail: () => screen.opened++ }));

test('meters and defaults that cannot be read are not taken for none, and no form opens after the record was left', async () => {
  const { server, dispatch } = await atWork([], () => undefined);
  const { AsBuiltModel } = await import('./AsBuiltModel');
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', {
    ...fieldServiceSettings,
    enablemandatorymeterreport: 'true',
  });
  const failure = { kind: 'error', status: 500, text: 'Oops' } as const;
  server.failures.order({ on: 'Meters', times: 'always', failure });
  // The first round leaves the record while the reads are under way, and the second stays. Only
  // the second may ask and open the form, hence one of each at the end.
  for (const isLeft of [true, false]) {
    const model = new AsBuiltModel({ mainEquipmentID: 'E' } as never);
    await model.open();
    const picked = model.pick({ code: AsBuiltTransactionCodes.Remove, row: {} } as never);
    if (isLeft) dispatch('DETAIL_LEFT');
    await picked;
  }
  expect([screen.asked.length, screen.opened]).toEqual([1, 1]);

  server.failures.clear();
  server.failures.order({ on: 'GetDefaultWarehouse', failure });
  const model = new AsBuiltModel({ mainEquipmentID: 'E' } as never);
  await model.open();
  await model.pick({ code: AsBuiltTransactionCodes.Remove, row: {} } as never);
  // Index 0 holds the question about the meters, so this is the one that the failed defaults have
  // raised.
  expect(screen.asked[1]).toContain('warehouse');
});

test('work on the machine is told once it begins, and not at each opening', async () => {
  const { server } = await atWork([], () => undefined);
  const { AsBuiltModel } = await import('./AsBuiltModel');
  const positions = server.store.table('AsBuiltStructure');
  const [held, free] = [
    positions.all().find((row) => !row.Enabled),
    positions.all().find((row) => row.Enabled),
  ];
  // A new model for each visit, so what was already told has to be remembered outside the model.
  const open = () => new AsBuiltModel({ mainEquipmentID: String(held?.MainEquipmentID) } as never).open();
  const told = () => [...document.querySelectorAll('.toast')].map((toast) => toast.textContent);
  // The first look tells nothing, though one position is already held.
  await open();
  expect(told()).toEqual([]);
  positions.save({ PrimaryKey: String(free?.PrimaryKey), Enabled: false, TransactionCode: 2 });
  for (let visit = 0; visit < 2; visit++) {
    await open();
    // The toast of the first visit is still the only one after the second, so the same work was
    // not told twice.
    expect(told()).toEqual([expect.stringContaining(`${free?.Position}`)]);
  }
});
