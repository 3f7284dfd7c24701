/*
 * Lets the technician select a warehouse and move it up or down in a list. The moves change only a
 * draft in local state, so Cancel has nothing to undo. Apply stores the draft, refreshes the
 * material view and tells the parent.
 */
import { useState } from 'react';
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import type { WarehouseType } from 'tavrin-common/common/constants';
import { WarehouseSettingsLocalStorage } from 'tavrin-common/common/storage/WarehouseSettingsLocalStorage';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { warehouseLabel } from './warehouses';

const TOAST_MS = 3500;

/** Puts the warehouses into the technician's own order. Nothing is kept before Apply. */
export function WarehouseOrderEditor({
  onCancel,
  onApplied,
}: {
  onCancel: () => void;
  onApplied: () => void;
}) {
  // Read from the store once, when the editor opens; later redraws keep the draft instead of
  // starting over.
  const [order, setOrder] = useState(() => MaterialStore.getOrderedWarehouses());
  const [selected, setSelected] = useState<WarehouseType>();

  function move(by: -1 | 1): void {
    // The arrows can be tapped before a warehouse is selected, and then do nothing.
    if (selected === undefined) return;
    const at = order.indexOf(selected);
    const neighbour = order[at + by];
    // Swaps two neighbours: with B selected in [A, B, C], a move by -1 puts A at 1 and B at 0,
    // which gives [B, A, C]. At either end the neighbour is undefined and the order stays. Each
    // with() returns a copy, so the array that came from the store is not changed.
    if (neighbour !== undefined) setOrder(order.with(at, neighbour).with(at + by, selected));
  }
  function apply(): void {
    // The order is stored before the view is refreshed. onApplied comes last, because it closes
    // the popup and this editor with it.
    WarehouseSettingsLocalStorage.updateWarehouseOrder(order);
    ToastActionCreator.displayToast(
      text('TransactionStatus_SavedOrder', 'Sorting order saved successfully'),
      TOAST_MS,
    );
    MaterialActionCreator.refreshMaterialView();
    onApplied();
  }

  return (
    <div className="warehouse-order">
      <div>
        {order.map((type) => (
          <button
            key={type}
            type="button"
            className={type === selected ? 'warehouse-label selected' : 'warehouse-label'}
            aria-pressed={type === selected}
            onClick={() => setSelected(type)}
          >
            {warehouseLabel(type)}
          </button>
        ))}
      </div>
      <div>
        <IconButton
          source="#icon-up-arrow"
          label={text('Label_MoveUp', 'Move up')}
          onClick={() => move(-1)}
        />
        <IconButton
          source="#icon-down-arrow"
          label={text('Label_MoveDown', 'Move down')}
          onClick={() => move(1)}
        />
      </div>
      <footer>
        <button type="button" className="btn-secondary" onClick={onCancel}>
          {text('Label_Cancel', 'CANCEL')}
        </button>
        <button type="button" className="btn-primary" onClick={apply}>
          {text('Label_Apply', 'APPLY')}
        </button>
      </footer>
    </div>
  );
}
