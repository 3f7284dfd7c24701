import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceLineMiscCostStatuses, ServiceLineTypes } from '../../common/constants';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { MiscCostService } from '../../services/MiscCostService';
import { TransactionService } from '../../services/TransactionService';
import { type Reading, readWithChanges } from '../assignmentRecords';

export const COST_RECORD = 'ServiceMiscCostLine';

const isCost = ({ LineType }: EntityRecord): boolean =>
  ParseUtils.parseInt(LineType) === ServiceLineTypes.MiscCost;
const isSent = ({ status }: EntityUploadRecord): boolean => status === 'QM_SYNC_WITH_SUCCESS';
const keyOf = ({ PrimaryKey }: EntityRecord): string => String(PrimaryKey).toUpperCase();

/**
 * Adds the costs that were sent to a reading which the server has not confirmed. A kept answer may be older than they
 * are: without them a new cost would never be submitted, and a submitted one twice. A verdict of the office stays.
 */
async function withSentCosts(
  reading: Reading<EntityRecord>,
  table: string,
  changes: Promise<readonly EntityUploadRecord[]>,
  isWanted: (line: EntityRecord) => boolean = () => true,
): Promise<Reading<EntityRecord>> {
  const stored = await changes.catch(() => []); // without them the reading is still said to be uncertain
  if (reading.isCertain) return reading;
  const byKey = new Map(reading.records.map((line) => [keyOf(line), line]));
  for (const { entityMap } of stored.filter(isSent)) {
    const own = entityMap[table];
    if (!own || !isWanted(own)) continue;
    const kept = byKey.get(keyOf(own));
    const isOutdated =
      !kept || ParseUtils.parseInt(kept.MiscCostStatus) <= ServiceLineMiscCostStatuses.Preliminary;
    if (isOutdated) byKey.set(keyOf(own), { ...own, ...kept, MiscCostStatus: own.MiscCostStatus });
  }
  return { records: [...byKey.values()], isCertain: false };
}

/** Reads the assignment's open service lines that are costs. Never rejects. */
export async function readCostServiceLines(assignmentId: string): Promise<Reading<EntityRecord>> {
  const { serverServiceLines, cachedServiceLines, isCertain } =
    await TransactionService.fetchPendingLinesInFull(assignmentId, isCost);
  const reading = { records: [...serverServiceLines, ...cachedServiceLines], isCertain };
  return withSentCosts(reading, 'ServiceLine', LocalCache.getServiceLines(assignmentId), isCost);
}

/** Reads the assignment's cost records that are not approved yet. Never rejects. */
export async function readCostRecords(assignmentId: string): Promise<Reading<EntityRecord>> {
  const changes = LocalCache.getServiceMiscCostLines(assignmentId);
  // The server no longer lists a line that it has approved; the copy that was sent must not bring it back.
  const unsent = changes.then((all) => all.filter((change) => !isSent(change)));
  const reading = await readWithChanges(
    COST_RECORD,
    MiscCostService.getPendingCostLines(assignmentId),
    unsent,
  );
  return withSentCosts(reading, COST_RECORD, changes);
}
