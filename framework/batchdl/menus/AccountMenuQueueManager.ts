/*
 * Downloads the lists that the account menu shows, once for each account given. The menu's entries
 * get their first filter and paging flag once, and these are shared by all accounts. For each
 * account the first page of every list is read side by side, and the lists that gave rows then go
 * one by one through the screens and the contents. Failures below an account turn into false and
 * go up as the result, while a failure in the shared preparation ends the whole run.
 */
import { LocalCache } from '../../common/cache/LocalCache';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { keyedRows } from '../../common/lists/keyedRows';
import { FilterListService } from '../../services/FilterListService';
import { startOfToday } from '../../services/filterlists/contentRequest';
import { beginWithList, type ChosenList } from '../chosenList';
import { firstPage } from '../contents/contentPages';
import { CHOSEN_PAGE_SIZE } from '../contents/FilterContentExecutor';
import { MainContentQueueManager } from '../contents/MainContentQueueManager';
import { FROM_SERVER, forAll, succeeds } from '../steps';
import { type AccountMenuEntry, getFiltersinAccountMenu } from './accountMenu';
import { readDateRange } from './downloadSettings';

const NAME = 'AccountMenuQueueManager';

interface MenuList extends AccountMenuEntry {
  /** The list's first filter. */
  readonly filterId?: string;
  readonly isPaging: boolean;
}
/** One list of one account. */
interface Item extends ChosenList {
  readonly filterId?: string;
  readonly accountId: string;
  readonly dateRange: string;
}

/**
 * Rejects when either read fails. As the lists are prepared together, one such list keeps every
 * account from being started.
 */
async function withMetadata(entry: AccountMenuEntry): Promise<MenuList> {
  try {
    const [, { UsePaging, SubFilterList }] = await Promise.all([
      FilterListService.getFilterLayout(entry.filterGroupID, FROM_SERVER),
      FilterListService.getMetadata(entry.filterGroupID, FROM_SERVER),
    ]);
    // Without filters the list keeps an undefined filterId, and only a UsePaging that reads as the
    // number 1 turns paging on.
    return {
      ...entry,
      filterId: SubFilterList[0]?.FilterID.toUpperCase(),
      isPaging: Number(UsePaging) === 1,
    };
  } catch (error) {
    const tag = `[${NAME} - getFilterLayoutAndMetadata]`;
    LoggerUtils.logZelkError(
      `${tag} An error has occured fetching Layout and Metadata for download. Error:`,
      error,
    );
    throw error;
  }
}

/** Reads the first page of a list for an account: its rows are the ones to download. */
async function itemOf(list: MenuList, AccountId: string, dateRange: string): Promise<Item> {
  const { filterGroupID: filterGroupId, filterId, isPaging } = list;
  // The request takes the id in upper case, while the rows to download keep it as the caller wrote
  // it.
  const accountId = AccountId.toUpperCase();
  const request = { filterGroupId, filterId, accountId, isPaging, ...firstPage(isPaging, CHOSEN_PAGE_SIZE) };
  const page = await FilterListService.getFilterContent(
    { ...request, dateRangeCode: dateRange, mode: FROM_SERVER },
    { P8: startOfToday() },
  );
  const recordsToDL = keyedRows(page.FilterRow ?? []).map(({ PrimaryKey }) => ({
    RowPrimaryKey: PrimaryKey,
    AccountId,
  }));
  return { ...list, recordsToDL, accountId, dateRange };
}

const downloadItem = (item: Item): Promise<boolean> =>
  succeeds(`[${NAME} - startProcess] AccountMenu startProcess has encountered an error:`, async () => {
    const hasScreens = await beginWithList(item);
    const wanted = { ...item, mainTableId: item.mainTableID, useCodeIDInsteadChildParams: true };
    // The contents are fetched even when screens are missing; with the operands swapped, a false
    // hasScreens would skip them.
    return (await MainContentQueueManager.startProcessSequence(wanted)) && hasScreens;
  });

const downloadAccount = (
  lists: readonly MenuList[],
  accountId: string,
  dateRange: string,
): Promise<boolean> =>
  succeeds(
    `[${NAME} - getFilterContents] An error has occured fetching filter contents for download`,
    async () => {
      // One failed read rejects for the whole account, so none of its lists is downloaded. With
      // three lists, three reads run together before the first download begins.
      const items = await Promise.all(lists.map((list) => itemOf(list, accountId, dateRange)));
      const withRows = items.filter(({ recordsToDL }) => recordsToDL.length);
      return forAll(NAME, withRows, downloadItem, 1);
    },
  );

export const AccountMenuQueueManager = {
  /** Downloads the account menu's lists of each account. They take turns, because each begins with empty work tables. */
  startProcessSequence: (accountIds: readonly string[]): Promise<boolean> =>
    succeeds(
      `[${NAME} - startProcessSequence] Downloading account menu and contents to cache has encountered an error:`,
      async () => {
        const dateRange = await readDateRange();
        const lists = await Promise.all((await getFiltersinAccountMenu()).map(withMetadata));
        await Promise.all(
          lists.map(({ filterGroupID }) => LocalCache.updateAccountMenuEntites(filterGroupID, 0)),
        );
        // The width of 1 here and in downloadAccount are both needed: either one alone would still
        // let two lists use the work tables at once.
        const isComplete = await forAll(NAME, accountIds, (id) => downloadAccount(lists, id, dateRange), 1);
        LoggerUtils.debug('GET ACCOUNT MENU CONTENTS HAS FINISHED');
        return isComplete;
      },
    ),
};
