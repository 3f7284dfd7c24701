import { TableIDs } from '../common/constants';
import type {
  FilterContentResponse,
  FilterGroupMetadata,
  FilterLayoutResponse,
  FilterRequest,
  LayoutAndContent,
  ListContent,
} from '../common/records/lists';
import { RequestError } from '../core/errors';
import { askedAtOf, asOldAs } from '../core/read/answerOrigin';
import type { ReadMode } from '../core/types';
import { zelk } from '../core/zelk';
import { isListMetadata } from './answerForms';
import { calledOffTasks } from './assignments/calledOffTasks';
import { refusalStatus, toRequestError } from './executor/errorText';
import {
  allParamsRequest,
  choiceRequest,
  drillDownFields,
  type ListRequest,
  listRequest,
  offlineRequest,
  type Params,
  startOfToday,
  wholeListRequest,
} from './filterlists/contentRequest';
import {
  getEquipmentAttributeNotes,
  getEquipmentNotes,
  prepareNotes,
  processFiltersForEquipmentAttributeNotes,
} from './filterlists/equipmentNotes';
import { getFilterLayout, getFilterLayoutFromCacheOrNetwork, readRows } from './filterlists/rowsWithLayout';
import { WebAPIExecutor } from './WebAPIExecutor';

export interface AccessRight {
  readonly PrimaryKey: string;
  /** Bits: `SECURITY_CODE_WRITE` and `SECURITY_CODE_DELETE` of `Constants`. */
  readonly SecurityCode: number;
}

/**
 * The rows that the server has given without being told a record, if they were read ahead. None says nothing: the list
 * may have some for each record.
 */
async function readForAnyRecord({
  filterGroupId,
  filterId,
}: FilterRequest): Promise<ListContent | undefined> {
  const request = listRequest({ filterGroupId, filterId, mode: 'ONLY_FROM_CACHE' }, { P8: startOfToday() });
  const kept = await readRows(request).catch(() => undefined);
  return kept?.FilterRow?.length ? kept : undefined;
}

async function withoutCalledOff(tasks: FilterContentResponse): Promise<FilterContentResponse> {
  const rows = tasks?.FilterRow ?? [];
  const FilterRow = await calledOffTasks.leaveOut(rows, ({ PrimaryKey }) => PrimaryKey, askedAtOf(tasks));
  return FilterRow === rows ? tasks : asOldAs(tasks, { ...tasks, FilterRow });
}

