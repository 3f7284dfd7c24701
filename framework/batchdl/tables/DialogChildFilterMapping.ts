/*
 * Records which lists a detail form shows, one row for each pair of form table and list. Writing a
 * pair again replaces its row, and so changes the type, but pairs left out of a later call stay.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { Table, write } from './table';

/** A list that a detail form shows. */
export interface ChildFilter {
  FilterGroupId: string;
  /** 2: a browse list. */
  Type: number;
}

export const dialogChildFilters = new Table<ChildFilter & { MainTableId: string }>(
  'dialog_childfilter_mapping',
  { MainTableId: 'id', FilterGroupId: 'id', Type: 'number' },
  ['MainTableId', 'FilterGroupId'],
);

export const DialogChildFilterMapping = {
  addDialogChildFilterMapping(
    db: SqlDatabase,
    MainTableId: string,
    filters: readonly ChildFilter[],
  ): Promise<void> {
    // The table ID goes in last, so it wins over a field of that name in a filter.
    return write(db, dialogChildFilters.replacing(filters.map((filter) => ({ ...filter, MainTableId }))));
  },

  // This app uses nothing of what follows.
  getDialogChildFilterMapping: (db: SqlDatabase, MainTableId: string): Promise<ChildFilter[] | undefined> =>
    dialogChildFilters.find(db, { MainTableId }),
  isDialogHasChildFilterMapping: (db: SqlDatabase, MainTableId: string): Promise<boolean> =>
    dialogChildFilters.has(db, { MainTableId }),
};
