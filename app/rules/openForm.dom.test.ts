// The rules that read the open form, the stores and the base data.
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { TableIDs } from 'tavrin-common/common/constants';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { assignment, other, product, service } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { at, checkOf } from './testing/checkOf';

const REPORT = 'ServiceAssignmentReportedTime';
const stored = {
  PrimaryKey: 'r1',
  ServiceAssignmentID: assignment(3),
  TimeReportLineType: 32,
  Status: 10,
  ActualStartDATE: at(8),
  ActualFinishDATE: at(9),
  UpdateDATE: 1,
} as ServiceAssignmentReportedTime;

/**
 * Starts the app with the feature on, loads the form's dialog and opens the stored report in it.
 * The rules read DetailStore, so a test that needs another record calls the returned `open` before
 * it asks them.
 */
async function inTimeReport() {
  const app = await atWork(['EnhancedTimeReporting']);
  const { DialogActionCreator } = await import('tavrin-common/actions/DialogActionCreator');
  const { ServiceAssignmentReportedTimeStore: reports } = await import(
    'tavrin-common/stores/ServiceAssignmentReportedTimeStore'
  );
  const rules = {
    ...(await import('./cacheRecord')),
    ...(await import('./readRecordCheck')),
    ...(await import('./time/TimeReportUtils')),
  };
  app.resultOf(await app.during(DialogActionCreator.fetchDialog(TableIDs[REPORT], '2')));
  // Lays the values over `stored` on each call, so nothing carries over from a record opened
  // before.
  const open = (values: EntityRecord = {}, cacheStatus: 'CACHED' | null = null) =>
    app.dispatch('FETCH_ALL_ENTITY_DONE', {
      entityData: { [REPORT]: { ...stored, ...values } },
      cacheStatus,
      childFilterParams: null,
    });
  open();
  return { ...app, ...rules, reports, open };
}

test('a report does not overlap its own stored times, and one that a status change waits for needs no admission', async () => {
  const { reports, readRecordCheck, withReportedTime, TimeReportUtils } = await inTimeReport();
  // Differs from the open record's 'r1' only in case. `withReportedTime` compares keys without
  // regard to case, so this report drops out of both lists: 'R2' alone is left for the assignment
  // and nothing for the agenda.
  const own = { ...stored, PrimaryKey: 'R1' };
  const both = [own, { ...stored, PrimaryKey: 'R2' }];
  const check = withReportedTime(readRecordCheck(), { reports: { ofAssignment: both, ofAgenda: [own] } });
  expect(check.otherReports).toMatchObject([{ PrimaryKey: 'R2' }]);
  expect(check.labelOf(REPORT, 'ActualStartDATE')).toMatch(/start/i);

  // A copy, so the agenda list that is set on it below does not reach `check`, which keeps its own
  // empty list.
  const controlled = { ...check, settings: { ...check.settings, controlsSeveralOperations: true } };
  const end = (of = controlled) =>
    TimeReportUtils.checkReportTimeIsAllowed(of, { id: assignment(3), status: 145 }).end;
  expect(end()).toBe('admitted');
  // Covers the same 8 to 9 as the open report and has a finish, so `admit` counts it and finds the
  // two colliding.
  controlled.reportsOfAgenda = [{ ...stored, PrimaryKey: 'R3' }];
  expect([end(), end(check)]).toEqual(['refused', 'admitted']);
  // The waiting status change belongs to assignment 4, which does not release a report on
  // assignment 3. Once it names assignment 3, the report is admitted before any overlap is looked
  // at.
  reports.setReportLaborTimePriorToOperationCompletion({ assignmentID: assignment(4) });
  expect(end()).toBe('refused');
  reports.setReportLaborTimePriorToOperationCompletion({ assignmentID: assignment(3) });
  expect(end()).toBe('admitted');
});

