/*
 * Loads the definition and rows of paged lists, searches the rows held in the store, and puts
 * saved records into the lists that show them. A definition is read first, because its layout and
 * code groups are needed to turn rows into cards. After a save, the record is made into cards for
 * its own list and written to the cache, then the same is done for the other lists in the store
 * with the same main table.
 */
import { LocalCache } from '../common/cache/LocalCache';
import { HuxTableIDs, isContactRelation } from '../common/constants';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { getCodeGroupIDs } from '../common/lists/rowValues';
import type { FilterGroupMetadata, FilterLayoutResponse } from '../common/records/lists';
import { findItems } from '../common/utils/findItems';
import { StringUtils } from '../common/utils/StringUtils';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { FilterListService } from '../services/FilterListService';
import { fetchForeignNotes } from '../services/filterlists/equipmentNotes';
import type { ListCard } from '../stores/FilterListState';
import { FilterListStoreV2 } from '../stores/FilterListStoreV2';
import { NavigationStore } from '../stores/NavigationStore';
import {
  type CardList,
  parseCardViewFromDetail,
  processResultFromDetail,
  type SavedRecord,
} from './filters/entityCards';
import { type CodeGroups, formatCardView, parseCardView, processResult } from './filters/listCards';
import { readListContents } from './filters/listContents';

/**
 * What a list needs before its rows can be shown; the code groups are derived from the layout and
 * may be empty.
 */
export interface ListDefinition {
  readonly layout: FilterLayoutResponse;
  readonly subFilter: FilterGroupMetadata;
  readonly codeGroups: CodeGroups;
}

const { equalsIgnoreCase } = StringUtils;

/**
 * Ids that several columns share are asked for once. Without ids there is no query, and a failed
 * query gives empty groups, so the list still opens.
 */
async function codeGroupsOf(layout: FilterLayoutResponse): Promise<CodeGroups> {
  const ids = [...new Set(getCodeGroupIDs(layout))];
  return ids.length ? BaseDataDbService.fetchCodeGroupsFromDb(ids).catch(() => ({})) : {}; // they only name values
}

/**
 * Ids are compared without regard to case, here as in the other comparisons of lists and tables
 * below.
 */
const isStartMenu = (filterGroupId: string): boolean =>
  NavigationStore.getStartMenu().some(({ filter }) =>
    equalsIgnoreCase(filter['@attributes'].id, filterGroupId),
  );

/** The paged lists, whose rows are cards. */
export const FilterAPI = {
  async getFilterLayoutAndMetaData(filterGroupId: string): Promise<ListDefinition> {
    // An error here rejects the whole call, unlike one while reading the code groups.
    const [layout, subFilter] = await FilterListService.getFilterLayoutAndMetaData(filterGroupId);
    return { layout, subFilter, codeGroups: await codeGroupsOf(layout) };
  },
  getFilterListContents: readListContents,

  /** Searches the rows that have been received, by the texts of their cards. */
  getFilterResultsFromDB: (searchText: string, filterGroupId: string): readonly ListCard[] =>
    findItems(FilterListStoreV2.currentState(filterGroupId).content, searchText.trim(), (card) => [
      card.CardHeading,
      card.CardDetail,
      card.CardDetailExtraline,
    ]),
  /** What the user may do with the rows, as bits by their keys. */
  async getAccessRights(
    mainTableId: string,
    filterGroupId: string,
    rows: readonly Pick<ListCard, 'PrimaryKey'>[],
  ): Promise<{ filterGroupId: string; accessRights: Record<string, number> }> {
    const keys = rows.map(({ PrimaryKey }) => PrimaryKey);
    const rights = await FilterListService.getAccessRights(keys, mainTableId);
    // Rows that the answer leaves out get no entry. For rows A and B and an answer with code 3 for
    // A alone, the result is { A: 3 }, so a caller must expect undefined for B.
    const accessRights = Object.fromEntries(rights.map((one) => [one.PrimaryKey, one.SecurityCode]));
    return { filterGroupId, accessRights };
  },

  // This app uses nothing of what follows.
  formatCardView,
  parseCardView,
  processResult,
  parseCardViewFromDetail,
  processResultFromDetail,
  syncEquipmentNotes: (equipmentId: string): Promise<unknown> => fetchForeignNotes('Equipment', equipmentId),

  /** Shows a saved record in its list and in all others of its table, without asking the server. */
  async insertFilterRow(record: SavedRecord, list: CardList): Promise<void> {
    const cards = await processResultFromDetail(record, list);
    const state = FilterListStoreV2.currentState(list.filterGroupID);
    const isAccount = equalsIgnoreCase(list.layout.MainTableID, HuxTableIDs.KEY_MAINTABLE_ACCOUNT);
    // The selection changes only in a list of accounts, when something is selected and the record
    // gave a card; otherwise the state is left alone.
    if (isAccount && state.selectedItem && cards[0]) {
      state.selectedItem = cards[0];
      FilterListStoreV2.updateFilterState(list.filterGroupID, state);
    }
    // The own list is stored before the others are touched; if this rejects, they stay as they
    // were.
    await LocalCache.saveFilterItem(cards, list, ZelkUtils.isServerUsable());
    await FilterAPI.updateFilterRowFromMenu(record, list);
  },
  /** The same in the other lists only. */
  async updateFilterRowFromMenu(record: SavedRecord, { filterGroupID, layout }: CardList): Promise<void> {
    const { AccountID } = record.values;
    // Goes through the lists that the store holds. Those without a layout yet are skipped, since
    // no card could be built for them, and so is the list that was just saved.
    for (const state of FilterListStoreV2.filterStates().values()) {
      const other = state.layout;
      if (!other || equalsIgnoreCase(other.FilterGroupID, filterGroupID)) continue;
      // A list of relations to contacts shows contacts.
      const table = isContactRelation(other.MainTableID)
        ? HuxTableIDs.KEY_MAINTABLE_CONTACT
        : other.MainTableID;
      if (!equalsIgnoreCase(table, layout.MainTableID)) continue;
      // The account is passed on only for lists outside the start menu and only if the record
      // names one: an AccountID of 7 becomes "7" there, but null in a start menu list.
      const list: CardList = {
        filterGroupID: other.FilterGroupID,
        filterIDs: state.subFilter,
        layout: other,
        codeGroupIds: state.codeGroup,
        accountID: isStartMenu(other.FilterGroupID) || !AccountID ? null : String(AccountID),
      };
      // The cards are built anew for each list, because its own layout decides which columns they
      // show.
      const cards = await processResultFromDetail(record, list);
      await LocalCache.saveFilterItem(cards, list, ZelkUtils.isServerUsable());
    }
  },
};
