import { EquipmentMeterReadingActionCreator as Meters } from 'tavrin-common/actions/EquipmentMeterReadingActionCreator';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { tolerant } from './CheckRun';

/** Every mandatory meter of the equipment needs a reading on this assignment, on the device or on the server. */
export const meterReadings = tolerant(
  'checkMeterReadings',
  'Error encountered while checking meter reading.:',
  async ({ request, record: { ServiceAssignment = {} }, flags }) => {
    // The meters of an as-built structure are read at each removal and installation.
    if (IsFeatureEnabled('AsBuiltRemoveAndInstall') && StringUtils.isGUID(ServiceAssignment.MainEquipmentID))
      return;
    const mandatory = await Meters.getMandatoryMeterReadings(String(ServiceAssignment.EquipmentID ?? ''));
    if (!mandatory.length) return;
    const readings = await Meters.getReportedMeterReadings(request.assignmentID);
    const read = new Set(readings.map(({ EquipmentMeterID }) => EquipmentMeterID?.toUpperCase()));
    if (mandatory.some(({ EquipmentMeterID }) => !read.has(EquipmentMeterID.toUpperCase())))
      flags.add('HAS_UNREPORTED_MANDATORY_METER_READINGS');
  },
);
