import { BatchDlDB } from '../BatchDlDB';
import { chosenListId } from '../chosenList';
import { ContentFilterQueueManager, TOP_LEVEL } from './ContentFilterQueueManager';
import { ContentQueueRunner, type ParentContent } from './ContentQueueRunner';

export const MainContentQueueManager = {
  /** Downloads the chosen list, under all its filters or the one named, and everything below its rows. */
  async startProcessSequence(wanted: ParentContent & { readonly filterId?: string }): Promise<boolean> {
    const list = await chosenListId();
    const filters = wanted.filterId ? [wanted.filterId] : await BatchDlDB.getSubFilterLayoutMapping(list);
    for (const FilterId of filters ?? [])
      await BatchDlDB.addContentDLEntry({
        FilterGroupId: list,
        FilterId,
        ParentFilterGroupId: list,
        ParamsFromParent: null,
        TreeLevel: TOP_LEVEL,
      });
    // Without the chosen rows the child lists would be asked for without parameters.
    if (!(await ContentQueueRunner.startParentQueueItemExecution(wanted))) return false;
    return ContentFilterQueueManager.startProcessSequence();
  },
};
