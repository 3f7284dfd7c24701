/*
 * Saves work centre elements on a test server, loads them into the app as base data, and checks
 * what a new assignment would take from there. The rows must be saved before `loadOrUpdate`, or
 * the queries would not find them.
 */
import { equipment, other } from 'tavrin-server/data/keys';
import { workCenter } from 'tavrin-server/data/services';
import { expect, test } from 'vitest';
import { onJob } from './testing/onJob';

test('a new assignment takes its element number, its tasks and its meters from the base data', async () => {
  const { server, zelk } = await onJob(3);
  const data = await import('./workCenterData');
  // Element 3 has type 5 and is passed over. Type 2 goes before type 1, which leaves 10 and 9;
  // compared as numbers, 9 is the lower, while as text 10 would come first.
  for (const [ElementNumber, ElementType] of [
    [1, 1],
    [10, 2],
    [9, 2],
    [3, 5],
  ] as const) {
    server.store.table('ServiceCenterOpElement').save({
      PrimaryKey: other(9900 + ElementNumber),
      ServiceCenterID: 'MIXED',
      ElementNumber,
      ElementType,
    });
  }
  await zelk.staticData.loadOrUpdate();
  // The lower-case id finds MIXED, and both an unknown id and null fall back to 1.
  expect(
    await Promise.all(['mixed', 'unknown', null].map(data.getElementNumberViaWorkCenterAsPromise)),
  ).toEqual([9, 1, 1]);
  expect(await data.getInspectionTaskViaWorkCenterAsPromise(workCenter)).toMatchObject([
    {
      ServiceCenterOpElement_ElementNumber: 2,
      Code_Description: 'Electrical safety',
      RangeValueTo: 5,
      Operator2: '<=',
    },
    {
      ServiceCheckListTask_Description: 'Area secured?',
      ServiceCheckListResult_ResultType: 4,
      ExpectedValue: 'Yes',
    },
  ]);
  const meters = await data.getEquipmentMeterAsPromise(equipment(1));
  expect(meters).toHaveLength(
    server.store.table('EquipmentMeter').where({ EquipmentID: equipment(1) }).length,
  );
  expect(meters[0]).toMatchObject({
    EquipmentMeterDescription_Description: expect.any(String),
    MeterIdentifierExtended_MeterUsage: expect.anything(),
  });
});
