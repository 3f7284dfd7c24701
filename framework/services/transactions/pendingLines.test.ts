/*
 * Checks how lines kept on the device and lines from the server are combined into the pending
 * lines of one assignment. Two lines are saved on the server and ten variants of the same line in
 * the device's cache, changed so that different rules decide about them. The order of the steps
 * matters: the ordered failure hits the first read, and the connection is cut only for the last
 * one.
 */
import { expect, test } from 'vitest';
import { startWork } from '../testing/work';

test('lines that were changed on the device hide the server’s, and only those that the technician reports are pending', async () => {
  const { server, device } = await startWork();
  const { LocalCache } = await import('../../common/cache/LocalCache');
  const { TransactionService } = await import('../TransactionService');
  const lines = server.store.table('ServiceLine');
  const assignment = 'AAAAAAAA-0000-4000-8000-000000000001';
  const line = { ServiceAssignmentID: assignment, LineType: 10, IssueMethod: 1, LineStatus: 20, Qty: 5 };
  for (const PrimaryKey of ['L1', 'L2']) lines.save({ ...line, PrimaryKey });
  // With Qty 5, L2 is open because 2 used and 2 reported is a part. L3 is finished with 5 of 5,
  // and L4 has used 2 without reporting any. L10 is complete and L11 needs less than none, so both
  // drop out.
  const cached: Record<string, object> = {
    L2: { UsedQty: 2, ReportedQty: 2 },
    L3: { UsedQty: 5, ReportedQty: 5 },
    L4: { UsedQty: 2, ReportedQty: 0 },
    L5: { LineStatus: 90 },
    L6: { LineType: 12 },
    L7: { IssueMethod: 4, ReportedPickQty: 2 },
    L8: { IssueMethod: 4 },
    L9: { IssueMethod: 0 },
    L10: { IssueMethod: 0, IsComplete: 1 },
    L11: { IssueMethod: 0, Qty: -1 },
  };
  for (const [entityId, changes] of Object.entries(cached)) {
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId,
      entityName: 'ServiceLine',
      entityMap: { ServiceLine: { ...line, PrimaryKey: entityId, ...changes } },
      childFilterParams: { P0: assignment },
    });
  }
  const keys = (list: readonly { PrimaryKey?: unknown }[]) => list.map(({ PrimaryKey }) => PrimaryKey);
  // Meant for the next read of L1: that fetch still resolves, only without L1, and the following
  // one finds it again.
  server.failures.order({
    on: '/ServiceLine/Get',
    record: 'L1',
    failure: { kind: 'otherAnswer', body: null },
  });
  expect((await TransactionService.fetchPendingMaterialLines(assignment)).serverServiceLines).toEqual([]);
  const toPick = await TransactionService.fetchPendingMaterialLines(assignment);
  expect([keys(toPick.cachedServiceLines), keys(toPick.serverServiceLines)]).toEqual([['L2', 'L9'], ['L1']]);
  const byItself = await TransactionService.fetchPendingLinesForAutoReporting(assignment);
  expect([keys(byItself.cachedServiceLines), keys(byItself.serverServiceLines)]).toEqual([['L7'], []]);
  // L9 is missing because this method wants IssueMethod 1, and L1 because it reads the cache
  // alone.
  expect(await TransactionService.fetchCachedServiceAssignmentPendingLines(assignment)).toEqual({
    pendingLines: ['L2'],
    queuedLines: [],
  });

  // The server has taken L1, and then the network goes.
  await device.advance(1_000);
  device.setConnection('none');
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: 'L1',
    entityName: 'ServiceLine',
    entityMap: { ServiceLine: { PrimaryKey: 'L1', UsedQty: 5, ReportedQty: 5 } },
    childFilterParams: { P0: assignment },
    status: 'QM_SYNC_WITH_SUCCESS',
  });
  // L1 now has 5 used and 5 reported of 5, so it is in neither list, although the server's own row
  // still says nothing was used.
  const offline = await TransactionService.fetchPendingMaterialLines(assignment);
  expect([keys(offline.cachedServiceLines), keys(offline.serverServiceLines)]).toEqual([['L2', 'L9'], []]);
});
