/*
 * Draws one found item as a table row and hands it to the cart through onAdd. The typed quantity
 * lives in a ref and the line type in state, so typing does not redraw the row while a new line
 * type does. A tap on the cart button first flushes pending input, then passes the record,
 * quantity, unit and line type on together.
 */
import { useRef, useState } from 'react';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { ItemMenu } from '../ItemMenu';
import type { Addition } from '../MaterialModel';
import { getLineTypeDesc, joined, LINE_TYPES, type LineType, shown, unitText } from '../materialTexts';
import { QuantityBox } from '../QuantityBox';
import { StockCell } from '../StockCell';

export interface ResultRowProps {
  row: EntityRecord;
  units: readonly EntityRecord[];
  onAdd: (addition: Addition) => void;
}

/** An item that was found, with the quantity and the line type in which it goes into the cart. */
export function MaterialSearchResultRow({ row, units, onAdd }: ResultRowProps) {
  // The box shows what is typed by itself; the tap on Add needs the last key without another drawing in between.
  const quantity = useRef<unknown>(1);
  // Belongs to this row alone, so a choice here leaves the other rows at their own line type.
  const [lineType, setLineType] = useState<LineType>(10);
  const number = shown(row.Product_ProductNo);
  const name = shown(row.ProductDescription_ProductName);
  // A product without a basic unit falls back to the code that the record itself carries, and
  // units is not consulted then.
  const unitCode = row.Product_BasicUnitCODE
    ? unitText(row.Product_BasicUnitCODE, units)
    : shown(row.Code_GlobalCodeId);

  function add(): void {
    // Must come before quantity.current is read: a change that the box still holds back would
    // otherwise be missing from the addition.
    flushChanges();
    onAdd({ row, quantity: quantity.current, unitCode, lineType });
  }
  return (
    <tr>
      <td>
        <b>{number}</b>
        <p className="note">{joined(name, row.ProductWarehouse_SerialNumber)}</p>
      </td>
      <td>
        <QuantityBox
          controlName="ServiceLine.UsedQty"
          productNumber={number}
          initialValue={quantity.current}
          onChange={(typed) => {
            // The ref is also what initialValue reads, so a redraw after a new line type passes
            // the typed quantity and not the 1 from the start.
            quantity.current = typed;
          }}
        />
      </td>
      <td>{unitCode}</td>
      <StockCell quantity={row.ProductWarehouse_StockQuantity || ''} />
      <td className="material-line-type">
        <Dropdown
          controlName={number}
          label={text('Label_LineType', 'Line Type')}
          menuItems={LINE_TYPES.map((value) => ({ value, description: getLineTypeDesc(value) }))}
          selectedDropDownMenu={lineType}
          searchable={false}
          onDropDownMenuItemSelected={({ value }) => setLineType(value)}
        />
      </td>
      <td>
        <button
          type="button"
          className="btn-primary add-to-cart"
          aria-label={`${text('Button_Add', 'Add')}: ${number}`}
          onClick={add}
        >
          <Icon source="#icon-cart" />
        </button>
      </td>
      <td>
        <ItemMenu productNumber={number} productName={name} />
      </td>
    </tr>
  );
}
