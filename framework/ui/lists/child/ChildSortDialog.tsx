/*
 * Offers the visible columns of a layout for sorting and writes the choice to the sort option of
 * the filter group, unless it equals the stored one.
 */
import { FilterListActionCreatorV2 } from '../../../actions/FilterListActionCreatorV2';
import { SortOrder } from '../../../common/constants';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { SortByDialog } from '../../kit/dialogs/SortByDialog';
import type { Sort } from './shownRows';

export interface ChildSortDialogProps {
  filterGroupId: string;
  layout: FilterLayoutResponse;
  sort: Sort;
  onClose: () => void;
}

/** Asks how a child list is to be sorted, and stores an answer that changes something. */
export function ChildSortDialog({ filterGroupId, layout, sort, onClose }: ChildSortDialogProps) {
  const storedOrder = sort.selectedSortOrderType ?? SortOrder.None;
  function store(chosen: string | null, order: SortOrder = storedOrder): void {
    // Without an order there is no sort column: choosing one but leaving None gives null here.
    const column = order === SortOrder.None ? null : chosen;
    if (column !== sort.selectedSortBy || order !== storedOrder)
      FilterListActionCreatorV2.setSortOption(filterGroupId, column, order);
  }
  // Hidden is read as a number: "1" drops the column, while "0" or a missing value keeps it.
  return (
    <SortByDialog
      layout={{ ColumnList: layout.ColumnList.filter(({ Hidden }) => !Number(Hidden)) }}
      selectedSortBy={sort.selectedSortBy}
      selectedSortOrderType={storedOrder}
      onOk={store}
      onClose={onClose}
    />
  );
}
