import { ServiceLineMiscCostStatuses, ServiceLineStatus } from '../../../../common/constants';
import { DialogUtils } from '../../../../common/dialogs/DialogUtils';
import { readUserDefinedData } from '../../../../common/dialogs/userDefinedData';
import { isNoCost } from '../../../../common/entities/lineQuantities';
import { isRefusedRow } from '../../../../common/lists/transactionStatus';
import type { DialogGroup } from '../../../../common/records/dialogs';
import type { FilterLayoutResponse } from '../../../../common/records/lists';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { StringUtils } from '../../../../common/utils/StringUtils';
import { COST_TABLES, isOpenCost } from '../../../../common/validation/handedIn';
import { VoklValidation } from '../../../../common/validation/VoklValidation';
import { NumberOfDecimalsStore } from '../../../../stores/NumberOfDecimalsStore';
import { text } from '../../../kit/text';
import type { ChildRow } from '../../rowTypes';
import { cellOf, textIn, valueIn } from './cells';

export const USED_QUANTITY = 'ServiceLine.UsedQty';

/** How many decimals a quantity of the row's product may have; undefined while that is not known, as offline. */
export const productDecimals = (row: ChildRow): number | undefined =>
  NumberOfDecimalsStore.getNumberOfDecimals(textIn(row, 'ServiceLine.ProductNo'));

/** Whether the cost takes no entries, as in its own form. One that was refused is corrected, until it is invoiced. */
export function isClosedCost(layout: FilterLayoutResponse, row: ChildRow): boolean {
  if (ParseUtils.parseInt(valueIn(row, 'ServiceLine.LineStatus')) >= ServiceLineStatus.Deleted) return true;
  const isRefused = isRefusedRow(layout, row.filterRow);
  return COST_TABLES.some((table) => {
    const status = cellOf(row, `${table}.MiscCostStatus`);
    if (!status || isOpenCost(table, status.value)) return false;
    return !isRefused || ParseUtils.parseInt(status.value) >= ServiceLineMiscCostStatuses.Invoiced;
  });
}

function allowsZero(userDefinedData: string | undefined): boolean {
  const rules = Object.entries(readUserDefinedData(userDefinedData) ?? {});
  const rule = rules.find(([name]) => StringUtils.equalsIgnoreCase(name, 'AllowZero'));
  return !rule || StringUtils.isTrue(rule[1]);
}

/** What is wrong with a value typed into a cost's row, by the field that the column has in the cost's own form. */
export function costMessage(
  row: ChildRow,
  groups: readonly DialogGroup[] | null | undefined,
  columnName: string,
  typed: string,
): string | undefined {
  const field = DialogUtils.getColumnAttributesFromDialogFilterGroup(groups, columnName);
  if (field?.mandatory === '1') {
    if (!typed.trim()) return text('MessageBox_CantBeBlank', "Can't be blank.");
    if (Number(typed) === 0 && !allowsZero(field.userdefineddata))
      return text('MessageBox_ZeroIsNotAllowed', 'Zero is not allowed');
  }
  if (columnName.endsWith('.UsedQty') && isNoCost(typed))
    return text('MessageBox_UsedQtyNotEqualZero', 'Reported value should not be equal to zero.');
  const decimals = columnName === USED_QUANTITY ? productDecimals(row) : undefined;
  return decimals !== undefined && VoklValidation.validateDecimalPlaceAndReturnBoolean(typed, decimals)
    ? text('MessageBox_QuantityInvalidOnDecimals', 'Invalid input value. Too many decimals.', decimals)
    : undefined;
}
