/*
 * Checks how new work, its costs and the completion of an assignment travel from the form through
 * the device's cache to the server. Each test starts an app with atWork, and most let filledIn
 * build the work and save store it. Advancing the device's clock then lets the queued uploads run.
 * The results are read from three places: the posts that were sent, the tables of the test server
 * and LocalCache. The connection is switched off and on to separate what is kept on the device
 * from what is sent.
 */
import { assignment, filterGroup, meter, order, other, product } from 'tavrin-server/data/keys';
import { machines } from 'tavrin-server/data/machines';
import { jonas } from 'tavrin-server/data/people';
import { services, workCenter } from 'tavrin-server/data/services';
import { nameAbroad } from 'tavrin-server/testing/nameAbroad';
import { expect, test } from 'vitest';
import { recordsOf, withValues } from '../api/entityLists';
import type { CreationMode, NewWork } from '../api/newwork/NewWork';
import { type FeatureConstants, TableIDs } from '../common/constants';
import type { EntityListItem, EntityRecord } from '../common/records/uploads';
import { atWork, type Work } from './testing/atWork';

const SAVE = '/ServiceAssignment/SaveMultiple';
/**
 * The last of the three is the plain SaveMultiple address, used for an operation added to an
 * existing order.
 */
const [ORDER, REQUEST, ASSIGNMENT] = ['/WorkOrder', '/WorkRequest', ''].map(
  (part) => `${SAVE}${part}?Overwrite=true`,
);
const STATUS = '/ServiceAssignment/UpdateMultiple/Status';
/**
 * An id that no test adds to the CRM user list.
 */
const STRANGER = other(999);

/**
 * Without `posts` and `restart`, so that the helpers also take the app that a restart returns.
 */
type App = Omit<Work, 'posts' | 'restart'>;
/**
 * The setup callback for tests that add no server records of their own.
 */
const withBaseData = () => undefined;

/** Fills in the form of new work on the pump, as the technician would. */
async function filledIn(app: App, mode: CreationMode, values: EntityRecord = {}, CRMUserID?: string) {
  const { FilterListActionCreator: lists, ServiceAssignmentLocalStorage: known, resultOf } = app;
  known.inspectionTaskLayout.set(resultOf(await lists.fetchFilterLayout(filterGroup(6))));
  known.meterLayout.set(resultOf(await lists.fetchFilterLayout(filterGroup(5))));
  // Has to be set before createEntity, which reads the selected assignment data as soon as it is
  // called.
  app.LeftPanelLocalStorage.serviceAssignmentData.set({ orderHeadId: order(3) });

  const template = resultOf(await app.ServiceAssignmentEntityActionCreator.createEntity(mode)) ?? [];
  const entered = withValues(template, 'ServiceAssignment', () => ({
    Description: 'Pump leaks',
    EquipmentID: machines.pump,
    ServiceID: services.repair,
    ServiceCenterID: workCenter,
    ...values,
  }));
  // Without a user the elements keep what the template gave them.
  const entities = withValues(entered, 'ServiceAssignmentElement', () => (CRMUserID ? { CRMUserID } : {}));
  const currentEntities = { ...app.DetailStore.getEntities(), Product: { ProductNo: 'PUMP-70', Remark: '' } };
  const work: NewWork = {
    mode,
    entityName: 'ServiceAssignment',
    entities,
    filterGroupId: filterGroup(1),
    currentEntities,
  };
  // The key is made on the device with the template, so the same value finds the work in the cache
  // and, once sent, on the server.
  return { work, key: String(recordsOf(entities, 'ServiceAssignment')[0]?.PrimaryKey) };
}

async function save(app: App, work: NewWork): Promise<void> {
  app.resultOf(await app.ServiceAssignmentEntityActionCreator.saveEntity(work));
}
/**
 * Reads the server's table, so the result stays empty until the work has arrived there.
 */
const elementsOf = ({ server }: App, ServiceAssignmentID: string) =>
  server.store.table('ServiceAssignmentElement').where({ ServiceAssignmentID });

