import type { SqlParam } from 'platform/sql/engine';
import { logger } from '../../core/log/logger';
import type { EntityUpload, EntityUploadRecord } from '../records/uploads';
import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';
import { assignmentOf } from './jobOf';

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

const keepingReading = (reading: EquipmentMeterReading): [sql: string, params: SqlParam[]] => [
  'INSERT OR REPLACE INTO meter_reading VALUES(?, ?, ?, ?)',
  [
    upper(reading.serviceAssignmentId),
    upper(reading.equipmentMeterId),
    reading.meterEventDate,
    reading.readingValue,
  ],
];

/**
 * Gives the statement that notes on which assignment a meter was read, once the change has made this record of it; none for any
 * other change. The meter has one record for all its assignments, and each one's completion asks for a reading.
 */
export function notingReading(
  { entityMap, revision }: Partial<EntityUpload>,
  { entityId, entityName, childFilterParams, updateDate }: EntityUploadRecord,
): ReturnType<typeof keepingReading> | undefined {
  const readingValue = entityMap?.EquipmentMeter?.LastMeterReadingValue;
  const serviceAssignmentId = assignmentOf({ childFilterParams });
  const isTaken = entityName === 'AssignmentMeter' && revision === undefined && readingValue !== undefined;
  if (!isTaken || !serviceAssignmentId) return undefined;
  return keepingReading({
    serviceAssignmentId,
    equipmentMeterId: entityId,
    meterEventDate: updateDate,
    readingValue: String(readingValue ?? ''),
  });
}

/** Stores a reading in place of that meter's last one on the assignment. */
export async function storeEquipmentMeterReading(reading: EquipmentMeterReading): Promise<void> {
  try {
    await write(...keepingReading(reading));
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
