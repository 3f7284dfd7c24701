import { dispatch } from '../common/dispatch/CommonDispatcher';
import { type AssignmentSummary, LeftPanelLocalStorage } from '../common/storage/LeftPanelLocalStorage';
import { DetailStore } from '../stores/DetailStore';
import type { EditableColumns } from '../stores/detail/ChildLists';
import { EditableFilterStore, type RowReport } from '../stores/EditableFilterStore';
import { announce, type Outcome } from './announce';
import { type EditableTable, saveEditedRow } from './lists/editedRows';

/** Saves the edited rows one after another. A row leaves the store only once it is written. */
async function saveEditedRows(
  tableName: EditableTable,
  sends: boolean,
  assignment: AssignmentSummary | null,
): Promise<void> {
  const filterGroupId = DetailStore.getServiceAssignmentFilterGroupId() ?? '';
  const { layout, content = null } = DetailStore.getChildFilterLayoutAndContent(filterGroupId) ?? {};
  if (!layout) throw new Error('No editable list is shown');
  const list = { tableName, filterGroupId, layout, content, assignment };

  const next = () => EditableFilterStore.getUnwrittenItem();
  try {
    // The store is asked anew each time: what is typed during the save is saved with it.
    for (let item = next(); item; item = next()) {
      if (EditableFilterStore.isItemsContainsError())
        throw new Error('A wrong value was typed during the save');
      await saveEditedRow(list, item, sends);
      EditableFilterStore.setWritten(item);
    }
  } catch (error) {
    EditableFilterStore.deleteWrittenItems();
    throw error;
  }
}

/** The child list whose rows are typed into. `EditableFilterStore` holds the entries until they are saved. */
export const EditableFilterActionCreator = {
  /** Makes a list the one that can be typed into, in these columns. */
  setEditableFilterParams: (filterGroupId: string, editableColumn: EditableColumns | null): void =>
    dispatch('REGISTER_EDITABLE_LIST', { filterGroupId, editableColumn }),
  onEditableFilterRemoved: (filterGroupId: string): void =>
    dispatch('REMOVE_EDITABLE_LIST', { filterGroupId }),
  onListItemChanged: (report: RowReport): void => dispatch('ON_LIST_ITEM_CHANGED', report),
  /** Asks the editable lists to read their rows again. */
  refreshList: (): void => dispatch('REFRESH_LIST'),

  /**
   * Saves the edited rows as changes of that table: with `isForCache` until the next sync point, otherwise queued at once.
   * Rows that could not be written stay in the store.
   */
  saveEditableFilterItems: (
    tableName: EditableTable,
    isForCache: boolean,
    assignment = LeftPanelLocalStorage.serviceAssignmentData.get(),
  ): Promise<Outcome> =>
    announce(
      'EditableFilterActionCreator - saveEditableFilterItems',
      () => saveEditedRows(tableName, !isForCache, assignment),
      () => dispatch('UPDATING_ITEMS_DONE'),
      (error) => dispatch('UPDATE_ENTITY_FAILED', { error }),
    ),
};
