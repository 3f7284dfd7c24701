/*
 * Keeps the search text and the visibility of the search bar for every list in one stored record.
 * Reads and writes both upper-case the id, and each change writes the whole record back.
 */
import { storedJson } from './LocalStore';

export interface FilterSearch {
  readonly searchString: string;
  readonly searchBarVisible: boolean;
}

const NOT_SEARCHED: FilterSearch = { searchString: '', searchBarVisible: false };
const searches = storedJson<Readonly<Record<string, FilterSearch>>>('FILTER_SEARCH_STORAGE', {});

const get = (id: string | null | undefined): FilterSearch =>
  searches.get()[id?.toUpperCase() ?? ''] ?? NOT_SEARCHED;

/** What is searched for in each list, by the id of its filter group or screen. */
export const FilterSearchLocalStorage = {
  get,
  update(id: string | null | undefined, changes: Partial<FilterSearch>): void {
    // Fields left out of `changes` keep their value; without an id nothing is stored, while a read
    // gives the default.
    if (id) searches.set({ ...searches.get(), [id.toUpperCase()]: { ...get(id), ...changes } });
  },
  clear(id: string): void {
    const { [id.toUpperCase()]: _, ...others } = searches.get();
    searches.set(others);
  },
  clearStorage: searches.clear,
};
