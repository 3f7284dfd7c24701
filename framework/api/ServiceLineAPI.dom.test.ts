/*
 * Checks the life of a service line: its defaults when created, its saves and removals through the
 * queue, the reporting of picked material and the warranty flags. Each test sets up a job, gets
 * lines from the API, wraps them with `changeOf` and hands them back to be saved or removed.
 * Nothing is expected on the server until `letArrive` has run the queue. The device's clock moves
 * by explicit calls to `advance`, which lets time ranges be compared exactly.
 */
import { agreement, line, product, service } from 'tavrin-server/data/keys';
import { nameAbroad } from 'tavrin-server/testing/nameAbroad';
import { beforeEach, expect, test } from 'vitest';
import { TableIDs } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { MINUTE_MS, onJob } from './testing/onJob';

// Keeps what one test stores, such as the open assignment, from reaching the next.
beforeEach(() => localStorage.clear());

async function setUp() {
  const work = await onJob(3);
  const { ServiceLineAPI: API } = await import('./ServiceLineAPI');
  // `createEntity` gives a list of records, of which the first is the line itself.
  const newLine = async (rowLink: string) => (await API.createEntity(rowLink))[0]?.Value ?? {};
  // Wraps a line as the change that the API's operations take. CACHED_NEW is for the first save of
  // a line just made.
  const changeOf = (ServiceLine: EntityRecord, status: 'CACHED' | 'CACHED_NEW' = 'CACHED') => ({
    ...API.getEntityForCache({ ServiceLine }),
    status,
  });
  return { ...work, API, newLine, changeOf };
}

test('a new line gets the defaults of its kind', async () => {
  const { API, newLine, id, zelk, crmUser, user, device } = await setUp();
  const { LeftPanelLocalStorage } = await import('../common/storage/LeftPanelLocalStorage');
  const { serviceAssignmentData: open } = LeftPanelLocalStorage;
  await zelk.staticData.loadOrUpdate();
  // Adds the agreement and the service to the open assignment and keeps its other values.
  open.set({
    ...open.get(),
    ServiceOrderHead_AgreementHeaderID: agreement(1),
    Service_ServiceID: service(1),
  });

  // The list has a fixed order: the line, its address, then the records from the base data.
  const [material, address, ...others] = await API.createEntity('Material');
  expect(material?.Value).toMatchObject({
    LineType: 10,
    LineStatus: 0,
    Qty: null,
    ServiceAssignmentID: id,
    WarehouseID: crmUser.WarehouseID,
  });
  expect(address?.Value.ServiceLineID).toBe(material?.Value.PrimaryKey);
  expect(others.map(({ TableID }) => TableID)).toEqual([
    TableIDs.Product,
    TableIDs.ProductWarehouse,
    TableIDs.Warehouse,
  ]);

  const cost = await newLine('Expense');
  const code = expect.any(String);
  expect(cost).toMatchObject({
    LineType: 2,
    MiscCostStatus: 10,
    TechnicianCRMUserID: user,
    CurrencyCODE: code,
    LocalCurrencyCODE: code,
  });
  // Lines of different kinds share one numbering, so two of them must not get the same number.
  expect(cost.InternalLineNumber).not.toBe(material?.Value.InternalLineNumber);

  const ago = (minutes: number) => device.now - minutes * MINUTE_MS;
  // No time is reported yet, so the whole suggested span of 25 minutes is proposed, from 60 to 35
  // minutes ago.
  expect(await newLine('Travel')).toMatchObject({
    LineType: 4,
    ProductNo: 'TRAVEL',
    ActualStartDATE: ago(60),
    ActualFinishDATE: ago(35),
  });
});

test("a travel line has its item's name in the technician's language", async () => {
  const { newLine, device, server, zelk } = await setUp();
  const { BaseDataService } = await import('../services/basedata/BaseDataService');
  // Gives the item a second name in another language, which must not be the one picked.
  nameAbroad(server.store, product(7), 'Reisezeit');
  await zelk.staticData.loadOrUpdate();
  const items = [TableIDs.Product, TableIDs.ProductDescription];
  // The clock moves while the reload is still pending, so neither waits for the other to finish.
  await Promise.all([BaseDataService.reloadPartialAwaited(items), device.advance(60_000)]);
  expect((await newLine('Travel')).ProductName).toBe('Travel time');
});