test('a report may be deleted until it is sent for approval, but not while it runs by itself', async () => {
  const { dispatch, open, TimeReportUtils } = await inTimeReport();
  // Without this setting no report counts as running, and the last case below would be deletable.
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { autoreporttime: 'true' });
  const mayDelete = (...opened: Parameters<typeof open>) => {
    open(...opened);
    return TimeReportUtils.evaluateDeleteButton();
  };
  // Status 15 is still within the deletable range and 20 is beyond it, unless the change is still
  // cached on the device. The last report is cached too, but it has no finish and reports
  // automatically, so it counts as running and that outweighs the cache.
  expect([
    mayDelete({ Status: 15 }),
    mayDelete({ Status: 20 }),
    mayDelete({ Status: 20 }, 'CACHED'),
    mayDelete({ ActualFinishDATE: null, AutoReporting: 1 }, 'CACHED'),
  ]).toEqual([true, false, true, false]);
});

test("a change is found by its own assignment's sync point, and keeps the list and the parent that it has", async () => {
  const {
    cacheRecord,
    readFormPlace,
    stamped,
    asAwaitedReport,
    LocalCache,
    ParamLocalStorage,
    device,
    open,
  } = await inTimeReport();
  const { DetailStore } = await import('tavrin-common/stores/DetailStore');
  const changeOf = (more = {}) =>
    cacheRecord({ place: readFormPlace(), entities: DetailStore.getCurrentEntities(true), ...more });
  const keep = async (change: ReturnType<typeof cacheRecord>) =>
    change && LocalCache.upsertEntityAndMergeEntityMap(stamped(change));
  const waitingOn = async (job: number) =>
    (await LocalCache.getCachedTransactionsPerAssignment(assignment(job))).map(
      ({ dataForCache }) => dataForCache,
    );
  // The page's parameter names assignment 7 while the open record belongs to 3. The change must be
  // found under 3: the record's own assignment goes first.
  ParamLocalStorage.addParams({ P0: assignment(7) });
  const first = changeOf({ filterGroupId: 'LIST' });
  await keep(first && { ...first, parentQueueId: 'ORDER' });
  // This second change brings neither list nor parent. Merging must leave one entry that still has
  // both from the first, with the update time of the device in place of the stored 1.
  await keep(changeOf());
  expect(await waitingOn(3)).toMatchObject([
    { filterGroupId: 'LIST', parentQueueId: 'ORDER', entityMap: { [REPORT]: { UpdateDATE: device.now } } },
  ]);

  // With no assignment on the record, the page's parameter is what remains, hence assignment 7
  // below. `asAwaitedReport` then moves the change to assignment 4, in its entity as well.
  open({ PrimaryKey: 'new', ServiceAssignmentID: null });
  const fresh = changeOf({ isNew: true });
  expect(fresh?.childFilterParams).toEqual({ P0: assignment(7) });
  await keep(fresh && asAwaitedReport(fresh, assignment(4)));
  expect(await waitingOn(4)).toMatchObject([
    { status: 'CACHED_NEW', entityMap: { [REPORT]: { ServiceAssignmentID: assignment(4) } } },
  ]);
});