/** Lists are defined by the server: their columns ("layout"), their parts ("metadata") and their rows ("content"). */
export const FilterListService = {
  getFilterLayout,
  getFilterLayoutFromCacheOrNetwork,
  getMetadata: (filterGroupId: string, mode?: ReadMode): Promise<FilterGroupMetadata> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Filter/FilterGroupMetaData',
      data: { FilterGroupID: filterGroupId.toUpperCase() },
      zelk: { ...(mode && { mode }), isWellFormed: isListMetadata },
    }),
  getFilterLayoutAndMetaData: (
    filterGroupId: string,
    mode?: ReadMode,
  ): Promise<[layout: FilterLayoutResponse, metadata: FilterGroupMetadata]> =>
    Promise.all([
      FilterListService.getFilterLayout(filterGroupId, mode),
      FilterListService.getMetadata(filterGroupId, mode),
    ]),

  getFilterContent: (filter: FilterRequest, params?: Params): Promise<ListContent> =>
    readRows(listRequest(filter, params)).catch(async (error: unknown) => {
      const forAnyRecord = filter.isBrowsed && refusalStatus(error) === undefined;
      const rows = forAnyRecord ? await readForAnyRecord(filter) : undefined;
      if (!rows) throw error;
      return rows;
    }),
  /** Reads a whole list as the agenda and the tabs of a form show it. Reads ahead share its kept answer. */
  getContentAsShown: (
    filterGroupId: string,
    params: Params,
    how: Pick<FilterRequest, 'mode' | 'isBrowsed'> = {},
  ): Promise<ListContent> =>
    FilterListService.getFilterContent({ ...how, filterGroupId, filterId: filterGroupId }, params),
  /** Keeps what another answer, asked for at that time, has said: the list has no rows for this record. */
  keepEmpty: (filterGroupId: string, params: Params, askedAt: number): Promise<void> =>
    zelk.cache.keep(
      listRequest({ filterGroupId, filterId: filterGroupId }, params),
      { FilterRow: [] },
      new Date(askedAt).toISOString(),
    ),
  /** Reads the rows of the list's second range of dates. */
  getFilterContentRefresh: (filter: FilterRequest, params?: Params): Promise<ListContent> =>
    FilterListService.getFilterContent({ ...filter, dateRangeCode: filter.dateRangeCodeV2 }, params),
  /** Reads rows to choose from; `extra` says what they are searched by. With `isFresh` no kept answer counts. */
  async getFilterContentAsPromise(
    filter: FilterRequest,
    params?: Params,
    isFresh = false,
    extra?: Readonly<Record<string, unknown>>,
  ): Promise<ListContent> {
    const request = choiceRequest(filter, params, extra);
    const fresh = { mode: 'WAIT_FOR_NETWORK', persistInCache: false } as const;
    try {
      return await readRows(isFresh ? { ...request, zelk: { ...request.zelk, ...fresh } } : request);
    } catch (error) {
      throw new RequestError('error retrieving list', toRequestError(error).status); // the cause is in the log
    }
  },

  /**
   * Reads a list's layout and rows, and rejects without a layout. Rows that cannot be read are no failure: the answer
   * then says why there are none.
   */
  async getFilterLayoutAndContent(
    filterGroupId: string,
    params: Params,
    how: Pick<FilterRequest, 'mode' | 'isBrowsed'> = {},
  ): Promise<LayoutAndContent> {
    const Layout = await FilterListService.getFilterLayout(filterGroupId, how.mode);
    const notes =
      how.mode === 'ONLY_FROM_CACHE'
        ? { params, areAttributeNotes: false }
        : await prepareNotes(Layout, params ?? {});
    try {
      const Content = await FilterListService.getContentAsShown(filterGroupId, notes.params, how);
      const { Layout } = Content;
      if (notes.areAttributeNotes)
        return { Layout, Content: processFiltersForEquipmentAttributeNotes(Content) };
      const areTasks = Layout.MainTableID.toUpperCase() === TableIDs.ServiceAssignmentElementValue;
      return { Layout, Content: areTasks ? await withoutCalledOff(Content) : Content };
    } catch (error) {
      return { Layout, Content: null, error: toRequestError(error).message };
    }
  },

  getAccessRights: (primaryKeys: readonly string[], tableId: string): Promise<readonly AccessRight[]> =>
    WebAPIExecutor.getList({
      urlResource: '/EntityPermissions/Get',
      data: { TableID: tableId, PrimaryKeys: primaryKeys },
    }),

  /** Gives the list's own query, from which its order and its conditions are read. */
  getFilterQueryUsed: (
    { filterGroupId, filterId, today, mode }: FilterRequest,
    mainTableId: string,
  ): Promise<{ readonly Query: string }> =>
    WebAPIExecutor.getRequest({
      urlResource: '/FilterTest/Query',
      data: {
        FilterGroupID: filterGroupId.toUpperCase(),
        FilterID: filterId?.toUpperCase(),
        Today: today || startOfToday(),
        EntityID: null,
        MainTableID: mainTableId,
      },
      zelk: { ...(mode && { mode }), omitUrlParameterValues: ['Today'] },
    }),

  // This app uses nothing of what follows.

  /** Sends a request for rows with the parent record's parameters added to its data. */
  runFilterApi: (options: ListRequest, params: Params): Promise<ListContent> =>
    readRows({ ...options, data: { ...options.data, ...drillDownFields(params) } }),
  getFilterContentForOffline: (filter: FilterRequest): Promise<ListContent> =>
    readRows(offlineRequest(filter)),
  getFilterContentWithParams: (filterGroupId: string, params: Params): Promise<ListContent> =>
    FilterListService.runFilterApi(wholeListRequest(filterGroupId), params),

  /** Reads layout and rows side by side; rejects when either fails. */
  async getFilterLayoutAndContentWithParams(
    filterGroupId: string,
    params: Params,
  ): Promise<[layout: FilterLayoutResponse, content: FilterContentResponse]> {
    const content = await readRows(allParamsRequest(filterGroupId, params));
    return [content.Layout, content];
  },

  getEquipmentNotes,
  getEquipmentAttributeNotes,
  processFiltersForEquipmentAttributeNotes,
};
