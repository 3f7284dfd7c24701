import { StringUtils } from '../../../common/utils/StringUtils';
import { FilterListStore } from '../../../stores/FilterListStore';

/** The id of the list's sub-filter that was chosen last, else of its first. The store has one choice for all lists. */
export function currentSubFilterId(filterGroupId: string): string | undefined {
  const { subFilterId } = FilterListStore.getSubFilterData();
  const subFilters = FilterListStore.getSubFilterList(filterGroupId) ?? [];
  const chosen = subFilters.find(({ FilterID }) => StringUtils.equalsIgnoreCase(FilterID, subFilterId));
  return (chosen ?? subFilters[0])?.FilterID;
}
