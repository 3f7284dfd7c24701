import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';

export interface WarehouseDropdownDisplayProps {
  title: string;
  /** The number of chosen warehouses. */
  count: number;
  /** Gets the button, for the menu to stand beside. */
  onOpen: (anchor: Element) => void;
}

/** The button that says how many warehouses are chosen. */
export const WarehouseDropdownDisplay = ({ title, count, onOpen }: WarehouseDropdownDisplayProps) => (
  <button
    type="button"
    id="warehouse-dropdown"
    className="btn-secondary"
    aria-haspopup="dialog"
    onClick={(event) => onOpen(event.currentTarget)}
  >
    <Icon source="#icon-warehouse" />
    {title}: {count} {text('Label_Selected', 'Selected')}
    <Icon source="#icon-caret-down" />
  </button>
);
