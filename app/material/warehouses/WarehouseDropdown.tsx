import './WarehouseDropdown.css';
import { Fragment, useState } from 'react';
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { WarehouseType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { CRMUserLocalStorage } from 'tavrin-common/common/storage/CRMUserLocalStorage';
import { WarehouseSettingsLocalStorage } from 'tavrin-common/common/storage/WarehouseSettingsLocalStorage';
import { MaterialStore, type OtherTechWarehouse } from 'tavrin-common/stores/MaterialStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { Checkbox } from 'tavrin-common/ui/kit/fields/Checkbox';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { OverlayLayer } from 'tavrin-common/ui/kit/popups/BodyLayer';
import { usePlaceBeside } from 'tavrin-common/ui/kit/popups/placeBeside';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { WarehouseOrderEditor } from './WarehouseOrderEditor';
import {
  checkBoxOf,
  chosenWarehouses,
  isAccessControlled,
  offeredWarehouses,
  WAREHOUSES,
  warehouseLabel,
} from './warehouses';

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
      {anchor && <WarehouseDropdownMenu anchor={anchor} onClose={() => setAnchor(undefined)} />}
    </>
  );
}

function WarehouseDropdownMenu({ anchor, onClose }: { anchor: Element; onClose: () => void }) {
  const place = usePlaceBeside(anchor, 'left');
  const [isOrdering, setIsOrdering] = useState(false);
  return (
    <OverlayLayer onCloseOverlay={onClose} label={title()} className="overflow-wrapper">
      <div className="overflow warehouse-menu" style={place}>
        {isOrdering ? (
          <WarehouseOrderEditor onCancel={() => setIsOrdering(false)} onApplied={onClose} />
        ) : (
          <CheckBoxes onSort={() => setIsOrdering(true)} />
        )}
      </div>
    </OverlayLayer>
  );
}

function CheckBoxes({ onSort }: { onSort: () => void }) {
  const isOnline = useIsOnline();
  const canSort =
    IsFeatureEnabled('DefineWarehouseListOrder') &&
    WarehouseSettingsLocalStorage.getWarehouseOrderedList().length > 1;
  return (
    <>
      {canSort && (
        <IconButton
          source="#icon-filter"
          className="warehouse-sort-button"
          label={text('Button_Sort', 'Sort')}
          onClick={onSort}
        />
      )}
      {offeredWarehouses().map((type) => {
        const { isTicked, isEditable } = checkBoxOf(type, isOnline);
        return (
          <Fragment key={type}>
            <Checkbox
              controlName={WAREHOUSES[type].box}
              label={warehouseLabel(type)}
              value={isTicked}
              disabled={!isEditable}
              onValueChange={(isChecked) => MaterialActionCreator.checkWarehouse(type, isChecked)}
            />
            {type === WarehouseType.OtherTechWarehouse && isTicked && (
              <Dropdown
                label={text('Label_Technician', 'Technician')}
                menuItems={MaterialStore.otherTechWhsList}
                selectedDropDownMenu={MaterialStore.otherTechWhsList.find(
                  ({ id }) => id === MaterialStore.otherWarehouseTechnicianID,
                )}
                onDropDownMenuItemSelected={chooseTechnician}
              />
            )}
          </Fragment>
        );
      })}
    </>
  );
}

function chooseTechnician({ id, value }: OtherTechWarehouse): void {
  if (isAccessControlled()) {
    MaterialActionCreator.setOtherWarehouseID(value);
    MaterialActionCreator.setOtherWarehouseTechnicianID(id);
  } else {
    MaterialStore.choose({
      otherWarehouseTechnicianID: id,
      warehouseIDs: { ...MaterialStore.warehouseIDs, otherWarehouseID: value },
    });
  }
}
