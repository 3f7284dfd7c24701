/*
 * Renders one menu entry as an option button that hands the whole entry back when clicked. The
 * entry without a row, which empties the field, is never marked as selected, even if its value
 * equals that of the field.
 */
import { EntryText } from '../../kit/fields/Dropdown';
import type { BrowseEntry } from '../../kit/fields/fieldTypes';
import { Icon } from '../../kit/icons/Icon';
import { isSameKey } from '../recordValues';

export interface DropdownMenuItemProps {
  menuItem: BrowseEntry;
  selectedValue?: unknown;
  onDropDownMenuItemSelected: (entry: BrowseEntry) => void;
}

/** One entry of a browse field's menu. */
export const DropdownMenuItem = ({
  menuItem,
  selectedValue,
  onDropDownMenuItemSelected,
}: DropdownMenuItemProps) => (
  <button
    type="button"
    role="option"
    data-row=""
    aria-selected={Boolean(menuItem.item) && isSameKey(menuItem.value, selectedValue)}
    onClick={() => onDropDownMenuItemSelected(menuItem)}
  >
    <EntryText entry={menuItem} />
    <Icon source="#icon-check" />
  </button>
);
