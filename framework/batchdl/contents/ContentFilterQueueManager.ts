// A child list is asked for with the values of its parent's rows, so the tree is downloaded level by level:
//
//   1  root
//   2  └ the chosen list     its chosen rows ─► parameter sets of level 2
//   3    └ child lists       once for each of those ─► records to fetch, parameter sets of level 3
//   4      └ their lists     once for each of those ─► records to fetch
import { StringUtils } from '../../common/utils/StringUtils';
import { BatchDlDB } from '../BatchDlDB';
import { EntityQueueRunner } from '../records/EntityQueueRunner';
import { succeeds } from '../steps';
import type { ContentFilterEntry } from '../tables/ContentFilterDLQueue';
import { QueueSources, QueueStatus } from '../tables/queue';
import { ContentDLLocalStorage } from './ContentDLLocalStorage';
import { ContentQueueRunner } from './ContentQueueRunner';
import { ListToTreeConverter, type TreeNode } from './ListToTreeConverter';

export const TOP_LEVEL = 2;
const LAST_LEVEL = 4;
const Source = QueueSources.Online;

async function queueFilters({ id, parent = id }: TreeNode, TreeLevel: number): Promise<void> {
  const list = { TreeLevel, FilterGroupId: id, ParentFilterGroupId: parent, Source };
  for (const FilterId of (await BatchDlDB.getSubFilterLayoutMapping(id)) ?? [])
    await BatchDlDB.addContentFilterEntry({ ...list, FilterId });
}

/** Queues a filter once for each different parameter set of its parent's rows. */
async function queueContents(filter: ContentFilterEntry): Promise<void> {
  const sets = (await BatchDlDB.getParamsToPassList(filter.TreeLevel - 1, filter.ParentFilterGroupId)) ?? [
    null,
  ];
  for (const ParamsFromParent of new Map(sets.map((set) => [JSON.stringify(set), set])).values())
    await BatchDlDB.addContentDLEntry({ ...filter, ParamsFromParent });
  await BatchDlDB.updateContentFilterRequestStatus(filter, QueueStatus.Processing);
}

/** Marks the filters of which some content has been downloaded. */
async function settleFilters(): Promise<void> {
  for (const content of (await BatchDlDB.getAllContentDoneRequests()) ?? [])
    await BatchDlDB.updateContentFilterRequestStatus({ ...content, Source }, QueueStatus.Done);
}

async function downloadLevel(level: number): Promise<boolean> {
  ContentDLLocalStorage.setCurrentDLTreeLevel(level);
  await Promise.all([BatchDlDB.clearFilterContentsDBs(), BatchDlDB.clearContentDLQueue()]);
  for (const filter of (await BatchDlDB.getNextPendingChildRequest(level)) ?? []) await queueContents(filter);
  const isComplete = await ContentQueueRunner.startChildQueueItemExecution();
  await settleFilters();
  return isComplete;
}

export const ContentFilterQueueManager = {
  /** Downloads all that lies below the chosen list's rows: the child lists, then the records of their rows. */
  async startProcessSequence(): Promise<boolean> {
    ContentDLLocalStorage.clearStorage();
    await ContentFilterQueueManager.generateContentFilterDLQueueItems();
    const hasLists = await ContentFilterQueueManager.processChildFilterContentDL();
    return (await EntityQueueRunner.startQueueItemExecution()) && hasLists;
  },

  /** Queues every filter of every list, once for each place that the list has in the tree. */
  async generateContentFilterDLQueueItems(): Promise<void> {
    const pairs = (await BatchDlDB.getAllChildFilterLayoutMapping()) ?? [];
    const items = pairs.map(({ ChildFilterGroupId: id, ParentFilterGroupId: parent }) =>
      parent === StringUtils.emptyGUID() ? { id } : { id, parent },
    );
    let nodes = ListToTreeConverter.convert(items).children;
    for (let level = TOP_LEVEL; level <= LAST_LEVEL; level++) {
      for (const node of nodes) await queueFilters(node, level);
      nodes = nodes.flatMap(({ children }) => children);
    }
  },

  processChildFilterContentDL: (): Promise<boolean> =>
    succeeds('[ContentFilterQueueManager - processChildFilterContentDL]', async () => {
      await settleFilters(); // the content queue still holds the chosen list's rows
      let isComplete = true;
      for (let level = TOP_LEVEL + 1; level <= LAST_LEVEL; level++)
        if (await BatchDlDB.stillHasPendingContentFilterRequests())
          isComplete = (await downloadLevel(level)) && isComplete;
      return isComplete;
    }),
};
