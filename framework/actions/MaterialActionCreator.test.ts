/*
 * Follows material from the search to the server: hits become the current row, the row becomes a
 * cart line, and the saved cart becomes uploads. The tests share `setUp`, which loads the records
 * that searches and new lines are made of and puts a job into the store. Results are mostly read
 * back from the store, because the actions deliver them there by dispatch. Several cases depend on
 * timing: overlapping searches, a double save, and answers that come after the job was left.
 */
import { assignment, order } from 'tavrin-server/data/keys';
import { jonas, mainFacility, mara, van1, van2 } from 'tavrin-server/data/people';
import { expect, test, vi } from 'vitest';
import { type FeatureConstants, WarehouseType } from '../common/constants';
import { withChanges } from './testing/withChanges';

const JOB = assignment(3);

async function setUp(...features: FeatureConstants[]) {
  const work = await withChanges(...features);
  const { BaseDataActionCreator } = await import('./BaseDataActionCreator');
  const { MaterialActionCreator: material } = await import('./MaterialActionCreator');
  const { MaterialStore: store } = await import('../stores/MaterialStore');
  await work.during(BaseDataActionCreator.fetchDeferredBaseData());
  await work.during(material.fetchServiceLineEntity());
  await material.getWarehouseIdentifierList();
  store.setServiceAssignmentId(JOB);
  store.setFilterGroupId('LINES');
  // Gives the store's results instead of the action's outcome, and throws when there are none, so
  // that a failed search doesn't pass for an empty one.
  const search = async (text: string, pages?: number[], size?: number) => {
    await work.during(material.fetchMaterials(text, pages, size));
    if (!store.results) throw new Error('The search has failed');
    return store.results;
  };
  // Makes the first hit in the van the current row, with a quantity of 2. `addMaterialToCart`
  // builds its line from that row, so this has to come first.
  const choose = async (text: string, lineTypeValue = 10) => {
    const [row] = (await search(text)).vanWarehouseMaterials ?? [];
    store.choose({ currentRowData: { ...row, qtyValue: 2, unitCode: 'PCS', lineTypeValue } });
  };
  return { ...work, material, store, search, choose };
}

test('the van and the non-stock items are searched on the device, page by page, wildcards taken literally', async () => {
  const { search, reads, material, store, during } = await setUp();
  // Forgets what the setup has read, so that the empty `reads` at the end speaks for the searches
  // alone.
  reads.length = 0;
  const found = await search(' seal ');
  expect(found.vanWarehouseMaterials).toMatchObject([
    { Product_ProductNo: 'SEAL-12', ProductWarehouse_StockQuantity: 4, ProductWarehouse_WarehouseID: van1 },
  ]);
  expect(found.vanWarehouseMaterials?.[0]?.Code_GlobalCodeId).toBeTruthy();
  expect((await search('cleaner')).materialResultCount).toMatchObject({
    vanWarehouseCount: 0,
    nonStockMaterialsCount: 1,
  });
  // As a wildcard, the percent sign would match every product in the van instead of none.
  expect((await search('%')).materialResultCount.vanWarehouseCount).toBe(0);
  const numbers = (await search('r o')).vanWarehouseMaterials?.map((row) => row.Product_ProductNo);
  expect(numbers).toEqual(['OIL-1', 'BEARING-9']); // the first has the text as it stands
  // The first page number is the van's. Page 2 with two rows a page gives the third and fourth of
  // five hits, and the count still tells all five.
  const second = await search('', [2, 1, 1, 1, 1, 1], 2);
  expect(second.vanWarehouseMaterials?.map((row) => row.Product_ProductNo)).toEqual(['FUSE-16', 'OIL-1']);
  expect([second.materialResultCount.vanWarehouseCount, reads]).toEqual([5, []]);

  // Both searches are under way at once. The second takes over the key of each kind of warehouse
  // in `searches`, so late hits for the belt are no longer announced as found.
  await during(Promise.all([material.fetchMaterials('belt', []), material.fetchMaterials('seal', [])]));
  expect(store.results?.vanWarehouseMaterials).toMatchObject([{ Product_ProductNo: 'SEAL-12' }]);
});

test("ticked warehouses are searched on the server, and one that fails doesn't fail the others", async () => {
  const { search, material, store, device } = await setUp('AuthorizedWarehouseAccessControl');
  const { MainWarehouse, OtherTechWarehouse, ItemMaster } = WarehouseType;
  // With the feature on, each tick is also written to the local storage, which matters for the
  // last check of this test.
  for (const type of [MainWarehouse, OtherTechWarehouse, ItemMaster]) material.checkWarehouse(type, true);
  await material.getMainWarehouse(mainFacility);
  expect((await search('BELT-40')).materialResultCount).toMatchObject({
    otherTechWarehouseCount: undefined, // no technician was chosen
    itemMasterCount: 1,
  });

  // Only one of the three technicians gives an entry. Its `id` is the technician and its `value`
  // the warehouse, and `setOtherWarehouseID` takes the latter.
  await material.getOtherTechWarehouse([{ CRMUserID: mara }, { CRMUserID: 'nobody' }, { CRMUserID: jonas }]);
  expect(store.otherTechWhsList).toEqual([
    { id: jonas, value: van2, description: expect.stringMatching(/^Jonas \w+ - \w/) },
  ]);
  material.setOtherWarehouseID(van2);
  expect((await search('BELT-40')).otherTechWarehouseMaterials).toHaveLength(1);

  // The van is searched on the device and still answers. The main warehouse reports an error of
  // its own, and the search as a whole does not fail.
  device.setConnection('none');
  const offline = await search('SEAL-12');
  expect(offline.vanWarehouseMaterials).toHaveLength(1);
  expect(offline.materialResultError).toMatchObject({
    vanWarehouseError: undefined,
    mainWarehouseError: expect.any(Error),
  });

  // Clearing the store between jobs must not undo the technician's choice of where to search.
  store.clearMaterialStore();
  expect([store.checkedWarehouses.has(ItemMaster), store.warehouseIDs.otherWarehouseID]).toEqual([
    true,
    van2,
  ]);
});

