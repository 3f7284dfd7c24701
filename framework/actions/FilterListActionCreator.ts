import { flatRows } from '../common/cache/filterRows';
import { LocalCache } from '../common/cache/LocalCache';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type {
  FilterGroupMetadata,
  FilterLayoutResponse,
  FilterRequest,
  LayoutAndContent,
  ListContent,
} from '../common/records/lists';
import type { EntityRecord, ParamMap } from '../common/records/uploads';
import { FilterLayoutLocalStorage } from '../common/storage/FilterLayoutLocalStorage';
import { FilterSearchLocalStorage } from '../common/storage/FilterSearchLocalStorage';
import { LeftPanelLocalStorage } from '../common/storage/LeftPanelLocalStorage';
import type { ReadMode } from '../core/types';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { FilterListService } from '../services/FilterListService';
import { PAGE_SIZE, type Params } from '../services/filterlists/contentRequest';
import { FilterListStore } from '../stores/FilterListStore';
import { announce } from './announce';
import { LatestReads } from './LatestReads';
import { forEachChildList } from './lists/childLayouts';
import { readChildList, withPendingChanges } from './lists/childList';
import { readListContent, sentParams, withChangesOfItsRows } from './lists/listContent';

const NAME = 'FilterListActionCreator';

const lists = new LatestReads();
const childLists = new LatestReads();

/** Reads a list's columns and sub-filters, and keeps them where the stores look for them. */
async function readColumns(filterGroupId: string, mode?: ReadMode) {
  const [layout, metadata] = await FilterListService.getFilterLayoutAndMetaData(filterGroupId, mode);
  FilterLayoutLocalStorage(filterGroupId).set({ layout, metadata });
  return { filterGroupId, layout, metadata };
}

/**
 * Puts rows into the cache, where they are searched, and gives all that the list has there. The first ones bring the layout
 * of all.
 */
async function keepRows(filterGroupId: string, rawContent: ListContent, replaces: boolean) {
  if (replaces) {
    const stored = FilterLayoutLocalStorage(filterGroupId);
    stored.set({ ...stored.get(), layout: rawContent.Layout });
    await LocalCache.saveFilterLayout(rawContent.Layout);
    await LocalCache.deleteFilterContent(filterGroupId);
  }
  await LocalCache.saveFilterContent(filterGroupId, '', rawContent);
  return { filterGroupId, rawContent, content: await LocalCache.getFilterContent(filterGroupId) };
}

/** Reads a page of a list with the changes of this device in its rows. */
async function readPage(filter: FilterRequest, params: Params) {
  const page = { pageNumber: filter.pageNumber ?? 1, pageSize: PAGE_SIZE };
  const answer = await FilterListService.getFilterContent(
    { ...filter, ...page, isPaging: true },
    sentParams(filter, params),
  );
  const content = await withChangesOfItsRows(answer, filter, params);
  return { content, page: { ...page, isFull: (answer?.FilterRow?.length ?? 0) >= PAGE_SIZE } };
}

const fetchFilterContentFailed = (filterGroupId: string, error: unknown): void =>
  dispatch('FETCH_FILTER_CONTENT_FAILED', { filterGroupId, error });

/**
 * The lists that the server defines: on a screen of their own, within a record, or behind a browse field. A read of rows
 * that a later read of the same list has replaced announces nothing, and its result is undefined.
 */
