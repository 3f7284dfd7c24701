import { EquipmentMeterReadingActionCreator as Meters } from 'tavrin-common/actions/EquipmentMeterReadingActionCreator';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';
import { tolerant } from './CheckRun';

/** Every mandatory meter of the equipment needs a reading on this assignment, on the device or on the server. */
export const meterReadings = tolerant(
  'checkMeterReadings',
  'Error encountered while checking meter reading.:',
  async ({ request, record, flags, details }) => {
    const [readings, { ServiceAssignment = {} }] = await Promise.all([
      Meters.getReportedMeterReadings(request.assignmentID),
      record,
    ]);
    // The meters of an as-built structure are read at each removal and installation.
    if (IsFeatureEnabled('AsBuiltRemoveAndInstall') && StringUtils.isGUID(ServiceAssignment.MainEquipmentID))
      return;
    const mandatory = await Meters.getMandatoryMeterReadings(String(ServiceAssignment.EquipmentID ?? ''));
    if (!mandatory.length) return;
    const read = new Set(readings.map(({ EquipmentMeterID }) => EquipmentMeterID?.toUpperCase()));
    const missing = mandatory.filter(({ EquipmentMeterID }) => !read.has(EquipmentMeterID.toUpperCase()));
    if (!missing.length) return;
    flags.add('HAS_UNREPORTED_MANDATORY_METER_READINGS');
    const names = missing.map(({ MeterIdentifier }) => MeterIdentifier).join(', ');
    details.set(
      'HAS_UNREPORTED_MANDATORY_METER_READINGS',
      text(
        'MessageBox_ReadingOfVisitMissing',
        'Each job needs a reading of its own. Still missing here: {0}',
        names,
      ),
    );
  },
);
