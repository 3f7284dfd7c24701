// What a save does with a meter's reading.
import { linksToMeterReading, RowLinks } from 'tavrin-common/common/constants';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import type { OpenRecord } from '../OpenRecord';

/**
 * Files a reading where it was taken, wherever the meter was read before: under its assignment, with the equipment if it is
 * that one's meter, or outside of any. One that a transaction has opened stays where it is.
 */
export function linkMeterReading(change: EntityUpload, { route, summary, place }: OpenRecord): EntityUpload {
  const isOfPart = route.rowLink === RowLinks.asBuiltMeterReading;
  if (!isOfPart && !linksToMeterReading(route.rowLink)) return change;
  if (route.isFromTransaction)
    return route.orrexRequestTableId ? change : { ...change, entityName: undefined };
  const equipment = isOfPart ? '' : `_${summary?.ServiceAssignment_EquipmentID ?? ''}`;
  return {
    ...change,
    childFilterParams: summary
      ? { P0: `${summary.serviceAssignmentID}${equipment}` }
      : { P2: place.screen.P2 },
    ...(route.rowLink === RowLinks.assignmentMeterReading && { entityName: 'AssignmentMeter' }),
  };
}
