import { NumericTextBox } from 'tavrin-common/ui/controls/NumericTextBox';
import { text } from 'tavrin-common/ui/kit/text';

export interface QuantityBoxProps {
  controlName: string;
  productNumber: string;
  value: unknown;
  onChange: (quantity: unknown) => void;
}

/** The quantity in a row of the results or of the cart. */
export const QuantityBox = ({ controlName, productNumber, value, onChange }: QuantityBoxProps) => (
  <NumericTextBox
    controlName={controlName}
    ariaLabel={`${text('Label_Qty', 'Qty')}: ${productNumber}`}
    value={value}
    maxLength={255}
    onValueChange={(_, quantity) => onChange(quantity)}
  />
);