// The columns are the mode, the user picked, the posts in their order, whether the work keeps a
// place in the technician's list, and the status and employee number of its first element on the
// server.
test.each([
  ['CreateWorkOrder', undefined, [ORDER, ASSIGNMENT, STATUS], true, 140, '1007'],
  ['CreateWorkOrder', jonas, [ORDER, ASSIGNMENT, STATUS], true, 119, '1008'],
  ['CreateWorkRequest', undefined, [REQUEST], true, 140, '1007'],
  ['CreateWorkRequest', STRANGER, [REQUEST], false, 140, null],
  ['CreateAssignment', undefined, [ASSIGNMENT, STATUS], true, 140, '1007'],
  ['CreateAssignment', jonas, [ASSIGNMENT], false, 119, '1008'],
] as const)('%s for %s, made offline, sends %j', async (mode, user, addresses, isShown, status, employee) => {
  const app = await atWork([], withBaseData);
  // The rows that name jonas expect the number 1008 from this list. STRANGER is not in it, and
  // that row expects null.
  app.dispatch('FETCH_CRM_USER_LIST_DONE', { [jonas]: { PrimaryKey: jonas, EmployeeNumber: '1008' } });
  const { work, key } = await filledIn(app, mode, {}, user);
  // The form is filled in while still connected; only the save happens offline.
  app.device.setConnection('none');
  await save(app, work);
  // The work has no `replaces`, so saveEntity announces the plain action and not the one for a
  // transaction.
  expect(app.heard.at(-1)).toBe('SAVE_MULTIPLE_ENTITY_DONE');
  const filterGroupId = isShown ? work.filterGroupId.toUpperCase() : '';
  const waiting = { status: 'QM_SYNC_IN_PROGRESS', filterGroupId };
  expect(await app.LocalCache.getEntityUpload(key)).toMatchObject(waiting);

  app.device.setConnection('wifi');
  await app.device.advance(120_000);
  expect(app.posts.map(({ address }) => address)).toEqual(addresses);
  expect(elementsOf(app, key)[0]).toMatchObject({ Status: status, EmployeeNumber: employee });
  expect(app.server.store.table('ServiceAssignment').get(key)?.ServiceAssignmentNumber).toBeTruthy();
  // After sending, the work is gone from this listing in every row, while its upload under the key
  // stays if it is shown.
  expect(await app.LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', [])).toEqual([]);
  expect(Boolean(await app.LocalCache.getEntityUpload(key))).toBe(isShown);
});

test('a new order can be worked on offline: it has its tasks and meters, and takes no unsent reading away', async () => {
  const app = await atWork([], withBaseData);
  const { work, key } = await filledIn(app, 'CreateWorkOrder');
  // Stored before the order is saved, so the save meets a reading that still waits to be sent.
  const reading = { entityId: meter(1), entityMap: { EquipmentMeter: { LastMeterReadingValue: 6000 } } };
  await app.LocalCache.upsertEntityAndMergeEntityMap(reading);
  app.device.setConnection('none');
  await save(app, work);

  const { entityMap } = (await app.LocalCache.getEntityUpload(key)) ?? {};
  expect(entityMap?.ServiceAssignment?.ItemCausingFailureProductNo).toBe('PUMP-70');
  // toEqual is exact: the Remark that filledIn passes along must not be kept.
  expect(entityMap?.Product).toEqual({ ProductNo: 'PUMP-70' });
  const tasks = await app.LocalCache.getNoStatusInspectionTasks(key);
  expect(tasks.map((task) => task.entityMap.ServiceCheckListTask?.Description)).toEqual([
    'Voltage at the isolator (5 V at most)',
    'Area secured?',
  ]);
  // meter(1) keeps its reading and its CACHED status. meter(2) had nothing waiting, and it is now
  // kept with a filter that joins the new order's key and the pump.
  expect(await app.LocalCache.getEntityUpload(meter(1))).toMatchObject({ ...reading, status: 'CACHED' });
  expect(await app.LocalCache.getEntityUpload(meter(2))).toMatchObject({
    status: 'NO_ENTITY_STATUS',
    childFilterParams: { P0: `${key}_${machines.pump}` },
  });

  app.device.setConnection('wifi');
  await app.device.advance(120_000);
  const [main, inspection, ...more] = elementsOf(app, key);
  // Exactly two elements: the main one of type 1, then one of type 5 that carries the inspection
  // tasks.
  expect([main?.ElementType, inspection?.ElementType, more]).toEqual([1, 5, []]);
  const values = app.server.store.table('ServiceAssignmentElementValue');
  // The tasks' ids from the offline cache are looked up on the server, which shows that both sides
  // use the same ids and that the values hang on the inspection element.
  expect(tasks.map(({ entityId }) => values.get(entityId)?.ServiceAssignmentElementID)).toEqual(
    tasks.map(() => inspection?.PrimaryKey),
  );
});

// Each row pairs the enabled features with the table that the parking fee must land in; null means
// that no cost is kept.
test.each<[FeatureConstants[], string | null]>([
  [['MiscCostReporting'], 'ServiceLine'],
  [['MiscCostReporting', 'UseTkw402MiForMiscCost'], null],
  [['PredefinedMiscCostForTkw402', 'UseTkw402MiForMiscCost'], 'ServiceMiscCostLine'],
])(
  'a product structure gives one request, an assignment for each operation, and the costs of %j',
  async (enabled, table) => {
    const app = await atWork(enabled, ({ server: { store } }) => {
      const ServiceFacilityID = other(802);
      // Gives the operations 10 "Step 1" and 20 "Step 2", both tied to the same service facility.
      for (const n of [1, 2]) {
        const PrimaryKey = other(9100 + n);
        store
          .table('ProductStructureOperation')
          .save({ PrimaryKey, OperationNumber: `${n}0`, SeqNo: n, Description: `Step ${n}` });
        store
          .table('ServiceMaterialOperation')
          .save({ PrimaryKey, ServiceFacilityID, ProductStructureOperationID: PrimaryKey });
      }
      // The line is expected below as "Parking fee", so this name must not reach it.
      nameAbroad(store, product(5), 'Parkgebühr');
      // A seal from the warehouse, and a parking fee.
      for (const n of [1, 5]) {
        const PrimaryKey = other(9200 + n);
        store
          .table('ProductStructureMaterial')
          .save({ PrimaryKey, ProductID: product(n), Quantity: 2, SequenceNumber: n });
        // Both materials belong to other(9102), the second operation, which is why the fee is
        // expected on the second assignment sent.
        store.table('ServiceMaterialOperation').save({
          PrimaryKey,
          ServiceFacilityID,
          ProductStructureOperationID: other(9102),
          ProductStructureMaterialID: PrimaryKey,
        });
      }
    });
    const { BaseDataActionCreator } = await import('./BaseDataActionCreator');
    await app.during(BaseDataActionCreator.fetchDeferredBaseData());
    // The costs are read back under this same filter group at the end.
    app.ServiceAssignmentLocalStorage.miscCostFilterGroupId.set(filterGroup(4));
    await save(app, (await filledIn(app, 'CreateWorkOrder')).work);
    await app.device.advance(120_000);

    expect(app.posts.map(({ address }) => address)).toEqual([ORDER, STATUS, STATUS]);
    const sent = recordsOf(app.posts[0]?.body as EntityListItem[], 'ServiceAssignment');
    // The first assignment keeps the description typed into the form instead of "Step 1"; the
    // second takes that of its operation.
    expect(sent.map((one) => [one.ServiceAssignmentNumber, one.Description])).toEqual([
      ['10', 'Pump leaks'],
      ['20', 'Step 2'],
    ]);
    const costs = await app.LocalCache.getCachedFilterEntities(filterGroup(4), {}, true);
    const fee = {
      ServiceAssignmentID: sent[1]?.PrimaryKey,
      ProductNo: 'PARKING',
      ProductName: 'Parking fee',
      UsedQty: 2,
      Remark: '(to be updated)',
    };
    const line = table === 'ServiceLine' ? { ...fee, LineType: 2 } : fee;
    // An array must match in length too, so the single line shows that the seal gives no cost. The
    // quantity 2 of the material becomes UsedQty.
    expect(costs.map(({ entityMap }) => entityMap)).toMatchObject(table ? [{ [table]: line }] : []);
  },
);

test('an operation of another service is sent as cancelled, and nothing of it is kept', async () => {
  const app = await atWork(['OperationCreationInVoklUsingDifferentService'], withBaseData);
  const { work } = await filledIn(app, 'CreateAssignment', { ServiceCenterID: null });
  // The form asks for the repair service, while this operation belongs to the yearly one.
  const service = {
    TableID: TableIDs.OperationService,
    Value: { PrimaryKey: other(9300), ServiceID: services.yearly },
  };
  await save(app, { ...work, entities: [service, ...work.entities] });
  expect(await app.LocalCache.getCachedFilterEntities(work.filterGroupId, {}, true)).toEqual([]);
  await app.device.advance(120_000);
  // The one post must hold exactly these three records in this order, and no status post follows
  // it.
  expect(app.posts).toMatchObject([
    { address: ASSIGNMENT, body: [{ Value: { Status: 99 } }, { Value: { Status: 199 } }, service] },
  ]);
});

// Each round saves a new order and kills the device one call later than the round before, until a
// save finishes first. The long timeout covers all these rounds.
test('killed at any step of its save, a new order is absent or arrives after the next start', {
  timeout: 300_000,
}, async () => {
  const first = await atWork([], withBaseData);
  const ends = new Set<string>();
  let app: App = first;
  for (let calls = 1, isSaved = false; !isSaved; calls++) {
    const { work, key } = await filledIn(app, 'CreateWorkOrder');
    app.device.setConnection('none');
    app.device.killAfter(calls);
    // Not awaited, because a save that is cut off may never settle.
    void save(app, work).then(() => {
      isSaved = true;
    });
    await app.device.advance();

    app.device.setConnection('wifi');
    app = await first.restart();
    await app.device.advance(120_000);
    const kept = await app.LocalCache.getEntityUpload(key);
    const tasks = await app.LocalCache.getNoStatusInspectionTasks(key);
    // Joins the cached status, the number of tasks on the device and the number of elements on the
    // server. A half-saved order would give a further text, such as one with tasks but no
    // elements.
    ends.add([kept?.status ?? 'absent', tasks.length, elementsOf(app, key).length].join(' '));
  }
  // A set keeps the order of insertion, so the early kills leave nothing and the later ones leave
  // the whole order.
  expect([...ends]).toEqual(['absent 0 0', 'CACHED_SERVICE_REPORT 2 2']);
});

test('a completion is kept beside the service report, and a sync point sends it once', async () => {
  const app = await atWork();
  const JOB = assignment(3);
  const report = { entityId: JOB, entityMap: { ServiceRepairNotebook: { TextData: 'Done' } } };
  await app.LocalCache.upsertEntityAndMergeEntityMap(report);
  const complete = () =>
    app.ServiceAssignmentEntityActionCreator.completeAssignmentInCache(JOB, { entityId: JOB });
  app.resultOf(await complete());
  // The second call must not lead to a second post.
  app.resultOf(await complete());
  const { uploadPendingChanges } = await import('../api/uploadPendingChanges');
  // The filter turns down the upload stored under JOB itself, so the report stays in the cache
  // while the completion is sent.
  await uploadPendingChanges([JOB], ({ entityId }) => entityId !== JOB);
  await app.device.advance(60_000);
  expect(app.posts.map(({ address }) => address)).toEqual([
    `/ServiceAssignment/Update/Complete?ServiceAssignmentID=${JOB}`,
  ]);
  expect(await app.LocalCache.getEntityUpload(JOB)).toMatchObject(report);
});

test('a refused order is made anew as it was corrected, also once a report was written on it', async () => {
  const app = await atWork([], withBaseData);
  const { work, key } = await filledIn(app, 'CreateWorkOrder');
  const failure = { kind: 'transactionFailed', text: 'No such machine' } as const;
  // Makes the server refuse the order, so that the first upload ends in a failed transaction.
  app.server.failures.order({ on: '/SaveMultiple/WorkOrder', failure });
  await save(app, work);
  await app.device.advance(120_000);
  const { ServiceErrorReportAPI } = await import('../api/ServiceErrorReportAPI');
  const notes = { ServiceRepairNotebook: { TextData: 'Done' } };
  await ServiceErrorReportAPI.saveRepairNotebook({ entityId: key, entityMap: notes });
  await app.device.advance(120_000);
  // Saving a report on the refused order must not send the order again uncorrected.
  expect(elementsOf(app, key)).toEqual([]);

  const entityMap = { ServiceAssignment: { EquipmentID: machines.boiler } };
  // Only the machine is corrected. The change is merged into the kept upload, and the status
  // CACHED marks it as waiting for the upload below.
  await app.LocalCache.upsertEntityAndMergeEntityMap({ entityId: key, entityMap, status: 'CACHED' });
  const { uploadPendingChanges } = await import('../api/uploadPendingChanges');
  await uploadPendingChanges([key]);
  await app.device.advance(120_000);
  expect(app.server.store.table('ServiceAssignment').get(key)).toMatchObject(entityMap.ServiceAssignment);
});
