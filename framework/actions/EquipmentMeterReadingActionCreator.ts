import { EquipmentMeterReadingAPI } from '../api/EquipmentMeterReadingAPI';
import { announce } from './announce';

/** The meter readings that are taken on an assignment. */
export const EquipmentMeterReadingActionCreator = {
  getMandatoryMeterReadings: EquipmentMeterReadingAPI.getMandatoryMeterReadings,
  getReportedMeterReadings: EquipmentMeterReadingAPI.getReportedMeterReadings,

  // This app uses nothing of what follows.

  /** Remembers what was typed into the open list or form as read on this assignment. */
  saveEquipmentMeterReading: (
    ...asked: Parameters<typeof EquipmentMeterReadingAPI.saveEquipmentMeterReading>
  ) =>
    announce('EquipmentMeterReadingActionCreator - saveEquipmentMeterReading', () =>
      EquipmentMeterReadingAPI.saveEquipmentMeterReading(...asked),
    ),
};
