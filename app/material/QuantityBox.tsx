import { useRef } from 'react';
import { NumericTextBox } from 'tavrin-common/ui/controls/NumericTextBox';
import { text } from 'tavrin-common/ui/kit/text';

export interface QuantityBoxProps {
  controlName: string;
  productNumber: string;
  initialValue: unknown;
  onChange: (quantity: unknown) => void;
}

/** The quantity in a row of the results or of the cart. It shows what is typed: the "0" of "0.5" is no quantity yet. */
export function QuantityBox({ controlName, productNumber, initialValue, onChange }: QuantityBoxProps) {
  const typed = useRef(initialValue);
  return (
    <NumericTextBox
      controlName={controlName}
      ariaLabel={`${text('Label_Qty', 'Qty')}: ${productNumber}`}
      value={typed.current}
      refusedValue={Number.NaN}
      onValueChange={(_, quantity) => {
        typed.current = quantity;
        onChange(quantity);
      }}
    />
  );
}
