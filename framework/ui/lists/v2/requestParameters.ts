import { HuxTableIDs } from '../../../common/constants';
import type { FilterGroupMetadata, FilterRequest } from '../../../common/records/lists';
import { ROWS_PER_PAGE } from '../../../stores/FilterListStoreV2';

/** All that the requests of a list are made of. */
export interface RequestFacts {
  readonly filterGroupId: string;
  readonly subFilter: FilterGroupMetadata;
  readonly filterId: string | null;
  readonly currentPage: number | string;
  readonly accountId?: string | null;
  readonly isChildFilter?: boolean;
  /** The key of the open record, which a child list belongs to. */
  readonly recordKey?: string;
  readonly dateRange: string | null;
  /** Local midnight, as ISO text. */
  readonly today: string;
}

const UNDATED: readonly string[] = [HuxTableIDs.KEY_MAINTABLE_ACCOUNT, HuxTableIDs.KEY_MAINTABLE_CONTACT];
/** Accounts and contacts belong to no day; all other lists are cut to the chosen range. */
const shouldFilterHaveDateRange = ({ MainTableID }: FilterGroupMetadata): boolean =>
  !UNDATED.includes(MainTableID.toUpperCase());
const rangeOf = ({ dateRange }: RequestFacts): string => dateRange || 'ONE_WEEK';

const shared = (facts: RequestFacts): FilterRequest => ({
  filterGroupId: facts.filterGroupId.toUpperCase(),
  filterId: facts.filterId,
  isPaging: facts.subFilter.UsePaging === 1,
  today: facts.today,
  dateRangeCode: shouldFilterHaveDateRange(facts.subFilter) ? rangeOf(facts) : null,
  ...(facts.isChildFilter && facts.recordKey ? { codeId: facts.recordKey } : {}),
});

export function firstPageRequest(facts: RequestFacts, isRefreshing: boolean): FilterRequest {
  const request = shared(facts);
  return {
    ...request,
    accountId: facts.accountId,
    pageSize: request.isPaging ? ROWS_PER_PAGE : null,
    dateRangeCodeV2: facts.isChildFilter ? null : rangeOf(facts),
    ...(request.isPaging && { pageNumber: isRefreshing ? 1 : Number(facts.currentPage) }),
  };
}

export const nextPageRequest = (facts: RequestFacts): FilterRequest => ({
  ...shared(facts),
  accountId: facts.accountId ?? null,
  pageSize: ROWS_PER_PAGE,
  pageNumber: Number(facts.currentPage) + 1,
});
