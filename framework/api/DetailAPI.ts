import { LocalCache } from '../common/cache/LocalCache';
import { TableIDs } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type { ActionData } from '../common/dispatch/ActionData';
import { EntityUtils } from '../common/entities/EntityUtils';
import type { FilterLayoutResponse, FilterRow, LayoutAndContent } from '../common/records/lists';
import type { ParamMap } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { askedAtOf } from '../core/read/answerOrigin';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { FilterListService } from '../services/FilterListService';
import { startOfToday } from '../services/filterlists/contentRequest';
import { DetailDataStore } from '../stores/DetailDataStore';
import { updateCompleteFilterRowWithSyncStatus } from './transactions/rowSyncStatus';
import { visitOf } from './visit';

export interface DetailRequest {
  readonly primaryKey: string | null;
  readonly filter: { readonly layout: FilterLayoutResponse; readonly content: FilterRow } | null;
}

const listOf = (Layout: FilterLayoutResponse, row: FilterRow | undefined): LayoutAndContent => ({
  Layout,
  Content: row ? { MainTableID: Layout.MainTableID, FilterRow: [row] } : null,
});

/** Ids of the codes that the row shows. */
function codesOf({ ColumnList }: FilterLayoutResponse, { Row }: FilterRow): string[] {
  const orders = new Set(
    ColumnList.flatMap(({ CodeGroupID, ColumnOrder }) => (CodeGroupID ? [ColumnOrder] : [])),
  );
  return Row.flatMap(({ ColumnOrder, Value }) => (orders.has(ColumnOrder) && Value ? [String(Value)] : []));
}

/** One row of the agenda for its detail pane, with the changes that the server does not have yet. */
export const DetailAPI = {
  /** Gives the detail of a row that the list holds already. null: nothing is open. */
  async openDetail({ primaryKey, filter }: DetailRequest): Promise<ActionData['OPEN_AGENDA_DETAIL']> {
    if (!filter) return null;
    const { layout, content } = filter;
    const [changes, codeIds] = await Promise.all([
      primaryKey ? LocalCache.getChangesOf(primaryKey) : [],
      // Codes only name values: a job opens without them, too.
      BaseDataDbService.fetchCodesByIds(codesOf(layout, content)).catch(() => []),
    ]);
    const list = listOf(layout, content);
    if (!changes.length) return { primaryKey, mergedFilter: list, codeIds };
    try {
      // The list has laid what the server has taken over its rows, where they are older.
      const mergedFilter = EntityUtils.mergeEntityToFilterLayoutAndContent(list, changes, Infinity);
      return { primaryKey, mergedFilter, codeIds };
    } catch (error) {
      LoggerUtils.error(`[DetailAPI - openDetail] The row is shown without its changes: ${error}`);
      return { primaryKey, mergedFilter: list, codeIds };
    }
  },

  /**
   * The row as it is now. When the list does not hold it any more, as for a job that was taken away, that is the row
   * which shows; `Content` is null without one.
   */
  async updateFilter(
    entityId: string,
    filterGroupId: string,
    params: ParamMap,
    isOnlyFromCache = false,
  ): Promise<LayoutAndContent> {
    const changes = await LocalCache.getChangesOf(entityId);
    const content = await FilterListService.getFilterContent(
      {
        entityId,
        filterGroupId,
        filterId: filterGroupId,
        ...(isOnlyFromCache && { mode: 'ONLY_FROM_CACHE' as const }),
      },
      { ...params, P8: startOfToday() },
    );
    const { Layout: layout } = content;
    const isOwn = ({ PrimaryKey }: FilterRow): boolean => StringUtils.equalsIgnoreCase(PrimaryKey, entityId);
    const shown = DetailDataStore.getData().mergedFilter.Content?.FilterRow.find(isOwn);
    const own = content.FilterRow?.filter(isOwn) ?? [];
    const isOfShown = (row: FilterRow): boolean =>
      shown !== undefined && visitOf(layout, row).id === visitOf(layout, shown).id;
    const list = listOf(layout, own.find(isOfShown) ?? own[0] ?? shown);
    const merged = EntityUtils.mergeEntityToFilterLayoutAndContent(list, changes, askedAtOf(content));
    const isAssignment = layout.MainTableID.toUpperCase() === TableIDs.ServiceAssignment;
    if (!merged.Content || !isAssignment) return merged;
    return { ...merged, Content: await updateCompleteFilterRowWithSyncStatus(merged.Content) };
  },
};
