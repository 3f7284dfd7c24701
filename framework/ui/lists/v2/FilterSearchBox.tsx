/*
 * A search box for one list, which keeps the typed text in its own state and leaves the hits to
 * the action creator. Each text change that the field reports updates that state and starts a
 * search for the group. The list can also empty the box through the store's reset event, and this
 * takes the same path with an empty text.
 */
import { useEffect, useState } from 'react';
import { FilterListActionCreatorV2 } from '../../../actions/FilterListActionCreatorV2';
import { FilterUtils } from '../../../common/lists/FilterUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { FilterListStoreV2 } from '../../../stores/FilterListStoreV2';
import { TYPING_DELAY_MS } from '../../kit/fields/useDelayedChange';
import { listen } from '../../kit/follow';
import { SearchField } from '../../kit/search/SearchField';

export interface FilterSearchBoxProps {
  filterGroupId: string;
  title?: string | null;
  disabled?: boolean;
  hasFocus?: boolean;
  /** Gets the text that the box shows when it is left. */
  onBlur?: (text: string) => void;
}

function search(filterGroupId: string, wanted: string): void {
  // Only an empty text clears the results; a single blank still counts as something to look for.
  if (wanted) void FilterListActionCreatorV2.getFilterResultsFromDB(wanted, filterGroupId);
  else FilterListActionCreatorV2.clearFilterResults(filterGroupId);
}

/** Searches the rows that a list of `FilterListStoreV2` has received. */
export function FilterSearchBox({ filterGroupId, title, disabled, hasFocus, onBlur }: FilterSearchBoxProps) {
  const [typed, setTyped] = useState('');
  useEffect(
    () =>
      listen(FilterListStoreV2, {
        RESET_SEARCH_BAR: (list) => {
          // The event may concern another list, and the ids may differ in case, so they are
          // compared without regard to it.
          if (!StringUtils.equalsIgnoreCase(list.filterGroupId, filterGroupId)) return;
          setTyped('');
          search(filterGroupId, '');
        },
      }),
    [filterGroupId],
  );
  return (
    <SearchField
      text={typed}
      placeholder={title ? FilterUtils.getPlaceholderFromLayout(null, title, true) : undefined}
      hasFocus={hasFocus}
      delayMs={TYPING_DELAY_MS}
      inputAttributes={{ disabled }}
      onBlur={onBlur}
      onTextChange={(wanted) => {
        setTyped(wanted);
        search(filterGroupId, wanted);
      }}
    />
  );
}
