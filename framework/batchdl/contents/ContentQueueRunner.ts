import { StringUtils } from '../../common/utils/StringUtils';
import { BatchDlDB } from '../BatchDlDB';
import { drain, marked, SIDE_BY_SIDE } from '../steps';
import type { ContentEntry } from '../tables/ContentDLQueue';
import { QueueStatus } from '../tables/queue';
import { ChildFilterContentExecutor } from './ChildFilterContentExecutor';
import { FilterContentExecutor } from './FilterContentExecutor';

/** How the list at the top of the tree is downloaded. */
export interface ParentContent {
  readonly mainTableId: string;
  /** A row hands its key to its child lists as `CodeID`. */
  readonly useCodeIDInsteadChildParams?: boolean;
  readonly accountId?: string;
  readonly dateRange?: string;
  readonly accountMenu?: boolean;
}

const name = 'ContentQueueRunner';
const take = async () =>
  marked(await BatchDlDB.getContentNextPendingRequest(SIDE_BY_SIDE), (entry) =>
    BatchDlDB.updateContentRequestStatus(entry, QueueStatus.Processing),
  );

async function runParent(entry: ContentEntry, wanted: ParentContent): Promise<void> {
  const { useCodeIDInsteadChildParams: usesCodeId, accountId } = wanted;
  if (accountId || wanted.accountMenu)
    return FilterContentExecutor.executeItemAccountMenu(entry, usesCodeId, accountId, wanted.dateRange);
  const table = await BatchDlDB.getFilterMainTableId(entry.FilterGroupId);
  return StringUtils.equalsIgnoreCase(table, wanted.mainTableId)
    ? FilterContentExecutor.executeItemFilteredAssignments(entry, usesCodeId)
    : FilterContentExecutor.executeItem(entry);
}

/** Runs the pending rows of the content queue, five at a time. */
export const ContentQueueRunner = {
  startParentQueueItemExecution: (wanted: ParentContent): Promise<boolean> =>
    drain({ name, take, run: (entry) => runParent(entry, wanted) }),

  startChildQueueItemExecution: (usesCodeId?: boolean): Promise<boolean> =>
    drain({
      name,
      take,
      run: (entry) =>
        ChildFilterContentExecutor.executeItem(entry, usesCodeId).catch((error: unknown) => {
          // No downloaded row leads to a list without parameters: nobody misses it.
          if (entry.ParamsFromParent) throw error;
        }),
    }),
};
