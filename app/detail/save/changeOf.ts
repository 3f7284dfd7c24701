// The pending change of the open record, filed where lists and sync points look for it.
import { withoutColumns } from 'tavrin-common/common/entities/entityMaps';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { cacheRecord } from '../../rules/cacheRecord';
import { isFromCachedTransaction, isNew, isNewOrCachedNew, type OpenRecord } from '../OpenRecord';
import { linkAssignment } from './assignment';
import { linkInstalledPart } from './installation';
import { dateMeterReading, linkMeterReading } from './meterReading';
import { linkOpportunity } from './opportunity';
import { linkWaitingReport } from './timeReport';

/** Each link acts on its own kind of record and passes on all others. */
const LINKS: readonly ((change: EntityUpload, record: OpenRecord) => EntityUpload)[] = [
  linkAssignment,
  linkOpportunity,
  dateMeterReading,
  linkMeterReading,
  linkWaitingReport,
  linkInstalledPart,
];

/**
 * The records that the office changes too, and of which only what was changed is sent. Readings, receipts and inspections
 * are reported anew each time, also with the value that they had.
 */
const COLUMN_BY_COLUMN: readonly string[] = [
  'ServiceAssignment',
  'ServiceLine',
  'ServiceMiscCostLine',
  'ServiceAssignmentReportedTime',
];

/** Builds the change that saves these records. Throws when the form has no record that could be saved. */
export function changeOf(record: OpenRecord, entities: EntityMap = record.current): EntityUpload {
  const { filterGroupId, rowLink } = record.route;
  const { place } = record;
  const built = cacheRecord({ place, entities, isNew: isNew(record), filterGroupId, rowLink });
  if (!built?.entityId) throw new Error('Incorrect arguments');
  const repeats = COLUMN_BY_COLUMN.includes(record.table) && !isNewOrCachedNew(record);
  // Whoever reports the same quantity again reports as much once more.
  const known = withoutColumns(record.loaded, Object.keys(record.changes));
  const read: EntityUpload = repeats ? { ...built, known } : built;
  const change = LINKS.reduce((linked, link) => link(linked, record), read);
  // The transaction manager knows nothing of the list and the assignment that a stored change belongs to.
  if (isFromCachedTransaction(record))
    return { ...change, filterGroupId: undefined, childFilterParams: undefined };
  return change;
}
