import { expect, test } from 'vitest';
import { onJob } from '../api/testing/onJob';

const RECORDS = 'ServiceMiscCostLine';
const statusesOf = (lines: readonly Record<string, unknown>[]) =>
  lines.map(({ MiscCostStatus }) => MiscCostStatus).sort();

test('a cost record is made, kept, submitted, sent and removed', async () => {
  const { id, waiting, letArrive, onServer, actions, statusOf } = await onJob(2, {
    features: { UseTkw402MiForMiscCost: true },
  });
  const { ServiceMiscCostLineActionCreator: Costs } = await import('./ServiceMiscCostLineActionCreator');
  const { resultOf } = await import('./announce');
  const { changeOf } = await import('../api/assignmentRecords');
  const pending = async (widen = false) =>
    (await Costs.fetchPendingServiceMiscCostLinesByServiceAssignmentID(id, widen))[1];

  const cost = resultOf(await Costs.createEntity(RECORDS));
  const change = changeOf(RECORDS, { ...cost, UsedQty: 2 }, { filterGroupId: 'COSTS', isNew: true });
  resultOf(await Costs.cacheEntity(change));
  await Costs.submitServiceMiscCostLineForApproval(await pending());
  for (const due of await waiting()) await Costs.saveEntity(due);
  await letArrive();
  expect(onServer(RECORDS, change.entityId)).toMatchObject({
    ServiceAssignmentID: id,
    UsedQty: 2,
    MiscCostStatus: 20,
  });
  expect([statusesOf(await pending()), statusesOf(await pending(true))]).toEqual([[], [20]]);

  resultOf(await Costs.entityRemove({ entityId: change.entityId }));
  expect(await pending(true)).toEqual([]);
  await letArrive();
  expect([onServer(RECORDS, change.entityId), await statusOf(change.entityId)]).toEqual([
    undefined,
    'QM_SYNC_WITH_SUCCESS',
  ]);
  expect(actions).toEqual(
    expect.arrayContaining([
      'CREATE_MISC_COST_ENTITY_SUCCESS',
      'UPDATE_MULTIPLE_ENTITY_DONE',
      'ENTITY_REMOVED',
    ]),
  );
});
