/*
 * Shows the sub-filters of one filter group as a picker and writes the choice to the store. It
 * holds no choice of its own: each render works out the current id from the store.
 */
import './SubFilterList.css';
import { useEffect } from 'react';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { FilterSelectedItemLocalStorage } from '../../../common/storage/FilterSelectedItemLocalStorage';
import { FilterListStore } from '../../../stores/FilterListStore';
import { useStore } from '../../kit/follow';
import { SubFilterChoice } from './SubFilterChoice';
import { currentSubFilterId } from './subFilters';

export interface SubFilterListProps {
  filterGroupId: string;
  visibleView?: 'list' | 'detail';
}

/** Chooses among the sub-filters of a list. The screen hears of the choice from the store, and reads the rows again. */
export function SubFilterList({ filterGroupId, visibleView }: SubFilterListProps) {
  const subFilters = useStore(FilterListStore, (store) => store.getSubFilterList(filterGroupId)) ?? [];

  const firstId = subFilters[0]?.FilterID;
  // The picker shows the first sub-filter without recording it, so with this feature on it is
  // written to the store. `firstId` is a dependency because the list may arrive after the first
  // render.
  useEffect(() => {
    const isChosen = Object.keys(FilterListStore.getSubFilterData()).length > 0;
    if (firstId && !isChosen && IsFeatureEnabled('TimeLogSummaryScreen'))
      FilterListStore.setCurrentSubfilter({ filterGroupId, subFilterId: firstId });
  }, [filterGroupId, firstId]);

  function choose(subFilterId: string): void {
    // Comes before the store call, so that whatever reacts to the new sub-filter finds the group's
    // stored item already cleared.
    FilterSelectedItemLocalStorage.clear(filterGroupId);
    FilterListStore.setCurrentSubfilter({ filterGroupId, subFilterId });
  }
  // Stands below the hooks, which must run on every render; the effect above therefore works in
  // the detail view too.
  if (visibleView === 'detail' || !subFilters.length) return null;
  return (
    <div className="sub-filter-list">
      <SubFilterChoice
        choices={subFilters.map(({ FilterID, Description }) => ({ id: FilterID, name: Description }))}
        chosenId={currentSubFilterId(filterGroupId)}
        onChoose={choose}
      />
    </div>
  );
}
