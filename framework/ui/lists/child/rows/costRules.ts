import { DialogUtils } from '../../../../common/dialogs/DialogUtils';
import { readUserDefinedData } from '../../../../common/dialogs/userDefinedData';
import type { DialogGroup } from '../../../../common/records/dialogs';
import { StringUtils } from '../../../../common/utils/StringUtils';
import { VoklValidation } from '../../../../common/validation/VoklValidation';
import { NumberOfDecimalsStore } from '../../../../stores/NumberOfDecimalsStore';
import { text } from '../../../kit/text';
import type { ChildRow } from '../../rowTypes';
import { textIn } from './cells';

export const USED_QUANTITY = 'ServiceLine.UsedQty';

/** How many decimals a quantity of the row's product may have; undefined while that is not known, as offline. */
export const productDecimals = (row: ChildRow): number | undefined =>
  NumberOfDecimalsStore.getNumberOfDecimals(textIn(row, 'ServiceLine.ProductNo'));

function allowsZero(userDefinedData: string | undefined): boolean {
  const rules = Object.entries(readUserDefinedData(userDefinedData) ?? {});
  const rule = rules.find(([name]) => StringUtils.equalsIgnoreCase(name, 'AllowZero'));
  return !rule || StringUtils.isTrue(rule[1]);
}

/** What is wrong with a value typed into a cost's row, by the field that the column has in the cost's own form. */
export function costMessage(
  row: ChildRow,
  groups: readonly DialogGroup[],
  columnName: string,
  typed: string,
): string | undefined {
  const field = DialogUtils.getColumnAttributesFromDialogFilterGroup(groups, columnName);
  if (field?.mandatory === '1') {
    if (!typed.trim()) return text('MessageBox_CantBeBlank', "Can't be blank.");
    if (Number(typed) === 0)
      return allowsZero(field.userdefineddata)
        ? undefined
        : text('MessageBox_ZeroIsNotAllowed', 'Zero is not allowed');
  }
  const decimals = columnName === USED_QUANTITY ? productDecimals(row) : undefined;
  return decimals !== undefined && VoklValidation.validateDecimalPlaceAndReturnBoolean(typed, decimals)
    ? text('MessageBox_QuantityInvalidOnDecimals', 'Invalid input value. Too many decimals.')
    : undefined;
}
