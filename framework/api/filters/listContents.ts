/*
 * Reads one page of a list and decides where its cards come from. The cached cards are read first
 * and returned if areEnough accepts them; otherwise the server is asked and its rows become cards
 * without those deleted on the device. Online, these cards are returned at once and saved in the
 * background. Offline, they are saved first and the result is read back from the cache, so that
 * order matters.
 */
import type { CachedCard } from '../../common/cache/filterCards';
import { LocalCache } from '../../common/cache/LocalCache';
import { HuxTableIDs } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { FilterLayoutResponse, FilterRequest, ListContent } from '../../common/records/lists';
import type { ParamMap } from '../../common/records/uploads';
import { DeletedItemsLocalStorage } from '../../common/storage/DeletedItemsLocalStorage';
import { OfflineCreatedAccountsStorage } from '../../common/storage/OfflineCreatedAccountsStorage';
import { RequestError } from '../../core/errors';
import { FilterListService } from '../../services/FilterListService';
import type { ListCard } from '../../stores/FilterListState';
import { type CodeGroups, processResult } from './listCards';

export interface ListToRead {
  readonly request: FilterRequest;
  readonly params: ParamMap;
  readonly layout: FilterLayoutResponse;
  readonly codeGroups: CodeGroups;
  /** What `ZelkUtils.isServerUsable` says: a silent server counts as being offline. */
  readonly isOnline: boolean;
}

/** Whether the cards on the device do. A code that is absent and one that is null differ. */
function areEnough(cached: readonly CachedCard[], { request, layout, isOnline }: ListToRead): boolean {
  const { accountId, codeId, pageNumber } = request;
  const isAccountList = layout.MainTableID.toUpperCase() === HuxTableIDs.KEY_MAINTABLE_ACCOUNT;
  const last = cached.at(-1);
  // With no card kept, only the offline account list without parent or code is enough, and it is
  // then shown empty. An undefined accountId or codeId fails this test.
  if (!last) return !isOnline && accountId === null && codeId === null && isAccountList;
  // If page 3 is asked for and the last kept card is of page 2, the server has to be asked.
  if (isOnline && pageNumber && last.Page < pageNumber) return false;
  const isOfDevice = accountId ? OfflineCreatedAccountsStorage.has(accountId) : isAccountList;
  // Offline, any kept card is enough once codeId is not null, and undefined counts as not null
  // here.
  return isOfDevice || (!isOnline && codeId !== null);
}

const toListCard = ({ FilterGroupId, FilterId, AccountId, ...card }: CachedCard): ListCard => ({
  ...card,
  FilterGroupID: FilterGroupId,
  FilterID: FilterId,
  ...(AccountId && { AccountID: AccountId }),
});

async function readAnswer({ request, params, isOnline }: ListToRead): Promise<ListContent | null> {
  try {
    return await FilterListService.getFilterContent(request, params);
  } catch (error) {
    // Never read before: without a network there is nothing but the cards of the device.
    const isNothingKept = error instanceof RequestError && error.status === undefined;
    // Null becomes an empty list of cards further on, so the offline path can still show what the
    // cache holds. An error that has a status, or any error while online, reaches the caller.
    if (!isOnline && isNothingKept) return null;
    throw error;
  }
}

const inBackground = (what: string, work: Promise<unknown>): void => {
  // Nobody awaits this work, so without the catch a failure would be an unhandled rejection.
  work.catch((error: unknown) => LoggerUtils.logZelkError(`[listContents - ${what}]`, error));
};

/** A page of the list: from the device where that is enough, else from the server, whose cards are kept. */
export async function readListContents(list: ListToRead): Promise<readonly ListCard[]> {
  const { request, params, layout, codeGroups, isOnline } = list;
  const parentId = request.accountId || request.codeId;
  const readCached = (withAll: boolean): Promise<CachedCard[]> =>
    LocalCache.getCachedFilterContents(request.filterGroupId, request.filterId, parentId, withAll);

  const cached = await readCached(isOnline);
  if (areEnough(cached, list)) return cached.map(toListCard);

  const answer = await readAnswer(list);
  if (isOnline && request.accountId) {
    inBackground('the second range of dates', FilterListService.getFilterContentRefresh(request, params));
  }
  // The answer's own layout goes first, since its rows are read by it. The filter keeps a record
  // deleted here from coming back with the server's rows.
  const cards = processResult(answer, answer?.Layout ?? layout, request, codeGroups).filter(
    ({ PrimaryKey }) => !DeletedItemsLocalStorage.has(PrimaryKey),
  );
  const place = [layout.FilterGroupID, request.pageNumber ?? 1, parentId, isOnline] as const;
  if (isOnline) {
    inBackground('the cards are not kept', LocalCache.saveFilterContents(cards, ...place));
    return cards;
  }
  // The full cached set is read before the save starts, because it is an argument of it. The save
  // is awaited, as the next line reads its result.
  await LocalCache.saveFilterContents(cards, ...place, await readCached(true));
  return (await readCached(false)).map(toListCard);
}
