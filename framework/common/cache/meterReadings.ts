import { logger } from '../../core/log/logger';
import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export interface EquipmentMeterReading {
  serviceAssignmentId?: string | null;
  equipmentMeterId?: string | null;
  meterEventDate: number | string;
  readingValue: number | string;
}
export interface ReportedMeterReading {
  EquipmentMeterID: string;
  ServiceAssignmentID: string;
  MeterEventDATE: number | string;
  ReadingValue: number | string;
}

/** Stores a reading in place of that meter's last one on the assignment. */
export async function storeEquipmentMeterReading(reading: EquipmentMeterReading): Promise<void> {
  try {
    await write('INSERT OR REPLACE INTO meter_reading VALUES(?, ?, ?, ?)', [
      upper(reading.serviceAssignmentId),
      upper(reading.equipmentMeterId),
      reading.meterEventDate,
      reading.readingValue,
    ]);
  } catch (error) {
    logger.error(
      `[equipmentMeterReadingCache - storeEquipmentMeterReading - onError] Store Equipment Meter Reading Failed:\n${error}`,
    );
    throw error;
  }
}

export async function removeEquipmentMeterReading(assignmentId: string, meterId: string): Promise<void> {
  await write('DELETE FROM meter_reading WHERE service_assignment_id = ? AND equipment_meter_id = ?', [
    upper(assignmentId),
    upper(meterId),
  ]);
}

export async function getReportedAssignmentMeterReading(
  assignmentId: string,
): Promise<ReportedMeterReading[]> {
  const rows = await readRows<CacheRow<'meter_reading'>>(
    `SELECT * FROM meter_reading WHERE service_assignment_id = ? AND service_assignment_id <> ''`,
    [upper(assignmentId)],
  );
  return rows.map((row) => ({
    EquipmentMeterID: row.equipment_meter_id,
    ServiceAssignmentID: row.service_assignment_id,
    MeterEventDATE: row.event_date,
    ReadingValue: row.value,
  }));
}
