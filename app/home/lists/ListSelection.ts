import { tableOfRow } from 'tavrin-common/common/lists/tableOfRow';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { FilterListStore } from 'tavrin-common/stores/FilterListStore';
import { type OpenRecord, readOpenRecord } from '../../detail/OpenRecord';

/** The selected row of a list, and the record that it opens. */
export interface ListSelection {
  readonly layout: FilterLayoutResponse;
  readonly row: FilterRow;
  readonly primaryKey: string;
  readonly mainTableId: string | undefined;
}

/** Reads the form of the selected row as the record that a save takes. */
export function readSelectedRecord(
  { layout, row, primaryKey, mainTableId = '' }: ListSelection,
  filterGroupId?: string,
): OpenRecord | undefined {
  return readOpenRecord(
    { mainTableId, primaryKey, filterGroupId, rowLink: layout.RowLink ?? undefined },
    { areFieldsReadOnly: false, hasNotebookField: false, isLoaded: true },
    { Layout: layout, Content: { MainTableID: layout.MainTableID, FilterRow: [row] } },
  );
}

/** Reads what the list has stored as its selection. */
export function readSelection(
  filterGroupId: string,
  mainTableId: string | undefined,
): ListSelection | undefined {
  const layout = FilterListStore.getLayout(filterGroupId);
  // The server may write the key otherwise than the device, which has made it: the record stays the same.
  const primaryKey = FilterSelectedItemLocalStorage.primaryKey(filterGroupId).get()?.toUpperCase();
  const row = FilterSelectedItemLocalStorage.row(filterGroupId).get() as FilterRow | null;
  if (!layout || !primaryKey || !row) return undefined;
  return { layout, row, primaryKey, mainTableId: tableOfRow(mainTableId, layout, row) };
}
