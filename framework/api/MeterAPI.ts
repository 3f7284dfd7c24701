import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark } from '../common/cache/queueAndMark';
import { toBeWhole } from '../common/entities/news';
import type { EntityUpload } from '../common/records/uploads';
import { EntityService } from '../services/EntityService';
import type { EntityWrite } from '../services/executor/queueWrite';
import { requireComplete } from './requireComplete';

interface Address extends Partial<EntityWrite> {
  /** Whether it takes the meter's whole record. */
  readonly takesAll?: boolean;
}

/** Saves the change and queues the meter's record. Every parameter of the address has to be known. */
async function sendReading(
  table: string,
  change: EntityUpload,
  { takesAll, ...how }: Address,
): Promise<void> {
  requireComplete(change, ...Object.values(how.query ?? {}));
  await queueAndMark(change, (record, write) => {
    const { records, whole } = toBeWhole(record);
    return EntityService.updateToQM(table, records[table] ?? {}, {
      ...write,
      ...how,
      ...(takesAll && { whole }),
    });
  });
}

/** Sends meter readings. With `isRetry` a reading takes the place of the meter's last one, if that is not posted yet. */
export const MeterAPI = {
  updateEquipmentMeterEntity: (change: EntityUpload, isRetry = true): Promise<void> =>
    sendReading('EquipmentMeter', change, { isRetry }),

  /** The reading also counts for the assignment on which it was taken. */
  updateAssignmentMeterEntity: (
    ServiceAssignmentID: string,
    change: EntityUpload,
    isRetry = true,
  ): Promise<void> =>
    sendReading('EquipmentMeter', change, { isRetry, path: ['Assignment'], query: { ServiceAssignmentID } }),

  updateAsBuiltMeterEntity: (
    ServiceAssignmentID: string,
    change: EntityUpload,
    isRetry = true,
  ): Promise<void> =>
    sendReading('AsBuiltStructureMeters', change, {
      isRetry,
      takesAll: true,
      query: { ServiceAssignmentID },
    }),
  /** The same for a change that holds nothing but a reading. */
  updateAsBuiltReading: (ServiceAssignmentID: string, change: EntityUpload): Promise<void> =>
    sendReading('AsBuiltStructureMeters', change, {
      isRetry: true,
      path: ['Partial'],
      query: { ServiceAssignmentID },
    }),

  // This app uses nothing of what follows.
  saveToEntityCache: LocalCache.upsertEntityAndMergeEntityMap,
};
