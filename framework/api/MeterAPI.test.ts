/*
 * Puts three ways of sending a meter reading through one scenario: a refused call, two readings
 * without a network, then the connection's return. Each must end in a single request with the
 * later value and an empty queue.
 */
import { asBuiltMeter, assignment, meter } from 'tavrin-server/data/keys';
import { expect, test } from 'vitest';
import { onJob } from './testing/onJob';

const OF_JOB = `?ServiceAssignmentID=${assignment(3)}`;

// Each row gives the operation, its table, the meter's key and the address that the request must
// have.
test.each([
  ['updateEquipmentMeterEntity', 'EquipmentMeter', meter(1), '/EquipmentMeter/Update'],
  ['updateAssignmentMeterEntity', 'EquipmentMeter', meter(1), `/EquipmentMeter/Update/Assignment${OF_JOB}`],
  [
    'updateAsBuiltMeterEntity',
    'AsBuiltStructureMeters',
    asBuiltMeter(1),
    `/AsBuiltStructureMeters/Update${OF_JOB}`,
  ],
] as const)(
  '%s sends the last reading once, and leaves nothing for a sync point',
  async (operation, table, key, address) => {
    const { id, device, letArrive, writes, onServer, waiting, statusOf } = await onJob(3);
    const { MeterAPI } = await import('./MeterAPI');
    const send = (LastMeterReadingValue: number, filterGroupId = 'METERS') => {
      const entityMap = { [table]: { PrimaryKey: key, LastMeterReadingValue } };
      const change = {
        entityId: key,
        queueId: key,
        entityName: table,
        entityMap,
        filterGroupId,
        childFilterParams: { P0: id },
      };
      // Only this operation takes no assignment id before the change.
      return operation === 'updateEquipmentMeterEntity'
        ? MeterAPI[operation](change)
        : MeterAPI[operation](id, change);
    };
    // An empty filter group makes the change incomplete; the single write expected below shows
    // that nothing was queued for it.
    await expect(send(1, '')).rejects.toThrow('Incorrect arguments');
    device.setConnection('none');
    await send(9_000);
    await send(9_001);
    device.setConnection('wifi');
    await letArrive();
    // Both readings were queued under the same key, and the second replaced the first, so 9000 is
    // never posted.
    expect(writes()).toEqual([`POST ${address}`]);
    expect(onServer(table, key)).toMatchObject({ LastMeterReadingValue: 9_001 });
    expect([await statusOf(key), await waiting()]).toEqual(['QM_SYNC_WITH_SUCCESS', []]);
  },
);
