import { logger } from '../../core/log/logger';
import { readRows, upper, write } from './cacheDatabase';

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

/** The last reading of a meter on an assignment counts. */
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

export async function getReportedAssignmentMeterReading(
  assignmentId: string,
): Promise<ReportedMeterReading[]> {
  const rows = await readRows(
    `SELECT equipment_meter_id AS EquipmentMeterID, service_assignment_id AS ServiceAssignmentID,
      event_date AS MeterEventDATE, value AS ReadingValue
      FROM meter_reading WHERE service_assignment_id = ? AND service_assignment_id <> ''`,
    [upper(assignmentId)],
  );
  return rows as unknown as ReportedMeterReading[];
}
