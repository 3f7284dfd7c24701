/*
 * Shows a popup with one of two views: check boxes that choose the warehouses to search, or the
 * editor of their order. Ticks go straight to the action creator, whereas a new order waits for
 * Apply. Cancel in the editor leads back to the check boxes, but Apply closes the whole popup.
 */
import { Fragment, useState } from 'react';
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { WarehouseType } from 'tavrin-common/common/constants';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { Checkbox } from 'tavrin-common/ui/kit/fields/Checkbox';
import { FieldHelperMessage } from 'tavrin-common/ui/kit/notices/FieldHelperMessage';
import { PopupBeside } from 'tavrin-common/ui/kit/popups/PopupBeside';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { TechnicianChoice } from './TechnicianChoice';
import { WarehouseOrderEditor } from './WarehouseOrderEditor';
import { checkBoxOf, isSearchedOnline, offeredWarehouses, WAREHOUSES, warehouseLabel } from './warehouses';

/** The choice of warehouses, and the editor of their order. */
export function WarehouseDropdownMenu({
  anchor,
  label,
  onClose,
}: {
  anchor: Element;
  label: string;
  onClose: () => void;
}) {
  // Lives only as long as the popup, so the menu opens with the check boxes each time.
  const [isOrdering, setIsOrdering] = useState(false);
  return (
    <PopupBeside anchor={anchor} label={label} className="warehouse-menu" onClose={onClose}>
      {isOrdering ? (
        <WarehouseOrderEditor onCancel={() => setIsOrdering(false)} onApplied={onClose} />
      ) : (
        <CheckBoxes onSort={() => setIsOrdering(true)} />
      )}
    </PopupBeside>
  );
}

function CheckBoxes({ onSort }: { onSort: () => void }) {
  const isOnline = useIsServerUsable();
  // With fewer than two warehouses there is nothing to sort, so the button stays away even when
  // the feature is on.
  const canSort =
    IsFeatureEnabled('DefineWarehouseListOrder') && MaterialStore.getOrderedWarehouses().length > 1;
  const offered = offeredWarehouses();
  // The hint needs both: no usable server, and at least one offered kind that only the server can
  // search.
  const isAnyAway = !isOnline && offered.some(isSearchedOnline);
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
      {offered.map((type) => {
        // Without a server, a kind that needs one shows as unticked and disabled even if the store
        // still holds its tick. The choice of technician below follows isTicked, so it disappears
        // as well.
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
            {type === WarehouseType.OtherTechWarehouse && isTicked && <TechnicianChoice />}
          </Fragment>
        );
      })}
      {isAnyAway && (
        <FieldHelperMessage
          type="info"
          message={noConnectionText(text('Label_WarehousesOnlyOnline', 'The others can be searched later.'))}
        />
      )}
    </>
  );
}