test("the cart's lines have keys of their own and what was entered for them, and reach the server", async () => {
  const { choose, material, store, during, sent, server, actions } = await setUp();
  const { DetailStore } = await import('../stores/DetailStore');
  const { dispatch } = await import('../common/dispatch/CommonDispatcher');
  const { LeftPanelLocalStorage } = await import('../common/storage/LeftPanelLocalStorage');
  LeftPanelLocalStorage.serviceAssignmentData.set({ orderHeadId: order(3) });
  // The address has to be in the store before the form for the second line is made, which copies
  // it.
  await during(material.getMaterialAddress());
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', {
    materiallinewithlinetype0: 'true',
    materiallinewithlinetype1: 'true',
  });

  await choose('SEAL-12');
  // The same row goes in twice. Removing the first line by its key must leave the other, which
  // works only if the two keys differ.
  material.addMaterialToCart();
  material.addMaterialToCart();
  material.removeMaterialInCart(String(store.cartMaterials[0]?.ServiceLine?.PrimaryKey));
  expect(store.cartMaterials).toMatchObject([
    {
      ServiceLine: { ProductNo: 'SEAL-12', Qty: 2, IssueMethod: '0' },
      Warehouse: { WarehouseIdentifier: expect.stringMatching(/\w/) },
    },
  ]);
  expect(await material.saveMaterialLines()).toEqual({ ok: true, result: 1 });
  // This line is no sync point, so it is saved without starting an upload.
  expect(actions).not.toContain('SYNC_POINT_REACHED');

  await choose('OIL-1', 11);
  material.fetchTransactionEntity('Material', 'ServiceLine', 11);
  const form = DetailStore.getCurrentEntities();
  expect(form.ServiceLineAddress).toMatchObject({ AddressType: 7, Address1: store.materialAddress.Address });
  // The form's records go along with the row, so the typed name has to win over the product's own.
  material.addMaterialToCart({ ...form, ServiceLine: { ...form.ServiceLine, ProductName: 'Typed in' } });
  const key = String(store.cartMaterials[0]?.ServiceLine?.PrimaryKey);
  store.setCartQuantity(key, 3);
  // The second call joins the save that is running. The pair therefore adds one
  // `UPDATE_ENTITY_DONE` to that of the first save, two in all, and the line is not written twice.
  await Promise.all([material.saveMaterialLines(), material.saveMaterialLines()]);
  expect([store.cartMaterials, actions.filter((type) => type === 'UPDATE_ENTITY_DONE').length]).toEqual([
    [],
    2,
  ]);

  expect(await sent()).toHaveLength(2);
  // The quantity was 2 in the chosen row and was set to 3 in the cart, so the cart's number is the
  // one that has to arrive.
  expect(server.store.table('ServiceLine').get(key)).toMatchObject({
    ProductName: 'Typed in',
    Qty: 3,
    LineType: 11,
  });
  expect(server.store.table('ServiceLineAddress').where({ ServiceLineID: key })).toHaveLength(1);
});

test('a cart that cannot be written stays, and no success is announced', async () => {
  const { choose, material, store, actions, LocalCache } = await setUp();
  await choose('SEAL-12');
  material.addMaterialToCart();
  // Only the first write fails, so the same cart can be saved again below.
  vi.spyOn(LocalCache, 'storeEntitiesUpload').mockRejectedValueOnce(new Error('The disk is full'));
  actions.length = 0;
  expect(await material.saveMaterialLines()).toMatchObject({ ok: false });
  // The lines leave the cart after the write, so a rejected write ends the save before
  // `REMOVE_CART_MATERIAL`.
  expect([actions, store.cartMaterials.length]).toEqual([['UPDATE_ENTITY_FAILED'], 1]);
  expect(await material.saveMaterialLines()).toEqual({ ok: true, result: 1 });
});

test('hits and address that come after their job was left do not wait for the next one', async () => {
  const { material, store, during } = await setUp();
  const { dispatch } = await import('../common/dispatch/CommonDispatcher');
  const { LeftPanelLocalStorage } = await import('../common/storage/LeftPanelLocalStorage');
  LeftPanelLocalStorage.serviceAssignmentData.set({ orderHeadId: order(3) });
  // Both reads begin while the job is open and are not awaited yet. `askedIn` is called when a
  // read begins, so the `DETAIL_LEFT` that follows makes their answers count no more. Awaiting
  // them here would leave nothing late to test.
  const late = [material.getMaterialAddress(), material.fetchMaterials('seal')];
  dispatch('DETAIL_LEFT');
  store.clearMaterialStore();
  await during(Promise.all(late));
  expect([store.materialAddress, store.results]).toEqual([{}, null]);
});
