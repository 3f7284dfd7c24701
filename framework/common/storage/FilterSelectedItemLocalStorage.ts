/*
 * Keeps two entries for each filter group, the selected row's key as text and the row itself as
 * JSON, which are cleared together, for one group or for all.
 */
import type { EntityRecord } from '../records/uploads';
import { LocalStore, storedById, storedJson, storedText } from './LocalStore';

const KEY_PREFIX = 'KEY_FILTER_SELECTED_ITEM_STORAGE_';
const ROW_PREFIX = 'KEY_FILTER_SELECTED_ITEM_DATA_STORAGE_';

/** The selected row of each list, by the id of its filter group. */
export const FilterSelectedItemLocalStorage = {
  primaryKey: storedById(KEY_PREFIX, (key) => storedText(key)),
  row: storedById(ROW_PREFIX, (key) => storedJson<EntityRecord | null>(key, null)),
  clear(filterGroupId: string): void {
    this.primaryKey(filterGroupId).clear();
    this.row(filterGroupId).clear();
  },
  clearAll(): void {
    // Neither prefix begins with the other, so each needs a call of its own.
    LocalStore.removeAll(KEY_PREFIX);
    LocalStore.removeAll(ROW_PREFIX);
  },
};
