import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { extractEntity, type Rule, refuse } from './RecordCheck';

/**
 * Refuses a receipt of nothing. With a lot number, or whatever else follows a receipt, its quantity is 0. Whoever types a 0
 * for a transfer reports that nothing has come.
 */
export const validateReceipt: Rule = ({ table, current, changes }) => {
  const column = `${table}.ReportQuantity`;
  const { ReportQuantity } = extractEntity(current, table);
  const isReport = Object.keys(changes).some((name) => name !== column || table === 'DistributionOrderLine');
  if (isReport || !StringUtils.isNumeric(ReportQuantity) || Number(ReportQuantity)) return undefined;
  return refuse('MessageBox_UsedQtyNotEqualZero', 'Reported value should not be equal to zero.', column);
};
