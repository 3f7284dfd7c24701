/*
 * Supplies the plans by which downloadContent reads the top list: every row, the chosen rows, or
 * the chosen rows for one account. The plans differ in what is asked for, which rows are stored
 * and what is handed to child lists; paging and storing happen in contentPages.
 */
import { startOfToday } from '../../services/filterlists/contentRequest';
import { BatchDlDB } from '../BatchDlDB';
import type { ContentEntry } from '../tables/ContentDLQueue';
import { ASSIGNMENT_ELEMENT } from '../tables/FilterLayoutColumnMapping';
import { type ContentPlan, codeOf, downloadContent, firstPage } from './contentPages';

/**
 * In a paged list, 70 rows come as 30, 30 and 10, and the short page ends the reading.
 */
export const CHOSEN_PAGE_SIZE = 30;

const chosenRows = (usesCodeId?: boolean): ContentPlan => ({
  request: () => firstPage(true, CHOSEN_PAGE_SIZE),
  params: { P8: startOfToday() },
  keepsChosenOnly: true,
  storedRows: BatchDlDB.getAllDistinctRowPrimaryKeys,
  subKey: ({ SpecialColumns }) => SpecialColumns[ASSIGNMENT_ELEMENT]?.toString(),
  // Later spreads win: today's P8 replaces one from the row, and CodeID joins only if usesCodeId
  // is true.
  paramsToPass: (row) => ({ ...row.ChildFilterParameters, P8: startOfToday(), ...codeOf(row, usesCodeId) }),
});

/** Downloads one filter of the list at the top of the tree. */
export const FilterContentExecutor = {
  /** Follows all its rows. */
  executeItem: (entry: ContentEntry): Promise<void> =>
    downloadContent(entry, {
      request: () => firstPage(true, 100),
      storedRows: BatchDlDB.getAllDistinctRowPrimaryKeys,
      paramsToPass: (row) => row.ChildFilterParameters,
    }),

  /** Follows the rows that were chosen. */
  executeItemFilteredAssignments: (entry: ContentEntry, usesCodeId?: boolean): Promise<void> =>
    downloadContent(entry, chosenRows(usesCodeId)),

  /** Follows the chosen rows of a list of one account. */
  executeItemAccountMenu: (
    entry: ContentEntry,
    usesCodeId?: boolean,
    accountId?: string,
    dateRangeCode?: string,
  ): Promise<void> =>
    downloadContent(entry, {
      ...chosenRows(usesCodeId),
      // Must follow the spread, whose own request it replaces.
      request: (isPaging) => ({ ...firstPage(isPaging, CHOSEN_PAGE_SIZE), accountId, dateRangeCode }),
      alwaysFetched: 'SalesStatistics',
    }),
};
