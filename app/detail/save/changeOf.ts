// The pending change of the open record, filed where lists and sync points look for it.
import { ServiceLineUtils } from 'tavrin-common/api/ServiceLineUtils';
import { mergeEntityMaps, withoutColumns } from 'tavrin-common/common/entities/entityMaps';
import { isReceivedInParts, OF_RECEIPT } from 'tavrin-common/common/entities/receipt';
import type { EntityMap, EntityUpload } from 'tavrin-common/common/records/uploads';
import { readPartUse, reportOfUse } from 'tavrin-common/common/validation/usedQuantity';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { cacheRecord } from '../../rules/cacheRecord';
import { isFromCachedTransaction, isNew, isNewOrCachedNew, type OpenRecord } from '../OpenRecord';
import { linkAssignment, NOTEBOOK } from './assignment';
import { linkInstalledPart } from './installation';
import { linkMeterReading } from './meterReading';
import { linkOpportunity } from './opportunity';
import { linkWaitingReport } from './timeReport';

/** A used quantity is reported with what it takes the place of: its form has said so below it. */
function linkUse(change: EntityUpload, { loaded, changes, row }: OpenRecord): EntityUpload {
  const { ServiceLine: line } = loaded;
  if (!('ServiceLine.UsedQty' in changes) || !ServiceLineUtils.isMaterial(line?.LineType)) return change;
  const { Layout, Content } = row ?? {};
  const entered = change.entityMap?.ServiceLine?.UsedQty;
  const { used, replaced } = reportOfUse(Number(entered), readPartUse(Layout, Content?.FilterRow[0], line));
  return {
    ...change,
    entityMap: mergeEntityMaps(change.entityMap, { ServiceLine: { UsedQty: entered && used } }),
    linkEntityParams: { replacedUse: replaced },
  };
}

/** Each link acts on its own kind of record and passes on all others. */
const LINKS: readonly ((change: EntityUpload, record: OpenRecord) => EntityUpload)[] = [
  linkAssignment,
  linkOpportunity,
  linkMeterReading,
  linkWaitingReport,
  linkInstalledPart,
  linkUse,
];

/**
 * Lists what goes along with each change of a receipt, though nobody has changed it. A quantity that has left would be counted
 * twice, but the correction of a refused one says how much that was: its line may tell of a later receipt.
 */
function goesAlong({ table, standing }: OpenRecord): readonly string[] {
  const [quantity, ...others] = OF_RECEIPT;
  const columns = ['InternalStatus', ...others, ...(standing.refused.length ? [quantity] : [])];
  return isReceivedInParts(table) ? columns.map((column) => `${table}.${column}`) : [];
}

/** Several people write on a job's notes, so their change goes with the text from which it was made. */
function notesBefore({ changes }: OpenRecord): EntityMap {
  const notes = `${NOTEBOOK}.TextData`;
  return notes in changes ? { [NOTEBOOK]: { TextData: DetailStore.getValueBefore(notes) } } : {};
}

/** Builds the change that saves these records. Throws when the form has no record that could be saved. */
export function changeOf(record: OpenRecord, entities: EntityMap = record.current): EntityUpload {
  const { filterGroupId, rowLink } = record.route;
  const { place } = record;
  const built = cacheRecord({ place, entities, isNew: isNew(record), filterGroupId, rowLink });
  if (!built?.entityId) throw new Error('Incorrect arguments');
  // Whoever reports the same quantity again reports as much once more.
  const unchanged = withoutColumns(record.loaded, [...Object.keys(record.changes), ...goesAlong(record)]);
  const known = isNewOrCachedNew(record) ? undefined : mergeEntityMaps(unchanged, notesBefore(record));
  const typed = { place: place.entries, entries: record.changes };
  const read: EntityUpload = { ...built, typed, known };
  const change = LINKS.reduce((linked, link) => link(linked, record), read);
  // The transaction manager knows nothing of the list and the assignment that a stored change belongs to.
  if (isFromCachedTransaction(record))
    return { ...change, filterGroupId: undefined, childFilterParams: undefined };
  return change;
}
