/*
 * Finds the meters of an equipment that have to be read, gathers the readings reported for an
 * assignment, and notes new readings on the device. The mandatory meters come from a query on the
 * base data, while reported readings are merged from the local cache and the server. Both lookups
 * log an error and answer with an empty list, so an empty answer can also mean that the source
 * failed. Saving takes its values from the edited list or the open form, and its errors do reach
 * the caller.
 */
import { LocalCache } from '../common/cache/LocalCache';
import type { EquipmentMeterReading, ReportedMeterReading } from '../common/cache/meterReadings';
import { DateUtils } from '../common/dates/DateUtils';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { isNews } from '../common/entities/news';
import { askedAtOf } from '../core/read/answerOrigin';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { EquipmentMeterReadingService } from '../services/EquipmentMeterReadingService';
import { DetailStore } from '../stores/DetailStore';
import { EditableFilterStore } from '../stores/EditableFilterStore';

export interface MandatoryMeter {
  readonly EquipmentID: string;
  readonly EquipmentMeterID: string;
  readonly MeterIdentifier: string;
}
interface Assignment {
  readonly serviceAssignmentID?: string | null;
  readonly ServiceAssignment_EquipmentID?: string | null;
}
type Reading = Pick<EquipmentMeterReading, 'equipmentMeterId' | 'readingValue'>;

/**
 * The edited items are keyed by meter id. Only a missing value becomes an empty text; a reading of
 * 0 stays "0".
 */
const typedIntoList = (): readonly Reading[] =>
  Object.entries(EditableFilterStore.getEditedItems()).map(([equipmentMeterId, { reportValue }]) => ({
    equipmentMeterId,
    readingValue: String(reportValue ?? ''),
  }));

/**
 * Gives one reading at most; without an EquipmentMeter in the form the list is empty, and saving
 * then stores nothing.
 */
function typedIntoForm(): readonly Reading[] {
  const meter = DetailStore.getCurrentEntities(true).EquipmentMeter;
  if (!meter) return [];
  return [
    { equipmentMeterId: String(meter.PrimaryKey), readingValue: String(meter.LastMeterReadingValue ?? '') },
  ];
}

/**
 * A meter counts only if the equipment's own product lists the same extended identifier as
 * mandatory, hence the join on both columns. A Position that is NULL is treated like an empty one,
 * and meters with any other Position are left out.
 */
const MANDATORY_METERS = `
  SELECT EquipmentMeter.EquipmentID AS EquipmentID, EquipmentMeter.PrimaryKey AS EquipmentMeterID,
      ProductMeter.MeterIdentifier AS MeterIdentifier
    FROM EquipmentMeter
    JOIN Equipment ON Equipment.PrimaryKey = EquipmentMeter.EquipmentID
    JOIN MeterIdentifierExtended ON MeterIdentifierExtended.PrimaryKey = EquipmentMeter.MeterIdentifierExtendedID
    JOIN ProductMeter ON ProductMeter.ProductID = Equipment.ProductID
      AND ProductMeter.MeterIdentifierExtendedID = EquipmentMeter.MeterIdentifierExtendedID
    WHERE Equipment.PrimaryKey = ? COLLATE NOCASE AND ifnull(EquipmentMeter.Position, '') = ''
      AND MeterIdentifierExtended.TimeUnit <= 2 AND ProductMeter.Mandatory = 1 AND ProductMeter.OperationalUnit = 1`;

/** Meters that have to be read while an equipment is worked on. */
export const EquipmentMeterReadingAPI = {
  /** Gives the equipment's mandatory meters; none when they cannot be read. */
  async getMandatoryMeterReadings(equipmentId: string): Promise<readonly MandatoryMeter[]> {
    try {
      return await BaseDataDbService.query<MandatoryMeter>(MANDATORY_METERS, [equipmentId]);
    } catch (error) {
      LoggerUtils.error(
        `[EquipmentMeterReadingAPI - getMandatoryMeterReadings] Error on retrieving mandatory equipment meter readings: ${error}`,
      );
      return [];
    }
  },

  /**
   * Gives the readings that the server lists, and those of this device that it may not know yet. Once it has taken one, its
   * list decides: the office may have deleted the reading.
   */
  async getReportedMeterReadings(serviceAssignmentId: string): Promise<readonly ReportedMeterReading[]> {
    // Each source catches its own error, because one rejection would make Promise.all drop the
    // answer of the other as well.
    const read = async (readings: Promise<readonly ReportedMeterReading[]>) =>
      readings.catch((error: unknown) => {
        LoggerUtils.logZelkError('[EquipmentMeterReadingAPI - getReportedMeterReadings]', error);
        return [];
      });
    const [noted, listed] = await Promise.all([
      read(LocalCache.getReportedAssignmentMeterReading(serviceAssignmentId)),
      read(EquipmentMeterReadingService.getReportedAssignmentMeterReading(serviceAssignmentId)),
    ]);
    // A noted reading without an upload entry for its meter counts as new; otherwise the entry is
    // held against the time of the server's list.
    const isNew = async ({ EquipmentMeterID }: ReportedMeterReading): Promise<boolean> => {
      const change = await LocalCache.getEntityUpload(EquipmentMeterID);
      return !change || isNews(change, askedAtOf(listed));
    };
    // A filter cannot wait for a promise, so the verdicts are collected first, in the order of the
    // noted readings. With noted [a, b], verdicts [true, false] and listed [c], the result is [a,
    // c].
    const areNew = await Promise.all(noted.map(isNew));
    return [...noted.filter((_, index) => areNew[index]), ...listed];
  },

  // This app uses nothing of what follows.

  /** Remembers what was typed into the open list or form as read on this assignment. */
  async saveEquipmentMeterReading(assignment: Assignment | null, fromEditedList: boolean): Promise<void> {
    // One of the two ids is enough to go on; null, undefined and an empty text all count as
    // missing.
    if (!assignment?.serviceAssignmentID && !assignment?.ServiceAssignment_EquipmentID) return;
    const readings = fromEditedList ? typedIntoList() : typedIntoForm();
    const { serviceAssignmentID: serviceAssignmentId } = assignment;
    // Taken once, so that all readings of one save carry the same time.
    const meterEventDate = DateUtils.nowToEpochTime();
    await Promise.all(
      readings.map((reading) =>
        LocalCache.storeEquipmentMeterReading({ ...reading, serviceAssignmentId, meterEventDate }),
      ),
    );
  },
};
