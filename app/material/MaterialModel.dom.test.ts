/*
 * Tests the quantity rules by a table, and the material model against a simulated server and
 * device. Questions, messages and toasts are replaced, so that they land in shared lists. Each
 * model test first calls atWork and only then imports the model and its stores.
 */
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { assignment, filterGroup, order } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { validateQty } from './quantityRules';

/**
 * Vitest moves vi.mock above the imports, so the lists its factories use must be hoisted too.
 */
const said = vi.hoisted(() => ({ errors: [] as string[], toasts: [] as string[] }));
vi.mock('../base/dialogs/ask', () => ({
  // Every question is answered with yes, so a stock warning never keeps an entry out of the cart
  // here.
  ask: async () => true,
  tell: async (message: string) => void said.errors.push(message),
}));
vi.mock('tavrin-common/ui/kit/notices/ToastActionCreator', () => ({
  ToastActionCreator: { displayToast: (message: string) => said.toasts.push(message) },
}));

// The optional fourth value is what the cart already holds: 3 more beside 3 make 6, above a stock
// of 4, hence the warning. In floating point 1.1 + 2.2 is slightly more than 3.3, which must not
// count as a shortage. A stock of null warns, undefined does not.
test.each([
  [0, 3, 'error'],
  ['0.0', 3, 'error'],
  ['', 3, 'error'],
  ['1e2', 300, 'error'],
  [5, 3, 'warning'],
  [1, null, 'warning'],
  [3, 3, undefined],
  [5, undefined, undefined],
  [-1, 3, 'error'],
  [Number.NaN, 3, 'error'], // a text that is no number
  [3, 4, 'warning', 3],
  [2.2, 3.3, undefined, 1.1],
])('a quantity of %j with a stock of %j gives %s', (quantity, stock, kind, inCart = 0) => {
  // The first key of the result names its kind; an empty result gives undefined.
  expect(Object.keys(validateQty(quantity, stock, inCart))[0]).toBe(kind);
});

test('the cart is emptied, and success is said, only once its lines are written', async () => {
  await atWork([], () => undefined);
  const { MaterialModel } = await import('./MaterialModel');
  const { MaterialStore } = await import('tavrin-common/stores/MaterialStore');
  const { MaterialAPI } = await import('tavrin-common/api/MaterialAPI');
  const { BaseDataActionCreator } = await import('tavrin-common/actions/BaseDataActionCreator');
  await BaseDataActionCreator.fetchDeferredBaseData();
  const model = new MaterialModel(assignment(3), filterGroup(3));
  model.start();
  await model.search('seal'); // at once: the empty line is still on its way
  const [row = {}] = MaterialStore.results?.vanWarehouseMaterials ?? [];
  const addition = { row, quantity: 1, unitCode: 'PCS', lineType: 10 } as const;
  // The first call notes the row before it waits, so the second finds the same row and returns.
  await Promise.all([model.add(addition), model.add(addition)]); // a double tap
  expect(MaterialStore.cartMaterials).toMatchObject([
    { ServiceLine: { ProductNo: expect.stringMatching(/SEAL/i) } },
  ]);

  // Drops the toast of the addition, so that only those of saving are counted.
  said.toasts.length = 0;
  // Fails once only; the saves after it reach the real method.
  vi.spyOn(MaterialAPI, 'saveMaterialLines').mockRejectedValueOnce(new Error('Disk full'));
  await model.save();
  expect([MaterialStore.cartMaterials.length, said.errors.length, said.toasts]).toEqual([1, 1, []]);
  // The second call gets the promise of the first, hence a single toast.
  await Promise.all([model.save(), model.save()]);
  expect([MaterialStore.cartMaterials.length, said.toasts]).toEqual([
    0,
    [expect.stringContaining('Added to the job')],
  ]);
});

test('an item that is not kept in stock asks for its details only where a feature says so', async () => {
  const { features } = await atWork([], () => undefined);
  const { MaterialModel } = await import('./MaterialModel');
  const { MaterialStore } = await import('tavrin-common/stores/MaterialStore');
  const { WarehouseType } = await import('tavrin-common/common/constants');
  const model = new MaterialModel(assignment(3), filterGroup(3));
  const tab = vi.spyOn(MaterialStore, 'selectedTabIndex', 'get');
  const asked: boolean[] = [];
  for (const Enabled of [false, true]) {
    features.list = [{ FeatureID: 'DisplayEditRelatedColumnsNonStockMaterial', Enabled }];
    tab.mockReturnValue(WarehouseType.NonStockItem);
    const added = model.add({ row: {}, quantity: 1, unitCode: 'PCS', lineType: 10 });
    // The tab changes while the addition still waits. It must go by the tab that was selected when
    // it began.
    tab.mockReturnValue(WarehouseType.VanWarehouse);
    await added;
    asked.push(model.state.detailsFor === 10);
  }
  expect(asked).toEqual([false, true]);
});

test('with a silent server the search falls back to the van, and forgets no choice', async () => {
  const { device, during } = await atWork([], () => undefined);
  const { MaterialModel } = await import('./MaterialModel');
  const { MaterialStore } = await import('tavrin-common/stores/MaterialStore');
  const { WarehouseType } = await import('tavrin-common/common/constants');
  const { zelk } = await import('tavrin-common/core/zelk');
  new MaterialModel(assignment(3), filterGroup(3)).start();
  await device.advance(1_000);
  MaterialStore.checkWarehouse(WarehouseType.MainWarehouse, true);
  MaterialStore.choose({ selectedTabIndex: WarehouseType.MainWarehouse });
  // A request that never settles makes the server silent, which is not the same as being offline.
  device.fetch = () => new Promise(() => undefined);
  await during(zelk.read({ urlResource: '/Anything' }).catch(() => undefined));
  const { chosenWarehouses } = await import('./warehouses/warehouses');
  expect(chosenWarehouses()).not.toContain(WarehouseType.MainWarehouse);
  expect(MaterialStore.selectedTabIndex).toBe(WarehouseType.VanWarehouse);
  // The tick survives although the warehouse is not searched, so the choice is back once the
  // server answers.
  expect([...MaterialStore.checkedWarehouses]).toContain(WarehouseType.MainWarehouse);
});

test('an address that was not read is asked for again, and the form does not open in silence without it', async () => {
  const { server } = await atWork([], () => undefined);
  const { MaterialModel } = await import('./MaterialModel');
  const { MaterialStore } = await import('tavrin-common/stores/MaterialStore');
  const { LeftPanelLocalStorage } = await import('tavrin-common/common/storage/LeftPanelLocalStorage');
  LeftPanelLocalStorage.serviceAssignmentData.set({ orderHeadId: order(3) });
  // Two failures cover the read in start and the repeat in the first addition. The second addition
  // asks a third time and succeeds.
  server.failures.order({
    on: 'HeadAddressList',
    times: 2,
    failure: { kind: 'error', status: 500, text: 'Oops' },
  });
  const model = new MaterialModel(assignment(3), filterGroup(3));
  model.start();
  const opened: unknown[] = [];
  for (const _ of [1, 2]) {
    said.errors.length = 0;
    // Line type 11 leads to the details form whatever the tab, and that form needs the address.
    await model.add({ row: {}, quantity: 1, unitCode: 'PCS', lineType: 11 });
    opened.push([model.state.detailsFor, said.errors.length, Boolean(MaterialStore.materialAddress.Address)]);
    model.closeDetails();
  }
  // The form opens both times; only the round without an address comes with a message.
  expect(opened).toEqual([
    [11, 1, false],
    [11, 0, true],
  ]);
});
