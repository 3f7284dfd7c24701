import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceLineTypes } from '../../common/constants';
import type { EntityRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { MiscCostService } from '../../services/MiscCostService';
import { TransactionService } from '../../services/TransactionService';
import { type Reading, readWithChanges } from '../assignmentRecords';

export const COST_RECORD = 'ServiceMiscCostLine';

/** Reads the assignment's open service lines that are costs. Never rejects. */
export async function readCostServiceLines(assignmentId: string): Promise<Reading<EntityRecord>> {
  const { serverServiceLines, cachedServiceLines, isCertain } =
    await TransactionService.fetchPendingLinesInFull(
      assignmentId,
      ({ LineType }) => ParseUtils.parseInt(LineType) === ServiceLineTypes.MiscCost,
    );
  return { records: [...serverServiceLines, ...cachedServiceLines], isCertain };
}

/** Reads the assignment's cost records that are not approved yet. Never rejects. */
export function readCostRecords(assignmentId: string): Promise<Reading<EntityRecord>> {
  // The server no longer lists a line that it has approved; the copy that was sent must not bring it back.
  const unsent = LocalCache.getServiceMiscCostLines(assignmentId).then((changes) =>
    changes.filter(({ status }) => status !== 'QM_SYNC_WITH_SUCCESS'),
  );
  return readWithChanges(COST_RECORD, MiscCostService.getPendingCostLines(assignmentId), unsent);
}
