import { sumOfQuantities } from 'tavrin-common/common/entities/lineQuantities';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { text } from 'tavrin-common/ui/kit/text';
import { fieldsRequired } from '../rules/missingFields';

export const quantityRequired = (): string => fieldsRequired(text('Label_Qty', 'Qty'));

/**
 * What stands against ordering this quantity beside what lies in the cart already: an error refuses it, a warning asks
 * first.
 */
export function validateQty(
  quantity: unknown,
  stock?: unknown,
  inCart = 0,
  isOnePiece = false,
): { error?: string; warning?: string } {
  if (!StringUtils.isNumeric(quantity) || String(quantity).includes('e'))
    return { error: quantityRequired() };
  if (Number(quantity) === 0) return { error: text('MessageBox_ZeroIsNotAllowed', 'Zero is not allowed') };
  if (Number(quantity) < 0)
    return { error: text('MessageBox_NegativeNotAllowed', 'Negative numbers are not allowed') };
  const wanted = sumOfQuantities(Number(quantity), inCart);
  if (isOnePiece && wanted > 1) return { error: text('MessageBox_OnlyOneForLotControlledMaterial') };
  // An item without any stock figure is not stocked; an empty figure means none is left.
  if (stock === undefined || wanted <= Number(stock)) return {};
  const warning = text(
    'Warning_OrderedQtyTooLarge',
    'Ordered quantity is greater than the stock quantity.',
    wanted,
    Math.max(0, Number(stock)),
  );
  return { warning: `${warning} ${text('Label_Continue', 'Continue?')}` };
}
