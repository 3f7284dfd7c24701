import type { StatusList } from '../../common/lists/cardText';
import { getFilterByConvertedColumnV2, sortByConvertedColumn } from '../../common/lists/sortKeys';
import type { FilterColumn } from '../../common/records/lists';
import type { EntityRecord } from '../../common/records/uploads';
import type { FilterListState, ListCard } from '../../stores/FilterListState';

/** A screen may give a column of statuses their names. */
type SortColumn = FilterColumn & { readonly statusList?: StatusList };

/** Sorts cards by the column and order that the list has chosen, by the text that each shows for it. */
export function sortCards(
  cards: readonly ListCard[],
  { layout, codeGroup, lastSortOptionList: { selectedSortBy, selectedSortOrderType } }: FilterListState,
  codesOfForm: Readonly<Record<string, readonly EntityRecord[]>>,
): readonly ListCard[] {
  const column: SortColumn | undefined = layout?.ColumnList.find(
    ({ ColumnName }) => ColumnName === selectedSortBy,
  );
  if (!column || selectedSortOrderType === 'None') return cards;
  const { ColumnName, FilterFieldType, CodeGroupID, Caption, statusList } = column;
  const codes = CodeGroupID ? (codesOfForm[CodeGroupID] ?? codeGroup[CodeGroupID]) : undefined;
  return sortByConvertedColumn(
    getFilterByConvertedColumnV2(cards, ColumnName, FilterFieldType, statusList, codes, Caption, CodeGroupID),
    selectedSortOrderType === 'Descending',
  );
}
