/*
 * Notes for each child list, under its parent, whether it is for browsing. The numeric type is
 * reduced to a flag on writing, so the type itself cannot be read back from here.
 */
import type { SqlDatabase } from 'platform/sql/database';
import type { ChildFilter } from './DialogChildFilterMapping';
import { Table, write } from './table';

export const filterTypes = new Table<{
  ParentFilterGroupId: string;
  FilterGroupId: string;
  IsFilterBrowse: boolean;
}>('filter_type_mapping', { ParentFilterGroupId: 'id', FilterGroupId: 'id', IsFilterBrowse: 'flag' }, [
  'ParentFilterGroupId',
  'FilterGroupId',
]);

const BROWSE = 2;

/** Which child lists are for browsing. */
export const FilterTypeMapping = {
  addFilterTypeMapping(
    db: SqlDatabase,
    ParentFilterGroupId: string,
    children: readonly ChildFilter[],
  ): Promise<void> {
    // A child of type 2 is stored with true, one of type 1 with false. The comparison is strict,
    // so a type that came as text would give false too.
    const rows = children.map(({ FilterGroupId, Type }) => ({
      ParentFilterGroupId,
      FilterGroupId,
      IsFilterBrowse: Type === BROWSE,
    }));
    return write(db, filterTypes.replacing(rows));
  },

  // This app uses nothing of what follows.
  isFilterForBrowse: (
    db: SqlDatabase,
    ParentFilterGroupId: string,
    FilterGroupId: string,
  ): Promise<boolean> => filterTypes.has(db, { ParentFilterGroupId, FilterGroupId, IsFilterBrowse: true }),
};
