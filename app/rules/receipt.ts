import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { extractEntity, type Rule, refuse } from './RecordCheck';

/**
 * Refuses a receipt of nothing. A 0 takes back a receipt that has not left yet, and goes with a lot number or whatever else
 * follows one. Whoever types a 0 for a transfer reports that nothing has come.
 */
export const validateReceipt: Rule = ({ table, loaded, current, changes }) => {
  const column = `${table}.ReportQuantity`;
  const { ReportQuantity } = extractEntity(current, table);
  if (!StringUtils.isNumeric(ReportQuantity) || Number(ReportQuantity)) return undefined;
  const takesBack = Number(extractEntity(loaded, table).ReportQuantity) > 0;
  const isReport = Object.keys(changes).some((name) => name !== column || table === 'DistributionOrderLine');
  if (takesBack || isReport) return undefined;
  return refuse('MessageBox_UsedQtyNotEqualZero', 'Reported value should not be equal to zero.', column);
};
