// The pending change of the open record, filed where lists and sync points look for it.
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

/** Builds the change that saves these records. Throws when the form has no record that could be saved. */
export function changeOf(record: OpenRecord, entities: EntityMap = record.current): EntityUpload {
  const { filterGroupId, rowLink } = record.route;
  const { place } = record;
  const built = cacheRecord({ place, entities, isNew: isNew(record), filterGroupId, rowLink });
  if (!built?.entityId) throw new Error('Incorrect arguments');
  const read: EntityUpload = isNewOrCachedNew(record) ? built : { ...built, known: record.loaded };
  const change = LINKS.reduce((linked, link) => link(linked, record), read);
  // The transaction manager knows nothing of the list and the assignment that a stored change belongs to.
  if (isFromCachedTransaction(record))
    return { ...change, filterGroupId: undefined, childFilterParams: undefined };
  return change;
}
