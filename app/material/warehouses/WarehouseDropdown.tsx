import './WarehouseDropdown.css';
import { useState } from 'react';
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { CRMUserLocalStorage } from 'tavrin-common/common/storage/CRMUserLocalStorage';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { WarehouseDropdownMenu } from './WarehouseDropdownMenu';
import { chosenWarehouses } from './warehouses';

const title = (): string => text('Label_Warehouses', 'Warehouses');

/** Says in how many warehouses the search looks, and opens their choice. */
export function WarehouseDropdown() {
  const [anchor, setAnchor] = useState<Element>();
  return (
    <>
      <button
        type="button"
        id="warehouse-dropdown"
        className="btn-secondary"
        title={title()}
        aria-haspopup="dialog"
        onClick={(event) => {
          setAnchor(event.currentTarget);
          void MaterialActionCreator.getOtherTechWarehouse(
            CRMUserLocalStorage.techniciansInOwnOrgAndChildUnits.get(),
          );
        }}
      >
        <Icon source="#icon-warehouse" />
        {chosenWarehouses().length} {text('Label_Selected', 'Selected')}
        <Icon source="#icon-caret-down" />
      </button>
      {anchor && (
        <WarehouseDropdownMenu anchor={anchor} label={title()} onClose={() => setAnchor(undefined)} />
      )}
    </>
  );
}
