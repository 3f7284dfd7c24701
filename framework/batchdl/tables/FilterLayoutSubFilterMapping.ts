import type { SqlDatabase } from 'platform/sql/database';
import type { FilterGroupMetadata } from '../../common/records/lists';
import { Table, write } from './table';

export const filterMetadata = new Table<{ FilterGroupId: string; MainTableId: string; HasPaging: boolean }>(
  'filterlayout_mapping',
  { FilterGroupId: 'id', MainTableId: 'id', HasPaging: 'flag' },
  ['FilterGroupId'],
);
export const subFilters = new Table<{ FilterGroupId: string; FilterId: string }>(
  'filterlayout_subfilter_mapping',
  { FilterGroupId: 'id', FilterId: 'id' },
  ['FilterGroupId', 'FilterId'],
);

/** A list's main table, its filters, and whether it comes in pages. */
export const FilterLayoutSubFilterMapping = {
  /** Stores nothing and fails when the list's metadata is there already. */
  addFilterMetadataMapping(db: SqlDatabase, metadata: FilterGroupMetadata): Promise<void> {
    const { FilterGroupID: FilterGroupId, MainTableID: MainTableId, UsePaging, SubFilterList } = metadata;
    const filters = SubFilterList.map(({ FilterID }) => ({ FilterGroupId, FilterId: FilterID }));
    const HasPaging = Number(UsePaging) === 1; // some servers send it as text
    return write(
      db,
      filterMetadata.inserting([{ FilterGroupId, MainTableId, HasPaging }]),
      subFilters.replacing(filters),
    );
  },
  /** Gives a list's filters, the one stored last first. */
  async getSubFilterLayoutMapping(db: SqlDatabase, FilterGroupId: string): Promise<string[] | undefined> {
    const rows = await subFilters.find(db, { FilterGroupId }, { isNewestFirst: true });
    return rows?.map(({ FilterId }) => FilterId);
  },
  isFilterLayoutHasPaging: (db: SqlDatabase, FilterGroupId: string): Promise<boolean> =>
    filterMetadata.has(db, { FilterGroupId, HasPaging: true }),

  // This app uses nothing of what follows.
  isFilterLayoutHasSubMapping: (db: SqlDatabase, FilterGroupId: string): Promise<boolean> =>
    subFilters.has(db, { FilterGroupId }),
  hasFilterLayout: (db: SqlDatabase, FilterGroupId: string): Promise<boolean> =>
    filterMetadata.has(db, { FilterGroupId }),
};
