/*
 * Opens the meters of a machine with no job loaded, saves a reading and follows it through the
 * timed upload to the server.
 */
import { TableIDs } from 'tavrin-common/common/constants';
import { filterGroup, meter } from 'tavrin-server/data/keys';
import { machines } from 'tavrin-server/data/machines';
import { expect, test } from 'vitest';
import { inDetail } from '../testing/inDetail';

const METERS_OF_EQUIPMENT = 16;

test("a machine's reading that is taken outside a job is sent, and belongs to no job", async () => {
  const app = await inDetail(3);
  app.leaveDetail();
  expect(app.LeftPanelLocalStorage.serviceAssignmentData.get()).toBeNull();
  const machine = {
    mainTableId: TableIDs.Equipment,
    primaryKey: machines.pump,
    filterGroupId: filterGroup(15),
  };
  app.goToDetail(machine, 'list', { parameters: { P2: machines.pump } });
  await app.open(METERS_OF_EQUIPMENT, meter(1));
  app.type('EquipmentMeter', { LastMeterReadingValue: 5300, LastMeterReadingDATE: app.device.now });
  expect([await app.save(), app.told]).toEqual(['saved', []]);
  // A minute on the device clock is enough for the upload; no sync is called.
  await app.device.advance(60_000);
  // The address names no ServiceAssignmentID, unlike the '/EquipmentMeter/Update/Assignment' of a
  // reading saved within a job.
  expect(app.posts.map(({ address }) => address)).toEqual(['/EquipmentMeter/Update']);
  expect(app.onServer('EquipmentMeter').get(meter(1))).toMatchObject({ LastMeterReadingValue: 5300 });
});
