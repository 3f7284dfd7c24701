import { FilterListService } from '../../services/FilterListService';
import { startOfToday } from '../../services/filterlists/contentRequest';
import { firstPage, pagesOf } from '../contents/contentPages';
import { CHOSEN_PAGE_SIZE } from '../contents/FilterContentExecutor';
import { FROM_SERVER, forAll } from '../steps';
import { readChosenMenus } from './downloadSettings';

async function downloadList(filterGroupId: string): Promise<void> {
  const { UsePaging, SubFilterList } = await FilterListService.getMetadata(filterGroupId, FROM_SERVER);
  const isPaging = Number(UsePaging) === 1;
  // The filters share one kept answer, and a list opens with its first.
  for (const { FilterID: filterId } of SubFilterList.toReversed()) {
    const request = { filterGroupId, filterId, isPaging, ...firstPage(isPaging, CHOSEN_PAGE_SIZE) };
    for await (const _page of pagesOf(request, { P8: startOfToday() })); // the core keeps each answer
  }
}

export const StartMenuQueueManager = {
  /** Downloads the lists of the start menu that were chosen for offline use. */
  startProcessSequence: async (): Promise<boolean> =>
    forAll('StartMenuQueueManager', await readChosenMenus(), downloadList),
};
