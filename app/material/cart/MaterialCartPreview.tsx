/*
 * Shows an overlay below the header with the number of cart entries, the latest of them and the
 * ways on from there. The cart is read from MaterialStore during render; removing and saving go
 * through the model, while MaterialActionCreator closes the preview or opens the full cart. With
 * an empty cart the heading says 0, the list has no entries and the button to the full cart is
 * disabled.
 */
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { OverlayLayer } from 'tavrin-common/ui/kit/popups/BodyLayer';
import { useHeaderEnd } from 'tavrin-common/ui/kit/popups/useHeaderEnd';
import { text } from 'tavrin-common/ui/kit/text';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import type { MaterialModel } from '../MaterialModel';
import { getLineTypeDesc, joined, quantityText, shown, unitText } from '../materialTexts';
import { AddMaterialsButton } from './AddMaterialsButton';

/** A look into the cart from the header: how much it holds, and its last two entries. */
export function MaterialCartPreview({ model }: { model: MaterialModel }) {
  // The heading counts the whole array, while slice(-2) lists its end in cart order: of five
  // entries the fourth and fifth are shown, and a single entry is shown alone.
  const cart = MaterialStore.cartMaterials;
  const units = useCodes(AppCodeGroupIDs.kUnitCODE);
  // React writes a bare number for top as pixels, so a header that ends at 100 puts the preview at
  // 104.
  const top = useHeaderEnd() + 4;
  return (
    <OverlayLayer
      className="groupby-closing-layer"
      label={text('Label_MyCart', 'My Cart')}
      onCloseOverlay={() => MaterialActionCreator.showCartPreview(false)}
    >
      <div className="cart-preview" style={{ top }}>
        <h2>
          {cart.length} {text('Label_ItemInyYouBag', 'item/s in your bag')}
        </h2>
        <ul>
          {cart.slice(-2).map(({ ServiceLine: line = {}, Warehouse }) => (
            <li key={shown(line.PrimaryKey)}>
              <div>
                <b>
                  {shown(line.ProductNo)} · {quantityText(line.Qty)} {unitText(line.QtyBasicUnitCODE, units)}
                </b>
                <p>{joined(line.ProductName, line.SerialNumber)}</p>
                <p className="note">
                  {joined(getLineTypeDesc(line.LineType), Warehouse?.WarehouseIdentifier)}
                </p>
              </div>
              <button
                type="button"
                className="btn-tertiary"
                onClick={() => model.remove(shown(line.PrimaryKey))}
              >
                {text('Label_Remove', 'Remove')}
              </button>
            </li>
          ))}
        </ul>
        <div className="modal-buttonset">
          <button
            type="button"
            className="btn-secondary"
            disabled={!cart.length}
            onClick={() => MaterialActionCreator.showCart(true)}
          >
            {text('Button_ViewCart', 'View/Edit Cart')}
          </button>
          <AddMaterialsButton model={model} />
        </div>
      </div>
    </OverlayLayer>
  );
}
