/*
 * Asks for the warehouses of other technicians when it appears, and offers what the store then
 * lists in a dropdown. The selected entry is found by the technician's id, while a choice stores
 * that id and the warehouse behind it.
 */
import { useEffect } from 'react';
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { CRMUserLocalStorage } from 'tavrin-common/common/storage/CRMUserLocalStorage';
import { MaterialStore, type OtherTechWarehouse } from 'tavrin-common/stores/MaterialStore';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { text } from 'tavrin-common/ui/kit/text';
import { isAccessControlled } from './warehouses';

/** The choice of the colleague in whose warehouse the search looks. */
export function TechnicianChoice({ onChosen }: { onChosen?: () => void }) {
  useEffect(() => {
    const technicians = CRMUserLocalStorage.techniciansInOwnOrgAndChildUnits.get();
    void MaterialActionCreator.getOtherTechWarehouse(technicians);
  }, []);
  return (
    <Dropdown
      label={text('Label_Technician', 'Technician')}
      menuItems={MaterialStore.otherTechWhsList}
      selectedDropDownMenu={MaterialStore.otherTechWhsList.find(
        ({ id }) => id === MaterialStore.otherWarehouseTechnicianID,
      )}
      onDropDownMenuItemSelected={(technician) => {
        // The store is updated first, so onChosen already finds the new technician there.
        choose(technician);
        onChosen?.();
      }}
    />
  );
}

function choose({ id, value }: OtherTechWarehouse): void {
  if (isAccessControlled()) {
    MaterialActionCreator.setOtherWarehouseID(value);
    MaterialActionCreator.setOtherWarehouseTechnicianID(id);
  } else {
    // Both values go in by one call, and the spread keeps the IDs of the other warehouses, which a
    // bare object would drop.
    MaterialStore.choose({
      otherWarehouseTechnicianID: id,
      warehouseIDs: { ...MaterialStore.warehouseIDs, otherWarehouseID: value },
    });
  }
}
