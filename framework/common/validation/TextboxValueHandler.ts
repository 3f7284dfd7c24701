import { getString } from '../facts/texts';
import { StringUtils } from '../utils/StringUtils';

export interface TextboxError {
  type: 'Error';
  message: string;
}
const error = (key: string, fallback?: string, ...values: readonly unknown[]): TextboxError => ({
  type: 'Error',
  message: getString(key, fallback, ...values),
});

/** Tests that a text box takes as its validators. */
export const TextboxValueHandler = {
  /** A text that is no number reaches the box as an empty one, with the browser's message. */
  validateNullOrEmpty(
    text: string | null | undefined,
    _properties?: unknown,
    validationMessage?: string | null,
  ): TextboxError | null {
    if (!StringUtils.isNullOrEmptyOrNULLStringWithTrim(text)) return null;
    return validationMessage
      ? error('ToolTip_PleaseSpecifyANumber', 'Please specify a valid number')
      : error('MessageBox_CantBeBlank', "Can't be blank");
  },

  /** Checks the number of decimals. No limit without `noOfDecimals`, nor with the number 0; the text "0" allows none. */
  validateMaxNoDecimalValue(
    text: string | null | undefined,
    { noOfDecimals }: { readonly noOfDecimals?: number | string | null },
  ): TextboxError | null {
    if (!noOfDecimals || !text) return null;
    const [, decimals = ''] = text.replaceAll(',', '.').split('.');
    return decimals.length > Number(noOfDecimals)
      ? error('MessageBox_QuantityInvalidOnDecimals', 'Invalid input value. Too many decimals.', noOfDecimals)
      : null;
  },
};
