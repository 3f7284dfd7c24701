import { MeterAPI } from 'tavrin-common/api/MeterAPI';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { AsBuiltService } from 'tavrin-common/services/AsBuiltService';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';

const TABLE = 'AsBuiltStructureMeters';

/** A reading as typed, and when that was. */
export interface PartReading {
  readonly value: string;
  readonly date: number | undefined;
}

export const AsBuiltStructureMetersAPI = {
  /** The meters to read before a part is removed or installed. None when the organisation asks for none. */
  async fetchAsBuiltStructureMeters(mainEquipmentId: string): Promise<readonly EntityRecord[]> {
    if (!SettingsStore.getEnableMandatoryMeterReport()) return [];
    return (await AsBuiltService.getAsBuiltStructureMeters(mainEquipmentId)) ?? [];
  },

  /** Stores one reading, and queues it in the meter's own queue. */
  async saveReading(assignmentId: string, meterId: string, { value, date }: PartReading): Promise<void> {
    const stored = await LocalCache.getEntityUpload(meterId);
    await MeterAPI.updateAsBuiltReading(assignmentId, {
      entityId: meterId,
      queueId: meterId,
      entityName: TABLE,
      entityMap: {
        [TABLE]: { PrimaryKey: meterId, LastMeterReadingValue: value, LastMeterReadingDATE: date },
      },
      status: 'CACHED',
      // The reading comes from no list, but one that was edited in a list stays there.
      filterGroupId: stored?.filterGroupId || TABLE,
      childFilterParams: { ...stored?.childFilterParams, P0: assignmentId },
    });
  },
};
