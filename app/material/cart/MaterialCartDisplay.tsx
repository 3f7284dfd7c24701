/*
 * Renders the cart held in MaterialStore as a paged grid whose rows offer an editable quantity, a
 * remove button and an item menu. The rows come from model.cartPage, the total and the page number
 * from the store, and the page size from model.state. Quantity changes go straight to the store,
 * while removing and saving go through the model. An entry that the model marks as refused gets
 * the focus here.
 */
import { useEffect, useRef } from 'react';
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import { ItemMenu } from '../ItemMenu';
import { MaterialGrid } from '../MaterialGrid';
import type { MaterialModel } from '../MaterialModel';
import { getLineTypeDesc, joined, shown, unitText } from '../materialTexts';
import { QuantityBox } from '../QuantityBox';
import { StockCell } from '../StockCell';
import { AddMaterialsButton } from './AddMaterialsButton';

/** The whole cart, with its quantities open for a last change. */
export function MaterialCartDisplay({ model }: { model: MaterialModel }) {
  const units = useCodes(AppCodeGroupIDs.kUnitCODE);
  const isOnline = useIsServerUsable();
  // Counts the whole cart and not just the page on show, so it serves the heading, the pager and
  // the test for an empty cart. At 0 the hint and the grid are left out, and the heading and the
  // buttons remain.
  const count = MaterialStore.cartMaterials.length;
  const { refusedEntry } = model.state;
  const container = useRef<HTMLDivElement>(null);
  // Runs after the rows are in the document, and again when refusedEntry changes, so ordinary
  // renders don't pull the focus away from a field in use. The lookup relies on rowOf passing the
  // line's key as controlName and on that becoming the name attribute of the input. If the line is
  // on another page, nothing matches and the focus stays where it was.
  useEffect(() => {
    if (refusedEntry) container.current?.querySelector<HTMLElement>(`[name="${refusedEntry}"]`)?.focus();
  }, [refusedEntry]);

  // An entry with an undefined ServiceLine is read as an empty object, and shown turns null or
  // undefined into '', so such a row still renders. The one key ties the row together: React's
  // identity, the name of the quantity field, the store update and the removal use it.
  function rowOf({ ServiceLine: line = {}, Warehouse, ProductWarehouse }: EntityMap) {
    const [key = '', number = '', name = ''] = [line.PrimaryKey, line.ProductNo, line.ProductName].map(shown);
    return (
      <tr key={key}>
        <td>
          <b>{number}</b>
          <p className="note">{joined(name, line.SerialNumber, Warehouse?.WarehouseIdentifier)}</p>
        </td>
        <td>
          {/* Zero is no quantity: the save then asks for one. */}
          <QuantityBox
            controlName={key}
            productNumber={number}
            initialValue={line.Qty}
            onChange={(typed) => MaterialStore.setCartQuantity(key, Number(typed) || '')}
          />
        </td>
        <td>{unitText(line.QtyBasicUnitCODE, units)}</td>
        <StockCell quantity={ProductWarehouse?.StockQuantity} />
        <td>{getLineTypeDesc(line.LineType)}</td>
        <td>
          <button type="button" className="btn-tertiary" onClick={() => model.remove(key)}>
            {text('Label_Remove', 'Remove')}
          </button>
        </td>
        <td>
          <ItemMenu productNumber={number} productName={name} />
        </td>
      </tr>
    );
  }

  return (
    <div className="my-cart-container" ref={container}>
      <div className="material-heading">
        <h2>{text('Label_YouHaveATotalOf', 'You have a total of {0} Items in your cart', count)}.</h2>
        {count > 0 && (
          <p className="note">{text('Label_EditQuantity', 'Edit Quantity by tapping on the field')}</p>
        )}
      </div>
      {count > 0 && (
        <MaterialGrid
          label={text('Label_MyCart', 'My Cart')}
          rows={model.cartPage.map(rowOf)}
          isListEmpty={false}
          pageLimit={model.state.cartPageSize}
          pageNumber={MaterialStore.cartPageNumber}
          totalNumberOfRecords={count}
          paginationButtonClick={(cartPageNumber) => MaterialStore.choose({ cartPageNumber })}
          changePageLimit={(size) => model.setCartPageSize(size)}
          bodyStyleClassNames={isOnline ? 'data-grid-body-material' : 'data-grid-body-material-cart-offline'}
        />
      )}
      <div className="modal-buttonset">
        <button type="button" className="btn-secondary" onClick={() => MaterialActionCreator.showCart(false)}>
          {text('Button_ContinueAdding', 'Continue Adding')}
        </button>
        <AddMaterialsButton model={model} />
      </div>
    </div>
  );
}
