import type { Demo } from '../Demo';
import type { Fields } from '../store/Table';

/** Keeps a meter's reading for the assignment on which it was taken, in place of the earlier one. */
export function keepReading(
  { store, clock, newId }: Demo,
  ServiceAssignmentID: string,
  { PrimaryKey: EquipmentMeterID, LastMeterReadingDATE, LastMeterReadingValue }: Fields,
): void {
  const readings = store.table('MeterReading');
  const [earlier] = readings.where({ ServiceAssignmentID, EquipmentMeterID });
  readings.save({
    PrimaryKey: earlier?.PrimaryKey ?? newId(),
    EquipmentMeterID,
    ServiceAssignmentID,
    MeterEventDATE: LastMeterReadingDATE ?? clock.now(),
    ReadingValue: LastMeterReadingValue,
  });
}
