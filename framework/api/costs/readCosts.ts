/*
 * Gathers one assignment's costs that are still open, each list paired with a word on how certain
 * the reading is. Costs kept as service lines come from a single call that is handed the line-type
 * test, while cost records go to readWithChanges as two reads, one from the service and one from
 * the cache.
 */
import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceLineTypes } from '../../common/constants';
import type { EntityRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { MiscCostService } from '../../services/MiscCostService';
import { TransactionService } from '../../services/TransactionService';
import { type Reading, readWithChanges } from '../assignmentRecords';

export const COST_RECORD = 'ServiceMiscCostLine';

const isCost = ({ LineType }: EntityRecord): boolean =>
  ParseUtils.parseInt(LineType) === ServiceLineTypes.MiscCost;

/** Reads the assignment's open service lines that are costs. Never rejects. */
export async function readCostServiceLines(assignmentId: string): Promise<Reading<EntityRecord>> {
  const { serverServiceLines, cachedServiceLines, isCertain } =
    await TransactionService.fetchPendingLinesInFull(assignmentId, isCost);
  // The server's lines come before the cached ones, and isCertain is passed on unchanged.
  return { records: [...serverServiceLines, ...cachedServiceLines], isCertain };
}

/** Reads the assignment's cost records that are not approved yet. Never rejects. */
export const readCostRecords = (assignmentId: string): Promise<Reading<EntityRecord>> =>
  readWithChanges(
    COST_RECORD,
    MiscCostService.getPendingCostLines(assignmentId),
    LocalCache.getServiceMiscCostLines(assignmentId),
  );