test('equipment of several operations takes its own such service only, and other equipment none', async () => {
  // The rows are saved while the server is being set up, ahead of the base data fetch below that
  // brings them to the device.
  const { during } = await atWork([], ({ server: { store } }) => {
    store.table('ModelSite').save({ PrimaryKey: other(9001), ModelSite: 'MANY', MultiOps: 1 });
    for (const n of [8, 2]) store.table('Product').save({ PrimaryKey: product(n), ModelSite: 'MANY' });
    store.table('ProductStructureOperation').save({ PrimaryKey: other(9002), SeqNo: 0 });
    for (const [n, operation] of [
      [2, 831],
      [3, 9002],
    ] as const)
      store.table('ServiceMaterialOperation').save({
        PrimaryKey: other(9010 + n),
        ServiceFacilityID: other(800 + n),
        ProductStructureOperationID: other(operation),
      });
  });
  const { BaseDataActionCreator } = await import('tavrin-common/actions/BaseDataActionCreator');
  await during(BaseDataActionCreator.fetchDeferredBaseData());
  const { validateCreateWorkOrder } = await import('./newWorkOrder');
  // Gives the second word of the refusal, which tells whether the equipment or the service is at
  // fault, or undefined when there is no finding.
  const answer = async (item: number, job: number) => {
    const ServiceAssignment = { EquipmentProductID: product(item), ServiceID: service(job) };
    const finding = await during(
      validateCreateWorkOrder(checkOf('ServiceAssignment', { ServiceAssignment })),
    );
    return finding?.text.split(' ')[1];
  };
  // All services are for product 8. Service 2 has several operations, 3 has one, 1 only material.
  expect([await answer(8, 2), await answer(2, 2), await answer(8, 3), await answer(8, 1)]).toEqual([
    undefined,
    'equipment',
    'equipment',
    undefined,
  ]);
  // Product 1 was not given the model of several operations, so here service 2 is the one refused.
  expect([await answer(1, 2), await answer(1, 3), await answer(1, 1)]).toEqual([
    'service',
    undefined,
    undefined,
  ]);
});

test('an operation with a service of its own is sent behind it, from the work centre that it was loaded with', async () => {
  const { features } = await import('tavrin-common/common/facts/features');
  const { PrepareEntityUtils } = await import('./PrepareEntityUtils');
  // Work centre and technician differ from the current ones (C1 and U1 against C2 and U2), so each
  // result shows which side it was taken from.
  const loaded = {
    ServiceAssignment: { ServiceCenterID: 'C1' },
    ServiceAssignmentElement: { CRMUserID: 'U1' },
  };
  const listed = (Enabled: boolean) => {
    features.list = [{ FeatureID: 'OperationCreationInVoklUsingDifferentService', Enabled }];
    const current = {
      OperationService: { ServiceID: 'S' },
      ServiceAssignment: { PrimaryKey: 'A', ServiceCenterID: 'C2', UpdateDATE: 5 },
      ServiceAssignmentElement: { CRMUserID: 'U2' },
    };
    return PrepareEntityUtils.prepareWorkOrderOperationEntities(current, loaded).map(({ Value }) => Value);
  };
  // An empty object matches whatever record stands there, but the length of the list is still
  // checked: three records without the feature, four with it.
  expect(listed(false)).toMatchObject([{ ServiceCenterID: 'C2' }, { CRMUserID: 'U2' }, {}]);
  expect(listed(true)).toMatchObject([
    { ServiceAssignmentID: 'A', TransactionDATE: 5, TechnicianCRMUserID: 'U1' },
    { ServiceCenterID: 'C1' },
    { CRMUserID: 'U1' },
    {},
  ]);
});

test('time is reported from the earlier of two times on, unless earlier reports are allowed', async () => {
  const { dispatch } = await atWork(['AllowTechToReportEarlierDatesAndTimes']);
  const { earliestStartOf } = await import('./time/minimumDates');
  const planned = '2026-05-12T09:00:00Z';
  // Null counts as 0 and 'soon' gives no time above 0, so no bound is left.
  expect(earliestStartOf(null, 'soon')).toBeUndefined();
  // At 10 the plan of 9 has passed and counts, and 7 is the earlier of the two. Both columns get
  // it, as the feature alone does not lift the limit.
  expect(Object.values(earliestStartOf(planned, at(7), at(10)) ?? {})).toEqual([at(7), at(7)]);
  expect(earliestStartOf(planned, null, at(8))).toBeUndefined(); // the plan is no bound for work begun ahead of it
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { allowtechtoreportearlierdatesandtimes: 'true' });
  // With the setting on as well, the time report's column is gone and only the service line keeps
  // the bound of 9.
  expect(earliestStartOf(planned, null, at(10))).toEqual({ 'ServiceLine.ActualStartDATE': at(9) });
});
