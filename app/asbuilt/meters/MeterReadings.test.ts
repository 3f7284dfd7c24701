/*
 * Checks the rules for a single reading with a table of cases, then the repeat of a save that
 * failed halfway. The second test uses the real storing function except for one forced failure.
 */
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { asBuiltMeter, assignment } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';
import { readingFault } from './meterReadingRules';

const DECIMALS = 'MessageBox_QuantityInvalidOnDecimals';
const ACTUAL = { MeterUsage: 0, MeterValueSinceNew: 100 };

// The text '0' for the decimals forbids 12.5, while the number 0 allows it. A last reading of 0
// passes as long as nothing is typed, but a typed 0 is refused. Against 100, 99.99 is too low and
// 99.996 still passes; 110 passes despite a last reading of 120.
test.each([
  [{ NumberOfDecimals: 2 }, '12.345', DECIMALS],
  [{ NumberOfDecimals: '0' }, '12.5', DECIMALS],
  [{ NumberOfDecimals: 0 }, '12.5', undefined],
  [ACTUAL, '', DECIMALS],
  [{}, '1.2.3', DECIMALS],
  [{}, '0', 'Label_CannotBeNullOrZero'],
  [{ LastMeterReadingValue: 0 }, undefined, undefined],
  [ACTUAL, '99.99', 'Label_MeterReadingInvalidMeterUsage0'],
  [ACTUAL, '99.996', undefined],
  [{ ...ACTUAL, LastMeterReadingValue: 120 }, '110', undefined],
])('on the meter %j the reading %j gives %s', (meter, typed, key) => {
  expect(readingFault(meter, typed)).toBe(key);
});

test('a reading that cannot be stored refuses the save, and the next save sends only that one', async () => {
  await atWork();
  const { MeterReadings } = await import('./MeterReadings');
  const { AsBuiltStructureMetersAPI: api } = await import('./AsBuiltStructureMetersAPI');
  const { LocalCache } = await import('tavrin-common/common/cache/LocalCache');
  const meters = [1, 2].map((n) => ({ AsBuiltStructureMetersID: asBuiltMeter(n) }));
  const readings = new MeterReadings(meters, {
    transactionCode: 3,
    asBuiltStructure: {},
    serviceAssignment: { ServiceAssignmentID: assignment(9) },
  });
  for (const meter of meters) readings.enter(meter, '9000.50');
  const { saveReading } = api;
  // The first call stores meter 1, the second fails for meter 2, and later calls fall through to
  // the original function.
  const save = vi
    .spyOn(api, 'saveReading')
    .mockImplementationOnce(saveReading)
    .mockRejectedValueOnce(new Error('Disk full'));

  expect(await readings.save()).toContain('Disk full');
  expect(await readings.save()).toEqual([]);
  // Meter 1 was marked as saved before the failure, so the calls run 1, 2, 2.
  expect(save.mock.calls.map(([, id]) => id)).toEqual([1, 2, 2].map(asBuiltMeter));
  expect((await LocalCache.getEntityUpload(asBuiltMeter(2)))?.entityMap).toMatchObject({
    AsBuiltStructureMeters: { LastMeterReadingValue: '9000.50' },
  });
});
