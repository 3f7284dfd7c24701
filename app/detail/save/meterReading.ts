// What a save does with a meter's reading.
import { withReadingDate } from 'tavrin-common/actions/lists/editedRows';
import { linksToMeterReading, RowLinks } from 'tavrin-common/common/constants';
import { mergeEntityMaps } from 'tavrin-common/common/entities/entityMaps';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import type { OpenRecord } from '../OpenRecord';

/** Dates the new reading of any meter, one of the as-built structure included. The date of the one before says nothing of it. */
export function withDatedReading(current: EntityMap, { table, changes }: OpenRecord): EntityMap {
  const LastMeterReadingDATE = withReadingDate(table, changes)[`${table}.LastMeterReadingDATE`];
  return LastMeterReadingDATE === undefined
    ? current
    : mergeEntityMaps(current, { [table]: { LastMeterReadingDATE } });
}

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
