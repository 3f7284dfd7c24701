/*
 * Draws the row of tools above a list and reports each press to the owner together with the list's
 * id and layout; it loads and sorts nothing itself. The sort order comes from the store, so the
 * icon follows a change made elsewhere. The classic look has its search box in place all the time,
 * while the modern one swaps a search button for the box and back.
 */
import './FilterListV2.css';
import { useState } from 'react';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { StringUtils } from '../../../common/utils/StringUtils';
import { FilterListStoreV2 } from '../../../stores/FilterListStoreV2';
import { IconButton } from '../../kit/buttons/IconButton';
import { useStore } from '../../kit/follow';
import { useLook } from '../../kit/layout/UISwitcher';
import { text } from '../../kit/text';
import { currentTabName } from '../currentTabName';
import { FilterSearchBox } from './FilterSearchBox';

interface OfList {
  filterGroupId: string;
  layout: FilterLayoutResponse | null;
}
export interface ChildFilterHeaderButtonsProps extends OfList {
  /** Stands in the search box; by default the name of the open tab. */
  title?: string;
  /**
   * A handler that is left out does not hide its button: the press then does nothing. Visibility
   * goes by `canCreate`, `canSort` and `isOnline`.
   */
  onAddClicked?: (list: OfList) => void;
  onRefresh?: (list: OfList) => void;
  onSortClicked?: (list: OfList) => void;
  disabled?: boolean;
  canCreate?: boolean;
  canSort?: boolean;
  isOnline?: boolean;
}

/** Search, refresh, add and sort above a `FilterListV2`. The modern look shows its search box only on demand. */
export function ChildFilterHeaderButtons(props: ChildFilterHeaderButtonsProps) {
  const { filterGroupId, layout, disabled } = props;
  // Counts in the modern look only. The search button sets it, and leaving the box sets it again
  // by the text inside: with "abc" the box stays, with blanks alone the button returns.
  const [isSearchVisible, setIsSearchVisible] = useState(false);
  const isModern = useLook() === 'modern';
  const order = useStore(
    FilterListStoreV2,
    (store) => store.currentState(filterGroupId).lastSortOptionList.selectedSortOrderType,
  );
  const button = (icon: string, label: string, run: ((list: OfList) => void) | undefined) => (
    <IconButton
      name={`button-${icon}`}
      source={`#icon-${icon}`}
      className="btn-actions"
      label={label}
      isDisabled={disabled}
      onClick={() => run?.({ filterGroupId, layout })}
    />
  );
  // Built once and placed below in one of two spots: before the add button in the modern look,
  // after it in the classic one. It is left out when disabled or offline, whereas the add and sort
  // buttons stay and are merely disabled.
  const refresh =
    !disabled && props.isOnline && button('refresh', text('Button_Refresh', 'Refresh'), props.onRefresh);

  return (
    <div className="child-filter-header">
      {isModern && !isSearchVisible ? (
        <IconButton
          source="#icon-search"
          label={text('Label_Search', 'Search')}
          onClick={() => setIsSearchVisible(true)}
        />
      ) : (
        <FilterSearchBox
          filterGroupId={filterGroupId}
          title={props.title ?? currentTabName()}
          disabled={disabled}
          hasFocus={isModern}
          onBlur={(shown) => setIsSearchVisible(!StringUtils.isNullOrEmptyOrNULLString(shown.trim()))}
        />
      )}
      {isModern && refresh}
      {props.canCreate && button('add', text('Button_Add', 'Add'), props.onAddClicked)}
      {!isModern && refresh}
      {props.canSort &&
        button(
          order === 'Descending' ? 'sort-down' : 'sort-up',
          text('Button_Sort', 'Sort'),
          props.onSortClicked,
        )}
    </div>
  );
}
