// The pending change of the open record, filed where lists and sync points look for it.
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { cacheRecord } from '../../rules/cacheRecord';
import { isFromCachedTransaction, isNew, type OpenRecord } from '../OpenRecord';
import { linkAssignment } from './assignment';
import { linkInstalledPart } from './installation';
import { linkMeterReading } from './meterReading';
import { linkOpportunity } from './opportunity';
import { linkWaitingReport } from './timeReport';

/** Each link acts on its own kind of record and passes on all others. */
const LINKS: readonly ((change: EntityUpload, record: OpenRecord) => EntityUpload)[] = [
  linkAssignment,
  linkOpportunity,
  linkMeterReading,
  linkWaitingReport,
  linkInstalledPart,
];

/** A record must not arrive before an assignment that was made on this device. */
async function unsentAssignmentOf({
  entityId,
  childFilterParams,
}: EntityUpload): Promise<string | undefined> {
  const assignmentId = String(childFilterParams?.P0 ?? '').split('_', 1)[0];
  if (!assignmentId || StringUtils.equalsIgnoreCase(assignmentId, entityId)) return undefined;
  const assignment = await LocalCache.getEntityUpload(assignmentId);
  return assignment && assignment.serverHasIt !== 'YES' ? assignmentId : undefined;
}

/** Builds the change that saves these records. Rejects when the form has no record that could be saved. */
export async function changeOf(
  record: OpenRecord,
  entities: EntityMap = record.current,
): Promise<EntityUpload> {
  const { filterGroupId, parentQueueId, rowLink } = record.route;
  const built = cacheRecord({ entities, isNew: isNew(record), filterGroupId, parentQueueId, rowLink });
  if (!built?.entityId) throw new Error('Incorrect arguments');
  const change = LINKS.reduce((linked, link) => link(linked, record), built);
  // The transaction manager knows nothing of the list and the assignment that a stored change belongs to.
  if (isFromCachedTransaction(record))
    return { ...change, filterGroupId: undefined, childFilterParams: undefined };
  return { ...change, parentQueueId: parentQueueId ?? (await unsentAssignmentOf(change)) };
}
