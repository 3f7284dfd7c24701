/*
 * Puts the header buttons, the list and the sort dialog together for one filter group. Header and
 * list do not talk to each other directly: both work on the store's state under the same
 * `filterGroupId`, and only a refresh goes through the list's model. A chosen order is sent to the
 * store as actions, and the list shows the result.
 */
import { useRef, useState } from 'react';
import { FilterListActionCreatorV2 } from '../../../actions/FilterListActionCreatorV2';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { FilterListStoreV2 } from '../../../stores/FilterListStoreV2';
import { SortByDialog } from '../../kit/dialogs/SortByDialog';
import { useStore } from '../../kit/follow';
import { useIsOnline } from '../../kit/useIsOnline';
import { ChildFilterHeaderButtons, type ChildFilterHeaderButtonsProps } from './ChildFilterHeaderButtons';
import { FilterListV2, type FilterListV2Props } from './FilterListV2';
import type { ListV2 } from './ListV2';

/**
 * The container needs the `ref` for itself, and it turns the list's own search off because the
 * header already has a search box.
 */
export type FilterListContainerProps = Omit<FilterListV2Props, 'ref' | 'disableSearch'> &
  Pick<ChildFilterHeaderButtonsProps, 'canCreate' | 'onAddClicked'>;

/** A `FilterListV2` under its row of tools, with the dialog that sorts it. */
export function FilterListContainer({ canCreate, onAddClicked, ...listProps }: FilterListContainerProps) {
  const { filterGroupId, disabled, title } = listProps;
  // Filled by the list once it is mounted and null until then, hence the optional call on refresh.
  const list = useRef<ListV2>(null);
  const [isSorting, setIsSorting] = useState(false);
  const {
    layout,
    content,
    filteredContent,
    lastSortOptionList: sort,
  } = useStore(FilterListStoreV2, (store) => store.currentState(filterGroupId));
  // Sorting is offered from two rows on, and only with its feature enabled. The dialog also waits
  // for the layout.
  return (
    <>
      <ChildFilterHeaderButtons
        {...{ filterGroupId, layout, title, disabled, canCreate, onAddClicked }}
        isOnline={useIsOnline()}
        canSort={IsFeatureEnabled('ChildFilterSortButton') && content.length > 1}
        onRefresh={() => void list.current?.refresh()}
        onSortClicked={() => setIsSorting(true)}
      />
      <FilterListV2 {...listProps} ref={list} disableSearch />
      {isSorting && layout && (
        <SortByDialog
          layout={layout}
          selectedSortBy={sort.selectedSortBy}
          selectedSortOrderType={sort.selectedSortOrderType ?? undefined}
          onClose={() => setIsSorting(false)}
          onOk={(column, order) => {
            // The choice is stored before the sort is asked for, and a missing order is stored as
            // null.
            setIsSorting(false);
            FilterListActionCreatorV2.setSortOption(filterGroupId, column, order ?? null);
            // Any search text makes it sort the hits rather than all rows.
            FilterListActionCreatorV2.sortBySelected(filterGroupId, null, filteredContent && '*');
          }}
        />
      )}
    </>
  );
}
