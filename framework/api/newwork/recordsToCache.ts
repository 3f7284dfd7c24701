// What the device keeps of new work, so that it can be done before the server has heard of it.

import { LocalCache } from '../../common/cache/LocalCache';
import { DateUtils } from '../../common/dates/DateUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityMap, EntityRecord, EntityUpload } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { type EquipmentMeterRow, getEquipmentMeterAsPromise } from '../workCenterData';
import type { NewWork, Replacement } from './NewWork';
import type { Operation } from './recordsToSend';

interface Place {
  readonly filterGroupId: string;
  readonly parentQueueId: string;
  readonly P0?: unknown;
}

/** A record that a list of new work shows. It is sent only once the technician has entered something in it. */
export const shownRecord = (
  key: unknown,
  entityName: string,
  entityMap: EntityMap,
  { filterGroupId, parentQueueId, P0 }: Place,
): EntityUpload => ({
  entityId: String(key),
  queueId: String(key),
  status: 'NO_ENTITY_STATUS',
  entityName,
  entityMap,
  filterGroupId,
  childFilterParams: { P0 },
  parentQueueId,
  parentStatus: 'QM_SYNC_IN_PROGRESS',
});

const withoutEmptyFields = (entities: EntityMap): EntityMap =>
  Object.fromEntries(
    Object.entries(entities).map(([table, record]) => [
      table,
      Object.fromEntries(Object.entries(record ?? {}).filter(([, value]) => (value ?? '') !== '')),
    ]),
  );

/** The order of new work: its head, whose number the server will give, and its address. */
export interface NewOrder {
  readonly head: EntityRecord;
  readonly address?: EntityRecord;
}

/** Makes the record of a new assignment, with everything else that its form showed. */
export function assignmentRecord(
  { assignment, element }: Operation,
  { currentEntities, filterGroupId, typed }: NewWork,
  order?: NewOrder,
): EntityUpload {
  const entityMap = withoutEmptyFields({
    ...currentEntities,
    ServiceAssignment: assignment,
    ServiceAssignmentElement: element,
    ...(order && { ServiceOrderHead: { ...order.head, OrderNumber: null } }),
    ...(order?.address && { ServiceOrderHeadAddress: order.address }),
  });
  const place = {
    filterGroupId,
    parentQueueId: String(order?.head.PrimaryKey ?? ''),
    P0: IsFeatureEnabled('CachedTransactionsCount') ? assignment.PrimaryKey : undefined,
  };
  return {
    ...shownRecord(assignment.PrimaryKey, 'ServiceAssignment', entityMap, place),
    status: 'CACHED_NEW',
    typed,
  };
}

/**
 * Makes the record of an assignment that is not this technician's to do. It can be corrected or given up until the server
 * has it, and then goes. No list shows it.
 */
export const recordUntilSent = (...made: Parameters<typeof assignmentRecord>): EntityUpload => ({
  ...assignmentRecord(...made),
  filterGroupId: '',
  linkEntityParams: { isGoneOnceSent: true },
});

/** The kind of the record that stands for an unfinished replacement, under the id of the refused request. */
export const REPLACEMENT = 'ReplacedWork';

/** Makes the record from which `finishReplacement` can do all that follows the save of the new work. */
export const replacementRecord = (replacement: Replacement): EntityUpload => ({
  entityId: replacement.requestId,
  entityName: REPLACEMENT,
  status: 'NO_ENTITY_STATUS',
  linkEntityParams: { replacement },
});

/** Makes the records of new inspection tasks; none when the device does not know their list. */
export function inspectionRecords(tasks: readonly EntityMap[], parentQueueId: string): EntityUpload[] {
  const filterGroupId = ServiceAssignmentLocalStorage.inspectionTaskLayout.get()?.FilterGroupID;
  if (!filterGroupId) return [];
  return tasks.map((task) =>
    shownRecord(task.ServiceAssignmentElementValue?.PrimaryKey, 'ServiceAssignmentValue', task, {
      filterGroupId,
      parentQueueId,
      P0: task.ServiceAssignmentElement?.ServiceAssignmentID,
    }),
  );
}

/** The base data has a date as text or as a number. */
const epochOf = (date: string | number | null): number | null =>
  typeof date === 'string' && date ? DateUtils.utcDateTimeToEpochTime(date) : Number(date) || null;

const meterOf = (row: EquipmentMeterRow): EntityMap => ({
  EquipmentMeter: {
    PrimaryKey: row.EquipmentMeter_PrimaryKey,
    MeterValueSinceNew: row.EquipmentMeter_MeterValueSinceNew,
    MeterSinceNewLogDATE: epochOf(row.EquipmentMeter_MeterSinceNewLogDATE),
    MeterIdentifier: row.EquipmentMeter_MeterIdentifier,
    LastMeterReadingValue: row.EquipmentMeter_LastMeterReadingValue,
  },
  EquipmentMeterDescription: { Description: row.EquipmentMeterDescription_Description },
  MeterIdentifierExtended: {
    MeterUsage: row.MeterIdentifierExtended_MeterUsage,
    NumberOfDecimals: row.MeterIdentifierExtended_NumberOfDecimals,
  },
});

/**
 * Makes the records of the equipment's meters; none when the device does not know their list. A meter has one record for all
 * assignments, so one that was read on this device is left alone, and none waits for this assignment's order: a reading
 * follows the assignment on which it is taken.
 */
export async function meterRecords({ assignment }: Operation): Promise<EntityUpload[]> {
  const filterGroupId = ServiceAssignmentLocalStorage.meterLayout.get()?.FilterGroupID;
  if (!filterGroupId || !assignment.EquipmentID) return [];
  const P0 = `${assignment.PrimaryKey}_${assignment.EquipmentID}`;
  const place = { filterGroupId, parentQueueId: '', P0 };
  try {
    const records: EntityUpload[] = [];
    for (const row of await getEquipmentMeterAsPromise(String(assignment.EquipmentID))) {
      const key = String(row.EquipmentMeter_PrimaryKey);
      const stored = await LocalCache.getEntityUpload(key);
      if (!stored || stored.status === 'NO_ENTITY_STATUS')
        records.push(shownRecord(key, 'EquipmentMeter', meterOf(row), place));
    }
    return records;
  } catch (cause) {
    throw new Error('error adding in entity cache', { cause });
  }
}
