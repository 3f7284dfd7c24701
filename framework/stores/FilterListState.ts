import type { SortOrder } from '../common/constants';
import type { CardViewItem, FilterGroupMetadata, FilterLayoutResponse } from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';

/** `Page` is the server's page that a row came with. */
export type ListCard = CardViewItem & { readonly Page?: number | string };

/** What is known of one list. */
export class FilterListState {
  layout: FilterLayoutResponse | null = null;
  subFilter: FilterGroupMetadata | null = null;
  codeGroup: Readonly<Record<string, readonly EntityRecord[]>> = {};
  /** The id of the list whose rows are accepted. */
  selectedFilterGroupID: string | null = null;
  selectedSubFilter: string | null = null;
  selectedItem: ListCard | null = null;
  /** The account or code that the rows belong to. */
  parentId: string | null = null;

  /** All cards that have been received. */
  content: readonly ListCard[] = [];
  displayedContent: readonly ListCard[] = [];
  /** The cards that match the search. Null: nothing is searched for. */
  filteredContent: readonly ListCard[] | null = null;
  /** What the user may do with each row, as bits by primary key. */
  accessRights: Readonly<Record<string, number>> = {};

  errorMessage = '';
  fetching = false;
  /** The next page is on its way. */
  loadMore = false;
  currentPage: number | string = 1;
  hasNextPage = false;
  isEndOfContent = false;
  lastSortOptionList: { selectedSortBy: string | null; selectedSortOrderType: SortOrder | null } = {
    selectedSortBy: null,
    selectedSortOrderType: null,
  };

  appendContent(rows: readonly ListCard[]): void {
    this.content = [...this.content, ...rows];
  }
  appendDisplayContent(rows: readonly ListCard[]): void {
    this.displayedContent = [...this.displayedContent, ...rows];
  }
}
