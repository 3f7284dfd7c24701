/*
 * Shows the number of chosen warehouses on a button and, once that is tapped, the menu beside it.
 */
import './WarehouseDropdown.css';
import { useState } from 'react';
import { text } from 'tavrin-common/ui/kit/text';
import { WarehouseDropdownDisplay } from './WarehouseDropdownDisplay';
import { WarehouseDropdownMenu } from './WarehouseDropdownMenu';
import { chosenWarehouses } from './warehouses';

const title = (): string => text('Label_Warehouses', 'Warehouses');

/** Says in how many warehouses the search looks, and opens their choice. */
export function WarehouseDropdown() {
  // Serves as the open flag too: the tapped button is stored here, and undefined removes the menu
  // together with its state.
  const [anchor, setAnchor] = useState<Element>();
  return (
    <>
      <WarehouseDropdownDisplay title={title()} count={chosenWarehouses().length} onOpen={setAnchor} />
      {anchor && (
        <WarehouseDropdownMenu anchor={anchor} label={title()} onClose={() => setAnchor(undefined)} />
      )}
    </>
  );
}