export const FilterListActionCreator = {
  /** Begins a list anew. Its rows stay in the cache, where they are searched, until new ones are there. */
  fetchFilterLayoutAndMetadata: (filterGroupId: string, mode?: ReadMode) =>
    announce(
      `${NAME} - fetchFilterLayoutAndMetadata`,
      () => readColumns(filterGroupId, mode),
      (columns) => dispatch('FETCH_FILTER_LAYOUT_AND_META_DATA_DONE', columns),
      (error) => dispatch('FETCH_FILTER_LAYOUT_AND_METADATA_FAILED', { error }),
    ),
  /** Tells whether the device has the list's columns. That it lacks them is no fault. */
  hasKeptColumns: (filterGroupId: string): Promise<boolean> =>
    FilterListService.getFilterLayoutAndMetaData(filterGroupId, 'ONLY_FROM_CACHE').then(
      () => true,
      () => false,
    ),
  /** Reads the codes of a list's columns. The stores hear of a failure as codes that are null: the list works without. */
  fetchFilterCodeGroup: (
    codeGroupIds: readonly string[],
    usePaging: FilterGroupMetadata['UsePaging'],
    subFilterList: FilterGroupMetadata['SubFilterList'],
  ) =>
    announce(
      `${NAME} - Code group retrieval error: `,
      () => BaseDataDbService.fetchCodeGroupsFromDb(codeGroupIds),
      (codeGroups) => dispatch('FETCH_FILTER_CODE_GROUP_DONE', { codeGroups, usePaging, subFilterList }),
      () => dispatch('FETCH_FILTER_CODE_GROUP_DONE', { codeGroups: null, usePaging, subFilterList }),
    ),

  /** Reads all rows, with the changes of this device. */
  fetchFilterContent: (filter: FilterRequest, params?: Params) =>
    lists.announce({
      what: `${NAME} - fetchFilterContent`,
      key: filter.filterGroupId,
      async work(isLatest) {
        const content = await readListContent(filter, params);
        return isLatest() ? keepRows(filter.filterGroupId, content, true) : undefined;
      },
      done: (rows) => dispatch('FETCH_FILTER_CONTENT_DONE', rows),
      failed: (error) => fetchFilterContentFailed(filter.filterGroupId, error),
    }),
  /** Adds a page of 100 rows to those that the list has. The first page begins it anew, as for another sub-filter. */
  fetchFilterContentByPage(filter: FilterRequest, params?: Params) {
    const { filterGroupId } = filter;
    const continues = (filter.pageNumber ?? 1) > 1;
    return lists.announce({
      what: `${NAME} - fetchFilterContentByPage`,
      key: filterGroupId,
      continues,
      async work(isLatest) {
        const { content, page } = await readPage(filter, params);
        return isLatest() ? { ...page, ...(await keepRows(filterGroupId, content, !continues)) } : undefined;
      },
      done: (rows) => dispatch('FETCH_FILTER_CONTENT_BY_PAGE_DONE', rows),
      failed: (error) => dispatch('FETCH_FILTER_CONTENT_BY_PAGE_FAILED', { filterGroupId, error }),
    });
  },
  /** Shows what the device has of the rows, or of their first page, until the server has answered. Rows that it lacks are no news. */
  fetchKeptContent: (filter: FilterRequest, params?: Params) =>
    lists.announce({
      what: `${NAME} - fetchKeptContent`,
      key: filter.filterGroupId,
      async work(isLatest) {
        const kept = { ...filter, mode: 'ONLY_FROM_CACHE' } as const;
        const isPaged = FilterListStore.getMetaData(filter.filterGroupId)?.UsePaging === 1;
        const content = await (isPaged
          ? readPage(kept, params).then((read) => read.content)
          : readListContent(kept, params)
        ).catch(() => undefined);
        const hasRows = Boolean(content?.FilterRow.length);
        return content && hasRows && isLatest() ? keepRows(filter.filterGroupId, content, true) : undefined;
      },
      done: (rows) => dispatch('FETCH_FILTER_CONTENT_DONE', rows),
      failed: () => undefined,
    }),
  /** Searches the rows that the list has; the empty text finds all. */
  filterFilterListContent: (layout: FilterLayoutResponse, searchString: string) =>
    announce(
      `${NAME} - filterFilterListContent`,
      async () => {
        const rows = await LocalCache.getFilterContent(layout.FilterGroupID);
        return flatRows(FilterListStore.findRows(layout.FilterGroupID, rows, searchString.trim()));
      },
      (content) => {
        const filterGroupId = layout.FilterGroupID;
        FilterSearchLocalStorage.update(filterGroupId, { searchString });
        dispatch('FILTER_FILTER_CONTENT', { filterGroupId, content, searchString });
      },
    ),

  /**
   * Shows what the device has of a list within the open record, with its changes. `isPreliminary`: the server is still to
   * be asked.
   */
  showKeptChildList: (
    filterGroupId: string,
    params: ParamMap,
    { isBrowsed = false, isPreliminary = false } = {},
  ) =>
    childLists.announce({
      what: `${NAME} - showKeptChildList`,
      key: filterGroupId,
      async work() {
        const kept = await readChildList(filterGroupId, params, {
          isBrowsed,
          mode: 'ONLY_FROM_CACHE',
        }).catch(() => undefined);
        if (!kept?.Content) return undefined;
        const assignment = LeftPanelLocalStorage.serviceAssignmentData.get();
        const list = await withPendingChanges(kept, filterGroupId, params, assignment, !isPreliminary);
        return { filterGroupId, layout: list.Layout, content: list.Content, isPreliminary };
      },
      done: (list) => dispatch('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_DONE', list),
      failed: () => undefined,
    }),
  /**
   * Reads a list within the open record, with the changes of this device. `isBrowsed`: it is one to choose from.
   * `showsKept`: the device's own rows are shown until the server has answered.
   */
  async fetchChildFilterLayoutAndContent(
    filterGroupId: string,
    params: ParamMap,
    { isBrowsed = false, showsKept = false } = {},
  ) {
    const assignment = LeftPanelLocalStorage.serviceAssignmentData.get();
    if (showsKept && ZelkUtils.isServerUsable())
      await FilterListActionCreator.showKeptChildList(filterGroupId, params, {
        isBrowsed,
        isPreliminary: true,
      });
    let received: LayoutAndContent | undefined;
    return childLists.announce({
      what: `${NAME} - fetchChildFilterLayoutAndContent`,
      key: filterGroupId,
      async work() {
        received = await readChildList(filterGroupId, params, { isBrowsed });
        const { Layout, Content } = await withPendingChanges(received, filterGroupId, params, assignment);
        return { filterGroupId, layout: Layout, content: Content };
      },
      done: (list) => dispatch('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_DONE', list),
      failed: (error) =>
        dispatch('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_FAILED', {
          filterGroupId,
          layout: received?.Layout,
          content: received?.Content,
          error,
        }),
    });
  },
  /** Asks for the layouts of the lists in a table's form, so that they are known without a network too. */
  fetchChildFilterLayouts: (tableId: string) =>
    announce(`${NAME} - fetchChildFilterLayouts`, () =>
      forEachChildList(tableId, FilterListService.getFilterLayout),
    ),

  setSelectedItem: (item: EntityRecord | null): void => dispatch('SET_FILTERLIST_SELECTED_ITEM', item),
  refreshFilterFromEmptyMessage: (): void => dispatch('EMPTY_MESSAGE_REFRESH_FILTER'),
  resetFilterSearchBar: (): void => dispatch('EMPTY_MESSAGE_RESET_SEARCH_FILTER'),

  // This app uses nothing of what follows.
  fetchFilterLayout: (filterGroupId: string) =>
    announce(
      `${NAME} - fetchFilterLayout`,
      () => FilterListService.getFilterLayout(filterGroupId),
      (filterLayout) => dispatch('FETCH_FILTER_LAYOUT_DONE', { filterLayout }),
      (error) => dispatch('FETCH_FILTER_LAYOUT_FAILED', { error }),
    ),
  fetchFilterBrowseLayoutAndMetadata: (filterGroupId: string) =>
    announce(
      `${NAME} - fetchFilterBrowseLayoutAndMetadata`,
      () => readColumns(filterGroupId),
      () => dispatch('FETCH_IN_LINE_FILTER_BROWSE_LAYOUT_AND_CONTENT_DONE', { filterGroupId }),
      (error) => dispatch('FETCH_IN_LINE_FILTER_BROWSE_LAYOUT_AND_CONTENT_FAILED', { filterGroupId, error }),
    ),
  /** Makes rows that the caller has read the list's content. */
  fetchFilterContentDone: (filterGroupId: string, content: ListContent) =>
    lists.announce({
      what: `${NAME} - fetchFilterContentDone`,
      key: filterGroupId,
      work: () => keepRows(filterGroupId, content, true),
      done: (rows) => dispatch('FETCH_FILTER_CONTENT_DONE', rows),
      failed: (error) => fetchFilterContentFailed(filterGroupId, error),
    }),
  fetchFilterContentFailed,

  filterBrowseFilterList: (text: string): void => dispatch('FILTER_BROWSE_FILTER_LIST', text),
};
