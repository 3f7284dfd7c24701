/*
 * Holds the tree of lists as parent and child pairs, which can be read downwards, upwards or
 * whole. Rows come back in the order in which they were written, and lookups ignore the letter
 * case of the IDs.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { Table, write } from './table';

export interface ChildFilterLayout {
  /** The empty GUID above the list at the top of a download. */
  ParentFilterGroupId: string;
  ChildFilterGroupId: string;
}

export const filterTree = new Table<ChildFilterLayout>(
  'filterlayout_childfilterlayout_mapping',
  { ParentFilterGroupId: 'id', ChildFilterGroupId: 'id' },
  ['ParentFilterGroupId', 'ChildFilterGroupId'],
);

/** Which lists are shown under which. */
export const FilterLayoutChildFilterLayoutMapping = {
  addFilterLayoutChildFilterMapping(
    db: SqlDatabase,
    ParentFilterGroupId: string,
    children: readonly string[],
  ): Promise<void> {
    const rows = children.map((ChildFilterGroupId) => ({ ParentFilterGroupId, ChildFilterGroupId }));
    return write(db, filterTree.replacing(rows));
  },
  getAllChildFilterLayoutMapping: (db: SqlDatabase): Promise<ChildFilterLayout[] | undefined> =>
    filterTree.find(db, {}),
  async getChildFilterLayoutMapping(
    db: SqlDatabase,
    ParentFilterGroupId: string,
  ): Promise<string[] | undefined> {
    const rows = await filterTree.find(db, { ParentFilterGroupId });
    return rows?.map(({ ChildFilterGroupId }) => ChildFilterGroupId);
  },
  // A list can stand under several parents; the pair written first answers. With A above C, then B
  // above C, the result is A; adding A above C again replaces that row with a newer one, and the
  // result becomes B.
  getParentFilterLayoutGroupId: async (
    db: SqlDatabase,
    ChildFilterGroupId: string,
  ): Promise<string | undefined> => (await filterTree.first(db, { ChildFilterGroupId }))?.ParentFilterGroupId,

  // This app uses nothing of what follows.
  isFilterLayoutHasChildMapping: (db: SqlDatabase, ParentFilterGroupId: string): Promise<boolean> =>
    filterTree.has(db, { ParentFilterGroupId }),
};
