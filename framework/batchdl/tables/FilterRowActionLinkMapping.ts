/*
 * Remembers one row action and link for each list; a later write for the same list replaces both.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { Table, write } from './table';

export const rowActions = new Table<{ FilterGroupId: string; RowAction: number; RowLink: string | null }>(
  'filter_layout_row_action_mapping',
  { FilterGroupId: 'id', RowAction: 'number', RowLink: 'text' },
  ['FilterGroupId'],
);

const NO_ROW_ACTION = -1;

/** What a tap on a list's row does. */
export const FilterRowActionLinkMapping = {
  addRowActionLinkMapping: (
    db: SqlDatabase,
    FilterGroupId: string,
    RowAction: number,
    RowLink: string | null,
  ): Promise<void> => write(db, rowActions.replacing([{ FilterGroupId, RowAction, RowLink }])),
  async getRowActionLinkMapping(
    db: SqlDatabase,
    FilterGroupId: string,
  ): Promise<{ rowAction: number; rowLink: string }> {
    const row = await rowActions.first(db, { FilterGroupId });
    // A list without a row gives -1 and an empty link, so callers need no check for undefined. A
    // stored action of 0 stays 0, because only null and undefined fall back.
    return { rowAction: row?.RowAction ?? NO_ROW_ACTION, rowLink: row?.RowLink ?? '' };
  },
};
