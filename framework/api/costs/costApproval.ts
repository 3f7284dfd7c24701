// Costs are kept as service lines or, with a feature, as records of their own. Both are approved by the same rules.
import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceLineStatus, ServiceLineMiscCostStatuses as Statuses } from '../../common/constants';
import type { EntityRecord } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { settleAll } from '../../common/utils/PromiseUtils';
import { changeOf } from '../assignmentRecords';

export type CostLines = [all: readonly EntityRecord[], pending: readonly EntityRecord[]];

/** Whether the line still needs the technician. `widen`: also when it waits for approval. */
function isPendingCost({ MiscCostStatus, LineStatus }: EntityRecord, widen: boolean): boolean {
  if (ParseUtils.parseInt(LineStatus) === ServiceLineStatus.Deleted) return false;
  return ParseUtils.parseInt(MiscCostStatus) <= (widen ? Statuses.SubmittedForApproval : Statuses.Reversed);
}

export const withPendingCosts = (lines: readonly EntityRecord[], widen: boolean): CostLines => [
  lines,
  lines.filter((line) => isPendingCost(line, widen)),
];

/** Saves the lines as to be approved; the next sync point sends them. Rejects once all have settled, if one failed. */
export async function submitCosts(table: string, lines: readonly EntityRecord[]): Promise<void> {
  const filterGroupId = ServiceAssignmentLocalStorage.miscCostFilterGroupId.get();
  await settleAll(
    lines.map(async (line) => {
      const submitted = { ...line, MiscCostStatus: Statuses.SubmittedForApproval, SubmitForApproval: 1 };
      await LocalCache.upsertEntityAndMergeEntityMap(
        changeOf(table, submitted, { filterGroupId, known: line }),
      );
    }),
  );
}