test('a labour line is sent, the next one begins where it ends, and a removed one frees its time', async () => {
  const { API, newLine, changeOf, device, letArrive, onServer, writes } = await setUp();
  const first = await newLine('Labor');
  // The values from the callback go out with the line, as the LineStatus of 90 on the server
  // shows.
  await API.saveEntity(changeOf(first, 'CACHED_NEW'), () => ({ LineStatus: 90 }));
  await letArrive();
  expect(writes()).toEqual(['POST /ServiceLine/SaveMultiple?Overwrite=true']);
  expect(onServer('ServiceLine', String(first.PrimaryKey))).toMatchObject({ LineType: 3, LineStatus: 90 });
  // Lets the suggested span grow past the first line. If that line covered it all, the new one
  // would get no times.
  await device.advance(10 * MINUTE_MS);
  expect((await newLine('Labor')).ActualStartDATE).toBe(first.ActualFinishDATE);
  await API.entityRemove(changeOf(first));
  // With the first line gone, nothing is cut from the beginning of the span any more.
  expect((await newLine('Labor')).ActualStartDATE).toBe(first.ActualStartDATE);
});

test('a line that never left is removed at once, with its queued saves; a known one at the sync point', async () => {
  const { API, newLine, changeOf, device, letArrive, onServer, writes, waiting, statusOf } = await setUp();
  const made = await newLine('Material');
  device.setConnection('none');
  await API.saveEntity(changeOf(made, 'CACHED_NEW'));
  await API.updateEntity(changeOf({ ...made, Qty: 2 }));
  // Both removals pass the status CACHED, so the change's own status does not tell the new line
  // from the known one.
  await API.entityRemove(changeOf(made));
  await API.entityRemove(changeOf({ ...onServer('ServiceLine', line(305)) }));
  device.setConnection('wifi');
  await letArrive();
  // The made line leaves no trace: its two queued saves are never written, and its record is gone
  // from the device.
  expect([writes(), await statusOf(String(made.PrimaryKey))]).toEqual([[], undefined]);
  expect(await waiting()).toMatchObject([
    { status: 'CACHED', entityMap: { ServiceLine: { LineStatus: 94, MiscCostStatus: 94 } } },
  ]);

  // Plays the sync point. Until then the known line was only marked as deleted, with 94 in both
  // status columns.
  for (const change of await waiting()) await API.entityRemoveInTvrCore(change);
  await letArrive();
  expect(writes()).toEqual([`POST /ServiceLine/Update/Remove?ServiceLineID=${line(305)}`]);
  expect([onServer('ServiceLine', line(305)), await statusOf(line(305))]).toEqual([
    undefined,
    'QM_SYNC_WITH_SUCCESS',
  ]);
});

test('what was picked is reported as used; a line that fails does not hold back the others', async () => {
  const { API, zelk, letArrive, onServer, statusOf } = await setUp();
  await zelk.staticData.loadOrUpdate();
  await expect(API.processUnreportedLines([line(999), line(302)])).rejects.toThrow('HAS_UNREPORTED_LINES');
  await letArrive();
  expect(onServer('ServiceLine', line(302))).toMatchObject({ UsedQty: 1, IsComplete: 1 });
  expect(await statusOf(line(302))).toBe('QM_SYNC_WITH_SUCCESS');
});

test('warranty flags go from asked to the answer, or to failed when a product is missing in it', async () => {
  const { API, id, onServer, server } = await setUp();
  const { CommonDispatcher } = await import('../common/dispatch/CommonDispatcher');
  const heard: unknown[] = [];
  CommonDispatcher.register(({ type, data }) => {
    // Notes the flags of both lines as one text, such as '0,1', and any event that does not end in
    // DONE as 'failed'.
    if (type.startsWith('FETCH_ITEM_WARRANTY'))
      heard.push(type.endsWith('DONE') ? Object.values(Object(data)).join() : 'failed');
  });
  const lines = [line(301), line(303)].map((key) => ({
    serviceLineID: key,
    productID: String(onServer('ServiceLine', key)?.ProductID),
  }));
  await API.fetchItemWarrantyFromNetwork(id, lines);
  await API.fetchItemWarrantyFromCache(id);
  // Answers for the first product only, so the second is missing.
  const body = [{ ProductID: lines[0]?.productID, ReturnProcessing: true }];
  server.failures.order({ on: 'GetReturnProcessing', failure: { kind: 'otherAnswer', body } });
  await API.fetchItemWarrantyFromNetwork(id, lines);
  // The first fetch gives '2,2' while asking and '0,1' as the answer, and the cache repeats '0,1'.
  // The last fetch asks again, then sets both flags to 3, even that of the product which was
  // answered.
  expect(heard).toEqual(['2,2', '0,1', '0,1', '2,2', '3,3', 'failed']);
});
