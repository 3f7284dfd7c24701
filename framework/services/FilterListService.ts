import { LocalCache } from '../common/cache/LocalCache';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type {
  FilterContentResponse,
  FilterGroupMetadata,
  FilterLayoutResponse,
  FilterRequest,
  LayoutAndContent,
} from '../common/records/lists';
import type { ParamMap } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import { toRequestError } from './executor/errorText';
import { choiceRequest, listRequest, startOfToday } from './filterlists/contentRequest';
import { joinNoteLines, prepareNotes } from './filterlists/equipmentNotes';
import { WebAPIExecutor } from './WebAPIExecutor';

export interface AccessRight {
  readonly PrimaryKey: string;
  /** Bits: `SECURITY_CODE_WRITE` and `SECURITY_CODE_DELETE` of `Constants`. */
  readonly SecurityCode: number;
}
type Params = ParamMap | null | undefined;

/** Lists are defined by the server: their columns ("layout"), their parts ("metadata") and their rows ("content"). */
export const FilterListService = {
  /** Asked for once; from then on the device's own copy counts until all base data is loaded anew. */
  async getFilterLayout(filterGroupId: string, mode?: ReadMode): Promise<FilterLayoutResponse> {
    const FilterGroupID = filterGroupId.toUpperCase();
    const kept = await LocalCache.getFilterLayoutWebResponse(FilterGroupID);
    if (kept) return kept as FilterLayoutResponse;
    const layout = await WebAPIExecutor.getRequest<FilterLayoutResponse>({
      urlResource: '/Filter/FilterLayout',
      data: { FilterGroupID },
      zelk: { mode },
    });
    await LocalCache.saveFilterLayoutWebResponse(FilterGroupID, layout).catch((error: unknown) =>
      LoggerUtils.logZelkError('[FilterListService - getFilterLayout] The layout is not kept:', error),
    );
    return layout;
  },

  getMetadata: (filterGroupId: string): Promise<FilterGroupMetadata> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Filter/FilterGroupMetaData',
      data: { FilterGroupID: filterGroupId.toUpperCase() },
    }),
  getFilterLayoutAndMetaData: (
    filterGroupId: string,
  ): Promise<[layout: FilterLayoutResponse, metadata: FilterGroupMetadata]> =>
    Promise.all([
      FilterListService.getFilterLayout(filterGroupId),
      FilterListService.getMetadata(filterGroupId),
    ]),

  /** `keepsFilterId`: without a network each part of the list has its own rows, not those that were read last. */
  getFilterContent: (
    filter: FilterRequest,
    params?: Params,
    keepsFilterId = false,
  ): Promise<FilterContentResponse> => WebAPIExecutor.getRequest(listRequest(filter, params, keepsFilterId)),
  /** The same with the second range of dates. */
  getFilterContentRefresh: (filter: FilterRequest, params?: Params): Promise<FilterContentResponse> =>
    FilterListService.getFilterContent({ ...filter, dateRangeCode: filter.dateRangeCodeV2 }, params),
  /** Rows to choose from; `extra` says what they are searched by. What was found before does not count when `isFresh`. */
  getFilterContentAsPromise(
    filter: FilterRequest,
    params?: Params,
    isFresh = false,
    extra?: Readonly<Record<string, unknown>>,
  ): Promise<FilterContentResponse> {
    const request = choiceRequest(filter, params, extra);
    const fresh = { mode: 'ONLY_FROM_NETWORK', persistInCache: false } as const;
    return WebAPIExecutor.getRequest(isFresh ? { ...request, zelk: { ...request.zelk, ...fresh } } : request);
  },

  /** Rejects without a layout. Rows that cannot be read are no failure: the answer then says why there are none. */
  async getFilterLayoutAndContent(
    filterGroupId: string,
    params: Params,
    isOnlyFromCache = false,
  ): Promise<LayoutAndContent> {
    const mode: ReadMode | undefined = isOnlyFromCache ? 'ONLY_FROM_CACHE' : undefined;
    const Layout = await FilterListService.getFilterLayout(filterGroupId, mode);
    const notes = await prepareNotes(Layout, params ?? {});
    try {
      const filter = { filterGroupId, filterId: filterGroupId, mode };
      const Content = await FilterListService.getFilterContent(filter, notes.params);
      return { Layout, Content: notes.areAttributeNotes ? joinNoteLines(Content) : Content };
    } catch (error) {
      return { Layout, Content: null, error: toRequestError(error).message };
    }
  },

  getAccessRights: (primaryKeys: readonly string[], tableId: string): Promise<readonly AccessRight[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/EntityPermissions/Get',
      data: { TableID: tableId, PrimaryKeys: primaryKeys },
    }),

  /** The list's own query, for its order and its conditions. */
  getFilterQueryUsed: (
    { filterGroupId, filterId, today }: FilterRequest,
    mainTableId: string,
  ): Promise<{ readonly Query: string }> =>
    WebAPIExecutor.getRequest({
      urlResource: '/FilterTest/Query',
      data: {
        FilterGroupID: filterGroupId.toUpperCase(),
        FilterID: filterId?.toUpperCase(),
        Today: today || startOfToday(),
        MainTableID: mainTableId,
      },
      zelk: { omitUrlParameterValues: ['Today'] },
    }),
};
