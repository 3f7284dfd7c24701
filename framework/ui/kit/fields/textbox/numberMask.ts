import { MaskAPI } from 'voskix/masks/MaskAPI';
import { numberMask } from 'voskix/masks/numberMask';

export interface NumberForm {
  allowNegative?: boolean;
  allowDecimal?: boolean;
  /** Most digits behind the point; without it any. */
  decimalLimit?: number;
  integerLimit?: number;
}
const engine = new MaskAPI().configure({ pattern: numberMask });

/** What of a typed text is a number of that form, with a point whatever the language. */
export function numberText(typed: string, form: NumberForm = {}): string {
  const {
    allowNegative = true,
    allowDecimal = true,
    decimalLimit = Number.POSITIVE_INFINITY,
    integerLimit,
  } = form;
  const patternOptions = { allowNegative, allowDecimal, decimalLimit, integerLimit };
  return engine.process(typed, { guide: false, patternOptions }).conformedValue ?? '';
}
