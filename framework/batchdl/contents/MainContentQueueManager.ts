import { BatchDlDB } from '../BatchDlDB';
import { chosenListId } from '../chosenList';
import { ContentFilterQueueManager, TOP_LEVEL } from './ContentFilterQueueManager';
import { ContentQueueRunner, type ParentContent } from './ContentQueueRunner';

export interface MainContent extends ParentContent {
  /** The part of the chosen list to download. Absent: all its parts. */
  readonly filterId?: string;
}

/** Downloads the chosen list's own rows. */
async function downloadMainRows(wanted: MainContent): Promise<boolean> {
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
  return ContentQueueRunner.startParentQueueItemExecution(wanted);
}

export const MainContentQueueManager = {
  /** Downloads the chosen list and everything below its rows. */
  async startProcessSequence(wanted: MainContent): Promise<boolean> {
    // Without the chosen rows the child lists would be asked for without parameters.
    return (await downloadMainRows(wanted)) && ContentFilterQueueManager.startProcessSequence();
  },
};
