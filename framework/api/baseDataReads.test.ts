import { expect, test } from 'vitest';
import { startWork } from '../services/testing/work';

async function withBaseData() {
  const work = await startWork();
  await work.zelk.staticData.loadOrUpdate();
  return work;
}

test('users are found by name and identifier, those who left by identifier only', async () => {
  await withBaseData();
  const { SalesPersonResponsibleAPI } = await import('./SalesPersonResponsibleAPI');
  const { fetchSalesPerson, fetchResponsible, fetchSalespersonFullName } = SalesPersonResponsibleAPI;
  const names = async (found: ReturnType<typeof fetchSalesPerson>) =>
    (await found).map((user) => user.FullName);
  expect(await names(fetchSalesPerson(' ', 1, 2))).toEqual(['Anna Weiss', 'Ben Carter']);
  expect(await names(fetchSalesPerson('', 2, 1))).toEqual(['Ben Carter']);
  expect(await names(fetchSalesPerson('haddad'))).toEqual([]);
  expect(await fetchSalespersonFullName('mha')).toMatchObject({ FullName: 'Mo Haddad', Inactive: 1 });
  expect(await names(fetchSalesPerson('a li'))).toEqual(['Mara Lind']);
  expect(await names(fetchResponsible('jber'))).toEqual(['Jonas Berg']);
  expect(await fetchSalespersonFullName('mli')).toMatchObject({ FullName: 'Mara Lind' });
  expect(await fetchSalespersonFullName('nobody')).toBeUndefined();
});

test('mandatory are the meters that the product demands, but not those of a component', async () => {
  const { server } = await withBaseData();
  const { EquipmentMeterReadingAPI } = await import('./EquipmentMeterReadingAPI');
  const found: string[] = [];
  for (const { PrimaryKey } of server.store.table('Equipment').all()) {
    const meters = await EquipmentMeterReadingAPI.getMandatoryMeterReadings(PrimaryKey.toLowerCase());
    found.push(...meters.map(({ EquipmentMeterID }) => EquipmentMeterID.slice(-1)));
  }
  expect(found).toEqual(['1', '3']); // pump and crane; the fourth hangs on the hoist
});
